#include "game/foundation/isometric/Cell.h"

#include <fmt/format.h>

#include "engine/base/Format.h"

namespace TobuKit::Isometric {

namespace {

const char* Text(bool value) { return value ? "True" : "False"; }
std::string_view Text(std::optional<Direction> direction) { return direction ? Name(*direction) : "null"; }

}  // namespace

std::string_view DirectionExtension::Name(Direction direction) {
  switch (direction) {
    case Direction::FrontRight: return "fr";
    case Direction::BackRight: return "br";
    case Direction::BackLeft: return "bl";
    default: return "fl";
  }
}

Wall Wall::From(int64_t south, int64_t east, int64_t north, int64_t west) {
  return {south != 0, east != 0, north != 0, west != 0};
}

Wall Wall::Merge(Wall other) const {
  return {South || other.South, East || other.East, North || other.North, West || other.West};
}

std::string Wall::ToString() const {
  return fmt::format("(South: {}, East: {}, North: {}, West: {})", Text(South), Text(East), Text(North), Text(West));
}

std::string Wall::ToPrettyString() const {
  return fmt::format("  {}  \n {}  {} \n{}    {} \n {}{}{}", North ? "__" : "  ", North && West ? '/' : ' ',
                     North && East ? '\\' : ' ', West ? '|' : ' ', East ? '|' : ' ', South && West ? '\\' : ' ',
                     South ? "__" : "  ", South && East ? '/' : ' ');
}

int Cell::CompareTo(const Cell& other) const {
  const auto difference = [](float a, float b) { return int(std::floor(a)) - int(std::floor(b)); };
  if (const int x = difference(Coord.x, other.Coord.x)) return x;
  if (const int y = difference(Coord.y, other.Coord.y)) return y;
  return difference(Coord.z, other.Coord.z);
}

std::string Cell::ToString() const {
  return fmt::format(
      "Attachable: {}, AttachDirection: {}, Coord: {}, Height: {}, Sittable: {}, SitDirection: {}, Walkable: {}, "
      "Wall: {}",
      Text(Attachable), Text(AttachDirection), Engine::Format::Text(Coord), Engine::Format::Shortest(Height),
      Text(Sittable), Text(SitDirection), Text(Walkable), Wall.ToString());
}

}  // namespace TobuKit::Isometric
