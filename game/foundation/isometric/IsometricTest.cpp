#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "game/foundation/isometric/IsometricGrid.h"
#include "game/foundation/isometric/LocalZOrder.h"

namespace TobuKit::Isometric {
namespace {

TEST(Isometric, DirectionsRotate) {
  using enum Direction;
  const Direction all[] = {FrontLeft, FrontRight, BackRight, BackLeft};
  for (const Direction d : all) {
    EXPECT_EQ(RotateRight(RotateLeft(d)), d);
    EXPECT_EQ(Turn(d), RotateLeft(RotateLeft(d)));
    EXPECT_NE(IsFront(d), IsBack(d));
  }
  EXPECT_EQ(RotateLeft(FrontLeft), BackLeft);
  EXPECT_EQ(Name(BackLeft), "bl");
  EXPECT_EQ(Name(Direction(7)), "fl");
}

TEST(Isometric, WallsAndCellsAsText) {
  const Wall all{true, true, true, true};
  EXPECT_EQ(all.ToPrettyString(), "  __  \n /  \\ \n|    | \n \\__/");
  EXPECT_EQ(Wall().ToPrettyString(), "      \n      \n       \n     ");
  EXPECT_EQ(Wall::From(0, 2, 0, -1), (Wall{false, true, false, true}));
  const Cell cell{.Coord = {1, 2, 0}, .Height = 30, .Walkable = true, .SitDirection = Direction::BackRight};
  EXPECT_EQ(cell.ToString(),
            "Attachable: False, AttachDirection: null, Coord: (1.0, 2.0, 0.0), Height: 30, Sittable: False, "
            "SitDirection: br, Walkable: True, Wall: (South: False, East: False, North: False, West: False)");
  const Cell here{.Coord = {1.9f, 0, 0}}, further{.Coord = {1.2f, 5, 0}};
  EXPECT_EQ(here.CompareTo(further), -5);
}

TEST(Grid, ConvertsBetweenCellsAndPositions) {
  const Grid grid({64, 32}, 2);
  EXPECT_EQ(grid.CoordToPosition(1, 0), Vec3(64, -64));
  EXPECT_EQ(grid.CoordToPosition(0, 0, 10), Vec3(0, -12));
  EXPECT_EQ(grid.CoordToPositionOfTopVertex(0, 0), Vec3());
  EXPECT_EQ(grid.PositionToCoord(grid.CoordToPosition(0, 0) - Vec3(0, 40), 0), Vec3(1, 1));
  EXPECT_EQ(grid.PositionToCoord({64.2f, -32}, 0), Vec3()) << "its corner takes in a part of a pixel more";
  for (const Grid& grid : {Grid({64, 32}, 2), Grid({64, 32}, 2, {5, -300})}) {
    for (int x = -100; x <= 100; ++x) {
      for (int y = -100; y <= 100; y += 7) {
        const Vec3 coord(x, y, std::abs(x) * 9.5f);
        ASSERT_EQ(grid.PositionToCoord(grid.CoordToPosition(coord), coord.z), coord);
      }
    }
  }
  EXPECT_TRUE(grid.Contains({3, 4, 0}, grid.CoordToPosition(3, 4)));
  EXPECT_FALSE(grid.Contains({3, 5, 0}, grid.CoordToPosition(3, 4)));
}

TEST(Grid, RotatesCoordinates) {
  const Vec3 turned[] = {{2, 1, 7}, {1, -2, 7}, {-2, -1, 7}, {-1, 2, 7}};
  for (int d = 0; d < 4; ++d) EXPECT_EQ(Grid::Rotate({2, 1, 7}, Direction(d)), turned[d]) << d;
}

TEST(LocalZOrder, SortsByItsParts) {
  EXPECT_EQ(LocalZOrder::CalcAsUint(5, 2, 3), 5u << 14 | 2 << 11 | 3 << 4);
  EXPECT_EQ(LocalZOrder::Calc(2047, 7, 127), LocalZOrder::LOCAL_Z_ORDER_MAX);
  const float inOrder[] = {0, LocalZOrder::Calc(0, 0, 1), LocalZOrder::Calc(0, 1, 0), LocalZOrder::Calc(1, 0, 0)};
  EXPECT_TRUE(std::ranges::is_sorted(inOrder, std::less_equal()));

  std::vector<std::string> errors;
  const auto listening = Engine::Log::Listen([&](auto& entry) { errors.emplace_back(entry.Text); });
  EXPECT_EQ(LocalZOrder::CalcAsUint(3000, 9, 0), 2047u << 14 | 7 << 11);
  EXPECT_THAT(errors, testing::ElementsAre("objectId > 7 (0x7)", "coordZ > 2047 (0x7FF)"));
}

}  // namespace
}  // namespace TobuKit::Isometric
