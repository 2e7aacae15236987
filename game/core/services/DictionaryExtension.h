#pragma once
#include "engine/data/Json.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Reads single values from JSON maps. Converts values of other types; null counts as 0 or false. Returns
/// `defaultValue` if the key is missing, and throws a JsonError if the value can't be converted.
class DictionaryExtension {
 public:
  static bool GetBoolean(const Json& map, std::string_view key, bool defaultValue = false);
  static int32_t GetInt32(const Json& map, std::string_view key, int32_t defaultValue = 0);  // rounds halves to even
  static int32_t ToInt32(const Json& value);
  static float GetSingle(const Json& map, std::string_view key, float defaultValue = 0);
};

}  // namespace Halvo
