// Tests of lists and pages that are scrolled or swiped.
#include <fmt/format.h>

#include "game/ui/toolkit/UITest.h"
#include "game/ui/toolkit/VeskPageViewControllerBehaviour.h"
#include "game/ui/toolkit/YRFixedItemHScrollView.h"
#include "game/ui/toolkit/YRHSwipeView.h"
#include "game/ui/toolkit/YRLoopSlideController.h"
#include "game/ui/toolkit/YRPageViewController.h"
#include "game/ui/toolkit/YRSlideController.h"

using namespace Halvo;

namespace {

class ListsTest : public ControlTest {
 protected:
  /// Creates a component from the text of a layout file.
  template <class T> T& Build(std::string layout) {
    Files::Write(Folder + "/layouts/one.xml", layout);
    Resources::AddFolder(Folder);
    return FromLayout<T>("one");
  }
};

struct Entry final : Record {
  explicit Entry(std::string code) : Code(std::move(code)) {}
  std::string Code;
};

class View final : public BaseUIComponent, public IYRFixedContentScrollItem {
 public:
  BaseUIComponent& Element() override { return *this; }
  void UpdateData(const DataRef& data) override { _entry = std::static_pointer_cast<Entry>(data); }
  std::string Code() const override { return _entry ? _entry->Code : "-"; }
  bool IsUpdated() const override { return _entry != nullptr; }

 private:
  std::shared_ptr<Entry> _entry;
};

YRFixedItemHScrollView::Data Entries(int from, int count) {
  YRFixedItemHScrollView::Data entries;
  for (int i = from; i < from + count; ++i) entries.push_back(std::make_shared<Entry>(std::to_string(i)));
  return entries;
}

}  // namespace

TEST_F(ListsTest, LongListsReuseViewsAndRequestPages) {
  constexpr int VIEWS = 5, TOTAL = 40, PAGES = 8;
  auto& list = FromLayout<YRFixedItemHScrollView>("ui/FixedItemScroll");
  list.Initialize(60, 20);
  std::vector<int> requested;
  list.RequestNextPageHandler = [&](int page) { requested.push_back(page); };
  list.Reset();
  const auto first = Entries(0, VIEWS);
  std::vector<YRFixedItemHScrollView::Item> views;
  for (int i = 0; i < VIEWS; ++i) {
    auto& view = Node::Create("view", &list.ScrollContainer().Host()).Add<View>();
    view.SetSize(18, 20);
    view.UpdateData(first[size_t(i)]);
    views.push_back(WeakRef<IYRFixedContentScrollItem>(view));
  }
  list.SetContent(views, 2, TOTAL, PAGES, first);
  const auto shown = [&] {
    std::string all;
    for (auto& code : list.GetCodeList()) all += code + " ";
    return all;
  };
  const auto scrollTo = [&](int slot) {
    list.Scroll().SetScrollPosition({float(slot) * 20.1f / (list.Scroll().ViewportWidth() - 60), 1});
  };

  scrollTo(1);
  EXPECT_EQ(shown(), "1 2 3 4 - ");
  EXPECT_EQ(requested, (std::vector{2}));
  list.UpdateDataList(Entries(5, 5));
  list.RetryUpdateData();
  EXPECT_EQ(shown(), "1 2 3 4 5 ");
  scrollTo(3);
  scrollTo(2);
  EXPECT_EQ(shown(), "2 3 4 5 6 ");
  EXPECT_EQ(list.List.front()->Element().X(), 40);

  scrollTo(22);
  EXPECT_EQ(shown(), "- - - - - ");
  for (int page = 3; page <= PAGES; ++page) {
    ASSERT_EQ(requested.back(), page) << "until the position is loaded";
    if (page == 7) break;
    list.UpdateDataList(Entries(5 * (page - 1), 5));
    if (page == 6) break;
  }
  list.RetryUpdateData();
  EXPECT_EQ(shown(), "22 23 24 25 26 ");
  scrollTo(400);
  EXPECT_EQ(list.CurrentIndex(), TOTAL - VIEWS);

  constexpr float BESIDE_THE_NOTCH = 15;
  list.SetContent(list.List, 2, TOTAL, 1, first, BESIDE_THE_NOTCH);
  RunFrames(1);
  scrollTo(1);
  EXPECT_EQ(list.CurrentIndex(), 0) << "most of the first item is still visible";
  scrollTo(2);
  EXPECT_EQ(list.CurrentIndex(), 1);
}

TEST_F(ListsTest, PagedGridsGrowToTheRightAndPrefetchPages) {
  std::string requested;
  auto& grid =
      Put(Factory().CreateYRScrollPageViewController(100, 60, 2, 3, {30, 16}, Margins{2, 2, 2, 2}, {4, 4},
                                                     [&](int page) { requested += std::to_string(page) + " "; }));
  const auto add = [&](int count) {
    std::string places;
    for (int i = 0; i < count; ++i) {
      auto& item = Piece(30, 16);
      grid.AddItem(item);
      places += fmt::format("{:g},{:g} ", item.X(), item.Y());
    }
    grid.UpdateMaxPage(3);
    grid.Refresh(false);
    return places;
  };
  EXPECT_EQ(add(4), "2,-2 2,-22 2,-42 36,-2 ");
  EXPECT_EQ(grid.LoadedPage, 1);
  add(8);
  EXPECT_EQ(grid.LoadedPage, 2);
  for (const float x : {0.1f, 0.5f, 1.f, 0.9f}) grid.Scroll().SetScrollPosition({x, 1});
  EXPECT_EQ(requested, "1 2 ") << "the third page is requested at the second";
  add(12);
  for (const float x : {1.f, 0.9f}) grid.Scroll().SetScrollPosition({x, 1});
  EXPECT_EQ(requested, "1 2 3 ");
  grid.Reset();
  Wait(0.3);
  EXPECT_EQ(requested, "1 2 3 ");
  EXPECT_EQ(grid.LoadedPage, 0);
}

TEST_F(ListsTest, PagesOfCellsTurnWhenSwiped) {
  std::string events;
  auto& pages = Put(Node::Create("pages").Add<YRPageViewController>());
  const auto fill = [&](FlickPages::Page page, int number) {
    pages.ViewSetup(2, page);
    pages.GetContainer(page).CellList[0]->Host().Name = std::to_string(number);
  };
  const auto seen = [&] { return pages.GetContainer(FlickPages::Current).CellList[0]->Host().Name; };
  pages.Initialize(
      200, 100,
      [&] {
        events += "next ";
        fill(FlickPages::Next, pages.CurrentPage() + 1);
      },
      [&] {
        events += "back ";
        fill(FlickPages::Prev, pages.CurrentPage() - 1);
      });
  pages.InitCell([](VeskAutoLayoutContainerBehaviour& grid) { grid.AddChild(Piece(20, 20)); }, {3, 2}, {20, 20},
                 {4, 4});
  EXPECT_EQ(pages.CellMax(), 6);
  pages.PageUpdate(3);
  fill(FlickPages::Current, 1);
  fill(FlickPages::Next, 2);

  Drag(pages, 80);
  Drag(pages, -38);
  EXPECT_EQ(pages.CurrentPage(), 1) << "there is no previous page, and the second drag is too short";
  Drag(pages, -42);
  pages.ShowNextPage();  // turns again before the first turn has ended
  Wait(0.2);
  EXPECT_EQ(std::to_string(pages.CurrentPage()) + seen() + " " + events, "33 next next ");
  pages.ShowNextPage();
  Drag(pages, 60);
  Wait(0.2);
  EXPECT_EQ(std::to_string(pages.CurrentPage()) + seen() + " " + events, "22 next next back ");
  EXPECT_EQ(pages.GetContainer(FlickPages::Current).CellParent->X(), 0);

  pages.PageUpdate(0, "からっぽ", 0xFF0000);
  EXPECT_FALSE(pages.GetContainer(FlickPages::Current).CellParent->IsActive());
}

/// The expected texts show the visible dots by their size, with the selected one in brackets.
TEST_F(ListsTest, DotsShowTheCurrentPage) {
  auto& room = Put(Piece(200, 50));
  auto& dots = Node::Create("dots").Add<PageDots>();
  dots.AddTo(room);
  const auto look = [&] {
    Wait(0.4);
    std::string all;
    for (const Node* dot : dots.Host().Children()) {
      const YRImage& image = *dot->Get<YRImage>();
      if (!dot->Active() || image.Color().a < 0.5f) continue;
      const std::string size = fmt::format("{:g}", image.Width());
      all += image.Color().Rgb() == 0x78DBAD ? "[" + size + "]" : size;
    }
    return all;
  };
  dots.SetPages(5);
  EXPECT_EQ(look(), "[6]6666");
  dots.Turn(1, 2, 0.1f);
  EXPECT_EQ(look(), "6[6]666");
  dots.SetPages(10);
  EXPECT_EQ(look(), "[6]6642");
  const auto turn = [&](int direction, int from, int to) {
    std::string all;
    for (int page = from; page != to + direction; page += direction) {
      dots.Turn(direction, page, 0.1f);
      all += look() + " ";
    }
    return all;
  };
  EXPECT_EQ(turn(1, 2, 10), "6[6]642 66[6]42 466[6]42 2466[6]42 2466[6]42 2466[6]42 2466[6]42 2466[6]4 2466[6] ");
  EXPECT_EQ(turn(-1, 9, 1), "246[6]6 24[6]66 24[6]664 24[6]6642 24[6]6642 24[6]6642 24[6]6642 4[6]6642 [6]6642 ");
}

TEST_F(ListsTest, CustomPagesAreSwappedAfterEachTurn) {
  auto& view = Put(Node::Create("pages").Add<VeskPageViewControllerBehaviour>());
  std::vector<BaseUIComponent*> sheets{&Piece(200, 90), &Piece(200, 90), &Piece(200, 90)};
  const auto fill = [&] {
    const size_t page = size_t(view.CurrentPage() - 1);
    view.SetContent(sheets[page], page > 0 ? sheets[page - 1] : nullptr, page < 2 ? sheets[page + 1] : nullptr);
  };
  view.Initialize(200, 100, fill, fill);
  view.SetMaxPage(3);
  fill();
  const auto seen = [&] {
    std::string all;
    for (const auto* sheet : sheets) {
      const Node* const holder = sheet->Host().Parent();
      const bool there = holder && sheet->Host().Active() && holder->Name == "CurrentPage";
      all += there ? "x" : ".";
    }
    return all;
  };
  Drag(view, -98);
  Wait(0.2);
  EXPECT_EQ(seen(), "x..");
  Drag(view, -102);
  Wait(0.2);
  EXPECT_EQ(seen(), ".x.");
  view.ShowPrevPage();
  Wait(0.2);
  EXPECT_EQ(seen(), "x..");
}

TEST_F(ListsTest, SwipesTurnPagesWithinTheList) {
  auto& swipe = Build<YRHSwipeView>(R"(<template size="200,60"><YRHSwipeView/><Image/>
    <node id="container"><BaseUIComponent/></node><node id="shelterContainer"><BaseUIComponent/></node></template>)");
  for (int i = 0; i < 3; ++i) swipe.PageList.push_back(Piece(200, 60));
  std::string events;
  swipe.OnStartNextPage = [&](int page) { events += fmt::format("to {} ", page); };
  swipe.OnNextPage = [&](int page) { events += fmt::format("at {} ", page); };
  swipe.ShowPage(0);
  Drag(swipe, 100);
  Drag(swipe, -38);
  Drag(swipe, -42);
  swipe.ShowNextPage();
  Wait(0.3);
  EXPECT_EQ(events, "to 1 at 1 to 2 at 2 ");
  swipe.ShowNextPage();
  swipe.Lock();
  Drag(swipe, 100);
  Wait(0.3);
  EXPECT_EQ(swipe.CurrentPage(), 2);
  EXPECT_EQ(swipe.PageList[2]->Host().Parent()->Name, "container");
  EXPECT_EQ(swipe.PageList[0]->Host().Parent()->Name, "shelterContainer");
  swipe.ShowPage(7);
  EXPECT_EQ(swipe.CurrentPage(), 2);
}

TEST_F(ListsTest, SlidesReuseTheirHolders) {
  auto& slides = Build<YRSlideController>(R"(<template size="568,60"><YRSlideController/><Image/>
    <node id="container"><BaseUIComponent/></node><node id="depotContainer" active="false"><BaseUIComponent/></node>
    <node id="slideItemContainer" active="false"><YRSlideItemContainer/></node></template>)");
  std::vector<WeakRef<YRSlideItem>> items;
  for (int i = 0; i < 7; ++i) items.push_back(Node::Create(std::to_string(i)).Add<YRSlideItem>());
  slides.Initialize(568, 60, false);
  slides.Setup(470, 60);
  slides.SetData(items);
  slides.Duration = 0.1f;
  const auto held = [&] {
    Wait(0.2);
    std::string all;
    for (auto& item : items) all += item->Host().ActiveInTree() ? item->Host().Name : "";
    return fmt::format("{} {:g}", all, slides.Host().Find("container")->Rectangle().Position().x);
  };
  EXPECT_EQ(held(), "01234 0");
  slides.Next();
  EXPECT_EQ(held(), "01234 -470");
  slides.Next();
  EXPECT_EQ(held(), "12345 -940");
  slides.Prev();
  EXPECT_EQ(held(), "01234 -470");
  for (int i = 0; i < 9; ++i) slides.Next();
  EXPECT_EQ(held(), "23456 -2820");
  EXPECT_TRUE(slides.IsAllReaded);
  for (int i = 0; i < 9; ++i) slides.Prev();
  EXPECT_EQ(held(), "01234 0");
  slides.OnTappedHandler = [&] { slides.Next(); };
  Drag(slides, -100);
  EXPECT_EQ(held(), "01234 -470") << "a swipe turns one page";
  slides.Prev();

  slides.IsAutoSlide = true;
  slides.WaitTime = 0.2f;
  bool ended = false;
  slides.OnComplete = [&] { ended = true; };
  slides.AutoDuration = 0.1f;
  slides.Next(true);
  Wait(3);
  EXPECT_TRUE(ended);
  EXPECT_EQ(slides.CurrentIndex(), 6);
}

TEST_F(ListsTest, SwipedRowsStopAtAnItem) {
  auto& loop = Build<YRLoopSlideController>(R"(<template size="200,60"><YRLoopSlideController/><Image/>
    <node id="container"><BaseUIComponent/><node id="contentContainer"><YRHorizontalLayout/></node></node></template>)");
  loop.SetItemList({Piece(185, 60), Piece(185, 60), Piece(185, 60)});
  loop.Initialize(200, 60, 200);
  loop.Duration = 0.1f;
  const auto at = [&](float pixels) {
    Drag(loop, pixels);
    Wait(0.2);
    return loop.Host().Find("container")->Rectangle().Position().x;
  };
  EXPECT_EQ(at(60), 0);
  EXPECT_EQ(at(-60), -200);
  EXPECT_EQ(at(-16), -200);
  EXPECT_FALSE(loop.IsAllReaded);
  EXPECT_EQ(at(-60), -400);
  EXPECT_EQ(at(-60), -400);
  EXPECT_TRUE(loop.IsAllReaded);
}
