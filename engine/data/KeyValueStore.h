#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

/// What the game remembers between runs: small values by key. Changes can be read back at once. Their way to the file
/// begins at the end of the frame and holds nobody up. Main thread only.
class KeyValueStore {
 public:
  /// Reads the file, if it is there, and writes to it from now on. A damaged one is kept beside it under another name.
  /// Without a file the values live in memory alone. Throws a FileError if it is there and can't be read.
  static void Open(std::string file);

  /// The other value if there is none, or one that cannot be read as this. Whole numbers read as either kind.
  static int32_t Int(std::string_view key, int32_t other = 0);
  static float Float(std::string_view key, float other = 0);
  static std::string Text(std::string_view key, std::string_view other = {});

  static void SetInt(std::string_view key, int32_t value);
  static void SetFloat(std::string_view key, float value);
  static void SetText(std::string_view key, std::string_view value);

  static bool Has(std::string_view key);
  static void Remove(std::string_view key);

  /// Lets what has changed be written beside the frames. World::Step calls it at the end of each one.
  static void Save();
  /// The same, and waits until it is on the disk. World::Close calls it.
  static void Flush();
};

}  // namespace Engine
