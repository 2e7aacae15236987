#pragma once
#include <cstddef>

namespace Engine {

/// Memory of the whole process. Phones kill apps that use too much.
struct Memory {
  /// Makes malloc return freed memory to the system early. Call it before other threads start.
  static void ConfigureAllocator();
  /// Returns freed memory to the system now.
  static void ReleaseFreeMemory();
  /// Returns the bytes of memory in use, without mapped files.
  static size_t PrivateBytes();

  /// Whether this build uses AddressSanitizer, as all tests do. GCC and Clang announce that differently.
#if defined(__SANITIZE_ADDRESS__)
  static constexpr bool IS_WATCHED = true;
#elif defined(__has_feature)
  static constexpr bool IS_WATCHED = __has_feature(address_sanitizer);
#else
  static constexpr bool IS_WATCHED = false;
#endif
};

}  // namespace Engine
