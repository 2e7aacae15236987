#include "engine/scene/Kinds.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/selling/Buyer.h"
#include "game/features/selling/DeliveryView.h"
#include "game/framework/BasePresenter.h"
#include "game/framework/PagedSource.h"
#include "game/framework/SceneWindow.h"
#include "game/protocol/BindingCommand.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

/// Somebody of the town buys what the player has grown and made. Between two visits the scene waits unseen.
class DeliveryPresenter final : public BasePresenter {
 public:
  std::string SceneName() const override { return "Delivery"; }
  void OnInitialize() override;
  void Close() override { Main().Unbinding(BINDING); }
  void AdjustSafeArea() override { _view->AdjustSafeArea(); }
  void Publish(Calls& calls) override;

  void Open(const std::string& code, Ref<AreaAvatarView> npc);
  void CloseDelivery();
  void CloseDeliveryScene();

  void Describe(auto& field) {
    BasePresenter::Describe(field);
    FIELDS(field, _view);
  }

 private:
  static constexpr const char* BINDING = "Delivery.UpdateStatus";
  static constexpr int PAGE = 30;

  void ShowList();
  void SelectDeliveryItem(const Goods& goods);
  void ConfirmDelivery(int count);
  Task<> RequestDelivery(Goods goods, int count);
  void CompleteDelivery(const SellItemData& sold);
  void ThankAndDrop();
  void EndVisit();

  Ref<DeliveryView> _view;
  Ref<AreaAvatarView> _targetNpc;
  std::string _sellCode;  // whose list is held
  bool _isStale = false;  // the next visit reads it anew
  PagedSource<SellListData> _goods{*this, PAGE};
  Goods _selected;
  SceneWindow _popup, _confirm, _complete;
  ScreenLock _visit, _leaving;
  Running _selling;
  Slot _opening, _closing;
};

void DeliveryPresenter::Publish(Calls& calls) {
  BasePresenter::Publish(calls);
  calls.Add("Open", *this, &DeliveryPresenter::Open);
  calls.Add("CloseDelivery", *this, &DeliveryPresenter::CloseDelivery);
  calls.Add("CloseDeliveryScene", *this, &DeliveryPresenter::CloseDeliveryScene);
  calls.Add("ResetDeliveryRepetition", [this] { _isStale = true; });
}

void DeliveryPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->Window().OnCloseAction = [this] { CloseDelivery(); };
  _view->OnSelectItem = [this](const Goods& goods) { SelectDeliveryItem(goods); };
  _view->OnNearEnd = [this] { _goods.More(); };
  _view->Popup().ExcuteView().OnTappedExchangeButton = [this](int count) { ConfirmDelivery(count); };
  _view->Popup().ExcuteView().OnTappedCancelButton = [this] { _popup.Close(); };
  _view->CompletePopup().CloseButton().OnClick([this] { _complete.Close(); });
  Hints::Connect(_view->ModeHintButton(), Main(), "bar", SceneCanvas::Delivery::Base);
  _goods.OnPage = [this](const auto& page) { _view->SetPage(*page); };
  Main().Binding(UserStatusBindingCommand(BINDING, {*this, [this](auto& status) {
                                                      if (status) _view->UpdateCurrency(*status);
                                                    }}));
}

// ---- a visit

void DeliveryPresenter::Open(const std::string& code, Ref<AreaAvatarView> npc) {
  constexpr double CURTAIN = 0.2;
  const auto& common = ProjectScene::CommonUI();
  const bool isSame = code == _sellCode && !std::exchange(_isStale, false);
  _visit = ScreenLock(SceneCanvas::Delivery::Lock);
  _leaving.End();
  _closing.End();
  _isOpen = true;
  _targetNpc = std::move(npc);
  _sellCode = code;
  if (!isSame) {
    _goods.Reset();
    _view->ResetList();
  }
  if (!Ask(common, "IsActiveLoading", false)) return ShowList();
  Pipe(common, "HideLoading", true);
  _opening = After(*this, CURTAIN, [this] { ShowList(); });
}

/// A list that is known already is only renewed.
void DeliveryPresenter::ShowList() {
  if (const auto status = Main().GetUserStatus()) _view->UpdateCurrency(*status);
  _view->ShowUIMotion({*this, [this] {
                         if (_goods.LoadedPage() > 0) return _goods.Refresh();
                         _goods.Open([this](int page, int size) {
                           return Send(SellListCommand{.Sell = _sellCode, .Page = page, .Size = size});
                         });
                       }});
}

void DeliveryPresenter::CloseDelivery() {
  constexpr double LOWERED = 0.42;
  if (!std::exchange(_isOpen, false)) return;
  const bool hasDrops = Ask(ProjectScene::GlobalUI(), "HasReservationDropItem", false);
  _opening.End();
  for (auto* const window : {&_popup, &_confirm, &_complete}) window->Close();
  _leaving = ScreenLock(SceneCanvas::Delivery::Base);
  Pipe(ProjectScene::AreaUI(), "EndAreaShopMode");
  Pipe(ProjectScene::Area(), "SymblZoomOutMotion", hasDrops ? Vec3{-190, -50, 0} : Vec3(), hasDrops ? 0.2f : 0.f);
  _view->HideUIMotion(true);
  _closing = After(*this, LOWERED, [this, hasDrops] {
    if (hasDrops) ThankAndDrop();
    EndVisit();
  });
}

void DeliveryPresenter::ThankAndDrop() {
  constexpr float DELAY = 0.12f;
  if (_targetNpc) {
    Gesture(_targetNpc, "thanks", "action_thanks");
    Pipe(ProjectScene::Area(), "PlaySelfAvatarAction", "", "joy");
  }
  PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "StartReservationDropItem", DELAY);
}

void DeliveryPresenter::EndVisit() {
  _leaving.End();
  _visit.End();
  if (LocalPreferences::LowMemoryMode.Get() || LocalDebugPreferences::TemporaryLowMemoryMode.Get())
    CloseDeliveryScene();
}

void DeliveryPresenter::CloseDeliveryScene() {
  _visit.End();
  Main().CloseScene(ProjectScene::Delivery());
}

// ---- selling

void DeliveryPresenter::SelectDeliveryItem(const Goods& goods) {
  constexpr float DIM = 0.3f;
  if (_popup.IsOpen()) return;
  _selected = goods;
  _view->Popup().OnSelectItem(*goods);
  _popup.Open(_view->Popup(), SceneCanvas::Delivery::Base, DIM);
}

void DeliveryPresenter::ConfirmDelivery(int count) {
  const auto sell = [this, count, goods = _selected] { _selling = Start(*this, RequestDelivery(goods, count)); };
  _view->ConfirmPopup().UpdateData(*_selected, count, sell, [this] { _confirm.Close(); });
  _confirm.Open(_view->ConfirmPopup(), SceneCanvas::Delivery::Popup);
}

Task<> DeliveryPresenter::RequestDelivery(Goods goods, int count) {
  constexpr float UNTIL_UNLOCKED = -1;
  _confirm.Close();
  _popup.Close();
  Pipe(ProjectScene::Area(), "WaitingMotionLockScreen", UNTIL_UNLOCKED);
  const ScreenLock lock(SceneCanvas::Delivery::Popup, SceneWindow::DIM);
  auto sold = co_await Try(Send(SellItemCommand{.Sell = _sellCode, .Code = goods->Code, .Quantity = count}));
  Pipe(ProjectScene::Area(), "WaitingMotionUnLockScreen", 0.f);
  _goods.Refresh();  // the player has fewer now, or never had that many
  CompleteDelivery(*sold.Take());
}

void DeliveryPresenter::CompleteDelivery(const SellItemData& sold) {
  const auto& hud = ProjectScene::GlobalUI();
  Gesture(_targetNpc, "nod", "action_commu_nod");
  Pipe(ProjectScene::Area(), "PlaySelfAvatarAction", "", "commu_please");
  PipeWakeIfNotRunning(hud, "ReservationDropItem", sold.Drops);
  PipeWakeIfNotRunning(hud, "RequestNotificationCheck", true,
                       DataList<BaseItemData>(sold.Drops.begin(), sold.Drops.end()));
  if (!sold.Coin) return;
  _view->CompletePopup().UpdateData(*sold.Coin);
  _complete.Open(_view->CompletePopup(), SceneCanvas::Delivery::Popup);
}

LAYOUT_KIND(DeliveryPresenter);

}  // namespace Halvo
