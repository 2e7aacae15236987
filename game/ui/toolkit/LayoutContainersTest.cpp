// Tests of rows, columns and grids.
#include <fmt/format.h>

#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

namespace {

class LayoutContainersTest : public ControlTest {};

std::string Places(std::initializer_list<const BaseUIComponent*> items) {
  std::string all;
  for (auto* item : items) all += fmt::format("{:g},{:g} ", item->X() + 0, item->Y() + 0);
  return all;
}

}  // namespace

TEST_F(LayoutContainersTest, RowsAndColumnsFitTheirContent) {
  auto& column = Put(Factory().CreateVerticalLayout(YRAlignment::Left, false, false));
  column.SetPadding({.Left = 5, .Right = 5, .Top = 5, .Bottom = 5, .Paddings = {4}});
  BaseUIComponent &a = Piece(100, 20), &b = Piece(80, 30), &c = Piece(120, 10);
  column.Add(a);
  column.AddCenter(b);
  column.AddRight(c);
  EXPECT_EQ(column.Height(), 0);
  column.Refresh();
  EXPECT_EQ(column.UIRect().Size(), (Vec2{130, 78}));
  EXPECT_EQ(Places({&a, &b, &c}), "5,-5 25,-29 5,-63 ");
  b.Host().Destroy();
  column.Refresh();
  EXPECT_EQ(column.Height(), 44) << "destroyed children leave no gap";

  auto& row = Put(Factory().CreateHorizontalLayout(YRAlignment::Middle, true, true));
  row.SetPadding({.Left = 2.6f, .Right = 2.6f, .Paddings = {4}, .Repeat = YRLayoutPadding::RepeatType::None});
  BaseUIComponent &d = Piece(50, 20), &e = Piece(30, 40), &f = Piece(20, 20);
  row.Add(d);
  row.Add(e);
  row.Add(f);
  EXPECT_EQ(row.UIRect().Size(), (Vec2{109, 40}));
  EXPECT_GT(d.X(), e.X()) << "the row begins at the right";
  EXPECT_EQ(row.GetItem(3), nullptr);
}

TEST_F(LayoutContainersTest, GridsFitTheirCells) {
  struct Case {
    int children;
    Vec2 size;
  };
  for (const auto& [children, size] : {Case{6, {200, 100}}, Case{3, {150, 50}}}) {
    auto& grid = Put(Factory().CreateGridLayout(4, 50, 50));
    for (int i = 0; i < children; ++i) grid.Add(Piece(50, 50));
    grid.Refresh();
    EXPECT_EQ(grid.UIRect().Size(), size);
  }
  for (const auto& [children, size] : {Case{7, {280, 140}}, Case{0, {70, 70}}}) {
    auto padding = std::make_shared<Margins>(Margins{5, 5, 5, 5});
    auto& cells = Put(Factory().CreateAutoLayoutContainer({60, 60}, padding, {10, 10}, 300));
    for (int i = 0; i < children; ++i) cells.AddChild(Piece(60, 60));
    cells.Refresh();
    EXPECT_EQ(cells.UIRect().Size(), size);
    cells.UpdateMaxWidth(1);
    EXPECT_EQ(cells.ColumnNum(), 1) << "there is always one column";
  }
}

TEST_F(LayoutContainersTest, AnchorLayoutsHaveNinePositions) {
  auto& layout = Put(Node::Create("places").Add<YRAnchorLayout>());
  auto style = std::make_shared<AnchorLayoutStyle>();
  style->Width = 100;
  style->Height = 60;
  style->TopRightDirectionAlign = YRDirectionAlignment::Vertical;
  layout.Initialize(style);
  BaseUIComponent &a = Piece(10, 10), &b = Piece(10, 10), &c = Piece(10, 10), &d = Piece(10, 10);
  layout.AddMiddleLeft(a);
  layout.AddMiddleLeft(a);
  layout.AddTopRight(b);
  layout.AddTopRight(c);
  layout.AddBottomCenter(d);
  EXPECT_EQ(a.Y(), 0) << "positions change only in Refresh()";
  layout.Refresh();
  EXPECT_EQ(Places({&a, &b, &c, &d}), "0,-25 90,0 90,-10 45,-50 ");
}
