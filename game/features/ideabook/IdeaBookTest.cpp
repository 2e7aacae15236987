#include "game/core/services/RecentCodes.h"
#include "game/features/ideabook/IdeaBookView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::StartsWith;

namespace {

constexpr const char* SOUP = R"({"code":"cooking_soup","name":"スープ","quantity":2,"materials":[
  {"code":"material_turnip","name":"かぶ","value":3,"quantity":7},{"code":"material_salt","name":"しお","value":2,"quantity":9}]})";

class IdeaBookTest : public SceneTest {
 protected:
  void Open(const std::string& list, int stamina = 10) {
    Answers["recipe.list"] = R"({"type":"cooking","maxpage":1,"page":1,"size":20,"total":)" +
                             std::string(list.empty() ? "0" : "1") + R"(,"list":[)" + list + "]}";
    Main->Model.UserStamina->Value = stamina;
    SceneTest::Open("CookingBook", "OpenIdeaBook", Kitchen);
    view = World::FindComponent<IdeaBookView>();
  }
  static void Press(const YRBaseButton& button) { const_cast<YRBaseButton&>(button).OnClick(Pointer()); }
  static void PressNamed(const char* name) { Press(*World::FindNode(name)->Get<YRBaseButton>()); }
  static std::string Text(const char* name) { return World::FindNode(name)->Get<YRText>()->Text(); }

  const IdeaBookOpenData Kitchen{
      .Id = 7, .FurnitureCode = "furniture_kitchen_a", .FurnitureCoord = {4, 5, 0}, .Type = "production"};
  WeakRef<IdeaBookView> view;
};

}  // namespace

TEST_F(IdeaBookTest, CooksTheSelectedRecipe) {
  Open(SOUP);
  EXPECT_EQ(Text("quantityText"), "7/3");
  EXPECT_TRUE(World::FindNode("makableLabel"));
  auto& plus = *World::FindNode("plusButton")->Get<YRBaseButton>();
  plus.OnDown(Pointer());
  plus.OnUp(Pointer());
  EXPECT_EQ(Text("quantityText"), "7/6");
  EXPECT_FALSE(plus.Enabled()) << "there is not enough for three";
  PressNamed("createButton");
  EXPECT_THAT(Text("confirmText"), HasSubstr("2個"));
  TakeCalls();
  PressNamed("excuteButton");
  Wait(0.6);
  EXPECT_THAT(Sent, Contains(AllOf(StartsWith("recipe.make"), HasSubstr(R"("x":4,"y":5)"), HasSubstr(R"("num":2)"))));
  Answer("recipe.make", R"({"recipe":"cooking_soup","motion":"simmer","drops":[{"code":"cooking_soup","value":2}]})");
  Wait(3);
  EXPECT_THAT(TakeCalls(),
              IsSupersetOf({StartsWith("Area.WaitingMotionLockScreen"), StartsWith("Area.OnAreaMake"),
                            StartsWith("GlobalUI.OnAreaMake"), StartsWith("Area.WaitingMotionUnLockScreen")}));
  EXPECT_THAT(RecentCodes::Read(LocalPreferences::CookingHistory, 15), ElementsAre("cooking_soup"));
}

TEST_F(IdeaBookTest, UnlocksTheGardenAfterARefusal) {
  Open(SOUP);
  PressNamed("createButton");
  PressNamed("excuteButton");
  Wait(0.6);
  TakeCalls();
  Answer("recipe.make", "!recipe.noMaterial");
  RunFrames(2);
  EXPECT_THAT(TakeCalls(),
              IsSupersetOf({StartsWith("Area.WaitingMotionUnLockScreen"), StartsWith("CommonUI.ShowErrorToast")}));
}

TEST_F(IdeaBookTest, ShowsAllRecipesIfNoneIsRecommended) {
  Open("");
  EXPECT_THAT(Sent, ElementsAre(HasSubstr(R"("recommend":true)"), testing::Not(HasSubstr("recommend"))));
  EXPECT_EQ(view->TabsView().CurrentParentTabKey, "cooking");
  EXPECT_EQ(Text("emptyText"), "レシピがありません");
  Sent.clear();
  view->TabsView().OnSelectTab("history");
  Wait(1);
  EXPECT_TRUE(Sent.empty()) << "nothing was cooked yet";
}

TEST_F(IdeaBookTest, ABookmarkReplacesTheList) {
  Open(SOUP);
  view->TabsView().OnSelectTab("cooking");
  Wait(1);
  EXPECT_EQ(view->Host().FindAllInSubtree<IdeaBookCookingListThumbnail>(false).size(), 1u);
}

TEST_F(IdeaBookTest, SelectsAnotherRecipeIfTheSelectedOneIsGone) {
  Open(SOUP);
  Answers["recipe.list"] = R"({"type":"cooking","maxpage":1,"page":1,"size":20,"total":1,"list":[
    {"code":"cooking_omelet","materials":[{"code":"material_egg","value":1,"quantity":5}]}]})";
  Call("AskAnew");
  Wait(1);
  EXPECT_EQ(Text("quantityText"), "5/1");

  Answers["recipe.list"] = R"({"type":"cooking","maxpage":1,"page":1,"size":20,"total":0,"list":[]})";
  Sent.clear();
  Call("AskAnew");
  Wait(1);
  EXPECT_THAT(Sent, Contains(AllOf(StartsWith("recipe.list"), Not(HasSubstr("recommend"))))) << "all there are";
}

TEST_F(IdeaBookTest, SelectsTheNextRecommendationOfAQuest) {
  Open(SOUP);
  Answers["recipe.list"] = R"({"type":"cooking","maxpage":1,"page":1,"size":20,"total":2,"list":[
    {"code":"cooking_omelet","materials":[{"code":"material_egg","value":1,"quantity":5}]},)" +
                           std::string(SOUP) + "]}";
  Call("CheckOpenToClose");
  Wait(1);
  Call("OpenIdeaBook", Kitchen);
  Wait(1);
  EXPECT_EQ(Text("quantityText"), "5/1");
}

TEST_F(IdeaBookTest, OpensWithTheDishOfTheQuestThatLeadsThere) {
  Open(SOUP);
  Call("CheckOpenToClose");
  Wait(1);
  Answers["recipe.list"] = R"({"type":"cooking","maxpage":1,"page":1,"size":20,"total":2,"list":[)" +
                           std::string(SOUP) +
                           R"(,{"code":"cooking_omelet","targetReward":{"code":"material_crystal_dew"},
    "materials":[{"code":"material_egg","value":1,"quantity":5}]}]})";
  Replies["Quest.TakeProduct"] = std::string("material_crystal_dew");
  Call("OpenIdeaBook", Kitchen);
  Wait(1);
  EXPECT_EQ(Text("quantityText"), "5/1");
}

TEST_F(IdeaBookTest, FindsTheDishOfAQuestFromAnyBookmark) {
  Open(SOUP);
  RecentCodes::Add(LocalPreferences::CookingHistory, "cooking_soup", 15);
  view->TabsView().OnSelectTab("history");
  Wait(1);
  Call("CheckOpenToClose");
  Wait(1);
  Answers["recipe.list"] = R"({"type":"cooking","maxpage":1,"page":1,"size":20,"total":1,"list":[
    {"code":"cooking_omelet","materials":[{"code":"material_egg","value":1,"quantity":5}]}]})";
  Replies["Quest.TakeProduct"] = std::string("cooking_omelet");
  Sent.clear();
  Call("OpenIdeaBook", Kitchen);
  Wait(1);
  EXPECT_THAT(Sent, ElementsAre(HasSubstr(R"("recommend":true)")));
  EXPECT_EQ(view->TabsView().CurrentParentTabKey, "recommend");
  EXPECT_EQ(Text("quantityText"), "5/1");
}

TEST_F(IdeaBookTest, KeepsARecipeSelectedBeforeTheAnswer) {
  Open(SOUP);
  Call("CheckOpenToClose");
  Wait(1);
  Answers.clear();
  Call("OpenIdeaBook", Kitchen);
  Wait(1);
  view->Recipes.OnTouch(view->Recipes.Things().front());
  Answer("recipe.list", R"({"type":"cooking","maxpage":1,"page":1,"size":20,"total":2,"list":[
    {"code":"cooking_omelet","materials":[{"code":"material_egg","value":1,"quantity":5}]},)" +
                            std::string(SOUP) + "]}");
  Wait(1);
  EXPECT_EQ(Text("quantityText"), "7/3");
}

TEST_F(IdeaBookTest, MakesNothingWithoutARecipe) {
  Open(SOUP);
  view->TabsView().OnSelectTab("history");
  Wait(1);
  Main->Model.SetUserStaminaData(Main->Model.UserStamina);
  EXPECT_FALSE(World::FindNode("createButton")->Get<YRBaseButton>()->Enabled());
}

TEST_F(IdeaBookTest, MakesNothingWithoutStamina) {
  Open(SOUP, 0);
  EXPECT_FALSE(World::FindNode("createButton")->Get<YRBaseButton>()->Enabled());
}

TEST_F(IdeaBookTest, ABookmarkResetsTheSeries) {
  Answers["recipe.series.list"] = R"({"list":[{"name":"スープ","recipes":["cooking_soup"]}]})";
  Open(SOUP);
  const auto marked = [] {
    std::string names;
    for (auto* button :
         World::FindComponent<IdeaBookSeriesPopup>()->Host().FindAllInSubtree<IdeaBookSeriesPopupButton>(false)) {
      if (button->Host().Find("selectOutline")->Get<Image>()->Tint == Colour::Rgb(0x78DBAD))
        names += button->Host().Find("title")->Get<YRText>()->Text();
    }
    return names;
  };
  view->TabsView().OnSelectTab("cooking");
  Wait(1);
  Press(view->SeriesButton());
  Wait(0.3);
  EXPECT_EQ(marked(), "すべてのレシピ");
  Press(World::FindComponent<IdeaBookSeriesPopup>()
            ->Host()
            .FindAllInSubtree<IdeaBookSeriesPopupButton>(false)
            .back()
            ->Button());
  Wait(1);
  Press(view->SeriesButton());
  Wait(0.3);
  EXPECT_EQ(marked(), "スープ");
  Press(view->SeriesPopup().CloseButton());
  view->TabsView().OnSelectTab("recommend");
  Wait(1);
  view->TabsView().OnSelectTab("cooking");
  Wait(1);
  Press(view->SeriesButton());
  Wait(0.3);
  EXPECT_EQ(marked(), "すべてのレシピ");
}
