// Tests the map, with answers in the server's format.
#include "engine/render/Window.h"
#include "game/features/map/AreaListPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;

namespace {

class MapTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    Answers["area.map"] = R"({"base":{"main":{"code":"hill","name":"おか\nのうえ","quest":{"step":2,"total":5}},"list":[
      {"code":"a","name":"A"},{"code":"b","name":"B"},{"code":"c","name":"C","isLocked":true,"conditions":[{"description":"Lv.9"}]},
      {"code":"d","name":"D"},{"code":"e","name":"E"}]},
    "event":{"list":[{"code":"x","name":"X"},{"code":"y","name":"Y","areaTerm":{"end":1594306800000}}]}})";
  }
  void Open() {
    OpenBehindLoading("AreaList", "OpenAreaList");
    view = World::FindComponent<AreaListView>();
  }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }
  static std::string Text(const char* name) { return World::FindNode(name)->Get<YRText>()->Text(); }
  /// Returns the names of the visible small icons, in their order.
  static std::string VisibleNames(const AreaListInteractiveContainer& line) {
    std::string names;
    for (auto* icon : line.Host().FindAllInSubtree<AreaListMapIconView>(false)) {
      if (!icon->IsLargeIcon) names += icon->Host().Find("namePlate/nameText")->Get<YRText>()->Text();
    }
    return names;
  }

  WeakRef<AreaListView> view;
};

}  // namespace

TEST_F(MapTest, ShowsAreasAndTravelsThere) {
  Open();
  EXPECT_TRUE(view->IsOpen);
  EXPECT_EQ(VisibleNames(view->AreaMap().Stories()), "ABC");
  EXPECT_EQ(VisibleNames(view->AreaMap().Events()), "YX");
  EXPECT_TRUE(World::FindNode("nonEvent"));

  const auto places = view->AreaMap().Stories().Host().FindAllInSubtree<AreaListMapIconView>(false);
  Press(places.front()->Button());
  EXPECT_EQ(Text("areaTitleText") + Text("questNumberText"), "おかのうえ2/5");
  EXPECT_TRUE(view->Popup().SubmitButton().Enabled());
  Press(view->Popup().CancelButton());
  EXPECT_FALSE(view->Popup().IsActive());

  Press(places.back()->Button());
  EXPECT_FALSE(view->Popup().SubmitButton().Enabled());
  EXPECT_EQ(Text("areaLockText"), "解放条件：Lv.9");

  Press(places[1]->Button());
  Press(view->Popup().SubmitButton());
  Press(view->Popup().SubmitButton());
  Wait(1);
  EXPECT_EQ(Main->Entered, std::vector<std::string>{"a"});
  EXPECT_FALSE(view->IsOpen || view->Popup().IsActive() || view->LockLayer().IsActive());
}

TEST_F(MapTest, OutdatedDataDoesNotStopTravel) {
  Open();
  Press(view->AreaMap().Stories().Host().FindAllInSubtree<AreaListMapIconView>(false)[1]->Button());
  Press(view->Popup().SubmitButton());
  Wait(0.3);
  Call("SetDataUpdate");
  Wait(1);
  EXPECT_EQ(Main->Entered, std::vector<std::string>{"a"});
  EXPECT_FALSE(view) << "the next opening has to load new data";
}

TEST_F(MapTest, DraggingScrollsIcons) {
  Open();
  auto& line = view->AreaMap().Stories();
  const auto drag = [&](Vec2 offset) {
    const Vec2 from{300, Engine::Screen::Size().y - 40};
    line.OnBeginDrag({.Position = from});
    line.OnDrag({.Position = from + offset});
  };
  drag({0, 400});
  EXPECT_EQ(VisibleNames(line), "CDE") << "stops at the last icon";
  drag({0, -2000});
  EXPECT_EQ(VisibleNames(line), "ABC");
}

TEST_F(MapTest, EventAreaShowsItsEnd) {
  Open();
  Press(view->AreaMap().Events().Host().FindAllInSubtree<AreaListMapIconView>(false).front()->Button());
  EXPECT_EQ(Text("endDescriptionText"), "<color=#FF7C79>公開期間：2020/07/10まで</color>");
}

TEST_F(MapTest, ReopeningUpdatesIconsInPlace) {
  Open();
  Press(view->AreaMap().CloseButton());
  Press(view->AreaMap().CloseButton());
  Wait(1);
  auto& line = view->AreaMap().Stories();
  const auto icons = line.Host().FindAllInSubtree<AreaListMapIconView>(false);
  const auto isLocked = [&] { return icons.back()->Host().Find("lockIcon")->Active(); };
  EXPECT_TRUE(isLocked());
  const std::string before =
      std::exchange(Answers["area.map"], Strings::Replace(Answers["area.map"], R"("isLocked":true,)", ""));
  Open();
  EXPECT_TRUE(view->IsOpen);
  EXPECT_EQ(Sent.size(), 2u);
  EXPECT_FALSE(isLocked());
  EXPECT_EQ(line.Host().FindAllInSubtree<AreaListMapIconView>(false), icons);
  EXPECT_EQ(VisibleNames(line), "ABC");
}

TEST_F(MapTest, OutdatedDataClosesTheScene) {
  Open();
  Call("SetDataUpdate");
  Press(view->AreaMap().CloseButton());
  Wait(1);
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::AreaList()));
  Answers["area.map"] = "{}";
  Open();
  EXPECT_FALSE(view->IsOpen) << "without areas there is nothing to show";
}

TEST_F(MapTest, EveryWaitEnds) {
  Answers.clear();
  CheckAllOutcomes({{"area.map", [&] { Open(); }}});
}
