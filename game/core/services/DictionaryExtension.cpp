#include "game/core/services/DictionaryExtension.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Format.h"
#include "engine/base/Strings.h"
#include "engine/data/JsonSerialization.h"

namespace Halvo {
namespace {

/// Returns null if the key is missing.
const Json* Find(const Json& map, std::string_view key) {
  if (map.GetKind() != Json::Kind::Map) ThrowJsonError(map, "a map");
  const auto found = std::ranges::find(map.Map(), key, &JsonMember::Key);
  return found == map.Map().end() ? nullptr : &found->Value;
}

template <class T> double ToNumber(const Json& value) {
  if (value.GetKind() == Json::Kind::Text) {
    if (const auto number = ParseNumber<T>(Strings::Trim(value.Text()))) return double(*number);
  }
  if (value.GetKind() >= Json::Kind::Text) ThrowJsonError(value, "a number");
  return value.GetKind() == Json::Kind::Bool ? value.Bool() : value.Number();
}

}  // namespace

bool DictionaryExtension::GetBoolean(const Json& map, std::string_view key, bool defaultValue) {
  const Json* const value = Find(map, key);
  if (!value) return defaultValue;
  if (value->GetKind() != Json::Kind::Text) return ToNumber<double>(*value) != 0;
  std::string word(Strings::Trim(value->Text()));
  for (char& c : word) c = char(std::tolower(static_cast<unsigned char>(c)));
  if (word != "true" && word != "false") ThrowJsonError(*value, "true or false");
  return word == "true";
}

int32_t DictionaryExtension::GetInt32(const Json& map, std::string_view key, int32_t defaultValue) {
  const Json* const value = Find(map, key);
  return value ? ToInt32(*value) : defaultValue;
}

int32_t DictionaryExtension::ToInt32(const Json& value) {
  const double number = std::nearbyint(ToNumber<int64_t>(value));
  if (number != double(int32_t(std::clamp(number, -0x1p31, 0x1p31 - 1)))) ThrowJsonError(value, "a smaller number");
  return int32_t(number);
}

float DictionaryExtension::GetSingle(const Json& map, std::string_view key, float defaultValue) {
  const Json* const value = Find(map, key);
  return value ? float(ToNumber<double>(*value)) : defaultValue;
}

}  // namespace Halvo
