#pragma once
#include "game/area/objects/CounterPresenter.h"
#include "game/features/shop/BaseShopView.h"
#include "game/framework/ExpiryTimer.h"
#include "game/framework/PagedSource.h"

namespace Halvo {

/// A shop: goods on its counter, one looked at closely, and the way from there into the bag.
class ShopPresenter : public CounterPresenter {
 public:
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  // ---- what others call
  /// Without a type the first tab opens. From "area" it stands beside the one who was touched there.
  void OpenShop(std::string shop, WeakRef<AreaAvatarView> npc, std::string type, std::string category,
                std::string referrer);
  void CloseShop() { LeaveCounter(); }
  /// The next opening asks for everything anew.
  void ResetShopRepetition() { _hasData = false; }

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 protected:
  using Item = std::shared_ptr<ShopListItemData>;
  using Page = std::shared_ptr<ShopListData>;

  static constexpr int PAGE = 30;  // things

  // ---- how the two shops differ
  virtual Task<Page> RequestPage(int page, int size) const = 0;
  virtual int BalanceOf(const UserStatusData& status) const = 0;
  /// Another one than was asked for may open.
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
  ExpiryTimer _terms{*this};  // of the goods

 private:
  void Load();
  void OnSelectItem(const Item& item);
  void ShowBuyConfirm(const Item& item, int count);
  Task<> Buy(Item item, int count);
  void OnBuy(const std::shared_ptr<ShopItemData>& reply);

  bool _hasData = false;
  bool _isAnother = false;  // the old goods are seen until the new ones come
  ModalOpener _detail, _confirm, _complete, _itemDetail;
};

}  // namespace Halvo
