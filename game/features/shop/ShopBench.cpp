// Measures opening a shop, and scrolling through 600 items.
#include "game/area/objects/AreaAvatarView.h"
#include "game/features/shop/BaseShopView.h"
#include "game/platform/AnalyticsManager.h"
#include "game/ui/toolkit/RefreshBench.h"

namespace Halvo {
namespace {

class Stall : public BenchmarkScene {
 public:
  Stall() : BenchmarkScene("DivurShop") {
    Node::Create("statistics", &RootNode).Add<AnalyticsManager>();
    Answers[Goods.Command] = Goods.ToJson(0, Goods.Page);
    BenchmarkScene::Open();
  }
  void Open() { Call("OpenShop", "npc_zov", WeakRef<AreaAvatarView>(), "", "", "area"); }

  const PagedReply Goods{"shop.dividud.list", 600, 30, [](int i) {
                           return R"({"code":"furniture_)" + std::to_string(i) +
                                  R"(","name":"まるい つくえ","type":"furniture","limit":3,"quantity":1,
               "price":{"coin":300,"rate":50,"originalPrice":600},"flags":["new"]})";
                         }};
};

const Bench::Row REFRESH("shop-refresh", 1.5, [] {
  Stall stall;
  const auto open = [&] { stall.Open(); };
  return CompareRefresh<ShopListData>(
      stall, stall.Goods, open, [] { World::FindComponent<ShopView>()->Shop().OnScrolledNearEnd(); }, open);
});

const Bench::Row STALL("shop-stall", 2, [] {
  Stall stall;
  stall.Open();
  stall.RunFrames(40);
  return Bench::MeasureLongestFrame([&](auto& frame) {
    stall.Call("CloseShop");
    stall.Call("ResetShopRepetition");
    for (int i = 0; i < 20; ++i) frame();
    stall.Open();
    for (int i = 0; i < 40; ++i) frame();
  });
});

}  // namespace
}  // namespace Halvo
