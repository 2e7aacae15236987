#include "game/features/gemshop/GemShopPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/MailerSupport.h"
#include "game/platform/AnalyticsManager.h"
#include "game/protocol/BindingCommand.h"

namespace Halvo {
namespace {

constexpr int LOCK = int(SceneCanvas::GemShop::Lock);
constexpr const char* BINDING = "GemShop.UpdateStatus";

int GemsOf(const std::shared_ptr<UserStatusData>& status) {
  return status && status->TesselCoin ? status->TesselCoin->Balance : 0;
}

}  // namespace

void GemShopPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &GemShopPresenter::Open);
}

void GemShopPresenter::OnInitialize() {
  enum Page {
    ActOnSettlement = 11,
    ApplicationCurrency,
    SpecifiedCommercialTransactionsLaw
  };  // page numbers of the settings scene
  const auto opens = [this](Page page) {
    return [this, page] { PipeWakeIfNotRunning(ProjectScene::Setting(), "Open", int(page)); };
  };
  _view->Initialize(SceneName());
  _view->CloseButton().OnClick([this] { HideUIMotion(true); });
  _view->UpdateGem(GemsOf(Main().GetUserStatus()));
  _view->SpecifiedCommercialTransactionLawButton().OnClick(opens(SpecifiedCommercialTransactionsLaw));
  _view->FundSettlementLawButton().OnClick(opens(ActOnSettlement));
  _view->CoinTermsOfServiceButton().OnClick(opens(ApplicationCurrency));
  _view->InquiryButton().OnClick([this] {
    PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowInquiry", MailerSupport::ReqId::GemShop,
                         Main().GetZovivuriId());
  });
  const auto updateGems = [this](const std::shared_ptr<UserStatusData>& status) { _view->UpdateGem(GemsOf(status)); };
  Main().Binding(UserStatusBindingCommand(BINDING, {*this, updateGems}));
  HideUIMotion(false);
  LockLocalScreen(LOCK, 0.5f);
}

void GemShopPresenter::Close() {
  BasePresenter::Close();
  Main().Unbinding(BINDING);
  _request.Cancel();
}

void GemShopPresenter::Open() { _request = Start(*this, RequestPaymentProducts()); }

Task<> GemShopPresenter::RequestPaymentProducts() {
  auto products = co_await Try(Send(PaymentProductsCommand()));
  if (products) {
    OnPaymentProducts(**products);
    co_return;
  }
  HideLoading();
  HideUIMotion(true);  // there is nothing to show
  std::rethrow_exception(products.Error);
}

void GemShopPresenter::OnPaymentProducts(const PaymentProductsData& products) {
  _view->ResetContainer();
  for (auto& product : products.List) {
    GemShopProductView& item = _view->AddItem(*product);
    item.BuyButton().OnClick([this] { ShowErrorToast("この端末では購入できません"); });
    if (!product->Rewards.empty()) {
      item.Reward().OnClick([this, reward = product->Rewards.front()] { ShowMaterialDetailWindow(reward); });
    }
  }
  _view->RefreshContainer();
  ShowUIMotion();
}

void GemShopPresenter::ShowUIMotion() {
  HideLoading(false);
  Pipe(ProjectScene::GlobalUI(), "HideGemBarNotification");
  Pipe(ProjectScene::GlobalUI(), "StopUnlimitedStaminaEffect");
  _view->Show();
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Gem);
}

void GemShopPresenter::HideUIMotion(bool doClose) {
  _view->Hide();
  if (doClose) {
    UnlockLocalScreen(LOCK);
    Main().CloseScene(ProjectScene::GemShop());
  }
  Pipe(ProjectScene::GlobalUI(), "PlayUnlimitedStaminaEffect");
}

void GemShopPresenter::ShowMaterialDetailWindow(const std::shared_ptr<BaseItemData>& item) {
  Pipe(ProjectScene::CommonUI(), "ShowItemWindow", item, Vec2{0, -2});
}

REGISTER_COMPONENT(GemShopPresenter);

}  // namespace Halvo
