#include "engine/scene/ComponentRegistry.h"
#include "game/area/objects/CounterPresenter.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/services/StringUtility.h"
#include "game/features/shop/ShopModel.h"
#include "game/features/shop/SpotShopViews.h"
#include "game/framework/EnsureSuccess.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/protocol/BindingCommand.h"
#include "game/ui/toolkit/Hints.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

/// zize's wagon, a shop that visits the player for a limited time. It leaves when the player closes it or everything is
/// sold.
class SpotShopPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "SpotShop"; }
  void OnInitialize() override;
  void Close() override;
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  using Item = std::shared_ptr<ShopListItemData>;

  Task<> Load(std::string shop);
  Task<> LoadAgain();
  void Show(const std::shared_ptr<SpotShopListData>& list);
  void Fill(const std::shared_ptr<SpotShopListData>& list);
  void AddItem(const Item& item);
  bool CheckAvailablePurchase() const;
  void OnBindUpdateUserStatus();
  void ShowThing(const std::shared_ptr<BaseItemData>& thing);
  void ShowFittingWindow(const Item& item);
  void ShowBuyConfirm(const Item& item, int count);
  Task<> RequestBuy(Item item, int count);
  Task<> RequestCloseSpotShop();
  void HideUIMotion();

  WeakRef<SpotShopView> _view;
  ShopModel _model;
  ScreenLock _screenLock;
  ModalOpener _confirm, _complete, _detail, _set, _fitting, _closeConfirm;
  ScopedSubscription _loading, _closing;
};

constexpr const char* SPOT_BINDING = "SpotShop.UpdateStatus";

void SpotShopPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenShop", [this](const std::string& shop) { _loading = Start(*this, Load(shop)); });
  methods.Add("OnClose", *this, &SpotShopPresenter::HideUIMotion);
  methods.Add("AskAnew", [this] {
    if (_isOpen) _loading = Start(*this, LoadAgain());
  });
}

void SpotShopPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  const auto openGems = [this] { OpenBehindLoading(ProjectScene::GemShop(), "Open"); };
  const auto drivesOn = [this] { _closing = Start(*this, RequestCloseSpotShop()); };
  _view->CurrencyBar->RightButton->OnClick(openGems);
  _view->CloseButton->OnClick([this, drivesOn] {
    if (CheckAvailablePurchase()) _closeConfirm.Open(*_view->CloseConfirmWindow, SceneCanvas::SpotShop::Base);
    else drivesOn();
  });
  _view->CloseConfirmWindow->CancelButton->OnClick([this] { _closeConfirm.Close(); });
  _view->CloseConfirmWindow->ExecuteButton->OnClick(drivesOn);
  _view->CompleteWindow->CloseButton().OnClick([this, drivesOn] {
    _complete.Close();
    if (!CheckAvailablePurchase()) drivesOn();
  });
  _view->ItemDetailWindow->OnCloseHandler = [this] { _detail.Close(); };
  _view->ItemSetInfoWindow->BackButton().OnClick([this] { _set.Close(); });
  _view->FittingWindow->OnClickBackButton = [this] { _fitting.Close(); };
  Hints::Connect(_view->Wagon().HintButton(), Main(), "premium_wagon", SceneCanvas::SpotShop::Base);
  Main().Binding(UserStatusBindingCommand(SPOT_BINDING, {*this, [this] { OnBindUpdateUserStatus(); }}));
}

void SpotShopPresenter::Close() {
  BasePresenter::Close();
  Main().Unbinding(SPOT_BINDING);
}

// ---- Opening

/// Loads the goods. Closes the scene if that fails, since other scenes wait for its end.
Task<> SpotShopPresenter::Load(std::string shop) {
  SpotShopListCommand command;
  command.Shop = std::move(shop);
  auto list = co_await Try(Send(std::move(command)));
  HideLoading(false);
  if (list) co_return Show(*list);
  HideUIMotion();
  std::rethrow_exception(list.Error);
}

/// Loads the goods again, because items may have been sold or the wagon may have left.
Task<> SpotShopPresenter::LoadAgain() {
  SpotShopListCommand command;
  command.Shop = _model.ShopData->Shop;
  const auto list = co_await Try(Send(std::move(command)));
  if (list) Fill(*list.Value);
  else if (!IsOutcomeUnknown(list.Error)) HideUIMotion();
}

void SpotShopPresenter::Fill(const std::shared_ptr<SpotShopListData>& list) {
  _model.ResetShopData();
  _model.SetShopData(list);
  _view->Clear();
  for (auto& item : list->List) AddItem(item);
  _view->Refresh();
}

void SpotShopPresenter::Show(const std::shared_ptr<SpotShopListData>& list) {
  _isOpen = true;
  Fill(list);
  _screenLock = ScreenLock(SceneCanvas::SpotShop::Lock, 0.5f);
  _view->ShowUIMotion();
}

void SpotShopPresenter::AddItem(const Item& item) {
  SpotShopItemView& card = _view->AddItem(item, *Main().GetUserStatus());
  card.OnTappedThumbnail = [this](const std::shared_ptr<BaseItemData>& thing) { ShowThing(thing); };
  card.PreviewButton().OnClick([this, item] { ShowFittingWindow(item); });
  card.GemButton().OnClick([this] { OpenBehindLoading(ProjectScene::GemShop(), "Open"); });
  card.BuyButton().OnClick([this, item, &card] { ShowBuyConfirm(item, card.QuantityCount()); });
}

bool SpotShopPresenter::CheckAvailablePurchase() const {
  return _model.ShopData && std::ranges::any_of(_model.ShopData->List, [](auto& item) { return item->Limit != 0; });
}

void SpotShopPresenter::OnBindUpdateUserStatus() {
  const auto status = Main().GetUserStatus();
  _view->CurrencyBar->SetValueTextMessage(StringUtility::Digit3Separator(Prices::Gems(*status)));
  for (auto& card : _view->Items()) {
    if (const Item item = _model.GetItem(card->ItemCode())) card->UpdateBuyContainer(*item, *status);
  }
}

// ---- Selected item

void SpotShopPresenter::ShowThing(const std::shared_ptr<BaseItemData>& thing) {
  const auto item = std::dynamic_pointer_cast<ShopListItemData>(thing);
  if (item && item->HasSetItem()) {
    _view->ItemSetInfoWindow->UpdateData(*item);
    _set.Open(*_view->ItemSetInfoWindow, SceneCanvas::SpotShop::Base);
  } else {
    _view->ItemDetailWindow->SetData(*thing);
    _detail.Open(*_view->ItemDetailWindow, SceneCanvas::SpotShop::Base);
  }
}

void SpotShopPresenter::ShowFittingWindow(const Item& item) {
  constexpr int HEIGHT = 150;
  bool hasCloth = false;
  const auto dressed = UIAvatarView::GetFittingPreviewAvatarData(*item, *Main().GetSelfAvatarData(), hasCloth, true);
  if (!hasCloth) return;
  _view->FittingWindow->UpdateAvatar(
      *dressed, HEIGHT, SceneCanvasManager::Instance().GetSortingOrder(SceneName(), int(SceneCanvas::SpotShop::Front)));
  _view->FittingWindow->UpdateData(*item);
  _fitting.Open(*_view->FittingWindow, SceneCanvas::SpotShop::Base);
}

// ---- Buying

void SpotShopPresenter::ShowBuyConfirm(const Item& item, int count) {
  const auto buy = [this](const Item& one, int number) { Start(*this, RequestBuy(one, number)); };
  _view->ConfirmWindow->UpdateData(item, count, buy, [this] { _confirm.Close(); });
  _confirm.Open(*_view->ConfirmWindow, SceneCanvas::SpotShop::Base);
}

Task<> SpotShopPresenter::RequestBuy(Item item, int count) {
  _confirm.Close();
  const ScreenLock waits(SceneCanvas::SpotShop::Base);
  ShopItemCommand command;
  command.Quantity = count;
  command.Code = item->Code;
  command.Shop = _model.ShopData->Shop;
  command.MoneyType = "tesselCoin";
  auto reply = co_await Try(Send(std::move(command)));
  if (!reply) {
    try {
      std::rethrow_exception(reply.Error);
    } catch (const RequestError& refused) {
      if (refused.Reason.Key == "shop.termEnd") _closing = Start(*this, RequestCloseSpotShop());
      throw;  // shows the error to the player
    }
  }
  const auto bought = (*reply)->Item;
  if (!bought) co_return;
  Pipe(ProjectScene::Main(), "OnBuy", std::static_pointer_cast<IResponse>(*reply));
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "ReservationDropItem", DataList<DropData>{ToDrop(*bought)});
  _view->CompleteWindow->UpdateData(*bought);
  _complete.Open(*_view->CompleteWindow, SceneCanvas::SpotShop::Base);
  if (const Item stored = _model.GetItem(bought->Code)) {
    stored->Limit = bought->Limit;
    if (stored->Quantity) *stored->Quantity += bought->Quantity;
    if (bought->Price) stored->Price = bought->Price;
  }
  OnBindUpdateUserStatus();
}

// ---- Closing

Task<> SpotShopPresenter::RequestCloseSpotShop() {
  const ScreenLock waits(SceneCanvas::SpotShop::Front);
  SpotShopCloseCommand command;
  if (_model.ShopData) command.Shop = _model.ShopData->Shop;
  co_await EnsureSuccess(Send(std::move(command)), Main());
  HideUIMotion();
}

void SpotShopPresenter::HideUIMotion() {
  _view->HideUIMotion();
  for (auto* window : {&_confirm, &_complete, &_detail, &_set, &_fitting, &_closeConfirm}) window->Close();
  _screenLock.Release();
  if (Ask(ProjectScene::GlobalUI(), "IsClosedFirstSpotShop", false)) {
    const WeakRef<IMainPresenter> main(Main());
    After(World::GlobalOwner(), 0.3, [main] { main->PipeScene({ProjectScene::AreaUI(), "SetShowUIMode"}, true); });
  }
  Pipe(ProjectScene::GlobalUI(), "StartReservationDropItem", 0.12f);
  Pipe(ProjectScene::GlobalUI(), "SetRecoveryLock", false);
  Pipe(ProjectScene::GlobalUI(), "SetClosedFirstSpotShop");
  _isOpen = false;
  Main().CloseScene(ProjectScene::SpotShop());
}

REGISTER_COMPONENT(SpotShopPresenter);

}  // namespace Halvo
