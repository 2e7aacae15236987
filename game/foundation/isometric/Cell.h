#pragma once
// The small values of the isometric world: facings, closed sides and cells.
//
// A coordinate is (x, y, z): whole cells on the ground and a height. On screen +x runs to the lower right and +y to
// the lower left. East is a cell's side towards +x, South the one towards +y.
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
/// As the names of pictures have it: "fl", "fr", "br", "bl".
std::string_view Name(Direction);
constexpr int ToValue(Direction d) { return int(d); }
constexpr bool IsFront(Direction d) { return d == Direction::FrontLeft || d == Direction::FrontRight; }
constexpr bool IsBack(Direction d) { return d == Direction::BackRight || d == Direction::BackLeft; }
constexpr Direction RotateLeft(Direction d) { return Direction((int(d) + 3) % 4); }
constexpr Direction RotateRight(Direction d) { return Direction((int(d) + 1) % 4); }
constexpr Direction Turn(Direction d) { return Direction((int(d) + 2) % 4); }
/// As far on as the other one is from the first.
constexpr Direction Turn(Direction d, Direction by) { return Direction((int(d) + int(by)) % 4); }
}  // namespace DirectionExtension

using DirectionReactiveProperty = Engine::ObservableValue<Direction>;

/// Where a piece of an object is drawn within its cell.
enum class InnerOrder : int { Back, Middle, Front };

constexpr auto EnumNames(Direction) { return std::array{"frontLeft", "frontRight", "backRight", "backLeft"}; }
constexpr auto EnumNames(InnerOrder) { return std::array{"back", "middle", "front"}; }

/// The sides of a cell that nobody walks through.
struct Wall {
  bool South = false, East = false, North = false, West = false;

  bool operator==(const Wall&) const = default;
  /// From the numbers of a file: all but 0 close a side.
  static Wall From(int64_t south, int64_t east, int64_t north, int64_t west);
  static Wall FreeWall() { return {}; }
  Wall Merge(Wall other) const;
  std::string ToString() const;
  /// Draws the closed sides, for a look while debugging.
  std::string ToPrettyString() const;
};

/// One cell of an object. The world and the object share it.
struct Cell {
  Vec3 Coord = {};  // from the origin of its object
  float Height = 0;
  bool Walkable = false;
  Isometric::Wall Wall = {};
  bool Sittable = false;
  std::optional<Direction> SitDirection = {};
  bool Attachable = false;
  std::optional<Direction> AttachDirection = {};

  /// By x, then y, then z, each cut to whole numbers: the first difference, or 0.
  int CompareTo(const Cell& other) const;
  std::string ToString() const;
};

}  // namespace TobuKit::Isometric
