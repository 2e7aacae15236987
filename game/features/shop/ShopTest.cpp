// Tests of both shops with simulated server replies.
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/features/shop/DivurStallView.h"
#include "game/features/shop/GemStallView.h"
#include "game/features/shop/ShopPresenter.h"
#include "game/platform/AnalyticsManager.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

class ShopTest : public SceneTest {
 protected:
  void SetUp() override {
    SceneTest::SetUp();
    Node::Create("statistics").Add<AnalyticsManager>();
  }
  void Open(const char* scene, const std::string& list, const char* referrer = "") {
    Answers[scene == std::string("DivurShop") ? "shop.dividud.list" : "shop.dedazav.list"] = list;
    Main->Model.UserStatus->Coin = 1000;
    Main->Model.UserStatus->TesselCoin->Balance = 60;
    SceneTest::Open(scene, "OpenShop", "", WeakRef<AreaAvatarView>(), "", "", referrer);
    view = World::FindComponent<ShopView>();
  }
  static void Press(YRBaseButton& button) { button.OnClick(Pointer()); }
  static void PressNamed(const char* name) { Press(*World::FindNode(name)->Get<YRBaseButton>()); }
  static void OneMore() {
    auto* plus = World::FindNode("plusButton")->Get<YRBaseButton>();
    plus->OnDown(Pointer());
    plus->OnUp(Pointer());
  }
  static std::string Text(const char* name) { return World::FindNode(name)->Get<YRText>()->Text(); }
  void Touch(const std::string& code) {
    for (auto& item : goods()) {
      if (item->Code == code) view->Shop().OnSelectItem(item);
    }
  }
  DataList<ShopListItemData> goods() const { return ReadResponse<ShopListData>(*Json::Parse(DIVUR))->List; }

  static constexpr const char* DIVUR = R"({"page":1,"size":30,"total":3,"maxpage":1,"shop":"npc_zov",
    "tabs":{"top":{"isView":true},"furniture":{"isView":true}},
    "list":[{"code":"furniture_a","name":"いす","limit":2,"quantity":1,"price":{"coin":300}},
            {"code":"furniture_b","name":"つくえ","limit":-1,"price":{"coin":300,"rate":50,"originalPrice":600}},
            {"code":"furniture_c","name":"とう","isLocked":true,"conditions":[{"description":"Lv.9"}],"price":{"coin":1}}]})";
  WeakRef<ShopView> view;
};

}  // namespace

TEST_F(ShopTest, AConfirmedItemIsBoughtOnce) {
  Open("DivurShop", DIVUR);
  Touch("furniture_a");
  EXPECT_EQ(Text("itemQuantityText"), "所持数 1");
  OneMore();
  EXPECT_EQ(Text("totalPriceText"), "600");
  PressNamed("buyButton");
  EXPECT_THAT(Text("confirmText"), HasSubstr("を600zoruで購入します"));
  PressNamed("excuteButton");
  EXPECT_THAT(Sent, Contains(HasSubstr(R"("quantity":2,"code":"furniture_a")")));
  EXPECT_FALSE(view->ConfirmPopup().IsActive() || view->Popup().IsActive());

  TakeCalls();
  Answer("shop.item",
         R"({"item":{"code":"furniture_a","name":"いす","type":"furniture","quantity":2,"limit":0},"coin":400})");
  RunFrames(2);
  EXPECT_TRUE(view->CompletePopup().IsActive());
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({StartsWith("Main.OnBuy"), StartsWith("GlobalUI.ReservationDropItem"),
                                                  StartsWith("Area.WaitingMotionUnLockScreen")}));
}

TEST_F(ShopTest, ARefusalLeavesTheShopUsable) {
  Open("DivurShop", DIVUR);
  Touch("furniture_b");
  EXPECT_EQ(Text("rateText"), "50%\nOFF");
  PressNamed("buyButton");
  PressNamed("excuteButton");
  Answer("shop.item", "!shop.noStock");
  RunFrames(2);
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf(
                               {StartsWith("Area.WaitingMotionUnLockScreen"), StartsWith("CommonUI.ShowErrorToast")}));
  EXPECT_FALSE(view->CompletePopup().IsActive());
  Touch("furniture_b");
  EXPECT_TRUE(view->Popup().IsActive());
}

TEST_F(ShopTest, ExplainsWhyAnItemCannotBeBought) {
  Open("DivurShop", DIVUR);
  Touch("furniture_c");
  EXPECT_EQ(Text("unlockHintText"), "Lv.9");
  EXPECT_FALSE(World::FindNode("buyButton"));
  PressNamed("closeButton");
  Main->Model.UserStatus->Coin = 299;
  Touch("furniture_a");
  EXPECT_FALSE(World::FindNode("buyButton")->Get<YRThickButton>()->Enabled());
}

TEST_F(ShopTest, ListsSetsBeforeSingleItems) {
  Open("DedazavShop", R"({"page":1,"size":30,"total":4,"maxpage":1,"shop":"npc_dedazav",
    "tabs":{"special":{"isView":true,"isNew":true},"top":{"isView":true},"cloth":{"isView":true}},
    "list":[{"code":"instant_a","limit":-1,"price":{"tesselCoin":5}},
            {"code":"itemset_a","limit":0,"innerItems":[{"code":"cloth_a"},{"code":"cloth_b"}],"price":{"tesselCoin":50}},
            {"code":"instant_b","limit":1,"price":{"tesselCoin":5}},{"code":"instant_c","limit":-1,"price":{"tesselCoin":5}}]})");
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopItemSetButton>(false).size(), 1u);
  const auto buttons = view->Host().FindAllInSubtree<GemShopItemButton>(false);
  ASSERT_EQ(buttons.size(), 4u);
  EXPECT_EQ(buttons[1]->Host().WorldPosition().x, buttons[3]->Host().WorldPosition().x) << "a and b share a column";
  for (const auto* button : buttons) {
    EXPECT_EQ(button->Host().Find("button/base/soldLabel")->Active(), button == buttons[0])
        << "only the set is sold out";
  }
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopCategoryTab>(false).size(), 3u);
  EXPECT_EQ(Text("valueText"), "60");
  view->Shop().OnSelectTab("cloth", "head");
  EXPECT_THAT(Sent.back(), HasSubstr(R"("type":"cloth","category":"head")"));
}

TEST_F(ShopTest, ARefreshKeepsThePressedButtons) {
  const auto list = [](const char* isNew, const char* quantity) {
    return StringUtility::join(
        R"({"page":1,"size":30,"total":2,"maxpage":1,"tabs":{"top":{"isView":true},"cloth":{"isView":true,"isNew":)",
        isNew, R"(}},"list":[{"code":"instant_a","quantity":)", quantity,
        R"(},{"code":"itemset_a","innerItems":[{}]}]})");
  };
  Open("DedazavShop", list("true", "1"));
  const auto boards = view->Host().FindAllInSubtree<GemShopCategoryTab>(false);
  const auto goods = view->Host().FindAllInSubtree<GemShopItemButton>(false);
  ASSERT_TRUE(boards.size() == 2 && goods.size() == 2);
  Answers["shop.dedazav.list"] = list("false", "2");
  Call("AskAnew");
  Wait(1);
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopCategoryTab>(false), boards);
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopItemButton>(false), goods);
  Tap(goods[1]->Button());  // single items come after the sets
  EXPECT_EQ(Text("itemQuantityText"), "所持数 2");
}

TEST_F(ShopTest, PicturesStayLoadedDuringARefresh) {
  struct Host final : Owner, ITextureLoader {
    std::map<std::string, int, std::less<>> Shows;
    static int& Gone() {  // number of pictures that were released for a moment
      static int gone;
      return gone;
    }
    Task<TextureRef> CreateLoadTask(std::string url) override {
      ++Shows[url];
      co_return Texture::From(Picture(1, 1));
    }
    bool ClearCacheFile(std::string_view url) override { return --Shows.find(url)->second > 0 || (++Gone(), false); }
  };
  const auto usual = std::exchange(ITextureLoader::CreateForView, [] { return std::make_unique<Host>(); });
  for (const char* const scene : {"DivurShop", "DedazavShop"}) {
    Open(scene, DIVUR);
    Host::Gone() = 0;
    Call("AskAnew");
    Wait(1);
    EXPECT_EQ(Host::Gone(), 0) << scene;
  }
  ITextureLoader::CreateForView = usual;
}

TEST_F(ShopTest, RefreshesWhenAnOfferEnds) {
  const double soon = double(Time::ToMilliseconds(VeskClock::UtcNow())) + 5'000;
  const auto list = [&](const char* rest) {
    return StringUtility::join(R"({"page":1,"size":30,"total":1,"maxpage":1,"tabs":{"top":{"isView":true}},"list":[)",
                               R"({"code":"instant_a","term":{"start":1,"end":)", int64_t(soon), "}}", rest, "]}");
  };
  Open("DedazavShop", list(""));
  ASSERT_EQ(view->Host().FindAllInSubtree<GemShopItemButton>(false).size(), 1u);
  Answers["shop.dedazav.list"] = list(R"(,{"code":"instant_b"})");
  Wait(3);
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopItemButton>(false).size(), 1u);
  Wait(5);
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopItemButton>(false).size(), 2u);
}

TEST_F(ShopTest, KeepsTheFormerGoodsWhileATabLoads) {
  Open("DedazavShop",
       R"({"page":1,"size":30,"total":1,"maxpage":1,"tabs":{"top":{"isView":true},"cloth":{"isView":true}},
    "list":[{"code":"instant_a","limit":-1,"price":{"tesselCoin":5}}]})");
  Answers.erase("shop.dedazav.list");
  view->Shop().OnSelectTab("cloth", "");
  Wait(0.5);
  const auto goods = view->Host().FindAllInSubtree<GemShopItemButton>(false);
  ASSERT_EQ(goods.size(), 1u);
  Tap(goods[0]->Button());
  PressNamed("buyButton");
  EXPECT_TRUE(view->ConfirmPopup().IsActive());
}

TEST_F(ShopTest, AnEmptySaleLeavesTheOtherTabs) {
  const auto sale = std::make_shared<ShopDedazavCheckData>();
  sale->Expire = 1;
  Replies["GlobalUI.GetShopDedazavCheckData"] = CallValue(sale);
  Open("DedazavShop", R"({"page":1,"size":30,"maxpage":1,"tabs":{"special":{"isView":true},"top":{"isView":true}}})");
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopCategoryTab>(false).size(), 2u);
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.RequestDedazavCheck"));

  Answers["shop.dedazav.list"] =
      R"({"page":1,"size":30,"total":2,"maxpage":1,"list":[{"code":"instant_a"},{"code":"instant_b"}]})";
  const auto over = std::make_shared<ShopDedazavCheckData>();
  Call("OnRequestDedazavCheck", over);
  Wait(1);
  EXPECT_THAT(Sent.back(), HasSubstr(R"("type":"top")"));
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopItemButton>(false).size(), 2u);

  Answers["shop.dedazav.list"] = R"({"page":1,"size":30,"total":1,"maxpage":1,"list":[{"code":"instant_b"}]})";
  Call("OnRequestDedazavCheck", over);
  Wait(1);
  EXPECT_EQ(view->Host().FindAllInSubtree<GemShopItemButton>(false).size(), 1u) << "sold-out items are removed";
}

TEST_F(ShopTest, ASoldOutSaleStaysOpenButIsNoLongerAnnounced) {
  const auto sale = std::make_shared<ShopDedazavCheckData>();
  sale->Expire = 1;
  Replies["GlobalUI.GetShopDedazavCheckData"] = CallValue(sale);
  Open("DedazavShop",
       R"({"page":1,"size":30,"total":1,"maxpage":1,"tabs":{"special":{"isView":true},"top":{"isView":true}},
    "list":[{"code":"instant_a","limit":0,"price":{"tesselCoin":5}}]})");
  EXPECT_THAT(TakeCalls(), Contains("GlobalUI.RequestDedazavCheck"));
  const size_t asked = Sent.size();
  Call("OnRequestDedazavCheck", std::make_shared<ShopDedazavCheckData>());
  Wait(1);
  EXPECT_EQ(Sent.size(), asked) << "the tab stays";
}

TEST_F(ShopTest, PurchasesBeforeClosingAreShownInTheArea) {
  LocalDebugPreferences::TemporaryLowMemoryMode.Set(true);
  Open("DivurShop", DIVUR, "area");
  Touch("furniture_a");
  PressNamed("buyButton");
  PressNamed("excuteButton");
  Answer("shop.item",
         R"({"item":{"code":"furniture_a","name":"いす","type":"furniture","quantity":1,"limit":1},"coin":700})");
  Call("CloseShop");
  Replies["GlobalUI.HasReservationDropItem"] = true;
  Wait(0.2);
  EXPECT_FALSE(view->CompletePopup().IsActive());
  Wait(1);
  EXPECT_THAT(TakeCalls(), testing::IsSupersetOf({StartsWith("GlobalUI.ReservationDropItem"),
                                                  StartsWith("GlobalUI.StartReservationDropItem")}));
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::DivurShop()));
  LocalDebugPreferences::TemporaryLowMemoryMode.Set(false);
}

TEST_F(ShopTest, ClosesInAnyState) {
  Open("DivurShop", DIVUR, "area");
  Touch("furniture_a");
  TakeCalls();
  Press(view->Shop().CloseButton());
  Press(view->Shop().CloseButton());
  Wait(1);
  EXPECT_THAT(TakeCalls(),
              testing::IsSupersetOf({StartsWith("AreaUI.EndAreaShopMode"), StartsWith("Area.SymblZoomOutMotion"),
                                     StartsWith("Area.CheckSelfKickOut")}));
  Open("DivurShop", DIVUR, "area");
  EXPECT_FALSE(view->Popup().IsActive());
}

TEST_F(ShopTest, ReopensItsLastTabUnlessAQuestHasOpenedIt) {
  Open("DivurShop", DIVUR, "area");
  view->Shop().OnSelectTab("furniture", "");
  for (const char* tab : {"furniture", "top"}) {
    Press(view->Shop().CloseButton());
    Wait(1);
    if (tab == std::string("top")) Call("ResetShopRepetition");
    Open("DivurShop", DIVUR, "area");
    EXPECT_THAT(Sent.back(), HasSubstr(StringUtility::join(R"("type":")", tab)));
  }
}

TEST_F(ShopTest, ShowsANewPriceBeforeItIsCharged) {
  Open("DivurShop", DIVUR);
  Touch("furniture_a");
  PressNamed("buyButton");
  EXPECT_THAT(Text("confirmText"), HasSubstr("を300zoruで購入します"));
  std::string dearer = DIVUR;
  dearer.replace(dearer.find(R"("coin":300)"), 10, R"("coin":400)");
  Answers["shop.dividud.list"] = dearer;
  Call("OpenShop", "", WeakRef<AreaAvatarView>(), "", "", "area");  // refreshes the goods
  Wait(1);
  EXPECT_FALSE(view->ConfirmPopup().IsActive());
  EXPECT_EQ(Text("totalPriceText"), "400");
  PressNamed("buyButton");
  EXPECT_THAT(Text("confirmText"), HasSubstr("を400zoruで購入します"));

  dearer.replace(dearer.find(R"("limit":2)"), 9, R"("limit":0)");
  Answers["shop.dividud.list"] = dearer;
  Call("AskAnew");
  Wait(1);
  EXPECT_FALSE(view->ConfirmPopup().IsActive() || World::FindNode("buyButton")->Get<YRThickButton>()->Enabled())
      << "sold out in the meantime";
}
