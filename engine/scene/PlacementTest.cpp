// Tests of positions, rotations and rectangles.
#include <gtest/gtest.h>

#include "engine/scene/World.h"

using namespace Engine;

static void ExpectAt(const Node& node, Vec3 place) {
  const Vec3 at = node.WorldPosition();
  EXPECT_TRUE(std::abs(at.x - place.x) < 1e-3f && std::abs(at.y - place.y) < 1e-3f && std::abs(at.z - place.z) < 1e-3f)
      << node.Name << " lies at " << at.x << ", " << at.y << ", " << at.z;
}

TEST(Placement, FollowsTheTree) {
  auto& cart = Node::Create("cart");
  auto& wheel = Node::Create("wheel", &cart);
  wheel.SetPosition({10, 0, 1});
  ExpectAt(wheel, {10, 0, 1});
  cart.SetPosition({5, 5, 2});
  cart.SetRotation(-270);
  cart.SetScale({2, 1});
  ExpectAt(wheel, {5, 25, 3});
  EXPECT_EQ(cart.Rotation(), 90);
  EXPECT_EQ(wheel.WorldRotation(), 90);

  wheel.SetWorldPosition({5, 7, 0});
  EXPECT_TRUE(ApproxEqual(wheel.Position(), {1, 0, -2}));
  auto& shed = Node::Create("shed");
  shed.SetPosition({100, 0});
  wheel.SetParent(&shed);  // the node keeps its local position
  ExpectAt(wheel, {101, 0, -2});
  cart.SetParent(&shed, true);  // the node keeps its world position
  ExpectAt(cart, {5, 5, 2});
  EXPECT_EQ(cart.WorldRotation(), 90);

  shed.SetScale({-1, 1});  // a mirrored parent reverses rotation
  EXPECT_EQ(cart.WorldRotation(), 270);
  cart.SetWorldRotation(10);
  EXPECT_NEAR(cart.WorldRotation(), 10, 1e-3);
  cart.SetRotation(-1e-9f);
  EXPECT_LT(cart.Rotation(), 360);
  shed.Destroy();
  World::Step(0.03);
}

TEST(Placement, TreeIndicesFollowTheTree) {
  auto& row = Node::Create("row");
  auto& left = Node::Create("left", &row);
  auto& right = Node::Create("right", &row);
  auto& leaf = Node::Create("leaf", &left);
  EXPECT_EQ(left.TreeIndex(), row.TreeIndex() + 1);
  EXPECT_EQ(row.LastTreeIndex(), right.TreeIndex());
  EXPECT_LT(leaf.TreeIndex(), right.TreeIndex());
  left.ToFront();
  EXPECT_GT(left.TreeIndex(), right.TreeIndex());
  EXPECT_EQ(row.LastTreeIndex(), leaf.TreeIndex());
  row.Destroy();
  World::Step(0.03);
}

TEST(Placement, RectanglesGrowWithTheirParent) {
  auto& screen = Node::Create("screen");
  screen.Rectangle().SetSize({568, 320});
  auto& panel = Node::Create("panel", &screen);
  AnchoredRect& rect = panel.Rectangle();
  EXPECT_EQ(rect.Size(), (Vec2{100, 100}));
  ExpectAt(panel, {0, 0, 0});  // keeps the node's position

  rect.SetPosition({12, -8});  // relative to the top left corner; y points up
  ExpectAt(panel, {12, -8, 0});
  rect.SetAnchors({0, 0}, {1, 1});
  rect.SetOffsets({8, 8}, {-8, -8});
  EXPECT_EQ(rect.Size(), (Vec2{552, 304}));
  ExpectAt(panel, {8, -8, 0});
  EXPECT_EQ(rect.Area(), (Box{0, -304, 552, 304}));

  auto& corner = Node::Create("corner", &panel);
  corner.Rectangle().SetAnchor({1, 0});
  corner.Rectangle().SetPivot({1, 0});
  corner.Rectangle().SetPosition({});
  ExpectAt(corner, {560, -312, 0});
  screen.Rectangle().SetWidth(600);  // takes effect at once
  ExpectAt(corner, {592, -312, 0});
  corner.SetPosition({0, 0, 3});  // relative to the parent's pivot
  EXPECT_EQ(corner.Rectangle().Position(), (Vec2{-584, 304}));
  ExpectAt(corner, {8, -8, 3});

  auto& copy = panel.Clone(&screen);
  EXPECT_EQ(copy.Rectangle().Size(), rect.Size());
  ExpectAt(*copy.Find("corner"), {8, -8, 3});
  screen.Destroy();
  World::Step(0.03);
}
