// Tests of selling with answers of a server.
#include "game/area/objects/AreaAvatarView.h"
#include "game/core/services/StringUtility.h"
#include "game/features/selling/DeliveryView.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::StartsWith;

namespace {

class DeliveryTest : public SceneTest {
 protected:
  static std::string Turnips(int quantity) {
    return StringUtility::join(
        R"({"page":1,"size":30,"maxpage":1,"max":2,"list":[{"code":"turnip","name":"かぶ","quantity":)", quantity,
        R"(,"rewards":[{"type":"coin","value":6}]},
        {"code":"radish","name":"だいこん","isLocked":true,"conditions":[{"description":"Lv.9"}]}]})");
  }
  void Visit(const char* buyer) {
    SceneTest::Open("Delivery", "Open", buyer, WeakRef<AreaAvatarView>());
    Wait(1);
  }
  static Node& Part(const char* name) { return *World::FindNode(name); }
  static bool IsSeen(const char* name) { return World::FindNode(name) != nullptr; }
  static std::string Text(const char* name) { return Part(name).Get<YRText>()->Text(); }
  static auto Cells() { return Part("goods").FindAllInSubtree<DeliveryListItemView>(false); }
  static void Press(const char* window, const char* button) { Tap(*Part(window).Find(button)); }
};

}  // namespace

TEST_F(DeliveryTest, SellsTheChosenQuantity) {
  Answers["sell.list"] = Turnips(16);
  Visit("sell_non");
  ASSERT_EQ(Cells().size(), 2u);
  Tap(Cells()[0]->Button());
  Press("quantityStepper", "plusButton");
  EXPECT_EQ(Text("totalDivurText"), "12");
  Press("excuteView", "makeButton");
  EXPECT_THAT(Text("confirmText"), HasSubstr("をおとどけして12zoruを"));
  Press("confirmPopup", "excuteButton");
  TakeCalls();
  Answers["sell.list"] = Turnips(14);
  ASSERT_TRUE(Answer("sell.item", R"({"coin":{"add":12},"drops":[{"type":"coin","value":12}]})"));
  Wait(0.1);
  EXPECT_THAT(Sent, Contains(R"(sell.item:{"sell":"sell_non","code":"turnip","quantity":2,"sequence":0})"));
  EXPECT_THAT(TakeCalls(),
              IsSupersetOf({StartsWith("Area.WaitingMotionUnLockScreen"), StartsWith("GlobalUI.ReservationDropItem")}));
  ASSERT_TRUE(IsSeen("completePopup"));
  EXPECT_EQ(Part("completePopup").Find("divurText")->Get<YRText>()->Text(), "12");
  Wait(0.5);
  Press("completePopup", "closeButton");
  EXPECT_EQ(Cells()[0]->Host().Find("hasNumText")->Get<YRText>()->Text(), "所持数14");

  Replies["GlobalUI.HasReservationDropItem"] = true;
  Press("window", "close");
  Wait(1);
  EXPECT_THAT(TakeCalls(),
              IsSupersetOf({StartsWith("AreaUI.EndAreaShopMode"), StartsWith("GlobalUI.StartReservationDropItem")}));
}

/// The server's list has sold-out things last, on a page that isn't shown yet.
TEST_F(DeliveryTest, SoldOutThingsKeepTheirPlace) {
  const auto list = [](int page, std::string_view names) {
    std::string goods;
    for (const char name : names) {
      goods += StringUtility::join(goods.empty() ? "" : ",", R"({"code":")", name, R"(","name":")", name,
                                   R"(","quantity":1})");
    }
    return StringUtility::join(R"({"page":)", page, R"(,"size":30,"maxpage":2,"max":33,"list":[)", goods, "]}");
  };
  const auto names = [] {
    std::string all;
    for (const auto* cell : Cells()) all += cell->Host().Find("nameText")->Get<YRText>()->Text();
    return all;
  };
  constexpr std::string_view FIRST = "abcdefghijklmnopqrstuvwxyzABCD";
  Answers["sell.list"] = list(1, FIRST);
  Visit("sell_non");
  const std::string before = names();
  ASSERT_TRUE(before.starts_with("ab"));
  Tap(Cells()[1]->Button());
  Press("excuteView", "makeButton");
  Press("confirmPopup", "excuteButton");
  Answers["sell.list"] = list(1, "acdefghijklmnopqrstuvwxyzABCDE");
  ASSERT_TRUE(Answer("sell.item", R"({"coin":{"add":6},"drops":[]})"));
  Wait(0.5);
  EXPECT_EQ(names(), before);
  EXPECT_EQ(Cells()[1]->Host().Find("hasNumText")->Get<YRText>()->Text(), "所持数0");

  Answers["sell.list"] = list(2, "FGb");
  Part("goods").Get<YRFixedItemHScrollView>()->Scroll().SetScrollPosition({1, 1});
  Wait(1);
  EXPECT_THAT(names(), testing::EndsWith("FGE")) << "all can be found";
}

TEST_F(DeliveryTest, ShowsTheResultOfASaleThatCompletesAQuest) {
  Answers["sell.list"] = Turnips(16);
  Visit("sell_non");
  Tap(Cells()[0]->Button());
  Press("excuteView", "makeButton");
  Press("confirmPopup", "excuteButton");
  TakeCalls();
  Call("CloseDelivery");  // the quest scene receives the reply before this scene does
  Replies["GlobalUI.HasReservationDropItem"] = true;
  ASSERT_TRUE(Answer("sell.item", R"({"coin":{"add":6},"drops":[{"type":"coin","value":6}]})"));
  Wait(1);
  EXPECT_FALSE(IsSeen("completePopup"));
  EXPECT_THAT(TakeCalls(),
              IsSupersetOf({StartsWith("AreaUI.EndAreaShopMode"), StartsWith("GlobalUI.ReservationDropItem"),
                            StartsWith("GlobalUI.StartReservationDropItem")}));
}

TEST_F(DeliveryTest, CanBeUsedAfterARefusal) {
  Answers["sell.list"] = Turnips(1);
  Answers["sell.item"] = "!sell.noItem";
  Visit("sell_non");
  Tap(Cells()[0]->Button());
  Press("excuteView", "makeButton");
  Press("confirmPopup", "excuteButton");
  EXPECT_THAT(TakeCalls(),
              IsSupersetOf({StartsWith("Area.WaitingMotionUnLockScreen"), StartsWith("CommonUI.ShowErrorToast")}));
  EXPECT_FALSE(IsSeen("completePopup"));
  Wait(0.5);
  Tap(Cells()[1]->Button());
  EXPECT_EQ(Text("unlockHintText"), "Lv.9");
  EXPECT_FALSE(IsSeen("makeButton"));
  Press("excuteView", "closeButton");
  EXPECT_FALSE(IsSeen("deliveryPopup"));
}

TEST_F(DeliveryTest, IgnoresALateListOfTheFormerBuyer) {
  Visit("sell_non");
  Press("window", "close");
  Wait(1);
  Visit("sell_mameta");
  Answer("sell.list", Turnips(5));
  Wait(0.1);
  EXPECT_TRUE(Cells().empty());
  Answer("sell.list", Turnips(7));
  Wait(0.1);
  EXPECT_EQ(Cells().size(), 2u);
  Press("window", "close");
  Wait(1);
  Sent.clear();
  Visit("sell_mameta");
  EXPECT_EQ(Cells().size(), 2u) << "what is known is seen at once";
  EXPECT_THAT(Sent, Contains(HasSubstr(R"("sell":"sell_mameta")")));
}
