// Tests of the dress-up screen with answers of a server.
#include "engine/render/Window.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/avatar/compose/FolderAvatarLoader.h"
#include "game/features/dressup/DressupView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

using Codes = std::vector<std::string>;

TEST(OutfitTest, FollowsTheLimits) {
  using Limit = Outfit::Limit;
  const struct {
    Codes Worn;
    std::string Tapped;
    Codes Then;
    Limit Why = Limit::None;
  } cases[]{
      {{"cloth_head_a", "cloth_head_b"}, "cloth_head_c", {"cloth_head_a", "cloth_head_b"}, Limit::Head},
      {{"cloth_head_a"}, "cloth_head_b", {"cloth_head_a", "cloth_head_b"}},
      {{"cloth_other_avatareffect-a"}, "cloth_other_avatareffect-b", {"cloth_other_avatareffect-a"}, Limit::Effect},
      {{"cloth_other_avatareffect-a", "cloth_other_1", "cloth_other_2", "cloth_other_3", "cloth_other_4",
        "cloth_other_5"},
       "cloth_other_6",
       {"cloth_other_avatareffect-a", "cloth_other_1", "cloth_other_2", "cloth_other_3", "cloth_other_4",
        "cloth_other_5"},
       Limit::Other},
      {{"cloth_other_hand_fix-a"}, "cloth_other_hand_fix-b", {"cloth_other_hand_fix-a"}, Limit::HandFix},
      {{"cloth_head_a", "cloth_body_a"}, "cloth_wig_a", {"cloth_wig_a", "cloth_body_a", "cloth_head_a"}},
      {{"cloth_foot_a", "cloth_wig_a", "cloth_head_a"}, "cloth_wig_b", {"cloth_foot_a", "cloth_wig_b", "cloth_head_a"}},
      {{"cloth_body_a", "cloth_foot_a"}, "cloth_body_b", {"cloth_foot_a", "cloth_body_b"}},
      {{"cloth_body_a", "cloth_foot_a"}, "cloth_body_a", {"cloth_foot_a"}},
  };
  for (const auto& [worn, tapped, then, why] : cases) {
    AvatarData avatar;
    avatar.Body = std::make_shared<BodyData>();
    avatar.Body->Item = worn;
    EXPECT_EQ(Outfit::Toggle(avatar, tapped), why) << tapped;
    EXPECT_EQ(avatar.Body->Item, then) << tapped;
  }
  AvatarData avatar;
  avatar.Body = std::make_shared<BodyData>();
  for (const char* const code : {"faceparts_mouth_a", "faceparts_eye_a", "faceparts_eye_b"})
    Outfit::Toggle(avatar, code);
  EXPECT_EQ(avatar.Body->Faceparts->Eye, "faceparts_eye_b");
  EXPECT_EQ(avatar.Body->Faceparts->Mouth, "faceparts_mouth_a");
}

TEST(FacesTest, ListsTheExpectedParts) {
  const struct {
    const char* Tab;
    size_t Count;
    std::vector<std::pair<size_t, int>> Parts;
  } tabs[]{{"face", 9, {{0, 0}, {8, 8}}},
           {"eyebrow", 47, {{0, -1}, {1, 42}, {46, 26}}},
           {"eye", 96, {{0, 86}, {10, 36}, {95, 35}}},
           {"nose", 49, {{0, 45}, {48, 16}}},
           {"mouth", 56, {{0, 51}, {55, 19}}},
           {"hairFront", 43, {{0, 0}, {1, 25}, {42, 24}}},
           {"hairBack", 56, {{1, 29}, {30, 23}, {32, 28}, {55, 17}}},
           {"mole", 5, {{0, -1}, {2, 1}, {3, 0}}},
           {"beard", 28, {{0, -1}, {15, 14}, {16, 16}, {27, 27}}},
           {"make", 6, {{0, 0}, {5, 1}}},
           {"option", 10, {{0, -1}, {9, 8}}}};
  EXPECT_EQ(CreateConfiguration::TabLabelDic.size(), std::size(tabs));
  for (const auto& [tab, count, parts] : tabs) {
    const auto items = CreateConfiguration::Items(tab);
    EXPECT_EQ(items.size(), count) << tab;
    for (const auto& [place, part] : parts) EXPECT_EQ(items.at(place)->Index, part) << tab << place;
  }
  const std::pair<const char*, std::vector<int>> colors[]{
      {"face", {6, 0, 1, 2, 3, 4, 5, 7, 8}}, {"cheek", {6, 7, 8, 0, 1, 2, 3, 4, 5}}, {"nose", {}}};
  for (const auto& [category, indices] : colors) {
    std::vector<int> found;
    for (const auto& chip : CreateConfiguration::Colors(category)) found.push_back(chip.Index);
    EXPECT_EQ(found, indices) << category;
  }
}

namespace {

struct LossyLoader final : FolderAvatarLoader {
  int Lost = 0;  // number of the next sheets that fail to load
  bool IsSilent = false;
  Codes Loaded;

  Task<std::shared_ptr<const Picture>> LoadAvatarItemContent(std::string category, std::string code,
                                                             bool isLowQuality) override {
    if (IsSilent) co_await AsyncResult<>();
    if (Lost > 0 && Lost--) throw std::runtime_error("lost");
    Loaded.push_back(code);
    co_return co_await FolderAvatarLoader::LoadAvatarItemContent(std::move(category), std::move(code), isLowQuality);
  }
};

class DressupTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    AvatarCreator::SetLoader(&sheets);
    const auto self = std::make_shared<AvatarData>();
    self->Code = "me";
    self->IsSelf = true;
    self->Body = std::make_shared<BodyData>();
    self->Body->Color = std::make_shared<ColorData>();
    AvatarCreator::SetDefaultBody(*self);
    self->Body->Item = {"cloth_head_straw_pk_2010"};
    Main->SetSelfAvatarData(self, true);
    Replies["Main.GetSelfCode"] = std::string("me");
    Answers = {{"user.cloth.list", R"({"page":1,"maxpage":1,"total":3,"category":"all","list":[
                  {"code":"cloth_head_straw_pk_2010","name":"むぎわら"},
                  {"code":"cloth_foot_wellies_standard","name":"ながぐつ"},
                  {"code":"cloth_head_bear_standard","name":"くま"}]})"},
               {"user.body.save", R"({"success":true})"},
               {"user.cloth.favorite", R"({"success":true})"},
               {"user.thumbnail.save", "{}"}};
  }
  ~DressupTest() override { AvatarCreator::SetLoader(nullptr); }

  void OpenMirror() {
    Open("Dressup", "IsOpen");
    view = World::FindComponent<DressupView>();
    Settle();
  }
  void Settle() {
    RunUntil([&] { return !view || (view->Preview().AvatarView() && !view->Preview().NowLoading()); });
  }
  void Choose(const char* code) {
    Tap(*World::FindNode(code));
    Wait(0.3);
    Settle();
  }
  Codes Worn() const { return Main->GetSelfAvatarData()->Body->Item; }
  bool IsThere() const { return Main->IsLoadedScene(ProjectScene::Dressup()); }

  LossyLoader sheets;
  WeakRef<DressupView> view;
};

}  // namespace

TEST_F(DressupTest, TriesOnAndSavesALook) {
  OpenMirror();
  const WeakRef before = view->Preview().AvatarView();
  Choose("cloth_foot_wellies_standard");
  EXPECT_FALSE(before) << "one look at a time";
  EXPECT_EQ(Worn(), Codes{"cloth_head_straw_pk_2010"}) << "only tried on";
  EXPECT_EQ(World::FindNode("itemName")->Get<YRText>()->Text(), "ながぐつ");
  Choose("cloth_head_straw_pk_2010");
  EXPECT_EQ(World::FindNode("itemName")->Get<YRText>()->Text(), "むぎわら") << "also what is taken off";
  Tap(view->SaveButton());
  RunUntil([&] { return !IsThere(); });
  EXPECT_THAT(Sent, Contains(HasSubstr(R"("item":["cloth_foot_wellies_standard"])")));
  EXPECT_THAT(Sent, Contains(HasSubstr("user.thumbnail.save")));
  EXPECT_EQ(Worn(), Codes{"cloth_foot_wellies_standard"});
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.LoadUserThumbnail,me,0"));
}

TEST_F(DressupTest, BackKeyAsksBeforeDiscardingUnsavedLook) {
  OpenMirror();
  const auto asks = [&] { return Call("AskBeforeBack").Or(false); };
  EXPECT_FALSE(asks());
  Choose("cloth_foot_wellies_standard");
  EXPECT_TRUE(asks() && view->ShowSceneConfirmWindow().IsActive());
  EXPECT_FALSE(asks()) << "the back key closes the question";
  view->ShowSceneConfirmWindow().OnCancel();
  EXPECT_TRUE(IsThere() && asks());
  view->ShowSceneConfirmWindow().OnExcute();
  RunUntil([&] { return !IsThere(); });
  EXPECT_EQ(Worn(), Codes{"cloth_head_straw_pk_2010"});
}

TEST_F(DressupTest, TurnsTheAvatarToTheFrontForFaces) {
  OpenMirror();
  for (int i = 0; i < 2; ++i) Tap("rotationButton");
  EXPECT_EQ(view->Preview().AvatarView()->GetDirection(), int(Direction::BackRight));
  Tap(view->AvatarMakeButton());
  EXPECT_EQ(view->Preview().AvatarView()->GetDirection(), int(Direction::FrontLeft));
}

TEST_F(DressupTest, SavesAPieceTappedJustBefore) {
  OpenMirror();
  Tap(*World::FindNode("cloth_foot_wellies_standard"));
  Tap(view->SaveButton());
  RunUntil([&] { return !IsThere(); });
  EXPECT_THAT(Sent, Contains(HasSubstr(R"("item":["cloth_head_straw_pk_2010","cloth_foot_wellies_standard"])")));
}

TEST_F(DressupTest, WearsPiecesTappedInQuickSuccession) {
  OpenMirror();
  Tap(*World::FindNode("cloth_foot_wellies_standard"));
  Choose("cloth_head_bear_standard");
  Wait(0.3);
  Settle();
  EXPECT_TRUE(view->List().IsWorn("cloth_foot_wellies_standard"));
  EXPECT_TRUE(view->List().IsWorn("cloth_head_bear_standard")) << "it is named";
  Tap(*World::FindNode("cloth_head_bear_standard"));
  Tap(view->RemoveAllButton());
  Wait(0.3);
  Settle();
  EXPECT_FALSE(view->List().IsWorn("cloth_head_bear_standard"));
}

TEST_F(DressupTest, KeepsTheLookAfterARefusal) {
  OpenMirror();
  Choose("cloth_foot_wellies_standard");
  for (const char* const no : {"!dressup.noStock", R"({"success":false})", "!disconnected"}) {
    Answers["user.body.save"] = no;
    Tap(view->SaveButton());
    Wait(0.5);
    EXPECT_TRUE(IsThere());
    EXPECT_EQ(Worn(), Codes{"cloth_head_straw_pk_2010"});
  }
  const auto tries = [&] {
    return std::ranges::count_if(Sent, [](auto& one) { return one.starts_with("user.body.save"); });
  };
  for (int i = 0; i < 3; ++i) Call("AskAnew"), Wait(0.5);
  EXPECT_EQ(tries(), 4) << "the mirror would stay closed as long as the server is silent";
  Tap(view->SaveButton());
  Wait(0.5);
  Answers["user.body.save"] = R"({"success":true})";
  Call("AskAnew");
  RunUntil([&] { return !IsThere(); });
  EXPECT_EQ(Worn().size(), 2u);
}

TEST_F(DressupTest, CanBeUsedAfterEachOutcome) {
  const auto answers = Answers;
  for (const char* const command : {"user.cloth.favorite", "user.body.save", "user.thumbnail.save"}) {
    Answers = answers;
    Answers.erase(command);
    CheckAllOutcomes({{command, [&] {
                         if (!IsThere()) OpenMirror();
                         Settle();
                         Tap(*World::FindNode("cloth_head_bear_standard"));
                         if (command == std::string_view("user.cloth.favorite")) {
                           Tap(*World::FindNode("cloth_head_bear_standard"));
                         } else {
                           Wait(0.3);
                           Settle();
                           Tap(view->SaveButton());
                         }
                       }}});
  }
}

TEST_F(DressupTest, ADoubleTapOnlyMakesAFavourite) {
  OpenMirror();
  Tap(*World::FindNode("cloth_head_bear_standard"));
  Tap(*World::FindNode("cloth_head_bear_standard"));
  Wait(0.5);
  EXPECT_THAT(Sent, Contains(HasSubstr("user.cloth.favorite")));
  EXPECT_TRUE(World::FindNode("cloth_head_bear_standard")->Find("thumbnail")->Get<ItemThumbnail>()->IsFavorite());
  Tap(view->SaveButton());
  RunUntil([&] { return !IsThere(); });
  EXPECT_THAT(Sent, Not(Contains(HasSubstr("user.body.save")))) << "nothing has changed";
}

TEST_F(DressupTest, AsksForAStarWhoseReplyWasLost) {
  Answers.erase("user.cloth.favorite");
  OpenMirror();
  Tap(*World::FindNode("cloth_head_bear_standard"));
  Tap(*World::FindNode("cloth_head_bear_standard"));
  Wait(0.5);
  Answers["user.cloth.list"] = R"({"page":1,"list":[{"code":"cloth_head_bear_standard","favorite":5}]})";
  ASSERT_TRUE(Answer("user.cloth.favorite", "!disconnected"));
  RequestRefetch();
  Wait(0.5);
  EXPECT_TRUE(World::FindNode("cloth_head_bear_standard")->Find("thumbnail")->Get<ItemThumbnail>()->IsFavorite());
}

TEST_F(DressupTest, LeavesTheMirrorAsItIsIfALookDoesNotLoad) {
  OpenMirror();
  const auto* const before = view->Preview().AvatarView();
  sheets.IsSilent = true;
  Tap(*World::FindNode("cloth_foot_wellies_standard"));
  Wait(2);
  EXPECT_TRUE(view->Preview().NowLoading());
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HoldLoading,0,True"));
  Main->Leave();
  Wait(0.1);
  EXPECT_FALSE(view->Preview().NowLoading());
  EXPECT_EQ(view->Preview().AvatarView(), before);
  EXPECT_FALSE(view->List().IsWorn("cloth_foot_wellies_standard")) << "it would be saved unseen";
  sheets.IsSilent = false;
  Choose("cloth_head_bear_standard");
  EXPECT_TRUE(view->Preview().IsWhole());
}

TEST_F(DressupTest, TheRowEndsWithItsLastItemOnTablets) {
  Screen::SetSize({1024, 768});
  std::string list;
  for (int i = 0; i < 16; ++i) {
    const std::string number = std::to_string(i);
    list += (i ? "," : "") + (R"({"code":"cloth_foot_)" + number + R"(","name":"くつ )" + number + "\"}");
  }
  Answers["user.cloth.list"] = R"({"page":1,"maxpage":1,"total":16,"category":"all","list":[)" + list + "]}";
  OpenMirror();
  World::FindNode("scrollController")->Get<YRFixedItemHScrollView>()->Scroll().SetScrollPosition({1, 1});
  Wait(0.3);
  Choose("cloth_foot_15");
  EXPECT_EQ(World::FindNode("itemName")->Get<YRText>()->Text(), "くつ 15") << "a finger reaches it";
  Screen::SetSize({1136, 640});
}

TEST_F(DressupTest, HidesClothesWhileEditingAFaceButSavesThem) {
  OpenMirror();
  Tap(view->AvatarMakeButton());
  Tap(view->ChangeClothesButton());
  Settle();
  view->CreateList().TabsView().OnSelectTab("make", "");
  Wait(0.3);
  Tap(*World::FindNode("makecheek1"));
  Settle();
  EXPECT_EQ(World::FindNode("colorButtonContainer")->Children().size(), 9u) << "the colours of cheeks";
  view->CreateList().TabsView().OnSelectTab("eye", "");
  Wait(0.3);
  Tap(view->PositionDownButton());
  Settle();
  Tap(view->SaveButton());
  RunUntil([&] { return !IsThere(); });
  const BodyData& body = *Main->GetSelfAvatarData()->Body;
  EXPECT_EQ(body.Color->Cheek, 0);
  EXPECT_EQ(body.Position->EyeY, 1);
  EXPECT_EQ(body.Item, Codes{"cloth_head_straw_pk_2010"});
}

TEST_F(DressupTest, AcceptsPartNumbersWithoutADrawing) {
  BodyData body;
  body.Part = std::make_shared<PartData>();
  body.Part->HairFront = std::numeric_limits<int32_t>::max();
  const auto items = CreateConfiguration::Items("hairFront");
  const auto isUsed = [&](auto& item) { return CreateConfiguration::IsUsed(*item, body); };
  EXPECT_TRUE(std::ranges::any_of(items, isUsed)) << "and the mirror doesn't stand still";
}

TEST_F(DressupTest, ReloadsMissingPiecesBeforeTakingPictures) {
  OpenMirror();
  Tap("cloth_head_straw_pk_2010");
  Wait(0.3);
  Settle();
  sheets.Lost = 2;  // each sheet is requested twice
  sheets.Loaded.clear();
  Choose("cloth_foot_wellies_standard");
  EXPECT_TRUE(sheets.Loaded.empty() && !view->Preview().IsWhole());
  Tap(view->SaveButton());
  RunUntil([&] { return !IsThere(); });
  EXPECT_EQ(sheets.Loaded, Codes{"cloth_foot_wellies_standard"});
}

TEST_F(DressupTest, SendsFailedPicturesWhenItOpensAgain) {
  OpenMirror();
  Answers["user.thumbnail.save"] = "!server.error";
  Choose("cloth_foot_wellies_standard");
  Tap(view->SaveButton());
  RunUntil([&] { return !IsThere(); });
  EXPECT_THAT(TakeCalls(), Not(Contains(HasSubstr("OpenShareViewOnly")))) << "it would show the old clothes";
  Answers["user.thumbnail.save"] = "{}";
  for (const bool isOld : {true, false}) {
    Sent.clear();
    OpenMirror();
    RunUntil([&] { return !Call("IsUnfinished").Or(true); });
    const auto isPicture = [](auto& one) { return one.starts_with("user.thumbnail"); };
    EXPECT_EQ(std::ranges::count_if(Sent, isPicture), isOld);
    Tap(view->SaveButton());
    RunUntil([&] { return !IsThere(); });
  }
}

TEST_F(DressupTest, KeepsTheListWhenTheSameWordIsSearchedAgain) {
  OpenMirror();
  view->List().TabsView().OnSelectTab("search", "");
  const auto search = [&](const char* word) {
    const size_t before = Sent.size();
    view->List().RequestSearch(word);
    Wait(0.5);
    return Sent.size() - before;
  };
  EXPECT_EQ(search("くま"), 1u);
  EXPECT_EQ(search("くま"), 0u);
  EXPECT_EQ(search("ながぐつ"), 1u);
}

TEST_F(DressupTest, ListsEachHairstyleOnce) {
  Main->GetSelfAvatarData()->Body->Part->HairFront = 32;  // part 32 has no drawing, so 31 is shown
  OpenMirror();
  Tap(view->AvatarMakeButton());
  view->CreateList().TabsView().OnSelectTab("hairFront", "");
  Wait(0.3);
  EXPECT_FALSE(World::FindNode("hairFront32"));
  ASSERT_TRUE(World::FindNode("hairFront31"));
  EXPECT_TRUE(World::FindNode("hairFront31")->Find("thumbnail")->Get<ItemThumbnail>()->IsSelected());
}
