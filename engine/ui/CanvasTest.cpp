// Tests how canvases fit the screen, how they are sorted, and the Grid layout.
#include <gtest/gtest.h>

#include "engine/render/DrawList.h"
#include "engine/render/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Ui.h"

using namespace Engine;

TEST(Canvas, GrowsOnOneAxisToFillTheScreen) {
  Node& node = Node::Create("canvas");
  auto& canvas = node.Add<Canvas>();
  const struct {
    Vec2 screen, insets, size;
    float unit;
  } CASES[] = {
      {{1136, 640}, {}, {568, 320}, 4},
      {{1024, 768}, {}, {568, 426}, 1280 / 426.f},          // a tablet: the canvas grows in height
      {{2340, 1080}, {88, 21}, {738.8333f, 341}, 3.7537f},  // 19.5 : 9 with a notch: the canvas grows in width
      {{2340, 1080}, {}, {693.3333f, 320}, 4},
      {{640, 1136}, {}, {568, 1008.2f}, 1280 / 1008.2f},
  };
  for (auto& one : CASES) {
    Screen::SetSize(one.screen);
    canvas.SetReference(Vec2{568, 320} + one.insets);
    const Vec2 size = node.Rectangle().Size();
    EXPECT_NEAR(size.x, one.size.x, 0.01) << one.screen.x;
    EXPECT_NEAR(size.y, one.size.y, 0.01) << one.screen.x;
    EXPECT_NEAR(node.Scale().y, one.unit, 0.001) << one.screen.x;
    const Vec2 corner = Ui::FromScreen(node, one.screen);  // relative to the canvas's centre
    EXPECT_NEAR(corner.x, size.x / 2, 0.01);
    EXPECT_NEAR(corner.y, size.y / 2, 0.01);
  }
  node.SetActive(false);
  Screen::SetSize({1136, 640});
  World::Step(0.03);
  EXPECT_EQ(node.Scale(), (Vec2{4, 4}));  // updated by itself, even while the node is inactive
  node.SetActive(true);

  Node& inner = Node::Create("inner", &node);
  inner.Rectangle().SetSizeDelta({100, 50});
  inner.Add<Canvas>();
  EXPECT_EQ(inner.Rectangle().Size(), (Vec2{100, 50}));
  EXPECT_EQ(inner.Scale(), (Vec2{1, 1}));
  node.Destroy();
  World::Step(0.03);
}

static std::string painted;

class Card final : public Graphic {
 public:
  void Paint(Painter&, const Brush&) override { painted += Host().Name; }
};

TEST(Canvas, PaintsOnlyTheRequestedSubtree) {
  Node& canvas = Node::Create("canvas");
  canvas.Add<Canvas>();
  Node& eye = Node::Create("eye", &canvas);
  const auto& camera = eye.Add<Camera>();
  std::vector<Node*> cards;
  for (const char* name : {"a", "b", "c"}) {
    cards.push_back(&Node::Create(name, &canvas));
    cards.back()->Add<Card>();
  }
  const auto paint = [&](const Node* only) {
    painted.clear();
    Painter painter;
    DrawList::Paint(camera, only, Screen::Size(), painter);
    return painted;
  };
  EXPECT_EQ(paint(nullptr), "abc");
  EXPECT_EQ(paint(cards[1]), "b");
  EXPECT_EQ(paint(&eye), "");
  canvas.Destroy();
  World::Step(0.03);
}

TEST(Grid, FillsRowsFromTheTopLeft) {
  Node& node = Node::Create("grid");
  node.Rectangle().SetSizeDelta({100, 100});
  auto& grid = node.Add<Grid>();
  grid.CellSize = {40, 20};
  grid.Spacing = {10, 5};
  grid.Padding = {3, 2, 0, 8};
  std::vector<Node*> cells;
  for (const char* name : {"a", "b", "c", "d"}) cells.push_back(&Node::Create(name, &node));
  cells[1]->SetActive(false);
  World::Step(0.03);
  EXPECT_EQ(cells[0]->Rectangle().Position(), (Vec2{8, -3}));
  EXPECT_EQ(cells[2]->Rectangle().Position(), (Vec2{58, -3}));  // 40 + 10 + 40 just fits into the width
  EXPECT_EQ(cells[3]->Rectangle().Position(), (Vec2{8, -28}));
  EXPECT_EQ(cells[3]->Rectangle().Size(), (Vec2{40, 20}));
  grid.Columns = 1;
  grid.Arrange();
  EXPECT_EQ(cells[3]->Rectangle().Position(), (Vec2{8, -53}));
  node.Destroy();
  World::Step(0.03);
}
