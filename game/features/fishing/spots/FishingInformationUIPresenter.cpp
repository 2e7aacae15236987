#include "game/features/fishing/spots/FishingInformationUIPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/platform/AnalyticsManager.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

using Canvases = SceneCanvas::FishingInformationUI;
static constexpr std::string_view FISH_LIST = "fishList", REWARD_LIST = "rewardList";
static constexpr const char* HELP = "fishing";

void FishingInformationUIPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenScene", *this, &FishingInformationUIPresenter::OpenScene);
  methods.Add("HideAndCloseScene", *this, &FishingInformationUIPresenter::HideAndCloseScene);
  methods.Add("UpdateAbundanceTimer", [this](const std::string& text) { _view->UpdateAbundanceTimer(text); });
  methods.Add("HideAbundanceTimer", [this] { _view->HideAbundanceTimer(); });
}

void FishingInformationUIPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  _view->ShowAbundanceWindow = [this] { ShowAbundanceWindow(); };

  auto& spots = _view->AreaListView();
  spots.OnGotoArea = [this](const std::shared_ptr<FishingAreaData>& spot) { OpenFishing(*spot); };
  spots.OnFishInfo = [this](const std::string& code) { OpenNotebook(code, true); };
  spots.OnRewards = [this](const std::string& code) { OpenNotebook(code, false); };

  auto& notebook = _view->ListView();
  notebook.FishListButton().OnClick([this] { _request = Start(*this, ShowFishList()); });
  notebook.RewardListButton().OnClick([this] { _request = Start(*this, ShowRewardList()); });
  notebook.FishListView().OnTappedFish = [this](const std::shared_ptr<FishingFishData>& fish) {
    _view->ShowDetail(*fish);
  };
  notebook.RewardListView().OnTappedRewardItem = [this](const std::shared_ptr<BaseItemData>& item) {
    _view->ShowDetail(*item);
  };
  for (auto* help : {&spots.FaqButton(), &notebook.FaqButton()}) Hints::Connect(*help, Main(), HELP, Canvases::Base);
  _view->BackButton().OnClick([this] {
    _request.Cancel();
    _view->HideRodera();
    _view->ShowSpots(0.4f);
  });

  _view->FishingItemDetail().CloseButton().OnClick([this] { _view->HidePopup(); });
  _view->ChumAlertView().CancelButton().OnClick([this] { _view->HidePopup(); });
  _view->ChumAlertView().SubmitButton().OnClick([this] {
    _view->HidePopup();
    EnterArea(_model.ToAreaCode);
  });
  Start(*this, LoadGuide());
}

void FishingInformationUIPresenter::Close() {
  BasePresenter::Close();
  _model = {};
  _view->OnCloseScene();
}

// ---- Opening

void FishingInformationUIPresenter::OpenScene(const std::string& areaCode, const std::string& shortcutKey,
                                              bool isLimitedArea) {
  _closing.Cancel();
  _isOpen = true;
  _model = {.CurrentAreaCode = areaCode};
  if (!shortcutKey.empty()) _model.SelectedAreaCode = areaCode;
  if (isLimitedArea) _model.LimitedAreaCode = areaCode;
  Pipe(ProjectScene::GlobalUI(), "StopUnlimitedStaminaEffect");
  const auto countdown = Ask(ProjectScene::AreaUI(), "GetFishingAbundanceTimerTxt", std::string());
  if (!countdown.empty()) _view->UpdateAbundanceTimer(countdown);
  if (!LocalPreferences::IsFishingStarted.Get()) _view->PopupLayer().Show();  // blocks input until the help opens
  _opening = Start(*this, Open(shortcutKey));
}

/// Loads the spots. A shortcut also loads its notebook page, in either order.
Task<> FishingInformationUIPresenter::Open(std::string shortcutKey) {
  const bool isFish = shortcutKey == FISH_LIST, isShortcut = isFish || shortcutKey == REWARD_LIST;
  if (isShortcut) OpenNotebook(_model.SelectedAreaCode, isFish);
  const auto spots = co_await Try(Send(FishingAreaListCommand()));
  HideLoading();
  if (!spots) {  // there is nothing to show
    _closing = Start(*this, HideAndClose());
    std::rethrow_exception(spots.Error);
  }
  OnFishingAreaList(**spots.Value);
  _view->ShowUIMotion();
  if (isShortcut) _view->ShowNotebook(isFish);
  else _view->ShowSpots(1.2f);
  Welcome(isShortcut);
}

void FishingInformationUIPresenter::Welcome(bool isShortcut) {
  _view->CloseButton().OnClick([this] { HideAndCloseScene(true); });
  if (!LocalPreferences::IsFishingStarted.Get()) {
    LocalPreferences::IsFishingStarted.Set(true);
    _view->PopupLayer().Hide();
    Hints::Open(Main(), HELP);
  } else if (!isShortcut && IsShowFirstAbundanceInformation()) {
    ShowAbundanceWindow();
  }
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Fishing_Select);
}

Task<> FishingInformationUIPresenter::LoadGuide() {
  auto guide = std::make_shared<AvatarData>();
  guide->Code = "npc_rodera";
  guide->Body = std::make_shared<BodyData>();
  co_await _view->SetRoderaAvatarData(std::move(guide));
  _hasGuide = true;
  ShowLimitedAreaHint();
}

/// Lets the guide announce a limited spot. Called when the guide has loaded and when the spots have, because either can
/// be last.
void FishingInformationUIPresenter::ShowLimitedAreaHint() {
  if (_hasGuide && _model.LimitedAreaTerm && _model.SelectedAreaCode.empty()) _view->ShowLimitedAreaRodera();
}

// ---- Closing

void FishingInformationUIPresenter::HideAndCloseScene(bool) {
  if (_closing.Active()) return;
  _opening.Cancel();
  _closing = Start(*this, HideAndClose());
}

Task<> FishingInformationUIPresenter::HideAndClose() {
  _request.Cancel();
  Pipe(ProjectScene::Area(), "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::Normal);
  _view->CloseButton().OnClick(Callback<void()>());
  HideAbundanceWindow();
  co_await _view->HideUIMotion();
  _isOpen = false;
  Pipe(ProjectScene::GlobalUI(), "PlayUnlimitedStaminaEffect");
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
  Main().CloseScene(ProjectScene::FishingInformationUI());
}

// ---- Spots

void FishingInformationUIPresenter::OnFishingAreaList(const FishingAreaListData& spots) {
  _view->AreaListView().UpdateData(spots);
  for (auto& spot : spots.List) {
    if (spot->Term && spot->Term->End > 0) {
      _model.LimitedAreaCode = spot->Code;
      _model.LimitedAreaTerm = spot->Term;
    }
    if (spot->IsInUseChum) {
      _model.CurrentInUseChumAreaCode = spot->Code;
      _model.CurrentInUseChumAreaName = spot->Name;
    }
  }
  const bool isChumOver = _model.CurrentInUseChumAreaCode.empty() && Ask(ProjectScene::AreaUI(), "IsUseChum", false);
  // Refreshes the marks in the menu, which still show the chum.
  if (isChumOver) Pipe(ProjectScene::GlobalUI(), "RequestNotificationCheck", true, nullptr);
  ShowLimitedAreaHint();
  if (!_model.CurrentAreaCode.empty()) FormatNotebook(_model.CurrentAreaCode);
  if (_model.LimitedAreaTerm) _view->ListView().FishListView().UpdateLimitedAreaTermData(*_model.LimitedAreaTerm);
}

void FishingInformationUIPresenter::OpenFishing(const FishingAreaData& spot) {
  if (spot.Code == _model.CurrentAreaCode) return HideAndCloseScene(true);  // the player is already at this spot
  const std::string& chumArea = _model.CurrentInUseChumAreaCode;
  if (chumArea.empty() || chumArea == spot.Code) return EnterArea(spot.Code);
  _model.ToAreaCode = spot.Code;
  _view->EndLimitedAreaRodera();
  _view->PopupLayer().Show();
  _view->ChumAlertView().ShowAreaEnter(_model.CurrentInUseChumAreaName);
}

/// Travels to a spot. The fishing scene closes this one once it is visible.
void FishingInformationUIPresenter::EnterArea(const std::string& code) {
  _request.Cancel();
  _view->HideRodera();
  _view->StopEffect();
  const LoadingScreenLock waiting(Main(), TipsType::Fishing);  // from here on the travel keeps the loading screen up
  Main().RequestAreaEnter(code, false);
}

// ---- Notebook

void FishingInformationUIPresenter::OpenNotebook(const std::string& code, bool isFish) {
  _model.SelectedAreaCode = code;
  FormatNotebook(code);
  _request = Start(*this, isFish ? ShowFishList() : ShowRewardList());
}

void FishingInformationUIPresenter::FormatNotebook(const std::string& code) {
  _view->ListView().UpdateData(code, IsLimited(code));
}

Task<> FishingInformationUIPresenter::ShowFishList() {
  const auto fish = co_await Send(FishingFishListCommand{.Code = _model.SelectedAreaCode});
  const bool isLimited = IsLimited(_model.SelectedAreaCode);
  auto& book = _view->ListView().FishListView();
  book.ApplyFormat(isLimited ? "limited" : "base", isLimited ? _model.LimitedAreaTerm.get() : nullptr);
  book.UpdateData(*fish);
  _view->ShowNotebook(true);
  Pipe(ProjectScene::Fishing(), "ChangeInfoKey", std::string(FISH_LIST));
}

Task<> FishingInformationUIPresenter::ShowRewardList() {
  const auto rewards = co_await Send(FishingRewardListCommand{.Code = _model.SelectedAreaCode});
  _view->ListView().RewardListView().UpdateData(*rewards);
  _view->ShowNotebook(false);
  Pipe(ProjectScene::Fishing(), "ChangeInfoKey", std::string(REWARD_LIST));
}

// ---- Bonus time

/// Returns the current bonus time. Null if it is over, although the garden still keeps its term.
std::shared_ptr<TermData> FishingInformationUIPresenter::AbundanceTerm() const {
  const auto term = Ask(ProjectScene::AreaUI(), "GetFishingAbundanceTerm", std::shared_ptr<TermData>());
  return term && VeskClock::TimeSpanFromNow(VeskClock::At(term->End)) > Ticks(0) ? term : nullptr;
}

/// Returns whether the current bonus time was not announced yet.
bool FishingInformationUIPresenter::IsShowFirstAbundanceInformation() const {
  const auto term = AbundanceTerm();
  std::string end;
  if (term) {
    const auto t = Time::Split(DateTimeUtility::ToJSTDateTimeFromUTCMillisec(term->End));
    end = StringUtility::join(Format::D(t.Year, 4), "/", Format::D2(t.Month), "/", Format::D2(t.Day), " ",
                              Format::D2(t.Hour), ":", Format::D2(t.Minute), ":", Format::D2(t.Second));
  }
  const bool isNew = LocalPreferences::FishingAbundanceEndDate.Get() != end;
  if (isNew) LocalPreferences::FishingAbundanceEndDate.Set(end);
  return isNew && term;
}

void FishingInformationUIPresenter::ShowAbundanceWindow() {
  const auto term = AbundanceTerm();
  auto& window = _view->MultipleTimeWindow();
  if (!term || window.IsActive()) return;
  _view->EndLimitedAreaRodera();
  LockLocalFadeScreen(int(Canvases::Avatar), 0.44f, 0, 0.5f);
  window.UpdateData("fishing", 2, "", "", "", term);
  window.CloseButton().OnClick([this] { HideAbundanceWindow(); });
  window.Show();
}

void FishingInformationUIPresenter::HideAbundanceWindow() {
  if (!_view->MultipleTimeWindow().IsActive()) return;
  _view->MultipleTimeWindow().Hide();
  UnlockLocalFadeScreen(int(Canvases::Avatar));
}

REGISTER_COMPONENT(FishingInformationUIPresenter);

}  // namespace Halvo
