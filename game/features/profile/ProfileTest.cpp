#include "game/features/profile/HonorView.h"
#include "game/features/profile/ProfilePresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

class ProfileTest : public SceneTest {
 protected:
  void Open(std::string profile) {
    Answers["user.profile.get"] = std::move(profile);
    SceneTest::Open("Profile", "Open", std::string("mochi"));
    view = World::FindComponent<ProfileView>();
    RunUntil([&] { return view->IsActive; });
    Wait(0.5);
  }
  /// Returns the part with this name, even if it is hidden.
  template <class T = BaseUIComponent> T& Part(const char* name) const {
    for (T* part : view->Host().FindAllInSubtree<T>()) {
      if (part->Host().Name == name) return *part;
    }
    throw std::out_of_range(name);
  }
  YRBaseButton& Button(const char* name) const { return Part<YRBaseButton>(name); }
  bool IsShown(const char* name) const { return Part(name).IsActive(); }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }
  void Press(const char* name) const { Press(Button(name)); }
  void Reply(const char* command, const char* with) {
    ASSERT_TRUE(Answer(command, with)) << command;
    RunFrames(2);
  }

  WeakRef<ProfileView> view;
};

struct LateHost final : Owner, ITextureLoader {
  static inline AsyncResult<TextureRef> Face;

  Task<TextureRef> CreateLoadTask(std::string) override { co_return co_await Face; }
  bool ClearCacheFile(std::string_view) override { return false; }
};

}  // namespace

TEST_F(ProfileTest, EnablesTheButtonsThatFitTheRelation) {
  const struct {
    const char* Relation;
    bool CanAsk, Friend, Star, Board;
  } CASES[]{
      {R"("isAllowFriendRequest":true,"isAllowFavorite":true,"bbs":{"isAllowRead":true})", true, true, true, true},
      {R"("isAllowFriendRequest":true,"isFriendRequest":true)", false, true, false, false},
      {R"("isFriendReceive":true)", true, true, false, false},
      {R"("isFriend":true,"isFavorite":true,"bbs":{"isAllowRead":true})", false, true, true, true},
      {R"("isFriend":true,"isAllowFavorite":true,"isBlocked":true,"bbs":{"isAllowRead":true})", false, false, false,
       false},
      {R"("isAllowFriendRequest":true,"isAllowFavorite":true,"isBlocking":true)", false, false, false, false},
  };
  Open(R"({"code":"mochi"})");
  for (auto& [relation, canAsk, isFriend, star, board] : CASES) {
    Answers["user.profile.get"] = std::string(R"({"code":"mochi",)") + relation + "}";
    Call("Open", std::string("mochi"));
    Wait(0.5);
    EXPECT_EQ(IsShown("requestFriendButton") && Button("requestFriendButton").Enabled(), canAsk) << relation;
    EXPECT_EQ(IsShown("friendButton"), isFriend) << relation;
    EXPECT_EQ(IsShown("favoriteButton"), star) << relation;
    EXPECT_EQ(Button("bbsButton").Enabled(), board) << relation;
  }
}

TEST_F(ProfileTest, SendsFriendRequestsAndBlocks) {
  Open(R"({"code":"mochi","name":"<b>もち","isAllowFriendRequest":true,"isAllowFavorite":true})");
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,False"));
  Press("requestFriendButton");
  EXPECT_TRUE(view->RequestFriendConfirmView().IsActive());
  Press(view->RequestFriendConfirmView().SubmitButton());
  EXPECT_FALSE(view->RequestFriendConfirmView().IsActive());
  Reply("friend.request", R"({"success":true})");
  EXPECT_FALSE(Button("requestFriendButton").Enabled());

  Call("AskAnew");
  RunFrames(2);
  EXPECT_TRUE(Button("requestFriendButton").Enabled()) << "the server knows of none";
  Press("requestFriendButton");
  Press(view->RequestFriendConfirmView().SubmitButton());
  Answers["user.profile.get"] = R"({"code":"mochi","name":"もち","isFriend":true,"isAllowFavorite":true})";
  Reply("friend.request", "!friend.alreadyFriend");
  EXPECT_TRUE(IsShown("friendButton")) << "the other one has asked, too";

  Answers["user.profile.get"] = R"({"code":"mochi","name":"もち","isFriendReceive":true,"isAllowFavorite":true})";
  Call("AskAnew");
  RunFrames(2);
  Press("requestFriendButton");
  Answers["user.profile.get"] = R"({"code":"mochi","name":"もち","isFriend":true,"isAllowFavorite":true})";
  Press(view->AcceptFriendConfirmView().SubmitButton());
  Reply("friend.approve", R"({"code":"mochi"})");
  EXPECT_FALSE(view->AcceptFriendConfirmView().IsActive() || IsShown("requestFriendButton")) << "they are friends";

  Press("blockButton");
  Press(view->BlockConfirmView().SubmitButton());
  EXPECT_TRUE(view->BlockConfirmView().IsActive()) << "until it is done";
  Answer("user.block", "!disconnected");
  EXPECT_FALSE(view->BlockConfirmView().IsActive()) << "it may be done";
  Press("blockButton");
  Press(view->BlockConfirmView().SubmitButton());
  Reply("user.block", R"({"block":true})");
  EXPECT_FALSE(view->BlockConfirmView().IsActive() || IsShown("favoriteButton"));
  EXPECT_TRUE(IsShown("blockText"));
  EXPECT_THAT(TakeCalls(), Contains("Friends.UpdateFriendList"));
}

TEST_F(ProfileTest, AMissingProfileClosesTheScene) {
  for (const bool isRefused : {true, false}) {
    SceneTest::Open("Profile", "Open", std::string("nobody"));
    TakeCalls();
    if (!isRefused) Replies["Area.HasAreaReloadData"] = true;
    Answer("user.profile.get", isRefused ? "!user.empty" : "{}");
    Wait(0.5);
    EXPECT_THAT(TakeCalls(),
                AllOf(Contains("CommonUI.HideLoading,False"), Contains("Area.SetForceSelfAreaAvatarStatus,0")));
    EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::Profile()));
  }
}

TEST_F(ProfileTest, ClosingRestoresTheGarden) {
  const std::string open = R"({"code":"mochi","bbs":{"isAllowRead":true}})";
  Open(open);
  Press("changeHonorButton");
  Main->OpenScene(ProjectScene::Honor());
  RunUntil([&] { return Main->IsLoadedScene(ProjectScene::Honor()); });
  TakeCalls();
  Call("CheckOpenToClose");  // called when the garden's owner rearranges it
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::Honor()));
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.PlayUnlimitedStaminaEffect"));

  Open(open);
  Press("bbsButton");  // the server doesn't answer
  Wait(0.5);
  EXPECT_THAT(TakeCalls(), AllOf(Contains("Area.SetNormalMode"), Contains("Area.SetForceSelfAreaAvatarStatus,0")));
}

TEST_F(ProfileTest, RefusalsAreShownAfterClosing) {
  Open(R"({"code":"me","isSelf":true})");
  view->SelfView().OnEndEditNickName("わるい");
  World::FindComponent<ProfilePresenter>()->Host().Destroy();
  RunFrames(2);
  TakeCalls();
  ASSERT_TRUE(Answer("user.name.update", "!user.forbiddenWord"));
  EXPECT_THAT(TakeCalls(), Contains(HasSubstr("CommonUI.ShowErrorToast")));
}

TEST_F(ProfileTest, SavesNameAndIntroduction) {
  Open(R"({"code":"me","isSelf":true,"word":{"message":"やあ"}})");
  view->SelfView().SelfSetting(true);
  auto& name = Part<YRInputField>("nickNameInputText");
  name.SetInputText("ab\ncdefghijk");
  name.OnEndEdit(name.GetInputText());
  EXPECT_THAT(Sent, Contains(HasSubstr(R"("name":"abcdefghij")")));
  name.SetInputText("ab😀cd");
  name.OnEndEdit(name.GetInputText());
  EXPECT_THAT(Sent, Contains(HasSubstr(R"("name":"abcd")")));
  ASSERT_TRUE(Answer("user.name.update", "{}"));
  ASSERT_TRUE(Answer("user.name.update", "{}"));
  name.SetInputText("わるい");
  name.OnEndEdit(name.GetInputText());
  ASSERT_TRUE(Answer("user.name.update", "!user.forbiddenWord"));
  Wait(0.1);
  EXPECT_EQ(name.GetInputText(), "abcd") << "the server has refused it";
  EXPECT_THAT(TakeCalls(), Contains(HasSubstr("CommonUI.ShowErrorToast")));
  auto& introduction = Part<YRInputField>("selfIntroductionInputText");
  introduction.SetInputText("わるいけど ながい");
  introduction.OnEndEdit(introduction.GetInputText());
  ASSERT_TRUE(Answer("user.description.update", "!user.forbiddenWord"));
  Wait(0.1);
  EXPECT_EQ(introduction.GetInputText(), "わるいけど ながい") << "one word of it can be changed";
  name.SetInputText("もち");
  name.OnEndEdit(name.GetInputText());
  Answers["user.profile.get"] = R"({"code":"me","isSelf":true,"name":"もち","word":{"message":"やあ"}})";
  ASSERT_TRUE(Answer("user.name.update", "!cluster.timeout"));
  Wait(0.5);
  EXPECT_EQ(name.GetInputText(), "もち") << "only its answer was lost";

  Answers["user.action.list"] = R"({"list":[]})";
  Answers["user.reaction.get"] =
      R"({"welcome":{},"thanks":{},"waiting":{},"word":{"message":"や\nあ","action":"joy"}})";
  Press("talkEditButton");
  Wait(1);
  ProfileReactionView& editor = view->ProfileReactionView();
  ASSERT_TRUE(editor.IsActive());
  editor.Close();
  EXPECT_FALSE(editor.IsActive() || view->ProfileReactionConfirmView().IsActive()) << "nothing has changed";

  Press("talkEditButton");
  Wait(1);
  Part("profileView").Host().FindAllInSubtree<YRInputField>().front()->SetInputText("またね");
  editor.Close();
  view->ProfileReactionConfirmView().OnExcute();
  EXPECT_THAT(Sent.back(), HasSubstr(R"("action":"joy")"));
  Reply("user.reaction.save", R"({"success":true})");
  Wait(1);
  EXPECT_EQ(Part<YRText>("talkText").Text(), "またね");
  EXPECT_TRUE(IsShown("talkBalloon"));

  for (const char* const words : {"ひとつ", "ふたつ"}) {
    Press("talkEditButton");
    Wait(1);
    Part("profileView").Host().FindAllInSubtree<YRInputField>().front()->SetInputText(words);
    editor.Close();
    view->ProfileReactionConfirmView().OnExcute();
  }
  Answers["user.profile.get"] = R"({"code":"me","isSelf":true,"word":{"message":"ふたつ"}})";
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(Answer("user.reaction.save", "!cluster.timeout"));
  Wait(1);
  EXPECT_EQ(Part<YRText>("talkText").Text(), "ふたつ") << "they have been saved";
}

TEST_F(ProfileTest, HalfANameIsNeitherLostNorSaved) {
  Open(R"({"code":"me","isSelf":true,"name":"もち"})");
  view->SelfView().SelfSetting(true);
  auto& name = Part<YRInputField>("nickNameInputText");
  name.Focus();
  Input::QueueEvent({.Action = InputEvent::Type, .Text = "ご"});
  RunFrames(1);
  EXPECT_TRUE(Call("IsUnfinished").Or(false)) << "the garden's owner has to wait";
  Sent.clear();
  Call("HideAndCloseProfile");
  RunFrames(2);
  EXPECT_THAT(Sent, testing::IsEmpty());
}

TEST_F(ProfileTest, TheShareCardIsSavedOnceItsPictureIsLoaded) {
  const auto usual = std::exchange(ITextureLoader::CreateForView, [] { return std::make_unique<LateHost>(); });
  Replies["CommonUI.CreateShareImage"] = Texture::From(Picture(4, 4));
  SceneTest::Open("Profile", "OpenShareViewOnly", std::string("mochi"), std::string("Dressup"));
  view = World::FindComponent<ProfileView>();
  YRThickButton& save = view->ProfileShareView().SaveButton();
  EXPECT_FALSE(save.Enabled()) << "it would be a meadow";
  EXPECT_TRUE(Call("IsUnfinished").Or(false)) << "a new day would take it away";
  LateHost::Face(Texture::From(Picture(4, 4)));
  RunFrames(2);
  int kept = 0;
  const auto isKept = [&] {
    return (kept += int(std::ranges::count(TakeCalls(), "CommonUI.ShowToast,保存しました"))) > 0;
  };
  DoubleTap(save);
  RunUntil(isKept);
  RunUntil([&] { return save.Enabled(); });
  isKept();
  EXPECT_EQ(kept, 1);
  ITextureLoader::CreateForView = usual;
}

TEST_F(ProfileTest, ATitleCanBeChosen) {
  Answers["user.trophy.list"] = R"({"list":[
      {"code":"a","name":"かぶ","badge":"turnip_silver_gold","isSetting":true,"description":"ころころ"},
      {"code":"b","name":"ひみつ","badge":"x_green","isLocked":true}]})";
  SceneTest::Open("Honor", "OpenHonor");
  const auto items = World::FindComponent<YRGridLayout>()->Host().FindAllInSubtree<HonorItemView>();
  ASSERT_EQ(items.size(), 3u);
  EXPECT_FALSE(items[0]->IsSelected());
  EXPECT_TRUE(items[1]->IsSelected());
  EXPECT_FALSE(items[2]->Enabled());
  Press(*items[2]);
  Press(*items[0]);
  YRThickButton& save = World::FindComponent<HonorListView>()->SaveButton();
  Press(save);
  EXPECT_THAT(Sent.back(), AllOf(StartsWith("user.trophy.save"), HasSubstr("null")));
  Tap("cancelButton");
  EXPECT_TRUE(Main->IsLoadedScene(ProjectScene::Honor())) << "their page would not know";
  Reply("user.trophy.save", R"({"success":false})");
  EXPECT_THAT(TakeCalls(), Not(Contains("Profile.OnCloseHonor")));
  Press(save);
  Reply("user.trophy.save", R"({"success":true})");
  EXPECT_THAT(TakeCalls(), AllOf(Contains(StartsWith("Profile.OnSaveHonor")), Contains("Profile.OnCloseHonor")));
}
