// Tests lost connections and unanswered commands.
#include "game/features/main/MainTest.h"
#include "game/protocol/commands/Profile.h"

namespace Halvo {

TEST_F(MainTest, LoginTimeoutShowsReloadWindow) {
  StartGame();
  Client->OnSocketOpen();
  Root->Calls.clear();
  Refuse<UserLoginCommand>("cluster.timeout");
  EXPECT_TRUE(HasCall("CommonUI.ShowReloadView(False)")) << Root->Calls;
}

TEST_F(MainTest, FailedAreaEntryOffersReload) {
  StartGame();
  const auto enter = [&] {
    Client->Sent.clear();
    Root->Calls.clear();
    Root->RequestAreaEnter("me", true);
    RunUntil([&] { return !Client->Sent.empty(); });
  };
  const auto canReload = [&] { return HasCall("CommonUI.ShowReloadView(False)"); };
  Root->Answers["Area.GetAreaId"] = std::string("mock");
  enter();
  Refuse<AreaEnterCommand>("server.error");
  EXPECT_TRUE(canReload()) << Root->Calls;
  Root->Answers["Area.GetAreaId"] = std::string();
  Root->Answers["Fishing.IsOpen"] = true;
  enter();
  Refuse<AreaEnterCommand>("area.locked");
  EXPECT_FALSE(canReload()) << "the player can go on fishing";
  enter();
  Refuse<AreaEnterCommand>("cluster.timeout");
  EXPECT_TRUE(canReload()) << "the server may have moved the player";
  Root->Answers["Area.GetAreaId"] = std::string("land-you");
  Root->SetQuestTaskShortcut("base", "buy", "hat");
  EXPECT_TRUE(Root->HasQuestTaskShortcut());
  enter();
  Refuse<AreaEnterCommand>("area.fullPeople");
  EXPECT_FALSE(canReload()) << "the player stays in the former area";
  EXPECT_FALSE(Root->HasQuestTaskShortcut()) << "the shortcut belonged to the refused visit";
}

TEST_F(MainTest, TimeoutIsShownOnceAndReloadsData) {
  StartGame();
  const auto isAsked = [&](double seconds) {
    Client->Sent.clear();
    Root->Calls.clear();
    World::Step(seconds);
    World::Step(0.03);
    return HasCall("Main.AskAnew()");
  };
  const auto lose = [&] {
    for (int i = 0; i < 2; ++i) Root->ExecuteCommand(Request(ShopItemCommand(), [](auto&) {}));
    const auto lost = std::exchange(Client->Sent, {});
    for (auto& command : lost) Client->OnReceiveError(command, {.Key = "cluster.timeout", .IsTemporary = true});
  };
  Root->Answers["Area.GetAreaId"] = std::string("land-you");
  lose();
  EXPECT_FALSE(isAsked(1)) << "not before the login";
  Root->EnterAfterLogin("you");
  lose();
  EXPECT_TRUE(isAsked(1));
  EXPECT_EQ(LastSent<AreaEnterCommand>()->Payload.Code, "land-you") << "the current area is entered again";
  EXPECT_TRUE(HasSent("user.information.get"));
  const std::string toast = "ShowErrorToast(";
  EXPECT_EQ(Root->Calls.find(toast), Root->Calls.rfind(toast)) << Root->Calls;
  EXPECT_TRUE(HasCall(toast + "へんじが とどきませんでした。")) << Root->Calls;
  lose();
  EXPECT_FALSE(isAsked(1)) << "the pauses grow while the server doesn't answer";
  EXPECT_TRUE(isAsked(5));

  World::Step(60);
  Client->OnAnswerAfterTimeout();
  EXPECT_TRUE(isAsked(1));
  EXPECT_FALSE(HasCall(toast)) << "shown only once";

  Root->Calls.clear();
  Root->ExecuteCommand(Request(UserSettingGetCommand(), [](auto&) {}));
  Refuse<UserSettingGetCommand>("disconnected");
  Root->ShowLostAnswerToast();
  EXPECT_TRUE(HasCall(toast + "へんじが とどきませんでした。")) << "a query was lost: " << Root->Calls;
  Root->Answers["Area.GetAreaId"] = std::string("land-friend");
  Root->EnterAfterLogin("you");
  Root->ShowLostAnswerToast();
  EXPECT_TRUE(HasCall(toast + "つうしんが きれて お庭に もどりました。)"))
      << "the visit was interrupted: " << Root->Calls;
}

TEST_F(MainTest, ResendsCommandsThatMustArrive) {
  EnterGarden();
  const auto see = [&] {
    Root->ExecuteCommand(Request(FrontLogCommand::Cinema("complete_movie", "story01_03"), [](auto&) {}));
  };
  const auto isSentAgain = [&](const std::string& why) {
    const auto asked = LastSent<FrontLogCommand>();
    Client->Sent.clear();
    Client->OnReceiveError(asked, {.Key = why, .IsTemporary = true});
    return HasSent(FrontLogCommand::CommandName);
  };
  Root->Calls.clear();
  see();
  EXPECT_TRUE(isSentAgain("cluster.timeout")) << "resent at once while connected";
  Client->IsClosed = true;
  EXPECT_FALSE(isSentAgain("disconnected"));
  Client->IsClosed = false;
  Client->OnSocketOpen();
  see();
  EXPECT_FALSE(isSentAgain("area.lostUser")) << "not before the login";
  Root->EnterAfterLogin("me");
  ASSERT_GE(Client->Sent.size(), 2u);
  for (size_t i : {0, 1})
    EXPECT_EQ(Client->Sent[i]->CommandName(), FrontLogCommand::CommandName) << "resent before entering the area";
  Root->ShowLostAnswerToast();
  EXPECT_FALSE(HasCall("ShowErrorToast(")) << "the player wasn't waiting for it";
}

TEST_F(MainTest, TextsArriveUnlessANewerOneHasBeenSent) {
  EnterGarden();
  const auto rename = [&](const char* name) {
    Root->ExecuteCommand(Request(UserNameUpdateCommand{.Name = name}, [](auto&) {}));
    return LastSent<UserNameUpdateCommand>();
  };
  const auto first = rename("もち"), second = rename("かぶ");
  for (auto& lost : {first, second}) {
    Client->Sent.clear();
    Client->OnReceiveError(lost, {.Key = "cluster.timeout", .IsTemporary = true});
    EXPECT_EQ(HasSent(UserNameUpdateCommand::CommandName), lost == second);
  }
}

TEST_F(MainTest, KeepsGardenWhileReconnecting) {
  EnterGarden();
  Client->IsClosed = true;
  Root->Calls.clear();
  Client->OnSocketLost();
  EXPECT_TRUE(HasCall("CommonUI.ShowReloadView(False)")) << Root->Calls;
  Client->OnSocketError({"disconnected"});
  Root->Restart(true);  // as the button of the reload window does
  EXPECT_EQ(Client->Reconnects, 1);
  const auto wait = [] {
    World::Step(4);
    World::Step(0.03);
  };
  wait();
  EXPECT_EQ(Client->Reconnects, 1) << "another attempt would replace the running one";
  Client->OnSocketError({"disconnected"});
  wait();
  EXPECT_EQ(Client->Reconnects, 2);
  World::Pause(false);
  EXPECT_FALSE(HasCall("CommonUI.HideAM5CountDown()")) << "the countdown to the end of the day stays";
  EXPECT_FALSE(HasCall("+Area")) << "the garden stays open";
  Client->OnSocketOpen();
  Root->Restart(true);
  EXPECT_FALSE(HasCall("再起動中")) << "a restart would lose unsaved changes";
  Client->OnSocketOpen();
  Root->EnterAfterLogin("me");
  Reply<AreaEnterCommand>("{}");
  EXPECT_FALSE(HasCall("CommonUI.HideReloadView()")) << "the displayed money is still outdated";
  Reply<UserInformationGetCommand>("{}");
  EXPECT_TRUE(HasCall("CommonUI.HideReloadView()")) << Root->Calls;

  Client->OnSocketError({"disconnected"});
  World::Step(700);
  Root->Answers["CommonUI.IsGardenUnsaved"] = true;
  Root->Restart(true);
  EXPECT_FALSE(HasCall("再起動中")) << "the player is still changing the garden";
  Root->Answers["CommonUI.IsGardenUnsaved"] = false;
  Root->Restart(true);
  RunUntil([&] { return HasCall("+Area"); });
}

TEST_F(MainTest, UnansweredReconnectEnds) {
  EnterGarden();
  Client->OnSocketLost();
  Client->OnSocketOpen();
  Refuse<UserLoginCommand>("cluster.timeout");
  RunUntil([&] { return Client->Reconnects > 0; });
  Client->OnSocketOpen();
  Root->EnterAfterLogin("me");
  Root->Restart(true);
  EXPECT_EQ(Client->Reconnects, 1) << "pressing the button doesn't interrupt the login";
  Reply<AreaEnterCommand>("{}");
  Refuse<UserInformationGetCommand>("cluster.timeout");
  EXPECT_FALSE(HasCall("CommonUI.HideReloadView()")) << "requested a second time";
  Refuse<UserInformationGetCommand>("cluster.timeout");
  EXPECT_TRUE(HasCall("CommonUI.HideReloadView()")) << Root->Calls;
}

TEST_F(MainTest, ReconnectFromOtherAreaLeadsHome) {
  EnterGarden();
  Root->Answers["Area.GetAreaId"] = std::string("town");
  Client->OnSocketLost();
  Client->OnSocketOpen();
  Root->EnterAfterLogin("me");
  Client->Sent.clear();
  Client->OnSocketOpen();  // the first new connection was lost at once
  World::Step(1);
  World::Step(0.03);
  EXPECT_FALSE(HasSent("area.enter")) << "would be refused before the login";
  for (const std::string why : {"cluster.timeout", "area.noArea"}) {
    Root->EnterAfterLogin("me");
    RunUntil([&] { return HasSent("area.enter"); });
    Root->Calls.clear();
    Refuse<AreaEnterCommand>(why);
    EXPECT_TRUE(HasCall("CommonUI.ShowReloadView(False)")) << "the visible area is outdated";
    Client->Sent.clear();
  }
  Root->Restart(true);
  RunUntil([&] { return HasCall("+Area"); });  // otherwise the button of the reload window would do nothing
}

TEST_F(MainTest, ReconnectWhileAnotherAreaLoadsLeadsHome) {
  EnterGarden();
  Client->Sent.clear();
  Root->SetQuestTaskShortcut("base", "buy", "seed");
  Root->RequestAreaEnter("friend", true);
  RunUntil([&] { return HasSent("area.enter"); });
  Reply<AreaEnterCommand>(R"({"area":{"_id":"land-friend"}})");  // the own garden is still shown
  Client->OnSocketLost();
  Client->OnSocketOpen();
  Client->Sent.clear();
  Root->Calls.clear();
  Root->EnterAfterLogin("me");
  EXPECT_TRUE(HasCall("CommonUI.HoldLoading")) << "the friend's garden would go on loading";
  RunUntil([&] { return HasSent("area.enter"); });
  EXPECT_EQ(LastSent<AreaEnterCommand>()->Payload.Code, "land-me");
  EXPECT_EQ(Root->Model.QuestTaskShortcutType, "") << "the player would be taken away from home again";
}

TEST_F(MainTest, ReconnectOnNextDayRestarts) {
  EnterGarden();
  Client->IsClosed = true;
  Client->OnSocketError({"disconnected"});
  Root->Restart(true);  // as at the end of the day
  EXPECT_EQ(Client->Reconnects, 1);
  Root->Answers["CommonUI.MayBeginDay"] = true;
  Client->OnSocketOpen();
  RunUntil([&] { return HasCall("+Area"); });
  EXPECT_FALSE(HasSent("user.login")) << "the restart logs in";
}

TEST_F(MainTest, DayChangeDuringReconnectRestarts) {
  EnterGarden();
  Client->OnSocketLost();
  Client->OnSocketOpen();
  Root->EnterAfterLogin("me");
  Root->Answers["CommonUI.MayBeginDay"] = true;
  Root->Restart(true);
  EXPECT_EQ(Client->Reconnects, 1);
  Client->OnSocketOpen();
  RunUntil([&] { return HasCall("+Area"); });
}

TEST_F(MainTest, ConnectsOnceServerAnswers) {
  Connect();
  Client->OnSocketError({"disconnected"});
  EXPECT_TRUE(HasCall("CommonUI.ShowReloadView(False)")) << Root->Calls;
  RunUntil([&] { return Client->Reconnects > 0; });
  Root->Calls.clear();
  Client->OnSocketOpen();
  EXPECT_TRUE(HasCall("CommonUI.HideReloadView()") && HasSent("user.login")) << Root->Calls;
  Refuse<UserLoginCommand>("cluster.timeout");
  RunUntil([&] { return Client->Reconnects > 1; });
}

TEST_F(MainTest, DisconnectDuringAreaChangeReconnects) {
  EnterGarden();
  Root->RequestAreaEnter("friend", true);
  Root->Answers["Area.GetAreaId"] = std::string("land-friend");  // the area is still loading
  Client->OnSocketLost();
  Client->OnSocketError({"disconnected"});
  RunUntil([&] { return Client->Reconnects > 0; });
}

TEST_F(MainTest, ClosedConnectionShowsReason) {
  Connect();
  for (const bool hasMoved : {false, true}) {
    Root->Calls.clear();
    Account->Refusal = hasMoved ? "user.notFound" : "";
    Client->OnSocketClose(1000, "");
    RunUntil([&] { return HasCall(hasMoved ? "お庭は ほかの端末に うつりました" : "CommonUI.ShowReloadView"); });
    EXPECT_EQ(HasCall("CommonUI.ShowReloadView"), !hasMoved);
  }
}

TEST_F(MainTest, LostDownloadsAreRequestedAgain) {
  ShowTitle();
  int asked = 0;
  Owner owner;
  Refetch.Subscribe(owner, [&] { ++asked; });
  for (int i = 0; i < 9; ++i) DownloadFailed();
  RunFrames(int(20 / FRAME));
  EXPECT_EQ(asked, 1);
}

}  // namespace Halvo
