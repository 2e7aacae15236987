#include "game/features/gacha/GachaPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/ui/UIAvatarView.h"
#include "game/content/ContentLoader.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/VeskClock.h"
#include "game/framework/EnsureSuccess.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/NativePlatformManager.h"
#include "game/protocol/BindingCommand.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

using Canvas = SceneCanvas::Gacha;

static constexpr Canvas BELOW_WINDOWS = Canvas::BaseEffect;
static constexpr const char* BINDING = "Gacha.UpdateStatus";

void GachaPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("Open", *this, &GachaPresenter::Open);
  methods.Add("IsUnfinished", [this] { return _drawing.Active() || _choosing.Active() || _view->IsShowingDraw(); });
  methods.Add("AskAnew", [this] {
    if (_isLost) Reload();
  });
}

void GachaPresenter::OnInitialize() {
  _view->Initialize(SceneName(), [this](std::string code) -> Task<SpriteRef> {
    if (!ContentLoader()) co_return nullptr;
    co_return co_await ContentLoader()->LoadGachaSprite(code);
  });
  ConnectPanel();
  ConnectResults();
  ConnectWindows();
  Main().Binding(UserStatusBindingCommand(BINDING, {*this, [this](auto& status) { OnBindUpdateUserStatus(status); }}));
}

void GachaPresenter::Close() {
  BasePresenter::Close();
  Main().Unbinding(BINDING);
  _model = {};
}

// ---- Event handlers

void GachaPresenter::ConnectPanel() {
  GachaTopView& panel = _view->CurrentGachaView();
  panel.OnClickUse = [this](bool useLune, bool isConsecutive) { Confirm(useLune, isConsecutive); };
  panel.OnClickBuyGem = [this] { ShowGemShop(); };
  panel.FreeGemButton().OnClick([this] { Confirm(false, false); });
  panel.DetailButton->OnClick([this] { ShowDetail(true); });
  panel.NextBonusItem().OnClick([this] { ShowDetail(false); });
  _view->GachaListView().OnChangeGachaHandler = [this](int index) { ChangeGacha(index); };
  _view->CurrencyView().GemBar().RightButton->OnClick([this] { ShowGemShop(); });
  _view->CurrencyView().LunePartButton().OnClick([this] {
    if (!_lunePart.IsOpen() && !_trading.Active()) _trading = Start(*this, ShowLunePart());
  });
  _view->CloseButton().OnClick([this] { OnClickClose(); });
  Hints::Connect(_view->FaqButton(), Main(), "menu_gacha", Canvas::Base);
}

void GachaPresenter::ConnectResults() {
  const auto showItem = [this](const std::shared_ptr<BaseItemData>& item) { ShowItemInformation(item); };
  GachaSelectView& select = _view->SelectView();
  select.ChoiceThumbnail = [this](int index) { _view->OnChoiceThumbnail(index); };
  select.TransitionToResult = [this](int index) {
    if (_view->Decide(index)) _choosing = Start(*this, Choose(index));
  };
  select.TappedItemInformation = showItem;
  _view->ConsecutiveResultView().TappedItemInformation = showItem;
  for (GachaResultBase* result :
       std::initializer_list<GachaResultBase*>{&_view->ResultView(), &_view->ConsecutiveResultView()}) {
    result->BackButton().OnClick([this] {
      _view->CurrentGachaView().UpdateData(*_model.Current);
      _view->ShowTop();
    });
    result->RetryButton().OnClick([this] { ShowRetry(); });
    result->DetailButton().OnClick([this] { ShowDetail(true); });
    result->NextBonusItem().OnClick([this] { ShowDetail(false); });
  }
}

void GachaPresenter::ConnectWindows() {
  const auto draws = [this](bool useLune, bool isConsecutive) { RequestDraw(useLune, isConsecutive); };
  _view->ConfirmView().OnClickBuy = draws;
  _view->ConfirmView().OnClickCancel = [this] { _confirm.Close(); };
  _view->RetryView().OnClickUse = draws;
  _view->RetryView().OnClickBuyGem = [this] { ShowGemShop(); };
  _view->RetryView().CloseButton->OnClick([this] {
    _retry.Close();
    _view->CurrencyView().Hide();
  });
  const auto showItem = [this](const std::shared_ptr<BaseItemData>& item) { ShowItemInformation(item); };
  _view->DetailView().OnItemThumbnail = showItem;
  _view->DetailView().OnClose = [this](bool isUIMotion) { HideDetail(isUIMotion); };
  _view->ItemWindow().Window().OnCloseHandler = [this] {
    _view->HideItemWindow();
    _itemInformation.Close();
  };
  GachaLunePartView& parts = _view->LunePartView();
  parts.OnExcute = [this](int count) {
    if (!_trading.Active()) _trading = Start(*this, ExchangeLunePart(count));
  };
  parts.OnClose = [this] { _lunePart.Close(); };
  Hints::Connect(parts.FaqButton(), Main(), "lune", Canvas::Front);
}

// ---- Opening

void GachaPresenter::Open(const std::string& code, bool hasNewLune, const std::string& selectTargetGachaCode) {
  if (_opening.Active() || _closing.Active()) return;
  _isOpen = true;
  _hasNewLune |= hasNewLune;
  if (!_below.Active()) _below = ScreenLock(Canvas::Back, 0, true);
  if (!_model.LunePart) Start(*this, AskLunePart());
  _opening = Start(*this, ShowGachas(code, selectTargetGachaCode));
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Gacha);
}

void GachaPresenter::WaitToRequest() {
  if (_waitCommand != "gacha.list") return;
  const auto open = [this] {
    Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Gacha);
    const CallValue* const param = _waitCommandParam.Find("gachaCode");
    const std::string code = param ? param->Or(std::string()) : "";
    if (!_isOpen) return Open(code, false, "");
    // The gacha is still open or opening since the connection was lost. Its lists are old, and it is behind the loading
    // screen, which only a new opening hides.
    if (!_model.Top) _model.CurrentCode = code;
    Reload();
  };
  NativePlatformManager::Instance().CheckUserToken({*this, open}, {*this, [this] { OnClickClose(); }});
}

Task<> GachaPresenter::ShowGachas(std::string code, std::string target) {
  const bool isSeen = _model.Current != nullptr;
  auto loaded = co_await Try(Load(std::move(code), std::move(target)));
  HideLoading();
  if (!loaded) {
    _isLost = isSeen && IsOutcomeUnknown(loaded.Error);
    if (_isLost) _view->ShowTop();  // shows the former data. The lists are requested again later
    else OnClickClose();            // there is no valid data to show
    loaded.Take();
  }
  const Draw waiting = *loaded.Value;
  if (_model.Top) CountDown();
  if (_model.Top && !waiting) PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestTargetGachaCheck");
  {
    const ScreenLock moving(Canvas::FrontEffect);
    co_await _view->ShowUIMotion(!waiting);
  }
  if (std::exchange(_hasNewLune, false)) _view->CurrencyView().ShowLuneEffect();
  if (waiting) co_await _view->ShowDrawingView(waiting, false);
  else if (_model.Top) CheckBonusDetail();
}

Task<GachaPresenter::Draw> GachaPresenter::Load(std::string code, std::string target) {
  if (code.empty()) {
    _model.Current = co_await LoadTop(std::move(target));
  } else {
    auto gacha = co_await Try(Send(GachaListCommand{.GachaCode = code}));
    if (!gacha) {
      try {
        std::rethrow_exception(gacha.Error);
      } catch (const RequestError& error) {
        if (error.Reason.Key == "gacha.notExist") {
          LocalPreferences::CurrentStartUpStatus.Set(StartUpStatus::GachaNotExistError);
        }
        throw;
      }
    }
    _model.Current = *gacha.Value;
  }
  _model.CurrentCode = _model.Current->GachaCode;
  _view->UpdateData(_model.Current);
  if (!_model.Current->HasSelectList) co_return nullptr;
  co_return co_await Send(GachaSelectListCommand());
}

/// Loads all gachas. Returns the one with an open choice, else the one whose code begins with `target`, else the first.
Task<GachaPresenter::Gacha> GachaPresenter::LoadTop(std::string target) {
  const auto asked = double(Time::ToMilliseconds(VeskClock::UtcNow()));
  _model.Top = co_await Send(GachaTopCommand());
  _model.TopTime = asked;
  const auto& list = _model.Top->List;
  if (list.empty()) throw RequestError({.Key = "gacha.notExist", .IsTemporary = true}, Main());
  auto current = std::ranges::find_if(list, [](auto& gacha) { return gacha->HasSelectList; });
  if (current == list.end() && !target.empty()) {
    current = std::ranges::find_if(list, [&](auto& gacha) { return gacha->GachaCode.starts_with(target); });
  }
  if (current == list.end()) current = list.begin();
  _view->UpdateTopData(*_model.Top, (*current)->GachaCode);
  co_return *current;
}

// ---- Browsing

void GachaPresenter::ChangeGacha(int index) {
  _model.Current = _model.Top->List.at(size_t(index));
  _model.CurrentCode = _model.Current->GachaCode;
  _view->UpdateData(_model.Current);
  _view->CurrentGachaView().StopUIMotion();
  _view->CurrentGachaView().StartUIMotion();
  CheckBonusDetail();
}

/// Opens the bonuses once for each gacha with which the player has never drawn.
void GachaPresenter::CheckBonusDetail() {
  constexpr float SECONDS = 0.4f, DIM = 0.5f, DELAY = 0.24f;
  const GachaListData& gacha = *_model.Current;
  auto& seen = _lookedDetailWindowList;
  if (gacha.PlayedCount > 0 || gacha.BonusList.empty() || std::ranges::find(seen, gacha.GachaCode) != seen.end())
    return;
  seen.push_back(gacha.GachaCode);
  LockLocalFadeScreen(int(BELOW_WINDOWS), SECONDS, 0, DIM, DELAY);
  _view->ShowBonusDetailUIMotion();
  CoverMoney();
}

void GachaPresenter::CountDown() {
  const bool areAllOver = _view->GachaListView().UpdateCountText(_model.Top->List), hasEnded = HasEnded();
  if (hasEnded && IsOnlyLookedAt()) return Reload();
  if (!areAllOver || hasEnded) _countdown = After(*this, 1, [this] { CountDown(); });
}

/// Returns whether a gacha has ended since the list was requested. It may be gone, or have started again with other
/// prices.
bool GachaPresenter::HasEnded() const {
  constexpr double UNTIL_THE_SERVER_KNOWS = 1000;
  const double now = double(Time::ToMilliseconds(VeskClock::UtcNow())) - UNTIL_THE_SERVER_KNOWS;
  return std::ranges::any_of(_model.Top->List, [&](auto& gacha) {
    return gacha->Term && gacha->Term->End > _model.TopTime && gacha->Term->End <= now;
  });
}

/// Returns whether no window is open and no request is pending.
bool GachaPresenter::IsOnlyLookedAt() const {
  const bool isBusy = _opening.Active() || _closing.Active() || _drawing.Active() || _trading.Active();
  const auto windows = {&_confirm, &_retry, &_detail, &_itemInformation, &_lunePart};
  return !isBusy && _view->CurrentGachaView().IsActive() &&
         std::ranges::none_of(windows, [](auto* window) { return window->IsOpen(); });
}

void GachaPresenter::Confirm(bool useLune, bool isConsecutive) {
  _view->ConfirmView().UpdateConfirm(*_model.Current, useLune, isConsecutive);
  _confirm.Open(_view->ConfirmView(), BELOW_WINDOWS);
}

void GachaPresenter::ShowRetry() {
  _view->RetryView().UpdateData(*_model.Current);
  _retry.Open(_view->RetryView(), BELOW_WINDOWS);
  _view->CurrencyView().Show();
}

void GachaPresenter::ShowDetail(bool isSeekItemList) {
  _detail.Open(_view->DetailView(), BELOW_WINDOWS);
  _view->ShowDetail(isSeekItemList);
  CoverMoney();
}

/// Hides the balances, because they would cover the detail window.
void GachaPresenter::CoverMoney() {
  _hidesMoney |= _view->CurrencyView().IsActive();
  _view->CurrencyView().Hide();
}

void GachaPresenter::HideDetail(bool isUIMotion) {
  if (isUIMotion) UnlockLocalFadeScreen(int(BELOW_WINDOWS));
  _detail.Close();
  _view->DetailView().Hide();
  if (std::exchange(_hidesMoney, false)) _view->CurrencyView().Show();
}

void GachaPresenter::ShowItemInformation(const std::shared_ptr<BaseItemData>& item) {
  if (!item || item->Code.empty()) return;
  bool hasCloth = false;
  const auto isWorn = [&](std::string_view kind) { return item->Code.starts_with(kind); };
  const auto self = isWorn("cloth") || isWorn("faceparts") || isWorn("itemset") ? Main().GetSelfAvatarData() : nullptr;
  const auto dressed = self ? UIAvatarView::GetFittingPreviewAvatarData(*item, *self, hasCloth, true) : nullptr;
  _view->ItemWindow().SetData(*item, hasCloth);
  _view->ItemWindow().OnTappedFittingButton = [this, item, dressed] { _view->TryOn(*item, *dressed); };
  _view->DetailLockLayer().Show();
  _itemInformation.Open(_view->ItemWindow(), BELOW_WINDOWS);
}

void GachaPresenter::HideWindows() {
  if (_view->DetailView().IsActive()) HideDetail(_view->DetailView().IsUIMotion());
  for (ModalOpener* window : {&_confirm, &_retry, &_lunePart, &_itemInformation}) window->Close();
  _view->HideItemWindow();
}

void GachaPresenter::ShowGemShop() { OpenBehindLoading(ProjectScene::GemShop(), "Open"); }

void GachaPresenter::OnBindUpdateUserStatus(const std::shared_ptr<UserStatusData>& status) {
  if (!status) return;
  _view->CurrencyView().SetGem(status->TesselCoin ? status->TesselCoin->Balance : 0);
  if (!_model.Current) return;
  if (!_model.Current->TesselCoin) return;
  _model.Current->TesselCoin->Balance = _view->CurrencyView().GetGem();
  _view->CurrentGachaView().UpdateButtons(*_model.Current);
  _view->RetryView().UpdateButtons(*_model.Current);
}

// ---- Closing

void GachaPresenter::OnClickClose() {
  if (!_closing.Active()) _closing = Start(*this, Leave());
}

Task<> GachaPresenter::Leave() {
  constexpr double COVERED = 0.74;
  _hasWaitCommand = false;
  _waitCommand.clear();
  _waitCommandParam = {};
  _countdown.Cancel();
  if (_drawing.Active()) {  // the draw may have been paid for
    _drawing.Cancel();
    Pipe(ProjectScene::Main(), "RequestUserInformationGet");
  }
  HideWindows();
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  Pipe(ProjectScene::Area(), "PlayAreaBgm", "");
  After(*this, COVERED, [this] {
    PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "StartReservationDropItem", 0.8f);
    Pipe(ProjectScene::AreaUI(), "SetShowUIMode");
  });
  const ScreenLock moving(Canvas::FrontEffect);
  co_await _view->HideUIMotion();
  _isOpen = false;
  Main().CloseScene(ProjectScene::Gacha());
  Pipe(ProjectScene::Area(), "CheckSelfKickOut");
}

REGISTER_COMPONENT(GachaPresenter);

}  // namespace Halvo
