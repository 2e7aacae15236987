#include "game/features/fishing/FishingPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/features/fishing/FishingCelebration.h"
#include "game/features/fishing/FishingItems.h"
#include "game/features/fishing/FishingWindows.h"
#include "game/features/fishing/rod/FishingAvatarView.h"
#include "game/features/fishing/rod/FishingHud.h"
#include "game/features/fishing/rod/FishingItemBar.h"
#include "game/features/fishing/rod/FishingOpening.h"
#include "game/features/fishing/water/FishingFishManager.h"
#include "game/framework/EnsureSuccess.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/platform/AnalyticsManager.h"

namespace Halvo {

using Canvas = SceneCanvas::Fishing;

static constexpr const char* IS_OVER = "期間限定エリアは終了しました";

FishingFishManager& FishingPresenter::Fish() const { return *Host().Get<FishingFishManager>(); }
FishingOpening& FishingPresenter::Opening() const { return *Host().Get<FishingOpening>(); }
FishingItems& FishingPresenter::Items() const { return *Host().Get<FishingItems>(); }
FishingWindows& FishingPresenter::Windows() const { return *Host().Get<FishingWindows>(); }

void FishingPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenScene", *this, &FishingPresenter::OpenScene);
  methods.Add("RequestFishingAreaStatus", *this, &FishingPresenter::RequestFishingAreaStatus);
  methods.Add("OnSentHome", [this] {  // sent when a new login has moved the player home
    if (!_isOpen) return;
    HideFishingInfoScene();  // the fishing information refers to the spot that the player has left
    StartLeaving(false);
  });
  methods.Add("IsUnfinished", [this] { return _isOpen && _view->Process() > FishingProcess::WAITING; });
  methods.Add("AskAnew", [this] {
    _fixRequestFishingAreaStatus = false;
    RequestFishingAreaStatus(false);
  });
  methods.Add("ExcuteDownloadFurniture", [this] { _download.Answer(true); });
  methods.Add("CancelDownloadFurniture", [this] { _download.Answer(false); });
  Windows().Publish(methods);
}

void FishingPresenter::OnInitialize() {
  _view->Initialize(SceneName(), *this);
  Opening().Initialize(*this, _view->Pictures());
  Opening().OnSetUp = [this] { Host().Get<FishingCelebration>()->UpdateSortingOrder(); };
  Opening().OnHidden = [this] { _view->ResetFishingView(); };
  Items().Initialize(Main(), _model);
  Items().OnLeave = [this] { HideFishing(); };
  Windows().Initialize(Main(), _model);
}

void FishingPresenter::Close() {
  BasePresenter::Close();
  _arriving.Cancel();
  _leaving.Cancel();
  _download.Hide();
  Items().Close();
  _view->OnCloseScene();
}

// ---- Arriving

void FishingPresenter::OpenScene(std::shared_ptr<AreaEnterData> area) {
  _leaving.Cancel();
  _arriving = Start(*this, Arrive(std::move(area)));
}

Task<> FishingPresenter::Arrive(std::shared_ptr<AreaEnterData> area) {
  const bool isOpenAlready = std::exchange(_isOpen, true);
  SetLoadingText("つり準備開始");
  if (isOpenAlready) {
    _view->ResetFishingView();
    Windows().Reset();
    Opening().HideUI();
  }
  if (!_below.Active()) _below = ScreenLock(Canvas::Lock);
  _model.Enter(area);
  Items().ShowStock();
  Items().UseStoredBait();
  if (!co_await Opening().ShowUIMotion(area, isOpenAlready)) {
    SetLoadingText("データ取得中");
    co_return GoHome(true);
  }
  _hud->CloseButton->OnClick([this] { HideFishing(); });
}

void FishingPresenter::ResetGardenArea() { Pipe(ProjectScene::Area(), "ResetGardenArea"); }

void FishingPresenter::HideFishingInfoScene() { Pipe(ProjectScene::FishingInformationUI(), "HideAndCloseScene", true); }

void FishingPresenter::SetLoadingText(std::string text) {
  Pipe(ProjectScene::CommonUI(), "SetLoadingText", std::move(text));
}

void FishingPresenter::HideLoading() { BasePresenter::HideLoading(); }

Task<bool> FishingPresenter::CheckDownloadSize(std::string megabytes) {
  constexpr float DIM = 0.5f;
  BasePresenter::HideLoading(false);
  ScreenLock behind(Canvas::Over, DIM);
  const bool agrees = co_await _download.Ask(Main(), megabytes + "MB", "FishingAreaEnter");
  behind.Release();
  LoadingScreenLock(Main(), TipsType::Fishing, false).Detach();
  co_return agrees;
}

int FishingPresenter::AvatarOrder() const {
  return SceneCanvasManager::Instance().GetSortingOrder(SceneName(), int(Canvas::Avatar));
}

void FishingPresenter::StartAvatarSetting() {
  Pipe(ProjectScene::Main(), "StartCreateAvatar");
  _avatarView->Initialize(AvatarOrder());
  Start(*this, _avatarView->SetAvatarData(Main().GetSelfAvatarData()));
}

void FishingPresenter::EndAvatarSetting() { Pipe(ProjectScene::Main(), "EndCreateAvatar"); }

void FishingPresenter::UpdateAvatarSortingOrder() { _avatarView->UpdateAvatarSortingOrder(AvatarOrder()); }

void FishingPresenter::EndAreaLoad() {
  Pipe(ProjectScene::Area(), "EndAreaEnterProcess");
  const auto bonusTime = Ask(ProjectScene::AreaUI(), "GetFishingAbundanceTimerTxt", std::string());
  if (!bonusTime.empty()) Windows().UpdateAbundanceTimer(bonusTime);
}

void FishingPresenter::ShowAbundanceWindow() { Windows().ShowAbundanceWindow(); }

// ---- Leaving

void FishingPresenter::HideFishing() {
  if (_isOpen && _view->CheckFishingProcessAndStep() && Items().ConfirmLeaving()) GoHome(false);
}

void FishingPresenter::GoHome(bool isCancel) {
  if (isCancel) Pipe(ProjectScene::Area(), "EndAreaEnterProcess");  // otherwise no other area could be entered
  const LoadingScreenLock covered(Main(), TipsType::Fishing);
  Main().RequestAreaEnter(Main().GetSelfAvatarData()->Code, true);
  StartLeaving(isCancel);
}

void FishingPresenter::StartLeaving(bool isCancel) {
  _isOpen = false;
  _arriving.Cancel();
  _hud->CloseButton->OnClick(nullptr);
  _leaving = Start(*this, Leave(isCancel));
}

Task<> FishingPresenter::Leave(bool isCancel) {
  co_await Opening().HideUIMotion(isCancel);
  _below.Release();
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
  Main().CloseScene(ProjectScene::Fishing());
}

// ---- Requests

Task<> FishingPresenter::RequestFishingFishNibble(std::string hash) {
  const auto nibble = co_await Send(FishingFishNibbleCommand{.Hash = std::move(hash)});
  if (nibble->Bait) Items().SetBait(nibble->Bait->Current);
  _model.UseShell = false;
}

Task<FishingCatch> FishingPresenter::RequestFishingCatch(std::string hash) {
  auto caught = co_await Try(Send(FishingCatchSuccessCommand{.Hash = std::move(hash)}));
  if (caught.Error) LogError(caught.Error, this);  // also shows the error to the player
  co_return caught ? Take(**caught.Value) : FishingCatch();
}

FishingCatch FishingPresenter::Take(const FishingCatchSuccessData& caught) {
  FishingCatch result{.Drops = caught.Drops};
  const auto reserve = [this](const DataList<DropData>& drops) {
    if (!drops.empty()) PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "ReservationDropItem", drops);
  };
  reserve(caught.Drops);
  Items().AddDrops(caught.Drops);
  if (!caught.List.empty()) result.Fish = caught.List[0];
  if (caught.List.size() > 1) result.AbundanceFish = caught.List[1];
  for (auto& quest : caught.Lists ? caught.Lists->QuestComplete : DataList<QuestCompleteData>()) {
    Items().AddDrops(quest->Drops);
    const bool isHidden = quest->Label == "hiddenFishing";
    if (!isHidden && quest->Label != "fishing") continue;
    (isHidden ? result.HiddenQuests : result.Quests).push_back(quest);
    reserve(quest->Drops);
  }
  Fish().UpdateFishSignsData(caught.Signs);
  _model.AddSuccessData(caught);
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Fishing_End);
  return result;
}

Task<> FishingPresenter::RequestFishingCatchFailure(std::string hash) {
  const auto lost = co_await Try(Send(FishingCatchFailureCommand{.Hash = std::move(hash)}));
  if (lost) Fish().UpdateFishSignsData((*lost.Value)->Signs);
}

void FishingPresenter::RequestFishingAreaStatus(bool immediate) {
  if (_fixRequestFishingAreaStatus || !_isOpen || _status.Active()) return;
  Fish().SetWaitRequestFishingAreaStatus();
  if (immediate || _view->CheckAndSetRequestFishingAreaStatus()) _status = Start(*this, AskAreaStatus());
}

Task<> FishingPresenter::RequestFishingAreaStatusNow() {
  if (_fixRequestFishingAreaStatus && Fish().GetSignsLength() == 0) ShowErrorToast(IS_OVER);
  RequestFishingAreaStatus(true);
  const auto hasEnded = [this] { return !_status.Active(); };
  co_await Until(hasEnded);
}

Task<> FishingPresenter::AskAreaStatus() {
  const auto reply = co_await Try(Send(FishingAreaStatusCommand()));
  if (IsOutcomeUnknown(reply.Error)) co_return;  // keep the fish until the next request
  const auto status = reply ? *reply.Value : nullptr;
  _fixRequestFishingAreaStatus = true;
  if (!_isOpen) co_return;
  Fish().UpdateFishSignsData(status ? status->Signs : DataList<FishingSignData>());
  Fish().OnCompleteRequestFishingAreaStatus();
  if (status) {
    _model.UpdateItems(*status);
    Items().ShowStock();
  }
  if (!status || _view->CheckAndSetRequestFishingAreaStatus()) Fish().RemoveAllUnknownFish();
  if (Fish().GetSignsLength() == 0) ShowErrorToast(IS_OVER);
}

REGISTER_COMPONENT(FishingPresenter);

}  // namespace Halvo
