#include "engine/scene/ComponentRegistry.h"
#include "game/area/objects/CounterPresenter.h"
#include "game/features/selling/DeliveryView.h"
#include "game/framework/PagedSource.h"
#include "game/protocol/BindingCommand.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

/// Screen for selling harvests and products to a townsperson. The scene stays loaded, but hidden, between two visits.
class DeliveryPresenter final : public CounterPresenter {
 public:
  std::string SceneName() const override { return "Delivery"; }
  void OnInitialize() override;
  void Close() override {
    CounterPresenter::Close();
    Main().Unbinding(BINDING);
  }
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(MethodTable& methods) override;

  void Open(const std::string& code, WeakRef<AreaAvatarView> npc);

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  static constexpr const char* BINDING = "Delivery.UpdateStatus";
  static constexpr int PAGE = 30;

  void ShowView() override;
  void HideView() override;
  Task<std::shared_ptr<SellListData>> RequestPage(int page, int size) const;
  void SelectDeliveryItem(const Goods& goods);
  void ConfirmDelivery(int count);
  Task<> RequestDelivery(Goods goods, int count);

  WeakRef<DeliveryView> _view;
  std::string _sellCode;  // code of the person whose list is loaded
  bool _isStale = false;  // whether the list must be reloaded at the next visit
  PagedSource<SellListData> _goods{*this, PAGE};
  Goods _selected;
  ModalOpener _popup, _confirm, _complete;
  TaskHandle _selling;
};

void DeliveryPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &DeliveryPresenter::Open);
  methods.Add("CloseDelivery", [this] { LeaveCounter(); });
  methods.Add("CloseDeliveryScene", [this] { Main().CloseScene(ProjectScene::Delivery()); });
  methods.Add("ResetDeliveryRepetition", [this] { _isStale = true; });
  methods.Add("AskAnew", [this] {
    if (_isOpen) _goods.Refresh();
  });
}

void DeliveryPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->Window().OnCloseAction = [this] { LeaveCounter(); };
  _view->OnSelectItem = [this](const Goods& goods) { SelectDeliveryItem(goods); };
  _view->OnNearEnd = [this] { _goods.More(); };
  _view->Popup().ExcuteView().OnTappedExchangeButton = [this](int count) { ConfirmDelivery(count); };
  _view->Popup().ExcuteView().OnTappedCancelButton = [this] { _popup.Close(); };
  _view->CompletePopup().CloseButton().OnClick([this] { _complete.Close(); });
  Hints::Connect(_view->ModeHintButton(), Main(), "bar", At(BASE));
  _goods.OnPage = [this](const auto& page) { _view->SetPage(*page); };
  Main().Binding(UserStatusBindingCommand(BINDING, {*this, [this](auto& status) {
                                                      if (status) _view->UpdateCurrency(*status);
                                                    }}));
}

// ---- Visit

void DeliveryPresenter::Open(const std::string& code, WeakRef<AreaAvatarView> npc) {
  const bool isSame = code == _sellCode && !std::exchange(_isStale, false);
  _sellCode = code;
  if (!isSame) {
    _goods.Reset();
    _view->ResetList();
  }
  OpenCounter(std::move(npc), true);
}

/// Requests the person's list. One that is already loaded is only updated.
void DeliveryPresenter::ShowView() {
  if (const auto status = Main().GetUserStatus()) _view->UpdateCurrency(*status);
  _view->ShowUIMotion({*this, [this] {
                         if (_goods.LoadedPage() > 0) return _goods.Refresh();
                         _goods.Open([this](int page, int size) { return RequestPage(page, size); });
                       }});
}

/// Keeps shown things in their place, though the server lists sold-out ones last: the list must not move under the
/// finger.
auto DeliveryPresenter::RequestPage(int page, int size) const -> Task<std::shared_ptr<SellListData>> {
  const auto reply = co_await Send(SellListCommand{.Sell = _sellCode, .Page = page, .Size = size});
  _view->KeepPlaces(reply->List, page == 1);
  co_return reply;
}

void DeliveryPresenter::HideView() {
  for (auto* const window : {&_popup, &_confirm, &_complete}) window->Close();
  _view->HideUIMotion(true);
}

// ---- Selling

void DeliveryPresenter::SelectDeliveryItem(const Goods& goods) {
  constexpr float DIM = 0.3f;
  if (_popup.IsOpen()) return;
  _selected = goods;
  _view->Popup().OnSelectItem(*goods);
  _popup.Open(_view->Popup(), At(BASE), DIM);
}

void DeliveryPresenter::ConfirmDelivery(int count) {
  const auto sell = [this, count, goods = _selected] { _selling = Start(*this, RequestDelivery(goods, count)); };
  _view->ConfirmPopup().UpdateData(*_selected, count, sell, [this] { _confirm.Close(); });
  _confirm.Open(_view->ConfirmPopup(), At(POPUP));
}

Task<> DeliveryPresenter::RequestDelivery(Goods goods, int count) {
  _confirm.Close();
  _popup.Close();
  const ScreenLock lock(At(POPUP), ModalOpener::DIM);
  const AreaTouchLock paying(Main());
  auto reply = co_await Try(Send(SellItemCommand{.Sell = _sellCode, .Code = goods->Code, .Quantity = count}));
  if (reply) goods->Quantity -= count;
  _goods.Refresh();  // after an error too, since the shown quantities may be wrong
  const auto sold = reply.Take();
  CounterPresenter::ReserveDrops(sold->Drops);
  if (!_isOpen || !sold->Coin) co_return;  // a quest that was completed by the sale has ended the visit
  _view->CompletePopup().UpdateData(*sold->Coin);
  _complete.Open(_view->CompletePopup(), At(POPUP));
}

REGISTER_COMPONENT(DeliveryPresenter);

}  // namespace Halvo
