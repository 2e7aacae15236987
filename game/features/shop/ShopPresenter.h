#pragma once
#include "game/area/objects/CounterPresenter.h"
#include "game/features/shop/BaseShopView.h"
#include "game/framework/ExpiryTimer.h"
#include "game/framework/PagedSource.h"

namespace Halvo {

/// Base class of the two shops' presenters: goods, the selected item, and buying it.
class ShopPresenter : public CounterPresenter {
 public:
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- Called by other scenes
  /// Opens a shop. An empty `type` selects the first tab. `referrer` is "area" if the player has touched the shopkeeper
  /// `npc`, beside whom the shop then opens.
  void OpenShop(std::string shop, WeakRef<AreaAvatarView> npc, std::string type, std::string category,
                std::string referrer);
  void CloseShop() { LeaveCounter(); }
  /// Lets the next opening load all goods again.
  void ResetShopRepetition() { _hasData = false; }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 protected:
  using Item = std::shared_ptr<ShopListItemData>;
  using Page = std::shared_ptr<ShopListData>;

  static constexpr int PAGE = 30;  // number of items per page

  // ---- Differences between the two shops
  virtual Task<Page> RequestPage(int page, int size) const = 0;
  virtual int BalanceOf(const UserStatusData& status) const = 0;
  /// Returns the tab to select when `type` was requested.
  virtual std::string TabToOpen(const std::string& type) { return type.empty() ? BaseShopView::DEFAULT_TAB : type; }
  virtual std::string ShopForPurchase() const { return _model.CurrentShopCode; }
  virtual void TrackOpen() const = 0;
  virtual void TrackBuy(const ShopItemDetailData& item) const = 0;
  virtual void OnPage(const Page& page);
  void ShowView() override { _view->Shop().ShowUIMotion(); }
  void HideView() override;

  void SelectTab(const std::string& type, const std::string& category);
  void CloseWindows();
  void ShowItemDetail(const Item& item);

  WeakRef<ShopView> _view;
  ShopModel _model;
  PagedSource<ShopListData> _goods{*this, PAGE};
  ExpiryTimer _terms{*this};  // ends of the offers

 private:
  void Load();
  void OnSelectItem(const Item& item);
  void ShowBuyConfirm(const Item& item, int count);
  Task<> Buy(Item item, int count);
  void OnBuy(const std::shared_ptr<ShopItemData>& reply);

  bool _hasData = false;
  bool _isAnother = false;  // whether the shown goods are still those of the former tab
  ModalOpener _detail, _confirm, _complete, _itemDetail;
};

}  // namespace Halvo
