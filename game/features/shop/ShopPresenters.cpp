// Presenters of the two permanent shops.
#include "engine/scene/ComponentRegistry.h"
#include "game/features/shop/GemStallView.h"
#include "game/features/shop/ShopPresenter.h"
#include "game/platform/AnalyticsManager.h"
#include "game/ui/toolkit/Hints.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

/// zize's shop, which sells items for gems and sometimes has a sale.
class DedazavShopPresenter final : public ShopPresenter {
 public:
  std::string SceneName() const override { return "DedazavShop"; }
  void OnInitialize() override;
  void Publish(MethodTable& methods) override {
    ShopPresenter::Publish(methods);
    methods.Add("OnRequestDedazavCheck", *this, &DedazavShopPresenter::OnRequestDedazavCheck);
  }

 private:
  static constexpr const char* SALE = "special";

  Task<Page> RequestPage(int page, int size) const override;
  int BalanceOf(const UserStatusData& status) const override { return Prices::Gems(status); }
  std::string TabToOpen(const std::string& type) override;
  std::string ShopForPurchase() const override {
    return _model.ShopData ? _model.ShopData->Shop : _model.CurrentShopCode;
  }
  void TrackOpen() const override { AnalyticsManager::Instance().Track(AnalyticsManager::Event_Dedazav); }
  void TrackBuy(const ShopItemDetailData& item) const override {
    AnalyticsManager::Instance().TrackWithProperties(AnalyticsManager::Event_Dedazav_Buy,
                                                     {{"購入アイテム名", item.Name}, {"購入アイテムID", item.Code}});
  }
  void OnPage(const Page& page) override;
  void OnRequestDedazavCheck(std::shared_ptr<IResponse> reply);
  void ShowItemSetDetailPopup(const Item& item);
  void HideView() override {
    _set.Close();
    ShopPresenter::HideView();
  }

  ModalOpener _set;
};

void DedazavShopPresenter::OnInitialize() {
  ShopPresenter::OnInitialize();
  const auto showSet = [this](const Item& item) { ShowItemSetDetailPopup(item); };
  static_cast<GemStallView&>(_view->Shop()).OnClickItemSetInfoButton = showSet;
  _view->Popup().ExcuteView().OnClickItemSetInfoButton = showSet;
  _view->ItemsetInfoPopup().BackButton().OnClick([this] { _set.Close(); });
  _view->Shop().CurrencyBar().RightButton->OnClick([this] { OpenBehindLoading(ProjectScene::GemShop(), "Open"); });
  Hints::Connect(_view->Shop().ModeHintButton(), Main(), "menu_shop", At(BASE));
}

auto DedazavShopPresenter::RequestPage(int page, int size) const -> Task<Page> {
  ShopDedazavListCommand command;
  command.Type = _model.CurrentType;
  if (!_model.CurrentCategory.empty()) command.Category = _model.CurrentCategory;
  if (_model.CurrentType == "item") command.Category = "instant";
  command.Size = size;
  command.Page = page;
  command.Shop = _model.CurrentShopCode;
  return Send(std::move(command));
}

/// Prefers the sale, if there is one.
std::string DedazavShopPresenter::TabToOpen(const std::string& type) {
  const auto check = Ask(ProjectScene::GlobalUI(), "GetShopDedazavCheckData", std::shared_ptr<ShopDedazavCheckData>());
  return check && check->Expire > 0 ? SALE : ShopPresenter::TabToOpen(type);
}

/// Returns whether the player can buy nothing of this page any more. Also true for an empty page.
static bool IsSoldOut(const ShopListData& page) {
  return std::ranges::all_of(page.List, [](auto& item) { return item->Limit == 0; });
}

/// Requests the sale's state if nothing is left: it may have ended, or the menu no longer has to announce it.
void DedazavShopPresenter::OnPage(const Page& page) {
  ShopPresenter::OnPage(page);
  if (_model.CurrentType == SALE && IsSoldOut(*page))
    PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestDedazavCheck");
}

void DedazavShopPresenter::OnRequestDedazavCheck(std::shared_ptr<IResponse> reply) {
  const auto check = std::dynamic_pointer_cast<ShopDedazavCheckData>(reply);
  if (!_isOpen || !check || check->Expire > 0) return;
  if (_model.CurrentType != SALE) return _goods.Refresh();
  const auto& page = _model.ShopData;
  if (page && !page->List.empty() && IsSoldOut(*page)) return;  // the player bought all; others still have the sale
  ShowErrorToast("SALE期間は終了しました");
  CloseWindows();
  _set.Close();
  _view->Shop().OnSelectTab(BaseShopView::DEFAULT_TAB, "");
}

void DedazavShopPresenter::ShowItemSetDetailPopup(const Item& item) {
  _view->ItemsetInfoPopup().UpdateData(*item);
  _set.Open(_view->ItemsetInfoPopup(), At(POPUP));
}

/// zov's shop, which sells items for coins.
class DivurShopPresenter final : public ShopPresenter {
 public:
  std::string SceneName() const override { return "DivurShop"; }
  void OnInitialize() override {
    ShopPresenter::OnInitialize();
    Hints::Connect(_view->Shop().ModeHintButton(), Main(), "divur", At(BASE));
  }

 private:
  Task<Page> RequestPage(int page, int size) const override;
  int BalanceOf(const UserStatusData& status) const override { return status.Coin; }
  void TrackOpen() const override {
    AnalyticsManager::Instance().TrackWithProperties(AnalyticsManager::Event_Area_Dividud,
                                                     {{"エリア名", Main().AreaName()}});
  }
  void TrackBuy(const ShopItemDetailData& item) const override {
    AnalyticsManager::Instance().TrackWithProperties(
        AnalyticsManager::Event_Area_Dividud_Buy,
        {{"エリア名", Main().AreaName()}, {"アイテム名", item.Name}, {"アイテムID", item.Code}});
  }
};

auto DivurShopPresenter::RequestPage(int page, int size) const -> Task<Page> {
  const bool isSoil = _model.CurrentType == "furniture" && _model.CurrentCategory == "soil";
  ShopDividudListCommand command;
  command.Type = isSoil ? "soil" : _model.CurrentType;
  command.Size = size;
  command.Page = page;
  command.Shop = _model.CurrentShopCode;
  command.Category = isSoil ? "" : _model.CurrentCategory;
  return Send(std::move(command));
}

REGISTER_COMPONENT(DedazavShopPresenter);
REGISTER_COMPONENT(DivurShopPresenter);

}  // namespace Halvo
