#include "game/features/shop/ShopPresenter.h"

#include "game/avatar/ui/UIAvatarView.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/protocol/BindingCommand.h"

namespace Halvo {

constexpr const char* BINDING = "Shop.UpdateStatus";

void ShopPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenShop", *this, &ShopPresenter::OpenShop);
  methods.Add("CloseShop", *this, &ShopPresenter::CloseShop);
  methods.Add("ResetShopRepetition", *this, &ShopPresenter::ResetShopRepetition);
  methods.Add("AskAnew", [this] {
    if (_isOpen) _goods.Refresh();
  });
  methods.Add("CloseScene", [this] { Main().CloseScene(ProjectScene::Parse(SceneName())); });
}

void ShopPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  BaseShopView& shop = _view->Shop();
  shop.CloseButton().OnClick([this] { LeaveCounter(); });
  shop.OnSelectTab = [this](const std::string& type, const std::string& category) {
    const bool isOpen = !_isAnother && type == _model.CurrentType && category == _model.CurrentCategory;
    SelectTab(type, category);
    isOpen ? _goods.Refresh() : Load();
  };
  shop.OnSelectItem = [this](const Item& item) { OnSelectItem(item); };
  shop.OnScrolledNearEnd = [this] { _goods.More(); };
  _goods.OnPage = [this](const Page& page) { OnPage(page); };
  _terms.OnExpired = [this] {
    if (_isOpen) _goods.Refresh();
  };

  ShopExcuteView& detail = _view->Popup().ExcuteView();
  detail.OnTappedCancelButton = [this] { _detail.Close(); };
  detail.OnTappedBuyButton = [this](const Item& item, int count) { ShowBuyConfirm(item, count); };
  detail.OnClickInfoButton = [this](const Item& item) { ShowItemDetail(item); };
  _view->ItemDetail().OnCloseHandler = [this] { _itemDetail.Close(); };
  _view->CompletePopup().CloseButton().OnClick([this] { _complete.Close(); });
  const auto onStatus = [this](const std::shared_ptr<UserStatusData>& status) {
    _view->Shop().CurrencyBar().SetValueTextMessage(StringUtility::Digit3Separator(BalanceOf(*status)));
  };
  Main().Binding(UserStatusBindingCommand(SceneName() + BINDING, {*this, onStatus}));
}

void ShopPresenter::Close() {
  CounterPresenter::Close();
  _goods.Reset();
  Main().Unbinding(SceneName() + BINDING);
}

// ---- Opening

void ShopPresenter::OpenShop(std::string shop, WeakRef<AreaAvatarView> npc, std::string type, std::string category,
                             std::string referrer) {
  PipeWakeIfNotRunning(ProjectScene::AreaUI(), "SetHideUIMode", true);

  if (shop.empty()) shop = "npc_dedazav";
  const bool isSame =
      std::exchange(_model.CurrentShopCode, shop) == shop && _hasData && referrer == "area" && type.empty();
  OpenCounter(std::move(npc), referrer == "area");
  if (isSame) return _goods.Refresh();
  SelectTab(TabToOpen(type), category);
  _view->Shop().ResetScrollPageView();
  Load();
  TrackOpen();
}

void ShopPresenter::SelectTab(const std::string& type, const std::string& category) {
  _model.CurrentType = type;
  _model.CurrentCategory = category;
  _view->Shop().SelectTab(type, category);
}

/// Loads the selected tab. The former goods stay until the reply arrives.
void ShopPresenter::Load() {
  _isAnother = true;
  _goods.Open([this](int page, int size) { return RequestPage(page, size); });
}

void ShopPresenter::OnPage(const Page& page) {
  _hasData = true;
  if (std::exchange(_isAnother, false)) {
    _model.ResetShopData();
    _terms.Clear();
    _view->Shop().Clear();
  }
  _model.SetShopData(page);
  if (page->Tabs) _view->Shop().UpdateTabs(*page->Tabs);
  if (_isAnother) return;  // UpdateTabs() has selected another tab
  _view->Shop().Add(*page);
  for (const Item& item : page->List) _terms.Add(item->Term);
  ShopExcuteView& detail = _view->Popup().ExcuteView();
  const Item shown = _detail.IsOpen() ? _model.GetItem(detail.ItemCode()) : nullptr;
  if (!shown) return;
  if (detail.MatchesOffer(*shown)) return detail.UpdateCount(*shown);
  _confirm.Close();  // the confirmation asks about the former price
  detail.OnSelectItem(shown, *Main().GetUserStatus());
}

// ---- Selected item

void ShopPresenter::OnSelectItem(const Item& item) {
  if (_detail.IsOpen()) return;
  ShopExcuteView& detail = _view->Popup().ExcuteView();
  bool hasCloth = false;
  const auto avatar = Main().GetSelfAvatarData();
  if (avatar && ShopUtility::ContainsCloth(*item)) {
    const auto dressed = UIAvatarView::GetFittingPreviewAvatarData(*item, *avatar, hasCloth, true);
    detail.UpdateAvatar(*dressed, SceneCanvasManager::Instance().GetSortingOrder(SceneName(), FRONT));
  }
  detail.OnTappedPreviewBackButton();
  detail.OnSelectItem(item, *Main().GetUserStatus());
  _detail.Open(_view->Popup(), At(BASE));
}

void ShopPresenter::ShowItemDetail(const Item& item) {
  _view->ItemDetail().SetData(*item);
  _itemDetail.Open(_view->ItemDetail(), At(POPUP));
}

// ---- Buying

void ShopPresenter::ShowBuyConfirm(const Item& item, int count) {
  const Item now = _model.GetItem(item->Code);
  if (!now) return ShowErrorToast("購入できません");
  const auto buy = [this](const Item& one, int number) { Start(*this, Buy(one, number)); };
  _view->ConfirmPopup().UpdateData(now, count, buy, [this] { _confirm.Close(); });
  _confirm.Open(_view->ConfirmPopup(), At(POPUP));
}

/// Buys an item at the confirmed price. The server refuses if that has changed, and the list is refreshed.
Task<> ShopPresenter::Buy(Item item, int count) {
  _confirm.Close();
  _detail.Close();
  const ScreenLock waits(At(POPUP));
  const AreaTouchLock paying(Main());
  if (!_targetNpc) Pipe(ProjectScene::Area(), "PlaySelfAvatarAction", "", "joy");

  ShopItemCommand command;
  command.Quantity = count;
  command.Code = item->Code;
  command.Shop = ShopForPurchase();
  command.MoneyType = item->Price && item->Price->TesselCoin > 0 ? "tesselCoin" : "coin";
  auto reply = co_await Try(Send(std::move(command)));
  _goods.Refresh();
  if (!reply) std::rethrow_exception(reply.Error);
  if ((*reply)->Item) OnBuy(*reply);
}

void ShopPresenter::OnBuy(const std::shared_ptr<ShopItemData>& reply) {
  Pipe(ProjectScene::Main(), "OnBuy", std::static_pointer_cast<IResponse>(reply));
  ReserveDrops({ToDrop(*reply->Item)});
  if (_isOpen) {
    _view->CompletePopup().UpdateData(*reply->Item);
    _complete.Open(_view->CompletePopup(), At(POPUP));
  }
  TrackBuy(*reply->Item);
}

// ---- Closing

void ShopPresenter::CloseWindows() {
  for (auto* window : {&_detail, &_confirm, &_complete, &_itemDetail}) window->Close();
}

void ShopPresenter::HideView() {
  CloseWindows();
  _view->Shop().HideUIMotion(true);
}

}  // namespace Halvo
