// Tests of a grid that shows thousands of items in a few cells.
#include <gmock/gmock.h>

#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/VirtualGrid.h"

using namespace Halvo;

namespace {

struct Goods final : Record {
  explicit Goods(int number) : Code(std::to_string(number)) {}
  std::string Code;
};

class LongGrids : public ControlTest {
 protected:
  void SetUp() override {
    ControlTest::SetUp();
    scroll = &FromLayout<YRFixedItemHScrollView>("ui/FixedItemScroll");
    scroll->Initialize(400, 100);
    grid.Initialize(*scroll, "ui/WoodButton", {.Rows = 2, .Gap = {4, 4}});  // each column is 96 units wide
    grid.Fill = [](YRThickButton& cell, const auto& goods) { cell.SetText(goods->Code); };
    grid.OnTouch = [this](const auto& goods) { touched += goods->Code + " "; };
    grid.OnNearEnd = [this] { ++requestCount; };
  }
  void Give(int page, int count = 30, int total = 2000) {
    std::vector<std::shared_ptr<Goods>> goods;
    for (int i = 0; i < count; ++i) goods.push_back(std::make_shared<Goods>((page - 1) * 30 + i));
    grid.Add(goods, page, 30, total);
  }
  std::vector<YRThickButton*> Cells() const { return scroll->Host().FindAllInSubtree<YRThickButton>(false); }

  YRFixedItemHScrollView* scroll = nullptr;
  VirtualGrid<YRThickButton, Goods> grid;
  std::string touched;
  int requestCount = 0;
};

}  // namespace

TEST_F(LongGrids, HaveOnlyVisibleCells) {
  Give(1);
  EXPECT_TRUE(Cells().size() == 12 && requestCount == 0) << Cells().size();
  Tap(*grid.CellOf(grid.Things()[3]));
  EXPECT_EQ(touched, "3 ") << "the lower cell of the second column";

  scroll->Scroll().SetScrollPosition({0.01f, 1});  // scrolls by ten columns
  RunFrames(2);
  EXPECT_GT(requestCount, 0);
  Give(2);
  EXPECT_EQ(Cells().size(), 12u);
  Tap(*grid.CellOf(grid.Things()[23]));
  EXPECT_EQ(touched, "3 23 ");
}

TEST_F(LongGrids, KeepTheirPositionWhenPagesAreReloaded) {
  Give(1, 30, 60);
  Give(2, 30, 60);
  scroll->Scroll().SetScrollPosition({0.5f, 1});
  RunFrames(2);
  const int place = scroll->CurrentIndex();
  EXPECT_GT(place, 5);
  Give(1, 30, 59);  // one item has been sold
  Give(2, 29, 59);
  RunFrames(2);
  EXPECT_NEAR(scroll->CurrentIndex(), place, 1);
  grid.Clear();
  Give(1, 0, 0);
  EXPECT_TRUE(Cells().empty());
}

TEST_F(LongGrids, KeepTheirCellsWhenItemsAreAddedOrRemoved) {
  Give(1, 3, 3);
  const auto before = Cells();
  Give(1, 30, 30);
  EXPECT_EQ(Cells().size(), 12u);
  EXPECT_TRUE(std::ranges::equal(before, Cells() | std::views::take(before.size())));
  scroll->Scroll().SetScrollPosition({1, 1});
  RunFrames(2);
  Tap(*grid.CellOf(grid.Things()[29]));
  EXPECT_EQ(touched, "29 ");

  scroll->Scroll().SetScrollPosition({0, 1});
  RunFrames(2);
  const auto all = Cells();
  Give(1, 29, 29);
  EXPECT_EQ(Cells(), all);
  Give(1, 3, 3);
  EXPECT_TRUE(std::ranges::equal(Cells(), all | std::views::take(before.size())));
  Give(1, 30, 30);
  EXPECT_EQ(Cells().size(), 12u);
}

TEST_F(LongGrids, CancelTouchesWhenItemsMove) {
  Give(1, 4, 4);
  SendTouch(InputEvent::Press, *grid.CellOf(grid.Things()[0]));
  grid.Add({grid.Things()[1], grid.Things()[2], grid.Things()[3]}, 1, 30, 3);
  SendTouch(InputEvent::Release, *grid.CellOf(grid.Things()[0]));
  EXPECT_EQ(touched, "");
  Tap(*grid.CellOf(grid.Things()[0]));
  EXPECT_EQ(touched, "1 ");
}
