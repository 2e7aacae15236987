// Tests of chat, notices and the actions on other players, with touches and replies of the server.
#include "game/features/hud/HudTest.h"
#include "game/protocol/commands/Friends.h"
#include "game/protocol/commands/Profile.h"

using namespace Halvo;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

class PeopleTest : public HudTest {
 protected:
  void SetUp() override {
    HudTest::SetUp();
    OrderedMap<CallValue> shown;
    shown["user-mame01"] = true;
    root->answers["GetSyncAreaAvatarDic"] = shown;
    chat = World::FindComponent<Chat>();
    visitors = World::FindComponent<HudVisitors>();
    notices = World::FindComponent<AreaNotices>();
  }

  static bool IsSeen(const char* path) {
    for (const char* canvas : {"front/frontArea/", "front/frontArea/chatPopupLockLayer/", "base/", "back/backArea/"}) {
      const Node* const root = World::FindNode(std::string(canvas).substr(0, std::string(canvas).find('/')));
      if (const Node* const node = root->Find((std::string(canvas) + path).substr(std::string(canvas).find('/') + 1))) {
        return node->ActiveInTree();
      }
    }
    ADD_FAILURE() << path << " is nowhere";
    return false;
  }
  static bool IsLocked() { return World::FindNode("base")->Find("lockLayer") || IsSeen("chatPopupLockLayer"); }

  Chat* chat = nullptr;
  HudVisitors* visitors = nullptr;
  AreaNotices* notices = nullptr;
};

AreaUserProfileGetData MakeUser(const char* code) {
  AreaUserProfileGetData user;
  user.Code = code;
  user.Name = "まめたろうのすけさん";
  user.IsAllowLand = user.IsAllowFavorite = user.IsAllowFriendRequest = true;
  return user;
}

}  // namespace

// ---- Chat

TEST_F(PeopleTest, ChattingNeedsTheAgreement) {
  chat->OnClickChatButton();
  EXPECT_THAT(TakeCalls(), testing::AllOf(HasSubstr("Pocket.HideUIMotion"), EndsWith("?chat.status ")));
  ChatStatusData status;
  status.Detail = std::make_shared<ChatStatusDetailData>();
  status.Detail->Type = "suspended";
  Answer(status);
  EXPECT_TRUE(IsSeen("chatInfoView") && IsLocked());
  World::FindNode("chatInfoView")->Get<ChatInformationView>()->SubmitButton->OnClick(Pointer());
  EXPECT_FALSE(IsSeen("chatInfoView") || IsLocked());

  chat->OnClickChatButton();
  status.Detail->Type = "noagreement";
  Answer(status);
  World::FindNode("chatAgreementView")->Get<ChatAgreementView>()->SubmitButton->OnClick(Pointer());
  TakeCalls();
  ChatAgreementAgreeData agreed;
  agreed.Agreed = true;
  Answer(agreed);
  EXPECT_FALSE(IsLocked());
  EXPECT_EQ(TakeCalls(), "Area.ShowSelfChatTypingBalloon ");

  auto& input = *World::FindNode("frontArea")->FindAllInSubtree<YRInputField>().front();
  input.OnEndEdit("");
  EXPECT_EQ(TakeCalls(), "Area.HideSelfChatTypingBalloon ");
  const auto welcome = [this] { Call("ShowGardenMemoView", "ようこそ！", 0.f); };
  welcome();
  EXPECT_TRUE(IsSeen("gardenMemoView"));
  Tap(*World::FindNode("chatButton"));  // permission was granted before, so no request is sent
  welcome();
  EXPECT_FALSE(IsSeen("gardenMemoView")) << "the chat field would cover it";
  TakeCalls();
  input.OnEndEdit("　 ");
  EXPECT_EQ(TakeCalls(), "Area.HideSelfChatTypingBalloon CommonUI.ShowErrorToast,メッセージを入力してください ");
  chat->OnClickChatButton();
  input.OnEndEdit("かぶ");
  EXPECT_THAT(TakeCalls(), EndsWith("Area.ShowSelfChatTypingBalloon Area.HideSelfChatTypingBalloon ?area.user.talk "));

  const auto message = std::make_shared<AreaUserTalkData>();
  message->Code = "user-" + root->GetSelfCode();
  chat->Call("UpdateChatTalkList", {CallValue(message)});
  Wait(9);
  chat->Call("GiveBackTalk", {});
  EXPECT_EQ(input.GetInputText(), "") << "the message was sent";
  chat->OnClickChatButton();
  input.OnEndEdit("いも");
  Wait(9);
  EXPECT_EQ(input.GetInputText(), "いも") << "the message was not echoed, so it can be sent again";
  input.SetInputText("");
  chat->OnClickChatButton();
  input.OnEndEdit("たね");
  chat->Call("GiveBackTalk", {});
  EXPECT_EQ(input.GetInputText(), "たね") << "the refused text can be edited";
  TakeCalls();
  Wait(9);
  EXPECT_EQ(TakeCalls(), "") << "the refusal was already shown";
  chat->Call("UpdateChatTalkList", {CallValue(message)});
  EXPECT_EQ(input.GetInputText(), "") << "this message was sent, another one was refused";
  input.SetInputText("いも");
  chat->OnClickChatButton();
  TakeCalls();
  Call("WillEnterArea", true);
  EXPECT_EQ(TakeCalls(), "Area.HideSelfChatTypingBalloon ") << "the text is not sent in the next garden";
  EXPECT_TRUE(!input.IsActive() && input.GetInputText() == "いも");
}

TEST_F(PeopleTest, TheChatFieldShowsWhenItIsFull) {
  auto& input = *World::FindNode("frontArea")->FindAllInSubtree<YRInputField>().front();
  input.Show();
  for (const auto& [typed, isFull] : {std::pair("こんにちは。おはなが きれいで", false), {"す", true}, {"ね", true}}) {
    input.Focus();
    input.InputField().OnText(typed);
    EXPECT_EQ(IsSeen("inputField/ChatFull"), isFull) << input.GetInputText();
  }
  EXPECT_EQ(input.GetInputText(), "こんにちは。おはなが きれいです");
}

TEST_F(PeopleTest, ChatMessagesAreShownLiterally) {
  chat->ShowTalkList();
  const auto say = [&](const std::string& id, const char* message) {
    const auto talk = std::make_shared<AreaUserTalkData>();
    talk->TalkId = id;
    talk->Name = "<size=99>";
    talk->Message = message;
    chat->Call("UpdateChatTalkList", {CallValue(talk)});
  };
  const auto text = [] { return World::FindNode("chatText")->Get<YRText>()->Text(); };
  say("a", "かぶ");
  say("b", "いも");
  EXPECT_EQ(text().find("<size=99>"), std::string::npos);
  const auto deleted = std::make_shared<AreaTalkDeleteData>();
  deleted->TalkId = "a";
  chat->Call("OnBroadcastAreaTalkDelete", {CallValue(deleted)});
  EXPECT_TRUE(text().ends_with("\n<color=#FF7C79>運営により削除されました</color>"));
  for (int i = 0; i < 120; ++i) say(std::to_string(i), "x");
  EXPECT_EQ(std::ranges::count(text(), '\n'), 99);
}

// ---- Other players

TEST_F(PeopleTest, TheVisitorListShowsThePlayersInTheGarden) {
  visitors->OpenVisitorList();
  EXPECT_THAT(TakeCalls(), HasSubstr("FarmAnimal.HideUIMotion")) << "the window would cover a part of the list";
  AreaUserProfileListData list;
  for (const char* code : {"self01", "mame01", "kuri01"}) {
    list.List.push_back(std::make_shared<AreaUserProfileGetData>(MakeUser(code)));
  }
  list.List[0]->IsSelf = true;
  Answer(list);
  EXPECT_TRUE(IsLocked());
  const Node& window = *World::FindNode("chatVisitorListView");
  EXPECT_EQ(window.Find("visitorCountText")->Get<YRText>()->Text(), "お庭にいるトブ（2/5）");
  window.Get<ChatVisitorListView>()->Row("mame01")->Actions.OnTappedFavorite("mame01", true);
  FavoriteAddData added;
  added.Success = true;
  Answer(added);
  EXPECT_TRUE(list.List[1]->IsFavorite);
  const auto* const row = window.Get<ChatVisitorListView>()->Row("mame01");
  visitors->RefreshVisitorList();  // as when somebody arrives
  Answer(list);
  EXPECT_EQ(window.Get<ChatVisitorListView>()->Row("mame01"), row) << "a finger may be on it";
  window.Get<ChatVisitorListView>()->CloseButton->OnClick(Pointer());
  EXPECT_FALSE(IsLocked());

  visitors->OpenVisitorList();
  Refuse();
  EXPECT_FALSE(IsLocked());  // the list never opened, so the screen must be free

  visitors->OpenVisitorList();
  Call("WillEnterArea", true);
  Answer(list);
  EXPECT_FALSE(IsLocked() || IsSeen("chatVisitorListView")) << "the reply belongs to the previous garden";
}

TEST_F(PeopleTest, ClosingAWindowKeepsTheLocksOfOthers) {
  visitors->OpenVisitorList();
  Answer(AreaUserProfileListData());
  notices->Call("ShowAreaFullPeople");
  World::FindNode("chatEnterErrorView")->Get<ChatInformationView>()->CancelButton->OnClick(Pointer());
  EXPECT_TRUE(IsSeen("chatVisitorListView") && IsLocked());
  visitors->HideVisitorList();
  EXPECT_FALSE(IsLocked());
}

TEST_F(PeopleTest, TheSmallProfileIsUpdatedAfterAReconnect) {
  Call("ShowUserMiniProfile", "mame01");
  Answer(MakeUser("mame01"));
  visitors->Call("AskAnew");
  AreaUserProfileGetData user = MakeUser("mame01");
  user.IsFavorite = true;  // changed on the server meanwhile
  Answer(user);
  TakeCalls();
  World::FindNode("userMiniProfileView")->Find("favoriteButton")->Get<YRBaseButton>()->OnClick(Pointer());
  EXPECT_EQ(TakeCalls(), "?favorite.remove ");
}

TEST_F(PeopleTest, ConfirmationsCloseWhenThePlayerLeaves) {
  const auto user = std::make_shared<AreaUserProfileGetData>(MakeUser("mame01"));
  visitors->MiniProfile().Actions.OnTappedRequestFriend(user);
  Call("WillEnterArea", true);
  EXPECT_FALSE(IsSeen("chatUserConductView") || IsLocked());
  visitors->MiniProfile().Actions.OnTappedReport(user);
  Call("WillEnterArea", true);
  EXPECT_TRUE(IsSeen("chatReportWindow") && IsLocked()) << "the player may report who kicked them";
}

TEST_F(PeopleTest, FriendRequestsCanBeAcceptedInTheGarden) {
  Call("ShowUserMiniProfile", "mame01");
  Answer(MakeUser("mame01"));
  const auto press = [&] {
    World::FindNode("userMiniProfileView")->Find("friendButton")->Get<YRBaseButton>()->OnClick(Pointer());
    TakeCalls();
    World::FindNode("chatUserConductView")->Get<ChatUserConductView>()->SubmitButton->OnClick(Pointer());
    return TakeCalls();
  };
  EXPECT_EQ(press(), "?friend.request ");
  root->lastRequest->Fail(VeskClientException{.Key = "friend.alreadyReceive"});  // the other player has asked meanwhile
  EXPECT_FALSE(IsLocked());
  EXPECT_EQ(press(), "?friend.approve ");
  Answer(FriendApproveData());
  World::FindNode("chatUserConductCompleteView")->Get<ChatUserConductCompleteView>()->CancelButton->OnClick(Pointer());
  EXPECT_EQ(press(), "?friend.remove ") << "they are friends";
}

TEST_F(PeopleTest, BlockingAVisitorAtHomeKicksThem) {
  const auto user = std::make_shared<AreaUserProfileGetData>(MakeUser("mame01"));
  visitors->MiniProfile().Actions.OnTappedUserBlock(user);
  EXPECT_TRUE(IsSeen("chatUserConductView") && IsLocked());
  World::FindNode("chatUserConductView")->Get<ChatUserConductView>()->SubmitButton->OnClick(Pointer());
  TakeCalls();
  UserBlockData blocked;
  blocked.Block = true;
  Answer(blocked);
  EXPECT_EQ(TakeCalls(), "?area.user.kick Bbs.OnUserBlock,mame01 ");
  const auto text = [] { return World::FindNode("chatUserConductCompleteView")->Find("text")->Get<YRText>()->Text(); };
  const auto kicked = std::make_shared<AreaUserLeaveData>();
  kicked->Code = "mame01";
  visitors->Call("OnBroadcastAreaUserKick", {CallValue(kicked)});
  EXPECT_EQ(text(), "ブロックしました");
  World::FindNode("chatUserConductCompleteView")->Get<ChatUserConductCompleteView>()->CancelButton->OnClick(Pointer());
  EXPECT_FALSE(IsLocked());
}

TEST_F(PeopleTest, BlockingEndsFriendshipAndStar) {
  const auto user = std::make_shared<AreaUserProfileGetData>(MakeUser("mame01"));
  user->IsFriend = user->IsFavorite = true;
  visitors->MiniProfile().UpdateData(true, user);
  for (const bool blocks : {true, false}) visitors->MiniProfile().SetBlocking(blocks);
  EXPECT_FALSE(user->IsFriend || user->IsFavorite) << "the server has ended both";
}

TEST_F(PeopleTest, KickedVisitorsCanStillBeBlocked) {
  const auto user = std::make_shared<AreaUserProfileGetData>(MakeUser("mame01"));
  visitors->MiniProfile().UpdateData(true, user);
  visitors->MiniProfile().Show();
  const auto canBeSentAway = [&] {
    const auto buttons = visitors->MiniProfile().Host().FindAllInSubtree<YRBaseButton>();
    const auto kick =
        std::ranges::find(buttons, "kickButton", [](auto* button) -> std::string& { return button->Host().Name; });
    return (*kick)->Host().Parent()->Name != "poolContainer";
  };
  EXPECT_TRUE(canBeSentAway());
  visitors->MiniProfile().Actions.OnTappedUserKick(user);
  World::FindNode("chatUserConductView")->Get<ChatUserConductView>()->SubmitButton->OnClick(Pointer());
  EXPECT_FALSE(IsLocked());  // the server may never confirm the kick
  const auto kicked = std::make_shared<AreaUserLeaveData>();
  kicked->Code = "kuri01";  // kicked by another player
  visitors->Call("OnBroadcastAreaUserKick", {CallValue(kicked)});
  EXPECT_FALSE(IsSeen("chatUserConductCompleteView"));
  kicked->Code = "user-mame01";
  visitors->Call("OnBroadcastAreaUserKick", {CallValue(kicked)});
  EXPECT_EQ(World::FindNode("chatUserConductCompleteView")->Find("text")->Get<YRText>()->Text(), "追い出しました");
  Wait(1);
  EXPECT_TRUE(IsSeen("userMiniProfileView"));
  EXPECT_FALSE(canBeSentAway()) << "the player was kicked already";
}

TEST_F(PeopleTest, AReportNeedsAReasonATextAndTheCheckBox) {
  const auto user = std::make_shared<AreaUserProfileGetData>(MakeUser("mame01"));
  visitors->MiniProfile().Actions.OnTappedReport(user);
  auto& window = *World::FindNode("chatReportWindow")->Get<ChatReportWindow>();
  const auto part = [&]<class T>(T*) { return window.Host().FindAllInSubtree<T>().front(); };
  part((YRPulldown*)nullptr)->Select("7", true);
  part((YRInputField*)nullptr)->SetInputText("いやなことを いう");
  EXPECT_FALSE(window.ExcuteButton->Enabled());
  part((YRCheckBox*)nullptr)->OnClick(Pointer());
  EXPECT_TRUE(window.ExcuteButton->Enabled());
  visitors->MiniProfile().Actions.OnTappedReport(user);
  EXPECT_EQ(window.Reason(), "7");
  TakeCalls();
  window.ExcuteButton->OnClick(Pointer());
  EXPECT_EQ(TakeCalls(), "?area.user.report ");
  root->lastRequest->Fail(VeskClientException{.Key = "x"});
  EXPECT_FALSE(IsLocked());
}

// ---- Notices

TEST_F(PeopleTest, NoticesAppearAndDisappear) {
  notices->Call("ShowAreaEnterText", {CallValue(std::string("ことりさんが来ました"))});
  EXPECT_FALSE(IsSeen("areaEnterUserNameView"));
  notices->SetCommunicationEnable(true);
  notices->Call("ShowAreaEnterText", {CallValue(std::string("ことりさんが来ました"))});
  notices->Call("ShowGardenMemoView", {CallValue(std::string("ようこそ！")), CallValue(0.f)});
  EXPECT_TRUE(IsSeen("areaEnterUserNameView/nameButton") && IsSeen("gardenMemoView"));
  const AnchoredRect& sign = World::FindNode("areaEnterUserNameView")->Rectangle();
  const float before = sign.Position().y;
  ModeUtility::CurrentAreaMode = SelectMode::EditMoveFree;
  RunFrames(2);
  EXPECT_LT(sign.Position().y, before) << "below the counters";
  ModeUtility::CurrentAreaMode = SelectMode::Normal;
  Wait(7);
  EXPECT_FALSE(IsSeen("areaEnterUserNameView/nameButton") || IsSeen("gardenMemoView"));
  notices->SetOwnerPictureVisible(false);
  notices->Call("ShowGardenMemoView", {CallValue(std::string("いま おちゃを いれてるよ")), CallValue(0.f)});
  EXPECT_FALSE(IsSeen("gardenMemoView")) << "the memo needs the owner's picture";

  for (int i = 0; i < 2; ++i) notices->Call("ShowConfirmAreaUpdateWindow");
  EXPECT_TRUE(IsLocked());
  TakeCalls();
  EXPECT_TRUE(notices->Call("HideConfirmAreaUpdateWindow").As<bool>());
  EXPECT_FALSE(notices->Call("HideConfirmAreaUpdateWindow").As<bool>());
  EXPECT_EQ(TakeCalls(), "Area.ResetOtherUserAraSaveData Area.ResetOtherUserAraSaveData ");
  EXPECT_FALSE(IsLocked());
}
