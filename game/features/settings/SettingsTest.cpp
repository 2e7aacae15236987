#include "game/core/services/LocalPreferences.h"
#include "game/core/services/UserSettings.h"
#include "game/features/settings/SettingPresenter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

class SettingsTest : public SceneTest {
 protected:
  void Open(SettingType page = SettingType::Top) {
    SceneTest::Open("Setting", "Open", page);
    view = World::FindComponent<SettingView>();
  }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }
  /// Answers a request and runs two frames, in which the page continues.
  void Reply(const char* command, const char* with) {
    Answer(command, with);
    RunFrames(2);
  }
  static std::string Title() { return World::FindNode("titleText")->Get<YRText>()->Text(); }

  WeakRef<SettingView> view;
};

}  // namespace

TEST_F(SettingsTest, AreShownInFrontOfAllOtherScenes) {
  auto& order = SceneCanvasManager::Instance();
  for (const char* behind : {"Main", "GlobalUI"}) order.ManageSortingOrder(behind);
  Open();
  EXPECT_GE(order.GetSortingOrder("Setting", 0), 2 * SceneCanvasManager::SceneOrderGap);
  for (const char* behind : {"Main", "GlobalUI"}) order.UnmanageSortingOrder(behind);
}

TEST_F(SettingsTest, TheBackButtonReturnsToTheParentPage) {
  Open(SettingType::ActOnSettlement);
  EXPECT_EQ(Title(), "資金決済法に基づく表記");
  view->OnClickBack();
  EXPECT_EQ(Title(), "サービス情報");
  view->OnClickBack();
  EXPECT_EQ(Title(), "オプション");
  EXPECT_TRUE(view->TopView().IsActive());
  Call("Open", SettingType::TermOfService);
  EXPECT_EQ(Title(), "オプション") << "it is open already";
  view->TopView().OnClickFaq();
  Wait(1);
  EXPECT_THAT(TakeCalls(), Contains("Faq.Open"));
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::Setting()));
}

TEST_F(SettingsTest, ARefusedChangeIsReverted) {
  Open();
  Answers["user.setting.get"] = R"({"land":1,"friendRequest":true})";
  view->TopView().OnClickGameSetting();
  RunFrames(2);
  auto& switches = view->GameSettingView();
  auto* const friends = World::FindNode("friendsAccept")->Get<GameSettingItem>();
  EXPECT_FALSE(friends->Switch().IsSelectedLeft);
  friends->Switch().OnChangedState();
  EXPECT_TRUE(friends->Switch().IsSelectedLeft);
  EXPECT_THAT(Sent, Contains(testing::HasSubstr(R"("land":1,"friendRequest":false)")));
  Reply("user.setting.save", "!internal");
  EXPECT_FALSE(friends->Switch().IsSelectedLeft);
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("CommonUI.ShowErrorToast")));
  EXPECT_TRUE(switches.IsActive());

  friends->Switch().OnChangedState();
  Answers.erase("user.setting.get");
  Reply("user.setting.save", "!disconnected");
  EXPECT_TRUE(friends->Switch().IsSelectedLeft) << "nobody knows";
  Answers["user.setting.get"] = R"({"land":1,"friendRequest":true})";
  Call("AskAnew");
  EXPECT_FALSE(friends->Switch().IsSelectedLeft);

  Answers.erase("user.setting.get");
  PendingCommands.clear();
  Call("AskAnew");
  friends->Switch().OnChangedState();
  Reply("user.setting.get", R"({"land":1,"friendRequest":true})");
  EXPECT_TRUE(friends->Switch().IsSelectedLeft) << "the answer is older than the choice";
}

TEST_F(SettingsTest, AFailedPasswordSaysWhy) {
  Open();
  const std::pair<NativePlatformManager::Error, const char*> CASES[]{
      {{.domain = "NSURLErrorDomain", .code = -1001, .message = "timeout"}, "発行できたか わかりません"},
      {{.domain = "QNBErrorDomain", .code = 500, .message = "server.diskFull"}, "サーバーの保存場所がいっぱい"},
      {{.domain = "QNBErrorDomain", .code = 400, .message = "api.invalidParameter"}, "機種変更IDの発行に失敗しました"},
  };
  for (auto& [error, text] : CASES) {
    view->Migration().OnErrorMigration(error);
    EXPECT_THAT(TakeCalls(), Contains(StartsWith("CommonUI.ShowErrorToast," + std::string(text))));
  }
}

TEST_F(SettingsTest, NotificationSwitchesWaitForTheServer) {
  Open();
  Answers["user.setting.message.get"] = R"({"allow":{"announce":true}})";
  view->TopView().OnClickNotificationSetting();
  RunFrames(2);
  const auto isOn = [](const char* name) {
    return !World::FindNode(name)->Get<GameSettingItem>()->Switch().IsSelectedLeft;
  };
  const auto tap = [](const char* name) { World::FindNode(name)->Get<GameSettingItem>()->Switch().OnChangedState(); };
  EXPECT_TRUE(isOn("announce"));
  tap("announce");
  tap("eventStart");
  EXPECT_TRUE(isOn("announce"));
  Reply("user.setting.message.saveStatus", R"({"success":true})");
  Reply("user.setting.message.saveStatus", R"({"success":false})");
  EXPECT_FALSE(isOn("announce"));
  EXPECT_FALSE(isOn("eventStart"));
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("CommonUI.ShowErrorToast,サーバーエラー")));

  const size_t sent = Sent.size();
  tap("staminaNight");
  EXPECT_TRUE(isOn("staminaNight") && LocalPreferences::EnableLocalNotificationStaminaNight.Get());
  EXPECT_EQ(Sent.size(), sent);

  tap("plantGrowth");
  World::FindComponent<SettingPresenter>()->Host().Destroy();
  RunFrames(2);
  Reply("user.setting.message.saveStatus", R"({"success":true})");
  EXPECT_TRUE(UserSettings::NotificationSetting->PlantGrowth) << "the phone goes by the choice";
}

TEST_F(SettingsTest, PlayersCanBeUnblocked) {
  constexpr const char* ONE = R"({"users":[{"code":"taro","name":"<size=99>太郎","zovivuriId":"z1"}]})";
  Open();
  const auto unblock = [&](const char* answer) {
    view->TopView().OnClickBlockList();
    Reply("user.block.list", ONE);
    EXPECT_EQ(Title(), "ブロックリスト");
    auto& row = *view->BlockListView().Host().FindAllInSubtree<BlockItemView>(false).front();
    Press(row.UnblockButton());
    EXPECT_TRUE(view->UnblockConfirmView().IsActive());
    for (BaseUIComponent* shown : std::initializer_list<BaseUIComponent*>{&row, &view->UnblockConfirmView()}) {
      EXPECT_EQ(shown->Host().Find("nameText")->Get<YRText>()->Text().find("<size"), std::string::npos);
    }
    Press(view->UnblockConfirmView().SubmitButton());
    EXPECT_FALSE(World::FindNode("emptyText"));
    Reply("user.block", answer);
  };
  unblock(R"({"block":false})");
  Reply("user.block.list", R"({"users":[]})");
  EXPECT_TRUE(World::FindNode("emptyText"));
  unblock("!disconnected");  // the server has unblocked the player, only the reply was lost
  Call("AskAnew");
  Reply("user.block.list", R"({"users":[]})");
  EXPECT_TRUE(World::FindNode("emptyText"));

  view->TopView().OnClickBlockList();
  Reply("user.block.list", ONE);
  Tap("unblockButton");
  Call("AskAnew");  // called while the confirmation is open
  Reply("user.block.list", ONE);
  Tap("backButton");
  EXPECT_EQ(Title(), "ブロックリスト") << "the page below the question can't be touched";
  Press(view->UnblockConfirmView().CancelButton());
  Tap("backButton");
  EXPECT_EQ(Title(), "オプション");
  EXPECT_THAT(Sent, Contains(StartsWith(R"(user.block:{"code":"taro","block":false)")));
}

TEST_F(SettingsTest, AGraphicsPresetChangesAllItsSettings) {
  using Local = LocalPreferences;
  Local::ConfortSetting.Set("standard");
  Open();
  view->TopView().OnSelectConfortRadio("standard");
  EXPECT_FALSE(view->ConfortSettingCompleteWindow().IsActive());
  view->TopView().OnSelectConfortRadio("energy_saving");
  EXPECT_TRUE(view->ConfortSettingCompleteWindow().IsActive());
  EXPECT_TRUE(Local::StopEffect.Get() && Local::HideOtherUser.Get() && Local::LowMemoryMode.Get());
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"Main.UpdateResolution,False", "Area.ChackSelfAreaAvatarStatus"}));
}

TEST_F(SettingsTest, ShowsWhenRunesExpire) {
  Open();
  view->ShowPage(SettingType::UserInformation);
  view->UserInformationView().UpdateData(*ReadResponse<UserInformationGetData>(*Json::Parse(
      R"({"zovivuriId":"z1","tesselCoin":{"balance":1234,"breakdown":{"paidBalance":1000,"additionalBalance":200,"earnedBalance":34}},
          "lune":{"balance":9,"details":[{"deadline":1738335599000,"value":4},{"deadline":1740754799000,"value":5}]}})")));
  const auto text = [](const char* name) { return World::FindNode(name)->Get<YRText>()->Text(); };
  EXPECT_EQ(text("tesselCoinPaidText"), "1,200");
  EXPECT_EQ(text("limitMonthLabel"), "11月入手分（今月末失効）");
  EXPECT_EQ(text("nextMonthLabel"), "12月入手分（来月末失効）");
  EXPECT_EQ(text("birthdayText"), "未設定");
}

TEST_F(SettingsTest, ALatePageDoesNotReplaceTheOneOpenedSince) {
  Open();
  view->TopView().OnClickGameSetting();
  view->TopView().OnSelectConfortCustom();
  Reply("user.setting.get", R"({"land":1})");
  EXPECT_EQ(Title(), "ゲームの快適さ：カスタム");
}
