#pragma once
#include <string>
#include <string_view>

#include "engine/base/Geometry.h"
#include "engine/data/Json.h"
#include "game/core/Halvo.h"
#include "game/foundation/isometric/Cell.h"

namespace Halvo {

namespace Isometric = TobuKit::Isometric;
using Isometric::Direction;

/// Cell of an area: whole-number position on the ground, and height.
struct Coordinate {
  int32_t X, Y, Z;

  constexpr Coordinate() : Coordinate(0, 0) {}
  constexpr Coordinate(int32_t x, int32_t y, int32_t z = 0) : X(x), Y(y), Z(z) {}
  bool operator==(const Coordinate&) const = default;

  /// Parses a key of the server's maps, such as "3_12_0", or "3_12" for height 0. Throws std::invalid_argument if it is
  /// malformed.
  static Coordinate From(std::string_view coordinateString);
  /// Truncates the coordinates to whole numbers.
  static Coordinate From(Vec3 v) { return {int32_t(v.x), int32_t(v.y), int32_t(v.z)}; }
  /// Reads "x" and "y" of the object `key` in a JSON map; the height is 0. Returns `defaultValue` if there is no such
  /// object.
  static Coordinate From(const Json& map, std::string_view key, Coordinate defaultValue = {});

  Vec3 ToVector3() const { return {float(X), float(Y), float(Z)}; }
  std::string ToString() const;    // for example "3_12_0"
  std::string ToString2D() const;  // for example "3_12"
};

}  // namespace Halvo

template <> struct std::hash<Halvo::Coordinate> {
  size_t operator()(const Halvo::Coordinate& c) const { return (size_t(uint32_t(c.Z)) * 1024 + c.Y) * 1024 + c.X; }
};
