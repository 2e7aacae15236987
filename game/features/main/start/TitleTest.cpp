// Tests the title, the first settings and the creation of the avatar.
#include "game/features/main/MainTest.h"
#include "game/platform/LocalAccount.h"

namespace Halvo {

TEST_F(MainTest, TouchRetriesFailedStart) {
  StartUIPresenter* const title = ShowTitle();
  title->Call("ErrorAppOpen");
  title->Call("ShowUIMotion", {"error"});
  const YRBaseButton& start = World::FindComponent<TitleView>()->Content().StartButton();
  RunUntil([&] { return start.IsActive(); });
  Root->Calls.clear();
  start.OnTappedHandler({});
  EXPECT_TRUE(HasCall("Main.GetVersion(False)")) << Root->Calls;
}

TEST_F(MainTest, QualityChangeIsConfirmedOnce) {
  StartUIPresenter* const title = ShowTitle();
  YRBaseButton& help = World::FindComponent<TitleView>()->Content().FailGameStartButton();
  const auto isConfirmed = [] { return World::FindNode("confortSettingCompleteWindow") != nullptr; };
  LocalPreferences::ConfortSetting.Set("standard");
  help.OnClick(Pointer());
  World::FindNode("energySaving")->Get<YRRadioButton>()->OnSelect("energy_saving");
  EXPECT_TRUE(isConfirmed());
  title->View().FailGameStart().CloseButton().OnClick(Pointer());
  help.OnClick(Pointer());
  EXPECT_FALSE(isConfirmed());
}

TEST_F(MainTest, AcceptedTermsStillNeedDownload) {
  StartUIPresenter* const title = ShowTitle();
  title->Call("CancelDownloadInitAssets");
  title->View().GameStart().SubmitButton().OnClick(Pointer());
  EXPECT_TRUE(Client->Urls.empty()) << "the avatars need the download";
}

TEST_F(MainTest, TitleClosesAvatarCreation) {
  StartUIPresenter* const title = ShowTitle();
  title->Call("ShowStartView");
  const auto isShown = [&] { return title->View().AvatarCreate() && title->View().AvatarCreate()->IsActive(); };
  RunUntil(isShown);
  title->Call("ShowUIMotion", {"restart"});
  EXPECT_TRUE(isShown()) << "the restart continues by itself";
  title->Call("ShowUIMotion", {"normal"});
  EXPECT_FALSE(isShown()) << "there is no connection for the registration";
}

TEST_F(MainTest, TitleIsDrawnOverBackground) {
  ShowTitle();
  auto& order = SceneCanvasManager::Instance();
  // These scenes load later on slow devices.
  for (const char* behind : {"Area", "AreaUI"}) order.ManageSortingOrder(behind);
  const auto* const title = World::FindComponent<TitleView>()->Host().FindAllInSubtree<Skeleton>().front();
  EXPECT_GT(title->Order, order.GetSortingOrder("StartUI", int(SceneCanvas::StartUI::Title)));
}

TEST_F(MainTest, FetchedGardenReplacesOneOnlyAfterQuestion) {
  StartUIPresenter* const title = ShowTitle();
  AccountLinkPopup& question = title->View().AccountLink();
  for (const char* const status : {"new", "tessel"}) {
    UserSettings::UserStatus = status;
    const bool hasGarden = UserSettings::UserStatus != "new";
    Account->Methods.clear();
    title->View().Migration().OnSubmit();
    EXPECT_EQ(question.IsActive(), hasGarden);
    if (hasGarden) question.Host().Find("buttons/excuteButton")->Get<YRThickButton>()->OnClick(Pointer());
    EXPECT_EQ(Account->Methods, "applyAccountMigration ");
    EXPECT_FALSE(question.IsActive());
  }
}

TEST_F(MainTest, FetchedGardenIsNoLongerLost) {
  StartGame();
  LocalAccount::IS_LOST.Set(true);
  Put("account/applyGooglePlayMigration", R"({"user":{"token":"x"}})");
  LocalAccount account(Folder + "/account.json");
  account.Call("applyGooglePlayMigration", "[]");
  RunUntil([] { return !LocalAccount::IS_LOST.Get(); });
}

TEST_F(MainTest, NewAccountIsConfirmed) {
  StartUIView& view = ShowTitle()->View();
  SelectAccountLinkView& choice = view.CreateSelectAccountLinkView();
  std::string choices;
  choice.OnClickTesselButton = [&] { choices += "new "; };
  choice.OnClickZamuButton = [&] { choices += "account "; };
  choice.OnClickCloseButton = [&] { choices += "close "; };
  const auto press = [&](const std::string& label) {
    for (auto* text : choice.Host().FindAllInSubtree<Text>(false)) {
      if (text->Get() != label) continue;
      for (Node* node = &text->Host(); node; node = node->Parent()) {
        if (auto* const button = node->Get<YRThickButton>()) return button->OnClick(Pointer());
      }
    }
    choices += "no " + label + " ";
  };
  const auto close = [&] { choice.Host().FindAllInSubtree<YRWindow>(false).front()->CloseButton->OnClick(Pointer()); };
  press("新規ではじめる");
  close();
  press("もどる");
  close();
  press("新規ではじめる");
  press("はい");
  press("Zamuではじめる");
  EXPECT_EQ(choices, "close new account ");

  int touches = 0;
  view.TouchScreenEventHandler = [&](const Pointer&) { ++touches; };
  view.ShowTouchScreen();
  RunFrames(2);
  Node* touched = Ui::GraphicsAt({500, 300}).front();
  while (!touched->Get<YRBaseButton>()) touched = touched->Parent();
  touched->Get<YRBaseButton>()->OnClick(Pointer());
  EXPECT_EQ(touches, 1);
}

TEST_F(MainTest, BlankNameIsRefused) {
  StartUIPresenter* const title = ShowTitle();
  const auto known = std::make_shared<UserTobuCheckData>();
  for (const auto& [name, isSeen] : {std::pair("Mio", true), {"　", false}, {"　　　　　　　　　　Mio", false}}) {
    known->Name = name;
    title->Call("ShowZamuStep", {known});
    RunUntil([&] { return title->View().AvatarCreate()->IsActive(); });
    RunFrames(2);
    EXPECT_EQ(title->View().AvatarCreate()->StartButton().Enabled(), isSeen) << name;
  }
}

TEST_F(MainTest, OpeningFilmIsDueOnceThePlayerIsRegistered) {
  RegisterAvatar(*ShowTitle());
  Root->SetNewFlag(false);  // as if the login were still unanswered
  Reply<UserStartCommand>(R"({"code":"me","isTutorial":true,"body":{"color":{},"part":{},"position":{}}})");
  EXPECT_TRUE(Root->IsNew());
}

TEST_F(MainTest, UnansweredRegistrationIsResumed) {
  StartUIPresenter* const title = ShowTitle();
  RegisterAvatar(*title);
  EXPECT_EQ(LastSent<UserStartCommand>()->Payload.Name, "Mio");
  Root->Calls.clear();
  Refuse<UserStartCommand>("cluster.timeout");
  EXPECT_FALSE(title->View().AvatarCreate()->StartButton().Enabled()) << "a second tap would register a second player";
  EXPECT_TRUE(HasCall("CommonUI.ShowReloadView(False)")) << Root->Calls;

  const auto player = std::make_shared<UserTobuCheckData>();
  player->Code = "me";
  player->IsTutorial = true;
  const auto isCompleted = [&] {
    Client->Sent.clear();
    title->Call("ResumeUserStart", {player});
    return HasSent("user.setting.message.save");
  };
  EXPECT_TRUE(isCompleted()) << "the server has registered the player";
  EXPECT_FALSE(title->View().AvatarCreate());
  EXPECT_FALSE(isCompleted()) << "only once";
}

}  // namespace Halvo
