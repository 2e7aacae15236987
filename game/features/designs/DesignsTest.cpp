// Tests the scene of garden designs, with answers in the server's format.
#include "engine/scene/Scenes.h"
#include "game/features/designs/AreaDesignPresenter.h"
#include "game/framework/MainPresenterMock.h"
#include "game/framework/UIMotionUtility.h"
#include "game/ui/toolkit/UITest.h"

using namespace Halvo;

namespace {

/// Provides a picture of the garden and answers the question about downloads.
struct Root final : MainPresenterMock {
  bool Replaces = false, WantsDownload = true;

  void PipeScene(PipeCommand command, bool force) override {
    if (std::string_view(command.MethodName) == "AskForDownload" && WantsDownload) {
      command.Args[1].As<Callback<void()>>()();
    }
    Replaces |= std::string_view(command.MethodName) == "ReplaceDesign";
    MainPresenterMock::PipeScene(std::move(command), force);
  }
  CallValue ReciprocateScene(const PipeCommand& command) override {
    if (std::string_view(command.MethodName) != "CaptureAreaDesign")
      return MainPresenterMock::ReciprocateScene(command);
    return Texture::From(Picture(341, 128));
  }
};

class DesignsTest : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    auto avatar = std::make_shared<AvatarData>();
    avatar->Code = "player";
    root.Model.SetUserAvatarData(avatar, true);
    SetGems(200);
    UIMotionUtility::SetMainPresenter(root);
    MainPresenterMock::Answer = [this](const std::shared_ptr<ServerRequestCommand>& command) {
      const std::string name(command->CommandName());
      sent += name + command->Args() + "\n";
      const auto answer = answers.find(name);
      if (answer == answers.end()) return command->Fail(VeskClientException{.Key = "design.notExist"});
      command->OnExecute(command->ReadReply(*Json::Parse(answer->second)));
    };
  }
  void TearDown() override { MainPresenterMock::Answer = {}; }

  void SetGems(int count) {
    auto status = std::make_shared<UserStatusData>();
    status->TesselCoin->Balance = count;
    root.Model.SetUserStatusData(status);
  }
  /// Opens the scene and waits until it is shown.
  void Open() {
    root.PipeScene({ProjectScene::AreaDesign(), "OpenAreaDesign"}, true);
    RunUntil([] { return World::FindComponent<AreaDesignPresenter>() != nullptr; });
    Wait(1);
    view = World::FindComponent<AreaDesignView>();
  }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }
  static YRBaseButton& Button(const char* name) { return *World::FindNode(name)->Get<YRBaseButton>(); }
  static std::string Text(const char* name) { return World::FindNode(name)->Get<YRText>()->Text(); }
  /// Returns the entries of the column from top to bottom.
  static std::vector<AreaDesignListButton*> Entries() {
    auto entries =
        World::FindComponent<AreaDesignView>()->AreaDesignListView().Host().FindAllInSubtree<AreaDesignListButton>(
            false);
    return entries;
  }
  bool HasSent(const char* what) { return sent.find(what) != sent.npos; }

  Root& root = Node::Create("root").Add<Root>();
  WeakRef<AreaDesignView> view;
  std::string sent;
  std::map<std::string, std::string> answers{
      {"design.list", R"({"type":"user","page":1,"maxpage":2,"total":7,"notification":{"official":true},"list":[
        {"code":"a","storageCode":"design:1","title":"はるの にわ"},
        {"code":"b","storageCode":"design:2","isClear":true},
        {"code":"c","storageCode":"design:3","isClear":true,"isLocked":true,"tesselCoin":300}]})"},
      {"design.preview", R"({"items":{"replace":{"foundation":{"list":[{"code":"f","name":"しば","need":1,"stock":1}]}},
        "place":{"furniture":{"list":[{"code":"furniture_a","name":"ベンチ","need":5,"stock":2}]}}},
        "notice":{"removeSoil":true,"isMissingFurniture":true}})"},
      {"design.save", R"({"success":true})"},
      {"design.remove", R"({"success":true})"}};
};

}  // namespace

TEST_F(DesignsTest, ShowsFirstDesignWithItsActions) {
  Open();
  EXPECT_EQ(Entries().size(), 3u);
  EXPECT_EQ(Text("areaTitle"), "はるの にわ");
  EXPECT_TRUE(Entries()[0]->IsOutlined());
  EXPECT_TRUE(Button("decideButton").Enabled() && Button("removeButton").IsActive());
  EXPECT_TRUE(Button("readMoreButton").IsActive());

  Press(Button("itemListButton"));
  Press(Button("itemListButton"));
  Wait(0.5);
  EXPECT_EQ(sent.find("design.preview"), sent.rfind("design.preview")) << "the preview is cached";
  EXPECT_EQ(view->AreaDesignItemListView().Host().FindAllInSubtree<AreaDesignItemThumbnail>(false).size(), 2u);
  Press(Button("closeButton"));
  Wait(0.5);
  EXPECT_FALSE(view->AreaDesignItemListView().IsActive());
}

TEST_F(DesignsTest, SavesIntoFreeSlotAndRemoves) {
  Open();
  Press(*Entries()[1]);
  EXPECT_TRUE(view->AreaDesignPopup().IsActive());
  Press(Button("okButton"));
  RunUntil([&] { return HasSent("design.save"); });
  EXPECT_TRUE(HasSent("\"storageCode\":\"design:2\"") && HasSent("\"image\":\"iVBOR"))
      << "the command contains the picture";
  EXPECT_EQ(view->AreaDesignPopup().Host().Find("title")->Get<YRText>()->Text(), "お庭を保存しました");
  EXPECT_TRUE(World::FindNode("okButton")->Get<YRThickButton>()->IsDismissButton) << "the back key may press it";
  Press(Button("okButton"));
  EXPECT_FALSE(view->AreaDesignPopup().IsActive());

  Press(*Entries()[0]);
  Press(Button("removeButton"));
  Press(*view->AreaDesignPopup().Host().Find("cancelButton")->Get<YRBaseButton>());
  EXPECT_FALSE(HasSent("design.remove"));
  Press(Button("removeButton"));
  Press(Button("okButton"));
  EXPECT_TRUE(HasSent("design.remove{\"storageCode\":\"design:1\""));
}

TEST_F(DesignsTest, SavedGardenIsSelectable) {
  const std::string freeSlot =
      R"({"type":"user","page":1,"maxpage":1,"list":[{"code":"a","storageCode":"a","isClear":true}]})";
  answers["design.list"] = freeSlot;
  Open();
  for (const char* const title : {"はる", "なつ"}) {
    EXPECT_FALSE(World::FindNode("decideButton")) << "no garden is saved yet";
    sent.clear();
    Press(*Entries()[0]);
    answers["design.list"] = R"({"type":"user","page":1,"maxpage":1,"list":[{"code":"a","storageCode":"a","title":")" +
                             std::string(title) + R"("}]})";
    Press(Button("okButton"));
    RunUntil([&] { return HasSent("design.save"); });
    Press(Button("okButton"));
    ASSERT_TRUE(World::FindNode("decideButton"));
    EXPECT_EQ(Text("areaTitle"), title);
    Press(Button("itemListButton"));
    Wait(0.5);
    EXPECT_TRUE(HasSent("design.preview")) << "the cached preview was about the former garden";
    Press(Button("closeButton"));
    Press(Button("removeButton"));
    answers["design.list"] = freeSlot;
    Press(Button("okButton"));
    Press(Button("okButton"));
  }
}

TEST_F(DesignsTest, ChangingTabsCancelsRequestedQuestion) {
  Open();
  const auto answer = MainPresenterMock::Answer;
  std::shared_ptr<ServerRequestCommand> late;
  MainPresenterMock::Answer = [&](const std::shared_ptr<ServerRequestCommand>& command) { late = command; };
  Press(Button("decideButton"));
  MainPresenterMock::Answer = answer;
  Tap(*view->AreaDesignTabView().BluePrintTab);
  answer(late);
  RunFrames(2);
  EXPECT_FALSE(view->AreaDesignPopup().IsActive());
}

TEST_F(DesignsTest, LockedSlotsCostGems) {
  Open();
  const auto& panel = view->AreaDesignAddSlotView();
  Press(*Entries()[2]);
  EXPECT_TRUE(panel.IsActive() && panel.GemPurchaseButton->IsActive() && !panel.SubmitButton->IsActive());
  SetGems(300);
  EXPECT_TRUE(!panel.GemPurchaseButton->IsActive() && panel.SubmitButton->IsActive());
  Press(*panel.SubmitButton);  // no answer is set, so the mock server refuses
  EXPECT_TRUE(panel.IsActive());
  Wait(0.5);
  Tap(*panel.CancelButton);  // can be tapped, since it is in front of the dimmed area
  EXPECT_FALSE(panel.IsActive());
}

TEST_F(DesignsTest, ApplyingDesignWarnsSavesAndCloses) {
  Open();
  auto& popup = view->AreaDesignPopup();
  Press(Button("decideButton"));
  EXPECT_EQ(Text("attention"),
            "\n\n※不足しているアイテムがあるため、\n所持アイテムのみを反映します。\n\n"
            "※畑の数が多いため、\n超過分は倉庫に戻ります。");
  Press(Button("okButton"));
  EXPECT_TRUE(popup.Host().Find("backButton")->Active());
  Press(*popup.Host().Find("backButton")->Get<YRBaseButton>());
  EXPECT_NE(Text("attention").find("畑"), std::string::npos);
  Press(Button("okButton"));
  root.WantsDownload = false;
  Press(*popup.Host().Find("cancelButton")->Get<YRBaseButton>());
  Wait(1);
  EXPECT_TRUE(view->IsActive && !root.Replaces) << "declining the download keeps the scene open";
  root.WantsDownload = true;
  for (const char* const button : {"decideButton", "okButton"}) Press(Button(button));
  Press(*popup.Host().Find("cancelButton")->Get<YRBaseButton>());
  EXPECT_FALSE(root.Replaces);
  Wait(1);
  EXPECT_TRUE(root.Replaces);
  EXPECT_FALSE(HasSent("design.save"));
  EXPECT_FALSE(root.IsLoadedScene(ProjectScene::AreaDesign()));
}

TEST_F(DesignsTest, ClosesIfListFails) {
  const auto open = [&] {
    sent.clear();
    root.PipeScene({ProjectScene::AreaDesign(), "OpenAreaDesign"}, true);
    RunUntil([&] { return HasSent("design.list"); });
  };
  answers.erase("design.list");
  open();
  Wait(1);
  EXPECT_FALSE(root.IsLoadedScene(ProjectScene::AreaDesign()));
}
