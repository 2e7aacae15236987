#include "engine/base/Format.h"
#include "game/core/services/StringUtility.h"
#include "game/features/board/BbsPresenter.h"
#include "game/features/board/BbsText.h"
#include "game/protocol/records/AvatarData.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

const std::string HANA = "hana01", TARO = "taro02";

std::string Post(int number, const std::string& user, const std::string& body, const char* more = "") {
  const std::string id = std::to_string(number);
  return R"({"postId":"p)" + id + R"(","screenId":12,"body":")" + body + R"(","likeCount":5,"createdAt":)" + id +
         R"(000,"user":{"code":")" + user + R"(","name":"<b>)" + user + R"(</b>","screenId":12})" + more + "}";
}
std::string Posts(const std::string& topic, const std::string& posts, bool hasOlder = false) {
  return R"({"topicId":")" + topic + R"(","topic":"","hasOlder":)" + (hasOlder ? "true" : "false") + R"(,"list":[)" +
         posts + "]}";
}

class BbsTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    const auto self = std::make_shared<AvatarData>();
    self->Code = HANA;
    self->Name = HANA;
    Main->SetSelfAvatarData(self, true);
    Answers["bbs.checkAvailable"] = R"({"isAvailable":true})";
    Answers["bbs.agreement.get"] = R"({"agreed":true})";
  }
  void OpenBoard(const std::string& owner, const std::string& posts) {
    Open("Bbs", "OpenBbs", owner, owner, "self");
    view = World::FindComponent<BbsView>();
    Reply("bbs.post.list", Posts("land-" + owner, posts));
  }
  void Reply(const char* command, const std::string& with) {
    EXPECT_TRUE(Answer(command, with)) << command;
    RunFrames(2);
  }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }
  static void Press(BbsPostItem& post, const char* button) { Press(*post.Host().Find(button)->Get<YRBaseButton>()); }
  BbsPostItem* Item(const char* id) { return view->SelfBbsContainer().GetPostItem(id); }

  WeakRef<BbsView> view;
};

}  // namespace

TEST_F(BbsTest, PostsAreShownLiterally) {
  struct Case {
    const char *Sent, *Read;
  };
  for (auto& [sent, read] : {Case{"a &amp; b", "a & b"},
                             {"&lt;3 &#39;&#x27; &quot;", "<3 '' \""},
                             {"&amp;lt;", "&lt;"},
                             {"&", "&"},
                             {"&nothing; &#xD800; &#99999999;", "&nothing; &#xD800; &#99999999;"}}) {
    EXPECT_EQ(BbsText::DecodeHtml(sent), read);
  }
  OpenBoard(TARO, Post(1, TARO, "&lt;size=99&gt;おおきい&lt;/size&gt;"));
  StyledText seen;
  ReadMarkup(World::FindNode("messageText")->Get<YRText>()->Text(), true, seen);
  EXPECT_EQ(seen.Styles.size(), 1u);
  EXPECT_EQ(seen.Characters, U"<size=99>おおきい</size>");
}

TEST_F(BbsTest, ARefusedPostIsNotLost) {
  OpenBoard(TARO, "");
  auto& window = view->WriteWindow();
  view->SelfBbsContainer().OnTappedWriteButton();
  window.InputField().SetInputText("　\n");
  const size_t sent = Sent.size();
  Press(window.ExecuteButton());
  EXPECT_TRUE(!window.IsActive() && Sent.size() == sent);
  view->SelfBbsContainer().OnTappedWriteButton();
  window.InputField().SetInputText("kabu ga nigeta");
  Press(window.ExecuteButton());
  EXPECT_THAT(Sent.back(), HasSubstr(R"("topicId":"land-taro02","body":"kabu ga nigeta","replyTo":null)"));
  Reply("bbs.post.create", "!bbs.badword");
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("CommonUI.ShowErrorToast,不適切な表現")));
  EXPECT_TRUE(window.IsActive());
  EXPECT_EQ(window.InputField().GetInputText(), "kabu ga nigeta");

  Press(window.ExecuteButton());
  Reply("bbs.post.create", "!disconnected");
  EXPECT_FALSE(window.IsActive()) << "an open window would invite a duplicate";
  Call("AskAnew");
  Wait(5);
  EXPECT_THAT(Sent.back(), StartsWith("bbs.post.list")) << "the server may have saved the post";
  Reply("bbs.post.list", Posts("land-taro02", ""));
  EXPECT_TRUE(window.IsActive()) << "the post is missing, so the player can send it again";
  EXPECT_EQ(window.InputField().GetInputText(), "kabu ga nigeta");

  Press(window.ExecuteButton());
  Reply("bbs.post.create", "!cluster.timeout");
  Wait(5);
  Reply("bbs.post.list", Posts("land-taro02", Post(8, HANA, "kabu ga nigeta")));
  EXPECT_EQ(window.InputField().GetInputText(), "") << "the server has saved the post";

  view->SelfBbsContainer().OnTappedWriteButton();
  window.InputField().SetInputText("kabu ga ita");
  Press(window.ExecuteButton());
  Reply("bbs.post.create", R"({"postId":"p9"})");
  EXPECT_FALSE(window.IsActive());
  EXPECT_EQ(window.InputField().GetInputText(), "");
  EXPECT_TRUE(view->ActionCompleteWindow().IsActive());
  Wait(5);
  EXPECT_THAT(Sent.back(), StartsWith("bbs.post.list")) << "the list is requested to show the new post";
}

TEST_F(BbsTest, ANewPostIsShownAfterTheListHasFailed) {
  Open("Bbs", "OpenBbs", TARO, TARO, "self");
  view = World::FindComponent<BbsView>();
  Reply("bbs.post.list", "!server.error");
  view->SelfBbsContainer().OnTappedWriteButton();
  view->WriteWindow().InputField().SetInputText("kabu");
  Press(view->WriteWindow().ExecuteButton());
  Reply("bbs.post.create", R"({"postId":"p1"})");
  Wait(5);
  Reply("bbs.post.list", Posts("land-taro02", Post(1, HANA, "kabu")));
  EXPECT_TRUE(Item("p1"));
}

TEST_F(BbsTest, DraftsAreKeptAfterClosing) {
  OpenBoard(TARO, "");
  auto& window = view->WriteWindow();
  view->SelfBbsContainer().OnTappedWriteButton();
  window.InputField().SetInputText("kabu ga");
  Call("CloseBbs", false, true);  // closes the board, as rearranging the garden does
  const auto writeOn = [&](const char* topic) {
    window.StartEdit("", topic);
    return window.InputField().GetInputText();
  };
  EXPECT_EQ(writeOn("land-hana01"), "");
  EXPECT_EQ(writeOn("land-taro02"), "kabu ga");
  window.Reset();  // resets the window, as sending does
  EXPECT_EQ(writeOn("land-taro02"), "");
}

TEST_F(BbsTest, APostBeingSentIsNoDraft) {
  OpenBoard(TARO, "");
  auto& window = view->WriteWindow();
  view->SelfBbsContainer().OnTappedWriteButton();
  window.InputField().SetInputText("kabu ga");
  Press(window.ExecuteButton());
  Call("CloseBbs", false, true);
  for (const char* const topic : {"land-hana01", "land-taro02"}) window.StartEdit("", topic);
  EXPECT_EQ(window.InputField().GetInputText(), "");
}

TEST_F(BbsTest, AReplyToADeletedPostBecomesAPost) {
  OpenBoard(TARO, Post(1, TARO, "すぐ きえる"));
  auto& window = view->WriteWindow();
  Press(*Item("p1"), "returnButton");
  EXPECT_EQ(window.Host().Find("paper/title")->Get<YRText>()->Text(), "へんじを かく");
  window.InputField().SetInputText("ii hanashi");
  Press(window.ExecuteButton());
  Reply("bbs.post.create", "!bbs.postNotFound");
  Press(window.ExecuteButton());
  EXPECT_THAT(Sent.back(), HasSubstr(R"("body":"ii hanashi","replyTo":null)"));
}

TEST_F(BbsTest, ABadgeReloadsItsList) {
  const auto tell = [](int count) {
    std::string list;
    for (int id = 1; id <= count; ++id) {
      list += StringUtility::join(id > 1 ? "," : "", R"({"notificationId":")", id, R"(","type":"delete"})");
    }
    return R"({"hasOlder":false,"list":[)" + list + "]}";
  };
  OpenBoard(HANA, Post(1, TARO, "a"));
  Tap(*World::FindNode("notificationTab"));
  Reply("bbs.notification.list", tell(1));
  Call("CloseBbs", false, true);
  Wait(5);
  Call("ToggleSelfBbs", 3);
  Wait(1);
  Reply("bbs.notification.list", tell(2));
  EXPECT_EQ(view->NotificationContainer().Host().FindAllInSubtree<BbsNotificationItem>().size(), 2u);
  EXPECT_FALSE(view->NotificationTab().HasNotification());
}

TEST_F(BbsTest, ReopeningUpdatesThePosts) {
  OpenBoard(HANA, Post(1, HANA, "a") + "," + Post(2, HANA, "b"));
  const BbsPostItem* const before = Item("p1");
  Call("CloseBbs", false, true);
  Wait(5);
  Call("OpenBbs", HANA, HANA, "self");
  Wait(1);
  EXPECT_TRUE(Item("p1")) << "cached posts are shown until the reply";
  std::string liked = Post(1, HANA, "a");
  liked.replace(liked.find('5'), 1, "6");
  Reply("bbs.post.list", Posts("land-hana01", liked));
  EXPECT_EQ(Item("p1"), before);
  EXPECT_EQ(Item("p1")->Host().Find("likeButton")->FindAllInSubtree<YRText>().at(0)->Text(), "6");
  EXPECT_FALSE(Item("p2")) << "the post was deleted";
}

TEST_F(BbsTest, ATopicIsMarkedNewUntilItsPostsAreLoaded) {
  const auto list = [](bool isNew) {
    return StringUtility::join(R"({"list":[{"topicId":"t1","topic":"かぶ","isNew":)", isNew ? "true" : "false", "}]}");
  };
  OpenBoard(HANA, "");
  Tap(*World::FindNode("globalBbsTab"));
  Reply("bbs.topic.list", list(true));
  BbsGlobalBbsContainer& global = view->GlobalBbsContainer();
  const auto topic = [&] { return global.Host().FindAllInSubtree<BbsGlobaTopicButton>().at(0); };
  const auto isMarked = [&] { return topic()->Host().Find("newIcon")->Active(); };
  Press(topic()->Button());
  EXPECT_TRUE(global.TopContainer().IsActive() && isMarked()) << "the mark stays until the posts are loaded";
  Wait(5);
  Reply("bbs.post.list", Posts("t1", Post(1, TARO, "a")));
  EXPECT_TRUE(!global.TopContainer().IsActive() && !isMarked());

  Press(view->BackButton());
  global.OnTappedTopicReloadButton();
  Wait(10);
  Reply("bbs.topic.list", list(true));
  Press(topic()->Button());
  Reply("bbs.post.list", Posts("t1", Post(1, TARO, "a") + "," + Post(2, TARO, "b")));
  EXPECT_TRUE(global.TimelineScroll().GetPostItem("p1") && global.TimelineScroll().GetPostItem("p2"));
}

TEST_F(BbsTest, PostsOfBlockedPlayersDisappear) {
  OpenBoard(HANA, Post(1, TARO, "a"));
  Call("OnUserBlock", TARO);
  EXPECT_EQ(Item("p1"), nullptr);
  Reply("bbs.post.list", Posts("land-hana01", Post(2, "jiro03", "b")));
  EXPECT_TRUE(view->IsOpen() && Item("p2"));
  Call("OpenBbs", TARO, TARO, "self");
  Call("OnUserBlock", TARO);
  EXPECT_FALSE(view->IsOpen()) << "the board belongs to the blocked player";
}

TEST_F(BbsTest, LikingADeletedPostRemovesIt) {
  OpenBoard(TARO, Post(1, TARO, "もう ない") + "," + Post(2, TARO, "まだ ある"));
  Press(*Item("p1"), "likeButton");
  EXPECT_TRUE(Item("p1")->Host().Find("likeButton")->Get<YRBaseButton>()->IsSelected()) << "at once";
  Reply("bbs.like", "!bbs.postNotFound");
  EXPECT_EQ(Item("p1"), nullptr);
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.ShowErrorToast,この投稿は削除されました"));

  Press(*Item("p2"), "likeButton");
  Press(*Item("p2"), "likeButton");
  Reply("bbs.like", "!bbs.alreadyLiked");
  EXPECT_FALSE(Answer("bbs.like", "{}")) << "the second tap sends nothing";
  EXPECT_FALSE(Item("p2")->Host().Find("likeButton")->Get<YRBaseButton>()->IsSelected());
}

TEST_F(BbsTest, ALikeWithoutReplyIsChecked) {
  OpenBoard(TARO, Post(1, TARO, "a"));
  const auto& heart = *Item("p1")->Host().Find("likeButton")->Get<YRBaseButton>();
  Press(*Item("p1"), "likeButton");
  Reply("bbs.like", "!disconnected");
  EXPECT_TRUE(heart.IsSelected());
  for (const bool isLiked : {true, false}) {
    Call("AskAnew");
    Reply("bbs.post.get", isLiked ? "!cluster.timeout" : Post(1, TARO, "a", R"(,"liked":false)"));
    EXPECT_EQ(heart.IsSelected(), isLiked) << "follows the server's state once the reply arrives";
  }
  Press(*Item("p1"), "likeButton");
  Reply("bbs.like", R"({"liked":true})");
  EXPECT_TRUE(heart.IsSelected()) << "it can be liked again";
}

TEST_F(BbsTest, PagesHaveNoGapsAndStayOnTheirBoard) {
  OpenBoard(TARO, Post(10, TARO, "a") + "," + Post(11, HANA, "b"));
  const auto order = [this] {
    std::string all;
    auto posts = view->SelfBbsContainer().Host().FindAllInSubtree<BbsPostItem>();
    std::ranges::sort(posts, std::greater(), [](auto* post) { return post->Y(); });
    for (auto* post : posts) {
      all += post->Id() + (post->Y() < 0 ? " " : "?");
    }
    return all;
  };
  EXPECT_GT(Item("p11")->Y(), Item("p10")->Y()) << "the newest is on top";
  view->SelfBbsContainer().OnTappedMorePostButton();
  EXPECT_TRUE(PendingCommands.empty()) << "the pause between requests is too short";
  Wait(5);
  EXPECT_THAT(Sent.back(), HasSubstr(R"("sinceId":null,"maxId":"p10")"));
  Reply("bbs.post.list", Posts("land-taro02", R"({"deletedBy":"postOwner","createdAt":7000},)" + Post(9, TARO, "c")));
  EXPECT_GT(Item("p10")->Y(), Item("p9")->Y());
  EXPECT_GT(Item("p9")->Y(), Item("postOwner7000")->Y());
  view->SelfBbsContainer().OnTappedReloadButton();
  Wait(5);
  EXPECT_THAT(Sent.back(), HasSubstr(R"("sinceId":null,"maxId":null)"));
  Reply("bbs.post.list", Posts("land-taro02", Post(11, HANA, "b") + "," + Post(12, TARO, "d"), true));
  EXPECT_EQ(order(), "p12 p11 p10 p9 postOwner7000 ") << "older ones stay below";
  view->SelfBbsContainer().OnTappedReloadButton();
  Wait(5);
  Reply("bbs.post.list", Posts("land-taro02", Post(50, TARO, "e"), true));
  EXPECT_EQ(order(), "p50 ") << "posts are missing between this one and the others";
  view->SelfBbsContainer().OnTappedMorePostButton();
  Wait(5);
  EXPECT_THAT(Sent.back(), HasSubstr(R"("maxId":"p50")"));

  Call("OpenBbs", "jiro03", "じろう", "self");
  Reply("bbs.post.list", Posts("land-taro02", Post(12, TARO, "late")));
  EXPECT_EQ(order(), "") << "the reply belongs to the previous board";
}

TEST_F(BbsTest, TheRulesMustBeAcceptedFirst) {
  Answers["bbs.agreement.get"] = R"({"agreed":false})";
  Open("Bbs", "OpenBbs", TARO, TARO, "self");
  view = World::FindComponent<BbsView>();
  EXPECT_TRUE(view->RuleWindow().IsActive());
  Press(view->RuleWindow().CancelButton());
  EXPECT_FALSE(view->RuleWindow().IsActive());
  EXPECT_FALSE(view->IsOpen());
  EXPECT_THAT(TakeCalls(), Contains("Area.SetForceSelfAreaAvatarStatus,0")) << "the avatar isn't busy any more";

  Call("OpenBbs", TARO, TARO, "self");
  Press(view->RuleWindow().ConfirmButton());
  Reply("bbs.agreement.agree", R"({"agreed":true})");
  EXPECT_TRUE(view->IsOpen());
  Press(view->RuleButton());
  EXPECT_FALSE(view->RuleWindow().ConfirmButton().IsActive());
  EXPECT_GT(Call("CloseBbs", true, true).Or(0.f), 0);
  EXPECT_FALSE(view->RuleWindow().IsActive()) << "nothing stays over the garden";
  EXPECT_EQ(Call("CloseBbs", true, true).Or(1.f), 0);
}

TEST_F(BbsTest, AClosedBoardShowsTheReason) {
  OpenBoard(TARO, Post(1, TARO, "a"));
  Answers["bbs.checkAvailable"] = R"({"isAvailable":false,"detail":{"type":"closed","reason":"おやすみ","blog":""}})";
  Press(*Item("p1"), "likeButton");
  TakeCalls();
  Reply("bbs.like", "!bbs.unavailable");
  EXPECT_THAT(TakeCalls(), Not(Contains(StartsWith("CommonUI.ShowErrorToast"))));
  EXPECT_FALSE(view->IsOpen());
  EXPECT_TRUE(view->InformationWindow().IsActive());
  EXPECT_EQ(World::FindNode("massage")->Get<YRText>()->Text(), "おやすみ");
  Press(view->InformationWindow().CancelButton());
  EXPECT_FALSE(view->InformationWindow().IsActive());
}

TEST_F(BbsTest, OwnPostsCanBeDeletedAndOthersReported) {
  OpenBoard(HANA, Post(1, HANA, "mine") + "," + Post(2, TARO, "his"));
  Press(*Item("p1"), "likeButton");
  EXPECT_TRUE(view->LikeList().IsActive());
  Reply("bbs.post.like.list", R"({"postId":"p1","total":1234,"likes":[{"user":{"code":"taro02","name":"たろう"}}]})");
  EXPECT_EQ(World::FindNode("totalCount")->Get<YRText>()->Text(), "(1,234)");
  Press(view->LikeList().CloseButton());

  Press(*Item("p2"), "optionBalloon/reportButton");
  auto& report = view->ReportWindow();
  EXPECT_FALSE(report.ExcuteButton().Enabled());
  Press(report.Check());
  Press(report.ExcuteButton());
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.ShowErrorToast,通報の理由を選択してください"));
  report.ResultPulldown().Select("3", false);
  Press(report.ExcuteButton());
  EXPECT_THAT(Sent.back(), HasSubstr(R"("postId":"p2","category":3)"));
  Reply("bbs.post.report", "{}");
  EXPECT_TRUE(view->ActionCompleteWindow().IsActive());

  EXPECT_FALSE(Item("p1")->Host().Find("optionBalloon/reportButton")->Active());
  Press(*Item("p1"), "optionBalloon/deleteButton");
  EXPECT_EQ(view->DeleteConfirmWindow().Text().Text(), "自分の\n<color=#FF7C79>書き込みを削除しますか？</color>");
  view->DeleteConfirmWindow().OnExcute();
  Reply("bbs.post.delete", "{}");
  EXPECT_EQ(Item("p1"), nullptr);

  Press(*Item("p2"), "optionBalloon/deleteButton");
  view->DeleteConfirmWindow().OnExcute();
  Reply("bbs.post.delete", "!disconnected");
  EXPECT_TRUE(Item("p2")) << "nobody knows";
  Call("AskAnew");
  Reply("bbs.post.get", "!bbs.postNotFound");
  EXPECT_EQ(Item("p2"), nullptr);
}

TEST_F(BbsTest, OnlyLoadedListsAreShownAsEmpty) {
  OpenBoard(HANA, Post(1, HANA, "mine"));
  const auto isEmpty = [](BaseUIComponent& list) { return list.Host().Find("empty")->ActiveInTree(); };
  Tap(*World::FindNode("notificationTab"));
  Reply("bbs.notification.list", "!server.error");
  EXPECT_TRUE(view->NotificationContainer().IsActive()) << "the player can try again there";
  EXPECT_FALSE(isEmpty(view->NotificationContainer()));
  view->NotificationContainer().OnTappedReloadButton();
  Wait(5);
  Reply("bbs.notification.list", R"({"list":[]})");
  EXPECT_TRUE(isEmpty(view->NotificationContainer()));

  Press(*Item("p1"), "likeButton");
  EXPECT_FALSE(isEmpty(view->LikeList()));
  Reply("bbs.post.like.list", R"({"postId":"p1","total":0,"likes":[]})");
  EXPECT_TRUE(isEmpty(view->LikeList()));
}

TEST_F(BbsTest, ClosingWhileOpeningRestoresTheGarden) {
  Answers.erase("bbs.checkAvailable");
  Open("Bbs", "ToggleSelfBbs", 0);
  TakeCalls();
  EXPECT_EQ(Call("CloseBbs", true, true).Or(1.f), 0);
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({"Area.SetForceSelfAreaAvatarStatus,0", "Area.SetNormalMode"}));
  Reply("bbs.checkAvailable", R"({"isAvailable":true})");
  EXPECT_FALSE(World::FindComponent<BbsView>()->IsOpen());
}

TEST_F(BbsTest, ABoardThatIsClosedToTheGuestCloses) {
  Open("Bbs", "OpenBbs", TARO, TARO, "self");
  Reply("bbs.post.list", "!bbs.notPermitted");
  EXPECT_FALSE(World::FindComponent<BbsView>()->IsOpen());
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("CommonUI.ShowErrorToast")));
}

TEST_F(BbsTest, TheTitleShowsTheOwnersNewName) {
  OpenBoard(HANA, "");
  Call("CloseBbs", false, true);
  Wait(5);
  Call("OpenBbs", HANA, "はなこ", "self");
  Wait(1);
  Reply("bbs.post.list", Posts("land-hana01", ""));
  EXPECT_EQ(World::FindNode("titleInput")->Get<YRInputField>()->GetInputText(), "はなこの掲示板");
}

TEST_F(BbsTest, ARefusedTitleIsRestored) {
  OpenBoard(HANA, "");
  auto& title = *World::FindNode("titleInput")->Get<YRInputField>();
  title.SetInputText("かぶどろぼう");
  title.OnEndEdit(title.GetInputText());
  Call("CloseBbs", false, true);
  Reply("bbs.topic.save", "!bbs.badword");
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("CommonUI.ShowErrorToast,不適切な表現"))) << "also where it is closed";
  Call("OpenBbs", HANA, HANA, "self");
  EXPECT_EQ(title.GetInputText(), HANA + "の掲示板");

  title.OnEndEdit("かぶ");
  title.Focus();
  title.SetInputText("かぶと わたし");
  Reply("bbs.topic.save", R"({"topicId":"land-hana01","topic":"かぶ"})");
  EXPECT_EQ(title.GetInputText(), "かぶと わたし") << "the reply doesn't replace newer input";
  Input::SetFocus(nullptr);
  Reply("bbs.topic.save", R"({"topicId":"land-hana01","topic":""})");
}
