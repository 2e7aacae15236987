#include "game/foundation/isometric/ObjectBehaviour.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"

namespace TobuKit::Isometric {
namespace {

struct TestObject : ObjectBehaviour {
  std::vector<Isometric::Direction> turns;
  std::vector<Vec3> orders;
  void Reset() override { turns.push_back(Direction.Get()); }
  void UpdateSortingOrder(Vec3 coord) override { orders.push_back(coord); }
};

TEST(ObjectBehaviour, RotatesAndMovesOnTheGrid) {
  using enum Isometric::Direction;
  TestObject& object = Engine::Node::Create("thing").Add<TestObject>();
  object.Grid.emplace(Vec2{64, 32}, 2);
  object.Directions.set(ToValue(FrontRight));
  Engine::World::Step(0.03);
  EXPECT_EQ(object.RotateLeft(), FrontRight);
  EXPECT_THAT(object.turns, testing::ElementsAre(FrontLeft, BackLeft, BackRight, FrontRight));
  EXPECT_FALSE(object.CanRotate(FrontRight));
  EXPECT_EQ(object.Turn(), FrontRight);

  object.DisplayCoord.Set({1, 0, 0});
  object.DisplayCoord.Set({1, 0, 0});
  EXPECT_EQ(object.Host().Position(), Vec3(64, -64));
  EXPECT_EQ(object.orders.size(), 2u);

  object.Coord.Set({2, 3, 0});
  object.Cells = {{.Height = 40}};
  EXPECT_FALSE(object.Contains({2, 3, 40}, 10));
  EXPECT_TRUE(object.Contains({2, 3, 39}, 10));
  EXPECT_TRUE(object.Placed({2, 3, 0}));
}

}  // namespace
}  // namespace TobuKit::Isometric
