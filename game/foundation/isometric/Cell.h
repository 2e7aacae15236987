#pragma once
// Basic types of the isometric world: directions, walls and cells.
//
// A coordinate (x, y, z) has whole cells on the ground and a height. On the screen +x points to the lower right and +y
// to the lower left. East is the side of a cell towards +x, South the one towards +y.
#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "engine/async/Event.h"
#include "engine/base/Geometry.h"

namespace TobuKit::Isometric {

using Engine::Vec2;
using Engine::Vec3;

enum class Direction : int {
  FrontLeft,   // +y
  FrontRight,  // +x
  BackRight,   // -y
  BackLeft,    // -x
};

inline namespace DirectionExtension {
/// Returns "fl", "fr", "br" or "bl", as in the names of images.
std::string_view Name(Direction);
constexpr int ToValue(Direction d) { return int(d); }
constexpr bool IsFront(Direction d) { return d == Direction::FrontLeft || d == Direction::FrontRight; }
constexpr bool IsBack(Direction d) { return d == Direction::BackRight || d == Direction::BackLeft; }
constexpr Direction RotateLeft(Direction d) { return Direction((int(d) + 3) % 4); }
constexpr Direction RotateRight(Direction d) { return Direction((int(d) + 1) % 4); }
constexpr Direction Turn(Direction d) { return Direction((int(d) + 2) % 4); }
/// Rotates `d` by the angle from FrontLeft to `by`.
constexpr Direction Turn(Direction d, Direction by) { return Direction((int(d) + int(by)) % 4); }
}  // namespace DirectionExtension

using DirectionReactiveProperty = Engine::ObservableValue<Direction>;

/// Drawing order of the parts of an object within their cell.
enum class InnerOrder : int { Back, Middle, Front };

constexpr auto EnumNames(Direction) { return std::array{"frontLeft", "frontRight", "backRight", "backLeft"}; }
constexpr auto EnumNames(InnerOrder) { return std::array{"back", "middle", "front"}; }

/// Which sides of a cell can't be crossed.
struct Wall {
  bool South = false, East = false, North = false, West = false;

  bool operator==(const Wall&) const = default;
  /// Converts numbers from a file. Any number but 0 closes a side.
  static Wall From(int64_t south, int64_t east, int64_t north, int64_t west);
  static Wall FreeWall() { return {}; }
  Wall Merge(Wall other) const;
  std::string ToString() const;
  /// Returns a drawing of the closed sides, for debugging.
  std::string ToPrettyString() const;
};

/// Cell of an object. Shared by the object and the world.
struct Cell {
  Vec3 Coord = {};  // relative to the object
  float Height = 0;
  bool Walkable = false;
  Isometric::Wall Wall = {};
  bool Sittable = false;
  std::optional<Direction> SitDirection = {};
  bool Attachable = false;
  std::optional<Direction> AttachDirection = {};

  /// Compares x, then y, then z, each rounded down. Returns the first difference, or 0.
  int CompareTo(const Cell& other) const;
  std::string ToString() const;
};

}  // namespace TobuKit::Isometric
