// The map of all places, with answers as the server gives them.
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "game/features/map/AreaListPresenter.h"
#include "game/framework/MainPresenterMock.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

namespace {

/// Without pictures.
class Root final : public MainPresenterMock {
 public:
  Halvo::ContentLoader* ContentLoader() override { return nullptr; }
};

class MapTest : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    MainPresenterMock::Answer = [this](const std::shared_ptr<ServerRequestCommand>& command) {
      ++asked;
      if (answer.empty()) command->Fail(VeskClientException{.Key = "area.notFound"});
      else command->OnExecute(command->ReadReply(*Json::Parse(answer)));
    };
  }
  void TearDown() override { MainPresenterMock::Answer = {}; }

  void Open() {
    root.PipeScene({ProjectScene::AreaList(), "OpenAreaList"}, true);
    PlayUntil([] { return World::First<AreaListPresenter>() != nullptr; });
    Wait(1);
    view = World::First<AreaListView>();
  }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }
  static std::string Text(const char* name) { return World::Named(name)->Get<YRText>()->Text(); }
  /// The small places that are seen, in their order.
  static std::string Seen(const AreaListInteractiveContainer& line) {
    std::string names;
    for (auto* icon : line.Host().Below<AreaListMapIconView>(false)) {
      if (!icon->IsLargeIcon) names += icon->Host().Find("namePlate/nameText")->Get<YRText>()->Text();
    }
    return names;
  }

  Root& root = Node::Create("root").Add<Root>();
  Ref<AreaListView> view;
  int asked = 0;
  std::string answer = R"({"base":{"main":{"code":"hill","name":"おか\nのうえ","quest":{"step":2,"total":5}},"list":[
      {"code":"a","name":"A"},{"code":"b","name":"B"},{"code":"c","name":"C","isLocked":true,"conditions":[{"description":"Lv.9"}]},
      {"code":"d","name":"D"},{"code":"e","name":"E"}]},
    "event":{"list":[{"code":"x","name":"X"},{"code":"y","name":"Y","areaTerm":{"end":1594306800000}}]}})";
};

}  // namespace

TEST_F(MapTest, PlacesHangOnTheirLinesAndLeadThere) {
  Open();
  EXPECT_TRUE(view->IsOpen);
  EXPECT_EQ(Seen(view->AreaMap().Stories()), "ABC");
  EXPECT_EQ(Seen(view->AreaMap().Events()), "YX");
  EXPECT_TRUE(World::Named("nonEvent"));

  const auto places = view->AreaMap().Stories().Host().Below<AreaListMapIconView>(false);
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
  EXPECT_EQ(root.Entered, std::vector<std::string>{"a"});
  EXPECT_FALSE(view->IsOpen);
}

TEST_F(MapTest, DraggingBringsHiddenPlacesIntoView) {
  Open();
  auto& line = view->AreaMap().Stories();
  const auto drag = [&](Vec2 way) {
    const Vec2 from{300, Engine::Screen::Size().y - 40};
    line.OnBeginDrag({.Position = from});
    line.OnDrag({.Position = from + way});
  };
  drag({0, 400});
  EXPECT_EQ(Seen(line), "CDE") << "as far as the last one";
  drag({0, -2000});
  EXPECT_EQ(Seen(line), "ABC");
}

TEST_F(MapTest, EventsTellHowLongTheyStay) {
  Open();
  Press(view->AreaMap().Events().Host().Below<AreaListMapIconView>(false).front()->Button());
  EXPECT_EQ(Text("endDescriptionText"), "<color=#FF7C79>公開期間：2020/07/10まで</color>");
}

TEST_F(MapTest, ItAsksAgainOnlyForNews) {
  Open();
  Press(view->AreaMap().CloseButton());
  Press(view->AreaMap().CloseButton());
  Wait(1);
  Open();
  EXPECT_TRUE(view->IsOpen);
  EXPECT_EQ(asked, 1);
  root.PipeScene({ProjectScene::AreaList(), "SetDataUpdate"}, false);
  Press(view->AreaMap().CloseButton());
  Wait(1);
  EXPECT_FALSE(root.IsLoadedScene(ProjectScene::AreaList()));
  answer.clear();
  Open();
  EXPECT_FALSE(view->IsOpen);
  EXPECT_EQ(asked, 2);
  Open();
  EXPECT_EQ(asked, 3);
  MainPresenterMock::Answer = [this](auto&) { ++asked; };
  Open();
  World::Step(16);
  Wait(1);
  Open();
  EXPECT_EQ(asked, 5) << "although nobody has answered";
}
