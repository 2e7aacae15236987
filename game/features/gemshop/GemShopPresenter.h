#pragma once
#include "game/features/gemshop/GemShopView.h"
#include "game/framework/BasePresenter.h"

namespace Halvo {

/// Shop for gems. It opens behind the loading screen, which is taken down when the products have come.
class GemShopPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "GemShop"; }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }

  void Open();

  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  Task<> RequestPaymentProducts();
  void OnPaymentProducts(const PaymentProductsData& products);
  void ShowUIMotion();
  void HideUIMotion(bool doClose);
  void ShowMaterialDetailWindow(const std::shared_ptr<BaseItemData>& item);

  WeakRef<GemShopView> _view;
  ScopedSubscription _request;
};

}  // namespace Halvo
