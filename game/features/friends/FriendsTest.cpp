#include "game/features/friends/FriendsPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

class FriendsTest : public SceneTest {
 protected:
  void Open(MethodName how = "OpenFriends") {
    SceneTest::Open("Friends", std::move(how));
    view = World::FindComponent<FriendsView>();
  }
  void Reply(const char* command, const std::string& with) {
    ASSERT_TRUE(Answer(command, with)) << command;
    RunFrames(3);
  }
  void Choose(std::string_view tab) {
    view->OnSelectCategoryTab(std::string(tab));
    Wait(0.3);
  }
  static std::vector<FriendView*> Cards() {
    return World::FindNode("peopleScroll")->FindAllInSubtree<FriendView>(false);
  }
  template <class T> static T& Part(FriendView& card, const char* name) {
    for (auto* part : card.Host().FindAllInSubtree<T>()) {
      if (part->Host().Name == name) return *part;
    }
    throw std::out_of_range(name);
  }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }
  static std::string People(int count) {
    std::string list;
    for (int i = 0; i < count; ++i)
      list += (i ? "," : "") + std::string(R"({"code":"p)") + std::to_string(i) + R"(","isAllowLand":true})";
    return list;
  }

  WeakRef<FriendsView> view;
};

}  // namespace

TEST_F(FriendsTest, ListsFriendsPageByPage) {
  Open();
  ASSERT_THAT(Sent, testing::ElementsAre(
                        AllOf(StartsWith("friend.list"), HasSubstr(R"("page":1)"), HasSubstr(R"("size":21)"))));
  Reply("friend.list",
        R"({"page":1,"size":21,"maxpage":2,"total":30,"notification":{"receive":3},"list":[)" + People(20) + "]}");
  const size_t seen = Cards().size();
  EXPECT_LT(seen, 12u) << "only those that are seen have a card";
  Call("UpdateHelpFriend", std::string("p1"), 2);
  EXPECT_EQ(Part<BaseUIComponent>(*Cards()[1], "helpContainer").Host().FindAllInSubtree<YRImage>(false).size(), 2u);

  World::FindNode("peopleScroll")->Get<YRFixedItemHScrollView>()->Scroll().SetScrollPosition({1, 1});
  Wait(0.5);
  Reply("friend.list", R"({"page":2,"size":21,"maxpage":2,"total":30,"list":[)" + People(9) + "]}");
  EXPECT_EQ(Cards().size(), seen);
  Call("UpdateHelpFriend", std::string("p20"), 2);  // the second page must not show players of the first one
}

TEST_F(FriendsTest, RemovingAFavouriteSkipsNoPlayer) {
  Open();
  Choose(FriendsConst::Favorite);
  Reply("favorite.list", R"({"page":1,"size":21,"maxpage":2,"total":23,"list":[)" + People(21) + "]}");
  const auto first = std::make_shared<FriendData>();
  first->Code = "p0";
  view->OnClickUserThumbnail(first);
  World::FindNode("peopleScroll")->Get<YRFixedItemHScrollView>()->Scroll().SetScrollPosition({1, 1});
  Wait(0.5);
  EXPECT_THAT(Sent.back(), AllOf(StartsWith("favorite.list"), HasSubstr(R"("page":1)"), HasSubstr(R"("size":42)")));
}

TEST_F(FriendsTest, LateListsAreNotShownInAnotherTab) {
  Open();
  Choose(FriendsConst::Receive);
  Reply("friend.receive.list", R"({"list":[{"code":"dango","name":"<size=99>だんご","skinset":""}]})");
  Answer("friend.list", R"({"page":1,"size":21,"maxpage":1,"total":21,"list":[)" + People(21) + "]}");
  RunFrames(2);
  ASSERT_EQ(Cards().size(), 1u);

  Press(Part<YRBaseButton>(*Cards()[0], "actionButton"));
  EXPECT_TRUE(view->PopupWindow().IsActive());
  view->PopupWindow().OnClickAccept("dango");
  Reply("friend.approve", "!disconnected");
  EXPECT_FALSE(view->PopupWindow().IsActive()) << "the list tells whether it is answered";
  Press(Part<YRBaseButton>(*Cards()[0], "actionButton"));
  view->PopupWindow().OnClickAccept("dango");
  Reply("friend.approve", "!cluster.timeout");
  Wait(0.3);
  Reply("friend.receive.list", R"({"list":[{"code":"dango","name":"だんご","skinset":""}]})");
  RunFrames(2);
  const std::pair<const char*, const char*> ANSWERS[]{
      {"!friend.notReceive", R"({"list":[{"code":"dango","name":"だんご","skinset":""}]})"},
      {R"({"code":"dango"})", R"({"list":[]})"}};
  for (auto& [answer, left] : ANSWERS) {
    Press(Part<YRBaseButton>(*Cards()[0], "actionButton"));
    view->PopupWindow().OnClickAccept("dango");
    Reply("friend.approve", answer);
    EXPECT_FALSE(view->PopupWindow().IsActive()) << answer;
    Wait(0.3);
    Reply("friend.receive.list", left);
    RunFrames(2);
  }
  EXPECT_TRUE(Cards().empty());
}

TEST_F(FriendsTest, TheBackKeyAnswersNoFriendRequest) {
  Open();
  Choose(FriendsConst::Receive);
  Reply("friend.receive.list", R"({"list":[{"code":"dango","name":"だんご","skinset":""}]})");
  Press(Part<YRBaseButton>(*Cards()[0], "actionButton"));
  EXPECT_FALSE(World::FindNode("backButton")) << "the phone's back key would press it, and refuse";
  Call("OnEndShowFriendsList", false);  // hides the list, as rearranging the garden does
  EXPECT_FALSE(view->PopupWindow().IsActive());
}

TEST_F(FriendsTest, ALostListIsRequestedAgain) {
  Open();
  Sent.clear();
  Call("AskAnew");
  RunFrames(2);
  EXPECT_THAT(Sent, testing::ElementsAre(StartsWith("friend.list")));
}

TEST_F(FriendsTest, VisitsPlayersWhereTheyAre) {
  const struct {
    const char *Person, *Area;
  } CASES[]{{R"("isAllowLand":true)", "taro"},
            {R"("isAllowLand":true,"areaCode":"town")", "town"},
            {R"("isAllowLand":true,"isBlocked":true)", ""},
            {"\"left\":1", ""}};
  Open();
  std::string list;
  for (auto& one : CASES) list += std::string(list.empty() ? "" : ",") + R"({"code":"taro",)" + one.Person + "}";
  Reply("friend.list", R"({"page":1,"size":21,"maxpage":1,"total":4,"list":[)" + list + "]}");
  size_t place = 0;
  for (auto& [person, area] : CASES) {
    Main->Entered.clear();
    FriendView& card = *Cards()[place++];
    Press(Part<YRBaseButton>(card, "actionButton"));
    EXPECT_EQ(Main->Entered, *area ? std::vector<std::string>{area} : std::vector<std::string>{}) << person;
    EXPECT_EQ(Part<BaseUIComponent>(card, "balloonImage").IsActive(), !*area) << "it says why not";
  }
  EXPECT_THAT(TakeCalls(), Contains("AreaUI.OnEndFriendListMode,True"));
}

TEST_F(FriendsTest, ReopeningUpdatesTheList) {
  Open("OpenWithNews");
  Reply("friend.list", R"({"page":1,"size":21,"maxpage":1,"total":0,"list":[]})");
  const struct {
    MethodName Method;
    const char *List, *Total;
    size_t Cards;
  } CASES[]{{"OpenWithNews", R"({"code":"dango"})", "1", 1},
            {"OpenFriends", R"({"code":"dango"},{"code":"mochi"})", "2", 2},
            {"OpenFriends", R"({"code":"mochi"})", "1", 1}};
  size_t before = 0;
  for (auto& [method, list, total, cards] : CASES) {
    Call("HideUIMotion", true, false, false);
    Wait(0.5);
    Call(method);
    Wait(0.6);
    EXPECT_EQ(Cards().size(), before) << "until the reply comes";
    Reply("friend.list",
          std::string(R"({"page":1,"size":21,"maxpage":1,"total":)") + total + R"(,"list":[)" + list + "]}");
    EXPECT_EQ(Cards().size(), cards);
    before = cards;
  }
}

TEST_F(FriendsTest, SearchesEachWordOnce) {
  Open();
  Choose(FriendsConst::Search);
  const size_t sent = Sent.size();
  view->RequestSearchUser("もち");
  Wait(0.3);
  Reply("friend.search", R"({"list":[{"code":"mochi"}]})");
  EXPECT_EQ(Cards().size(), 1u);
  view->RequestSearchUser("もち");
  Wait(0.3);
  EXPECT_EQ(Sent.size(), sent + 1);
  Choose(FriendsConst::Receive);
  Choose(FriendsConst::Search);
  const size_t before = Sent.size();
  view->RequestSearchUser("もち");
  Wait(0.3);
  EXPECT_EQ(Sent.size(), before + 1) << "its results are gone since another list was shown";
  Reply("friend.search", R"({"list":[{"code":"mochi"}]})");
  EXPECT_EQ(Cards().size(), 1u);
  view->RequestSearchUser("ことり");
  Wait(0.3);
  Reply("friend.search", "{}");
  EXPECT_THAT(World::FindNode("emptyText")->Get<YRText>()->Text(), HasSubstr("いません"));
}

TEST_F(FriendsTest, ClosingWhileLoadingRestoresTheGarden) {
  Open();
  TakeCalls();
  Main->CloseScene(ProjectScene::Friends());
  EXPECT_THAT(TakeCalls(), Contains("AreaUI.OnEndFriendListMode,True"));
}
