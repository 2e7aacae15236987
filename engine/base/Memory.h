#pragma once
#include <cstddef>

namespace Engine {

/// What the whole program takes. Phones end those that take much.
struct Memory {
  /// First of all, before there are threads: the system's library shall keep little of what was used once.
  static void ConfigureAllocator();
  /// Gives back what is free.
  static void ReleaseFreeMemory();
  /// Bytes that nobody else has: no files, but everything that was written.
  static size_t PrivateBytes();

  /// AddressSanitizer looks after it, as in all tests. Each compiler says so in its own way.
#if defined(__SANITIZE_ADDRESS__)
  static constexpr bool IS_WATCHED = true;
#elif defined(__has_feature)
  static constexpr bool IS_WATCHED = __has_feature(address_sanitizer);
#else
  static constexpr bool IS_WATCHED = false;
#endif
};

}  // namespace Engine
