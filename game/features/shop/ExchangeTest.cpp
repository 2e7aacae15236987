#include "game/features/shop/ExchangePresenter.h"
#include "game/platform/AnalyticsManager.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

class ExchangeTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    Node::Create("statistics").Add<AnalyticsManager>();
  }
  void Open(const char* exchange, const std::string& list) {
    Answers["exchange.list"] = R"({"size":20,"max":1,"maxpage":1,"page":1,"list":[)" + list + "]}";
    SceneTest::Open("Exchange", "OpenExchange", exchange, WeakRef<AreaAvatarView>());
    view = World::FindComponent<ExchangeView>();
  }
  void Touch() { view->Goods.OnTouch(view->Goods.Things().front()); }
  static void PressNamed(const char* name) { World::FindNode(name)->Get<YRBaseButton>()->OnClick(Pointer()); }
  static void OneMore() {
    auto* plus = World::FindNode("plusButton")->Get<YRBaseButton>();
    plus->OnDown(Pointer());
    plus->OnUp(Pointer());
  }
  static std::string Text(const char* name) { return World::FindNode(name)->Get<YRText>()->Text(); }

  WeakRef<ExchangeView> view;
};

constexpr const char* LAMP = R"({"code":"furniture_lamp","name":"ランプ","limit":-1,"quantity":1,"materials":[
  {"code":"material_a","name":"き","value":3,"quantity":10},{"code":"material_b","name":"いし","value":2,"quantity":5}]})";

}  // namespace

TEST_F(ExchangeTest, ExchangesItemsForItems) {
  Open("npc_non", LAMP);
  EXPECT_TRUE(World::FindNode("makableLabel"));
  Touch();
  OneMore();
  OneMore();
  EXPECT_EQ(Text("materialQuantityTextTmp"), "10/6") << "the count stays at 2, since the material suffices for two";
  PressNamed("makeButton");
  EXPECT_THAT(Text("confirmText"), HasSubstr("と交換します"));
  PressNamed("excuteButton");
  EXPECT_THAT(Sent, Contains(HasSubstr(R"("exchange":"npc_non","code":"furniture_lamp","quantity":2)")));
  TakeCalls();
  Answer("exchange.item",
         R"({"code":"furniture_lamp","limit":-1,"drops":[{"code":"furniture_lamp","name":"ランプ","value":2}]})");
  RunFrames(2);
  EXPECT_TRUE(view->CompleteWindow().IsActive());
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({StartsWith("GlobalUI.ReservationDropItem"),
                                                  StartsWith("Area.WaitingMotionUnLockScreen"),
                                                  StartsWith("Main.RequestUserInformationGet")}));
}

TEST_F(ExchangeTest, ShowsTheRemainingMaterialsAfterALateReply) {
  Open("npc_non", LAMP);
  Touch();
  EXPECT_EQ(Text("materialQuantityTextTmp"), "10/3");
  std::string fewer = LAMP;
  fewer.replace(fewer.find(R"("quantity":10)"), 13, R"("quantity":4)");
  Answers["exchange.list"] = R"({"size":20,"max":1,"maxpage":1,"page":1,"list":[)" + fewer + "]}";
  Call("AskAnew");
  Wait(0.5);
  EXPECT_EQ(Text("materialQuantityTextTmp"), "4/3");
}

TEST_F(ExchangeTest, DisablesExchangesWithoutMaterials) {
  Open("npc_non", R"({"code":"furniture_lamp","limit":-1,"materials":[{"code":"material_a","value":3,"quantity":2}]})");
  EXPECT_FALSE(World::FindNode("makableLabel"));
  Touch();
  EXPECT_EQ(Text("materialQuantityTextTmp"), "<color=#FF8B89>2</color>/3");
  EXPECT_FALSE(World::FindNode("makeButton")->Get<YRThickButton>()->Enabled());
}

TEST_F(ExchangeTest, ExchangesItemsForKindness) {
  Answers["user.item.list"] = R"({"list":[{"code":"material_kindness_normal","quantity":95}]})";
  Open(
      "npc_sitola-forest",
      R"({"code":"skinset_star","limit":2,"materials":[{"code":"material_kindness_normal","value":30,"quantity":95}]})");
  EXPECT_EQ(Text("valueText"), "95");
  EXPECT_EQ(World::FindNode("modeTitlePanel")->Get<YRImage>()->Y(), 0) << "the title is placed lower for kindness";
  Touch();
  EXPECT_EQ(Text("limitTextKind"), "あと2個交換可能");
  OneMore();
  EXPECT_EQ(Text("totalPriceKind"), "60");
  PressNamed("makeButton");
  PressNamed("excuteButton");
  Answer("exchange.item", "!exchange.badInput");
  RunFrames(2);
  EXPECT_THAT(TakeCalls(), Contains(StartsWith("CommonUI.ShowErrorToast")));
  Touch();
  EXPECT_TRUE(view->ExcutePopup().IsActive());
}
