#pragma once
#include "engine/data/Json.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Reads single values of JSON maps. What has another kind is converted, null is 0 or false, and the default stands for
/// what is missing. A value that cannot be converted throws a JsonError.
class DictionaryExtension {
 public:
  static bool GetBoolean(const Json& map, std::string_view key, bool defaultValue = false);
  static int32_t GetInt32(const Json& map, std::string_view key, int32_t defaultValue = 0);  // halves go to even
  static int32_t ToInt32(const Json& value);
  static float GetSingle(const Json& map, std::string_view key, float defaultValue = 0);
};

}  // namespace Halvo
