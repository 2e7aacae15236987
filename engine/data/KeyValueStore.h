#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

/// Small values that are kept between runs of the game. Changes take effect at once and are written to the file in the
/// background after the frame. Main thread only.
class KeyValueStore {
 public:
  /// Loads the file and writes later changes to it. An empty name keeps the values only in memory. A damaged file is
  /// renamed to FILE.damaged. Throws a FileError if the file exists and can't be read.
  static void Open(std::string file);

  /// Return `other` if the key is missing or its value has another type. Int() and Float() convert whole numbers.
  static int32_t Int(std::string_view key, int32_t other = 0);
  static float Float(std::string_view key, float other = 0);
  static std::string Text(std::string_view key, std::string_view other = {});

  static void SetInt(std::string_view key, int32_t value);
  static void SetFloat(std::string_view key, float value);
  static void SetText(std::string_view key, std::string_view value);

  static bool Has(std::string_view key);
  static void Remove(std::string_view key);

  /// Starts writing changes in the background. World::Step() calls it after each frame.
  static void Save();
  /// Writes changes and waits until they are on the disk. World::Close() calls it.
  static void Flush();
};

}  // namespace Engine
