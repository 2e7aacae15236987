// Tests of closet and trunk room with answers of a server.
#include "game/core/services/StringUtility.h"
#include "game/features/storage/StorageView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class StorageTest : public SceneTest {
 protected:
  static std::string Page(int page, int total, const char* rest = "", int size = 40) {
    std::string list;
    for (int i = (page - 1) * size; i < std::min(total, page * size); ++i) {
      list += StringUtility::join(list.empty() ? "{" : ",{", R"("code":"t)", i, R"(","name":"T)", i, '"', rest, "}");
    }
    return StringUtility::join(R"({"page":)", page, R"(,"size":40,"maxpage":)", (total + 39) / 40, R"(,"total":)",
                               total, R"(,"list":[)", list, "]}");
  }
  static Node& Part(const char* name) { return *World::FindNode(name); }
  static std::string Text(const char* name) { return Part(name).Get<YRText>()->Text(); }
  static bool IsEnabled(const char* button) { return Part(button).Get<YRBaseButton>()->Enabled(); }
  static auto Things() { return Part("itemScroll").FindAllInSubtree<StorageItem>(false); }
  static void Touch(size_t place) {
    Tap(*Things()[place]);
    Wait(0.3);
  }
  static void Confirm() { Tap(*Part("confirmView").Find("applyButton")); }
  bool IsClosed() const { return !Main->IsLoadedScene(ProjectScene::Storage()); }
};

}  // namespace

TEST_F(StorageTest, MovesSelectedThingsIntoTheStorage) {
  Answers["user.cloth.list"] = Page(1, 12);
  Open("Storage", "Open", "closet");
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
  EXPECT_EQ(Text("kindCountText"), "所持種類数：12");
  EXPECT_FALSE(IsEnabled("applyButton"));
  Touch(0);
  Touch(3);
  Touch(0);  // deselects the thing
  EXPECT_EQ(Text("itemNameText"), "T0");
  Tap(Part("applyButton"));
  Confirm();
  Answers["user.cloth.list"] = Page(1, 11);
  ASSERT_TRUE(Answer("user.cloth.storage.putin", R"({"success":true})"));
  EXPECT_THAT(Sent, Contains(R"(user.cloth.storage.putin:{"category":"all","itemList":["t3"]})"));
  Wait(0.3);
  EXPECT_EQ(Text("kindCountText"), "所持種類数：11");
  EXPECT_FALSE(IsEnabled("applyButton"));
  TakeCalls();
  Tap(Part("closeButton"));
  RunUntil([&] { return IsClosed(); });
  EXPECT_THAT(TakeCalls(), ElementsAre("CommonUI.HoldLoading,0,True", "CommonUI.HandOverLoading",
                                       "Dressup.ForceListReset", "Dressup.OnSelectCategoryTab,all,",
                                       "CommonUI.HideLoading,True", "Dressup.BackFromStorageScene"));
}

TEST_F(StorageTest, ThingsInUseCantBeMoved) {
  Answers["user.cloth.list"] = Page(1, 2, R"(,"usedBy":["user"])");
  Open("Storage", "Open", "closet");
  Touch(1);
  EXPECT_EQ(Text("itemNameText"), "T1");
  EXPECT_FALSE(IsEnabled("applyButton"));
  EXPECT_TRUE(IsEnabled("detailButton"));
}

TEST_F(StorageTest, ADoubleTapMakesAFavourite) {
  Answers["user.furniture.list"] = Page(1, 2);
  Open("Storage", "Open", "trunkroom");
  Tap(*Things()[0]);
  Touch(0);
  EXPECT_THAT(Sent, Contains(R"(user.furniture.favorite:{"code":"t0"})"));
  EXPECT_FALSE(IsEnabled("applyButton")) << "it was not selected";
  const auto isFavorite = [] {  // whether the first thing has a star
    return std::ranges::any_of(Things()[0]->Host().FindAllInSubtree<YRText>(false),
                               [](auto* text) { return text->Text() == "f"; });
  };
  EXPECT_TRUE(isFavorite()) << "at once";
  ASSERT_TRUE(Answer("user.furniture.favorite", "{}"));
  Wait(0.1);
  EXPECT_TRUE(isFavorite());
  Tap(*Things()[0]);
  Touch(0);
  EXPECT_FALSE(isFavorite());
  ASSERT_TRUE(Answer("user.furniture.favorite", "!server.error"));
  Wait(0.1);
  EXPECT_TRUE(isFavorite()) << "nobody has agreed";
  Tap(Part("closeButton"));
  RunUntil([&] { return IsClosed(); });
  EXPECT_THAT(TakeCalls(), Contains("AreaUI.OnSelectFurinuteCategoryTab,all,,True"))
      << "it has stars in that list, too";
}

TEST_F(StorageTest, TappingTheSearchButtonAgainKeepsTheWord) {
  Answers["user.furniture.list"] = Page(1, 2);
  Open("Storage", "Open", "trunkroom");
  const auto search = [] { World::FindComponent<StorageView>()->Room().OnTappedMenuButton("search", "検索"); };
  search();
  auto& field = *Part("searchInputField").Get<YRInputField>();
  field.SetInputText("つくえ");
  field.OnEndEdit("つくえ");
  Wait(0.3);
  Sent.clear();
  search();
  Wait(0.3);
  EXPECT_EQ(field.GetInputText(), "つくえ");
  EXPECT_THAT(Sent, IsEmpty());
}

TEST_F(StorageTest, LoadsLongListsPageByPage) {
  Answers["user.furniture.list"] = Page(1, 2000);
  Open("Storage", "Open", "trunkroom");
  EXPECT_EQ(Things().size(), 40u);
  Answers.clear();
  auto& scroll = Part("itemScroll").Get<YRFixedItemHScrollView>()->Scroll();
  scroll.SetScrollPosition({0.05f, 1});  // scrolls ten groups further
  for (int page = 2; page <= 4; ++page) {
    Wait(0.3);
    ASSERT_TRUE(Answer("user.furniture.list", Page(page, 2000))) << page;
  }
  Wait(0.3);
  EXPECT_EQ(Things().size(), 40u) << "all are filled";
}

TEST_F(StorageTest, AReconnectionKeepsTicksAndPlace) {
  Answers["user.furniture.list"] = Page(1, 40);
  Open("Storage", "Open", "trunkroom");
  Touch(3);
  Touch(7);
  auto& scroll = Part("itemScroll").Get<YRFixedItemHScrollView>()->Scroll();
  scroll.SetScrollPosition({0.4f, 1});
  RequestRefetch();
  Wait(0.5);
  EXPECT_FLOAT_EQ(scroll.GetScrollPosition().x, 0.4f);
  Answers["user.furniture.list"] = Page(1, 5);  // some things were moved, but the answer was lost
  RequestRefetch();
  Wait(0.5);
  Tap(Part("applyButton"));
  Confirm();
  EXPECT_THAT(Sent, Contains(testing::EndsWith(R"("itemList":["t3"]})")));
}

TEST_F(StorageTest, AReconnectionKeepsTheEndOfALongList) {
  Answers["user.furniture.list"] = Page(1, 76);
  Open("Storage", "Open", "trunkroom");
  Answers.clear();
  const auto& list = *Part("itemScroll").Get<YRFixedItemHScrollView>();
  list.Scroll().SetScrollPosition({1, 1});
  Wait(0.3);
  ASSERT_TRUE(Answer("user.furniture.list", Page(2, 76)));
  RequestRefetch();
  Wait(0.3);
  ASSERT_TRUE(Answer("user.furniture.list", Page(1, 76, "", 80)));
  Wait(0.3);
  EXPECT_EQ(list.List.back()->Index, 7) << "the last group";
}

TEST_F(StorageTest, CanBeClosedWhenTheListFails) {
  Answers["user.furniture.list"] = Page(1, 2);
  Open("Storage", "Open", "trunkroom");
  Answers["user.furniture.storage.list"] = "!cluster.notExist";
  Tap(Part("pullTabButton"));
  Wait(0.3);
  EXPECT_THAT(Things(), IsEmpty()) << "what was listed lies elsewhere";
  Tap(Part("pushTabButton"));
  Wait(0.3);
  EXPECT_EQ(Things().size(), 2u);
  TakeCalls();
  Tap(Part("closeButton"));
  RunUntil([&] { return IsClosed(); });
  EXPECT_THAT(TakeCalls(), ElementsAre("AreaUI.BackFromStorageScene"));

  Answers["user.furniture.list"] = "!cluster.notExist";
  Open("Storage", "Open", "trunkroom");
  RunUntil([&] { return IsClosed(); });
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.HideLoading,True"));
}
