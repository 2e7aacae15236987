#include "game/features/shop/SpotShopViews.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

struct SpotShopTest : SceneTest {
  static void PressNamed(const char* name) { World::FindNode(name)->Get<YRBaseButton>()->OnClick(Pointer()); }
  static constexpr const char* LIST = R"({"shop":"npc_wagon","list":[
    {"code":"itemset_a","name":"ふく","type":"itemset","limit":1,"price":{"tesselCoin":50},"innerItems":[{"code":"cloth_a","name":"ぼうし"}]}]})";
};

}  // namespace

TEST_F(SpotShopTest, ClosesWhenEverythingIsSold) {
  Answers["shop.spot.list"] = LIST;
  Main->Model.UserStatus->TesselCoin->Balance = 60;
  Open("SpotShop", "OpenShop", "npc_wagon");
  PressNamed("buyButton");
  PressNamed("excuteButton");
  EXPECT_THAT(Sent, Contains(HasSubstr("shop.item")));
  Answer("shop.item", R"({"item":{"code":"itemset_a","name":"ふく","type":"itemset","quantity":1,"limit":0}})");
  RunFrames(2);
  EXPECT_THAT(TakeCalls(),
              testing::IsSupersetOf({StartsWith("Main.OnBuy"), StartsWith("GlobalUI.ReservationDropItem")}));
}

TEST_F(SpotShopTest, ReportsItsEndIfTheGoodsFailToLoad) {
  Open("SpotShop", "OpenShop", "npc_wagon");
  Answer("shop.spot.list", "!shop.termEnd");
  RunFrames(2);
  EXPECT_THAT(TakeCalls(),
              testing::IsSupersetOf({StartsWith("CommonUI.HideLoading"), StartsWith("GlobalUI.SetClosedFirstSpotShop"),
                                     StartsWith("CommonUI.ShowErrorToast")}));
}
