#include "engine/render/Window.h"
#include "game/features/gemshop/GemShopPresenter.h"
#include "game/ui/toolkit/SceneTest.h"

using namespace Halvo;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

class GemShopTest : public SceneTest {
 protected:
  void Open(const std::string& products) {
    Answers["payment.products"] = products;
    SceneTest::Open("GemShop", "Open");
    view = World::FindComponent<GemShopView>();
  }
  std::vector<GemShopProductView*> Products() const { return view->Host().FindAllInSubtree<GemShopProductView>(false); }
  /// Returns all visible texts of a product, in their order.
  static std::vector<std::string> Texts(const GemShopProductView& product) {
    std::vector<std::string> texts;
    for (auto* text : product.Host().FindAllInSubtree<YRText>(false)) {
      if (text->Host().ActiveInTree() && !text->Text().empty()) texts.push_back(text->Text());
    }
    return texts;
  }

  WeakRef<GemShopView> view;
};

}  // namespace

TEST_F(GemShopTest, ShowsTheContentsOfEachProduct) {
  Open(R"({"list":[
    {"paidAmount":100,"earnedAmount":20,"additionalAmount":5,"priceJPY":1200,"limit":3,"flags":["popular","beginner"],
     "rewards":[{"code":"instant_heal_10"}],"template":"pink"},
    {"paidAmount":50,"priceJPY":500,"flags":["new"]}]})");
  const auto products = Products();
  ASSERT_EQ(products.size(), 2u);
  EXPECT_THAT(Texts(*products[0]),
              ElementsAre("25%\n増量", "100", "<color=#FF7C79>125</color>", "あと3個購入可能", "¥1,200"));
  EXPECT_THAT(Texts(*products[1]), ElementsAre("50", "¥500"));
  EXPECT_TRUE(products[0]->Reward().IsActive());
  EXPECT_FALSE(products[1]->Reward().IsActive());

  TakeCalls();
  products[0]->Reward().OnClick(Pointer());
  EXPECT_THAT(TakeCalls(), ElementsAre(testing::StartsWith("CommonUI.ShowItemWindow")));
  SceneTest::Open("GemShop", "Open");
  EXPECT_EQ(Products().size(), 2u) << "and not four";
}

TEST_F(GemShopTest, AllProductsCanBeReached) {
  Open(
      R"({"list":[{"paidAmount":1},{"paidAmount":2},{"paidAmount":3},{"paidAmount":4},{"paidAmount":5},{"paidAmount":6}]})");
  const Node& last = Products().back()->Host();
  const auto place = [&] { return Ui::ToScreen(last, last.RectangleOrNull()->Area().Centre()).x; };
  EXPECT_GT(place(), Screen::Size().x);
  SendTouch(InputEvent::Press, *Products()[0]);
  for (const float moved : {-100, -600}) SendTouch(InputEvent::Move, *Products()[0], moved);
  SendTouch(InputEvent::Release, *Products()[0], -600);
  Wait(1);
  EXPECT_LT(place(), Screen::Size().x);
}

TEST_F(GemShopTest, ClosesWithoutProducts) {
  Open(R"({"list":[]})");
  TakeCalls();
  Answers["payment.products"] = "!payment.closed";
  Call("Open");
  Wait(1);
  EXPECT_FALSE(Main->IsLoadedScene(ProjectScene::GemShop()));
  EXPECT_THAT(TakeCalls(), testing::AllOf(Contains("CommonUI.HideLoading,True"),
                                          Contains(testing::StartsWith("CommonUI.ShowErrorToast"))));
}

TEST_F(GemShopTest, AbbreviatesBalancesAboveAMillion) {
  Open(R"({"list":[]})");
  const auto gems = [&](int count) {
    view->UpdateGem(count);
    return World::FindNode("gemBar")->Find("value/valueText")->Get<YRText>()->Text();
  };
  EXPECT_EQ(gems(1000000), "1,000,000");
  EXPECT_EQ(gems(1000001), "1,000,000+");
}
