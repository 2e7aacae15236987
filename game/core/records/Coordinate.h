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

/// A cell of an area: whole numbers on the ground, and a height.
struct Coordinate {
  int32_t X, Y, Z;

  constexpr Coordinate() : Coordinate(0, 0) {}
  constexpr Coordinate(int32_t x, int32_t y, int32_t z = 0) : X(x), Y(y), Z(z) {}
  bool operator==(const Coordinate&) const = default;

  /// From a key of the server's maps: "3_12_0", or "3_12" on the ground. Anything else throws an invalid_argument.
  static Coordinate From(std::string_view coordinateString);
  /// Cut to whole numbers.
  static Coordinate From(Vec3 v) { return {int32_t(v.x), int32_t(v.y), int32_t(v.z)}; }
  /// The x and y of an object in a JSON map, on the ground. The default stands for what is missing.
  static Coordinate From(const Json& map, std::string_view key, Coordinate defaultValue = {});

  Vec3 ToVector3() const { return {float(X), float(Y), float(Z)}; }
  std::string ToString() const;    // "3_12_0"
  std::string ToString2D() const;  // "3_12"
};

}  // namespace Halvo

template <> struct std::hash<Halvo::Coordinate> {
  size_t operator()(const Halvo::Coordinate& c) const { return (size_t(uint32_t(c.Z)) * 1024 + c.Y) * 1024 + c.X; }
};
