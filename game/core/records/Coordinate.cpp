#include "game/core/records/Coordinate.h"

#include <stdexcept>

#include "engine/base/Strings.h"
#include "game/core/services/DictionaryExtension.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

Coordinate Coordinate::From(std::string_view coordinateString) {
  const auto pieces = Strings::Split(coordinateString, '_');
  const auto number = [&](size_t place) {
    std::string_view digits = Strings::Trim(pieces[place]);
    if (digits.starts_with('+')) digits.remove_prefix(1);
    if (const auto value = ParseNumber<int16_t>(digits)) return *value;  // 16 bits are enough for any area
    throw std::invalid_argument("not a cell: " + Strings::OneLine(coordinateString));
  };
  if (pieces.size() < 2) throw std::invalid_argument("not a cell: " + Strings::OneLine(coordinateString));
  return {number(0), number(1), pieces.size() > 2 ? number(2) : 0};
}

Coordinate Coordinate::From(const Json& map, std::string_view key, Coordinate defaultValue) {
  const auto found = std::ranges::find(map.Map(), key, &JsonMember::Key);
  if (found == map.Map().end()) return defaultValue;
  return {DictionaryExtension::GetInt32(found->Value, "x"), DictionaryExtension::GetInt32(found->Value, "y")};
}

std::string Coordinate::ToString() const { return StringUtility::join(X, "_", Y, "_", Z); }
std::string Coordinate::ToString2D() const { return StringUtility::join(X, "_", Y); }

}  // namespace Halvo
