#pragma once
#include <cstddef>

namespace Engine {

/// What the whole program takes. Phones end those that take much.
struct Memory {
  /// First of all, before there are threads: the system's library shall keep little of what was used once.
  static void Spare();
  /// Gives back what is free.
  static void GiveBack();
  /// Bytes that nobody else has: no files, but everything that was written.
  static size_t Own();
};

}  // namespace Engine
