#include "game/foundation/isometric/ObjectBehaviour.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"

namespace TobuKit::Isometric {
namespace {

struct Thing : ObjectBehaviour {
  std::vector<Isometric::Direction> turns;
  std::vector<Vec3> orders;
  void Reset() override { turns.push_back(Direction.Get()); }
  void UpdateSortingOrder(Vec3 coord) override { orders.push_back(coord); }
};

TEST(ObjectBehaviour, TurnsAndMovesOnTheGrid) {
  using enum Isometric::Direction;
  Thing& thing = Engine::Node::Create("thing").Add<Thing>();
  thing.Grid.emplace(Vec2{64, 32}, 2);
  thing.Directions.set(ToValue(FrontRight));
  Engine::World::Step(0.03);
  EXPECT_EQ(thing.RotateLeft(), FrontRight);
  EXPECT_THAT(thing.turns, testing::ElementsAre(FrontLeft, BackLeft, BackRight, FrontRight));
  EXPECT_FALSE(thing.CanRotate(FrontRight));
  EXPECT_EQ(thing.Turn(), FrontRight);

  thing.DisplayCoord.Set({1, 0, 0});
  thing.DisplayCoord.Set({1, 0, 0});
  EXPECT_EQ(thing.Host().Position(), Vec3(64, -64));
  EXPECT_EQ(thing.orders.size(), 2u);

  thing.Coord.Set({2, 3, 0});
  thing.Cells = {{.Height = 40}};
  EXPECT_FALSE(thing.Contains({2, 3, 40}, 10));
  EXPECT_TRUE(thing.Contains({2, 3, 39}, 10));
  EXPECT_TRUE(thing.Placed({2, 3, 0}));
}

}  // namespace
}  // namespace TobuKit::Isometric
