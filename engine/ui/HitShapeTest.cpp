// Tests which shape lies under a point of the world.
#include "engine/ui/HitShape.h"

#include <gmock/gmock.h>

#include "engine/ui/Ui.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct HitShapeTest : testing::Test {
  ~HitShapeTest() override {
    world.Destroy();
    World::Step(0.03);
  }
  Node& Add(std::string name, Vec3 at) {
    Node& node = Node::Create(std::move(name), &world);
    node.SetPosition(at);
    return node;
  }
  Node& world = Node::Create("world");
};

TEST_F(HitShapeTest, ShapesMoveWithTheirNode) {
  Node& node = Add("plot", {100, 0, 0});
  node.SetScale({2, 1});
  auto& shape = node.Add<HitShape>();
  shape.Circle(10);
  EXPECT_TRUE(shape.Contains({119, 0}));
  EXPECT_FALSE(shape.Contains({100, 11}));
  shape.Box({160, 275}, {0, 85});
  EXPECT_TRUE(shape.Contains({259, -50}));
  EXPECT_FALSE(shape.Contains({100, -53}));
  shape.Outline({{0, 0}, {10, 0}, {10, 10}, {5, 2}, {0, 10}});  // concave, with a notch at the top
  EXPECT_TRUE(shape.Contains({102, 5}));
  EXPECT_FALSE(shape.Contains({110, 5}));
  node.SetScale({0, 1});
  EXPECT_FALSE(shape.Contains({100, 1}));
}

TEST_F(HitShapeTest, OutlinesExcludeTransparentPixels) {
  Picture picture(8, 8);
  // A diagonal that rises to the right.
  for (int i = 0; i < 8; ++i) picture.Pixels[size_t(i * 8 + i)] = {255, 255, 255, 255};
  Node& node = Add("board", {});
  auto& renderer = node.Add<SpriteRenderer>();
  renderer.Image = Sprite::FromTexture(Texture::From(picture), {0.5f, 0.5f}, 1);
  auto& shape = node.Add<HitShape>();
  shape.Outline(renderer);
  EXPECT_TRUE(shape.Contains({0, 0}));
  EXPECT_FALSE(shape.Contains({-3, 3}));
  EXPECT_FALSE(shape.Contains({3, -3}));
  renderer.FlipX = true;
  shape.Outline(renderer);
  EXPECT_TRUE(shape.Contains({-3, 3}));
}

TEST_F(HitShapeTest, FrontMostShapesComeFirst) {
  const auto add = [&](const char* name, float z, int order) -> Node& {
    Node& node = Add(name, {0, 0, z});
    node.Add<SpriteRenderer>().Order = order;
    node.Add<HitShape>().Circle(10);
    return node;
  };
  Node &far = add("far", 5, 0), &near = add("near", 1, 0), &later = add("later", 1, 0), &high = add("high", 9, 1);
  EXPECT_THAT(Ui::ShapesAt({0, 5}), ElementsAre(&high, &later, &near, &far));
  far.Add<SortingGroup>().Order = 2;
  high.SetActive(false);
  EXPECT_THAT(Ui::ShapesAt({0, 5}), ElementsAre(&far, &later, &near));
  EXPECT_THAT(Ui::ShapesAt({0, 11}), IsEmpty());
}

}  // namespace
