// Tests of the bag with answers of a server.
#include "game/core/services/VeskClock.h"
#include "game/features/bag/PocketListView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

class PocketTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    Main->Model.UserStamina->Max = 30;
    Answers["user.item.list"] = Page({
        R"("code":"instant_heal_10","name":"みず","category":"heal","quantity":8)",
        R"("code":"instant_boost_60","name":"ひりょう","category":"boost","target":"plant","quantity":2)",
        R"("code":"instant_heal_10:expired","name":"ふるい","category":"heal","quantity":3,"end":1)",
        R"("code":"material_harvest_turnip","name":"かぶ","category":"harvest","quantity":24)",
    });
  }
  static std::string Page(const std::vector<std::string>& things) {
    std::string list;
    for (auto& thing : things) list += (list.empty() ? "{" : ",{") + thing + "}";
    const std::string count = std::to_string(things.size());
    return R"({"type":"all","page":1,"size":15,"maxpage":1,"total":)" + count + R"(,"list":[)" + list + "]}";
  }
  static auto Cells() { return World::FindComponent<PocketListView>()->Host().FindAllInSubtree<PocketItemView>(false); }
  static Node& Detail() { return *World::FindNode("detailView"); }
  static bool IsDetailOpen() { return World::FindNode("detailView") != nullptr; }
  static void Press(const char* button) { Tap(*Detail().Find(button)); }
  static std::string Message() {
    auto& text = *Detail().Find("messageText");
    return text.Active() ? text.Get<YRText>()->Text() : "";
  }
};

}  // namespace

TEST_F(PocketTest, ShowsTheActionsOfEachItem) {
  Open("Pocket", "OpenPocket", "", "");
  EXPECT_THAT(Sent, Contains(R"(user.item.list:{"type":"all","category":null,"page":1,"size":15})"));
  ASSERT_EQ(Cells().size(), 4u);
  struct {
    size_t Cell;
    const char *Button, *Message;
  } static const CASES[]{{0, "useButton", ""},
                         {1, "useButton", ""},
                         {2, "removeButton", "使用期限が過ぎています。捨てますか？"},
                         {3, "", ""}};
  for (auto& [cell, button, message] : CASES) {
    SCOPED_TRACE(cell);
    Tap(Cells()[cell]->Button());
    ASSERT_TRUE(IsDetailOpen());
    for (const char* one : {"useButton", "removeButton"}) {
      EXPECT_EQ(Detail().Find(one)->Active(), button == std::string_view(one)) << one;
    }
    EXPECT_EQ(Message(), message);
    Press("closeButton");
    EXPECT_FALSE(IsDetailOpen());
  }
}

TEST_F(PocketTest, ItemsTakeEffectAfterTheBagHasClosed) {
  Open("Pocket", "OpenPocket", "heal", "");
  EXPECT_THAT(Sent, Contains(HasSubstr(R"("type":"instant","category":"heal")")));
  Tap(Cells()[0]->Button());
  Press("useButton");
  Wait(1);
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::Pocket()));
  TakeCalls();
  ASSERT_TRUE(Answer("user.item.use", R"({"motion":"drink","effects":[{"type":"heal","power":10}]})"));
  EXPECT_THAT(TakeCalls(),
              AllOf(Contains("Main.RecoveryStaminaWithDrop,10,4300"), Contains(StartsWith("Area.OnUseItem"))));
}

TEST_F(PocketTest, ExpiredStacksAreThrownAwayAsAWhole) {
  Open("Pocket", "OpenPocket", "", "");
  Tap(Cells()[2]->Button());
  Answers["user.item.remove"] = "!item.noItem";
  Press("removeButton");
  EXPECT_THAT(TakeCalls(), Contains("CommonUI.ShowErrorToast,削除に失敗しました"));
  EXPECT_FALSE(IsDetailOpen());

  Tap(Cells()[2]->Button());
  Answers["user.item.remove"] = "!disconnected";
  Press("removeButton");
  EXPECT_THAT(TakeCalls(), Not(Contains(StartsWith("CommonUI.ShowErrorToast")))) << "it may have happened";
  EXPECT_FALSE(IsDetailOpen());

  Answers["user.item.remove"] = "{}";
  Answers["user.item.list"] = Page({});
  Tap(Cells()[2]->Button());
  Press("removeButton");
  Wait(1);
  EXPECT_THAT(Sent, Contains(R"(user.item.remove:{"quantity":3,"code":"instant_heal_10"})"));
  EXPECT_THAT(Cells(), IsEmpty());
  EXPECT_TRUE(World::FindNode("emptyText")->ActiveInTree());
}

TEST_F(PocketTest, IgnoresAnswersForFormerTabs) {
  Answers.clear();
  Open("Pocket", "OpenPocket", "", "");
  const auto tab = [](const char* key) { World::FindComponent<YRTabsViewController>()->OnSelectTab(key, ""); };
  tab("food");
  Wait(0.3);
  tab("craft");
  Wait(0.3);
  const std::string thing = R"("code":"material_food_salt","name":"しお","category":"food","quantity":1)";
  Answer("user.item.list", Page({thing, thing}));
  Answer("user.item.list", Page({thing, thing}));
  EXPECT_THAT(Cells(), IsEmpty());
  Answer("user.item.list", Page({thing}));
  Wait(0.1);
  EXPECT_EQ(Cells().size(), 1u);
  EXPECT_EQ(World::FindComponent<YRTabsViewController>()->CurrentParentTabKey, "craft");
}

TEST_F(PocketTest, KeepsItsCellsAfterAReconnect) {
  Open("Pocket", "OpenPocket", "", "");
  const auto before = Cells();
  Answers["user.item.list"] = Page({R"("code":"instant_heal_10","name":"みず","category":"heal","quantity":9)"});
  Call("AskAnew");
  Wait(1);
  EXPECT_THAT(Cells(), testing::ElementsAre(before[0])) << "a finger may be on one";
}
