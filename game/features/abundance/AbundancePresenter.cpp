#include "game/features/abundance/AbundancePresenter.h"

#include "engine/async/AsyncResult.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/GardenPanels.h"
#include "game/framework/ModalOpener.h"
#include "game/platform/AnalyticsManager.h"

namespace Halvo {
namespace {

constexpr double BEFORE = 10'000;  // milliseconds added to the length, so that the apple is not empty before the end

}  // namespace

void AbundancePresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("OpenAbundance", *this, &AbundancePresenter::OpenAbundance);
  methods.Add("CloseAbundance", *this, &AbundancePresenter::CloseAbundance);
  methods.Add("RequestAbundanceDetail", *this, &AbundancePresenter::RequestAbundanceDetail);
  methods.Add("AskAnew", *this, &AbundancePresenter::RequestAbundanceDetail);
  methods.Add("UpdateStatus", *this, &AbundancePresenter::UpdateStatus);
  methods.Add("OnGridsHarvest", *this, &AbundancePresenter::UpdateStatus);
  methods.Add("OnAbundanceEvent", *this, &AbundancePresenter::OnAbundanceEvent);
  methods.Add("IsMax", [this] { return _details && _details->Current >= _details->Max; });
  methods.Add("IsFullAbundanceCount", [this] { return _details && _details->Current == _details->Max; });
  methods.Add("IsBonus", [this] { return _view->DetailView().IsBonus(); });
}

void AbundancePresenter::OnInitialize() {
  PipeWakeIfNotRunning(ProjectScene::Area(), "SetAbundance", false);
  _view->Initialize(SceneName());
  const AbundanceDetailView& panel = _view->DetailView();
  panel.CloseButton().OnClick([this] { CloseAbundance(false, true); });
  panel.StartButton().OnClick([this] { Start(*this, StartHarvestTime()); });
  panel.HelpButton().OnClick(
      [this] { PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenManualPage", "goodharvest_time", 0.24f); });
}

void AbundancePresenter::Close() {
  _clock.Cancel();
  PipeWakeIfNotRunning(ProjectScene::Area(), "SetAbundance", false);
}

// ---- Panel

void AbundancePresenter::OpenAbundance() {
  if (IsOpen()) return CloseAbundance(false, true);
  CloseGardenPanels(Main(), true, false, &ProjectScene::Abundance());
  Pipe(ProjectScene::InformationUI(), "ChangeSelectIcon", "abundance", true, false);
  _view->DetailView().Show();
  _view->DetailView().ShowUIMotion();
}

void AbundancePresenter::CloseAbundance(bool, bool doResetSelfMode) {
  if (!IsOpen()) return;
  Pipe(ProjectScene::InformationUI(), "ChangeSelectIcon", "abundance", false, false);
  _view->DetailView().Hide();
  if (doResetSelfMode) Pipe(ProjectScene::Area(), "SetNormalMode");
  if (std::exchange(_needsDetails, false)) Start(*this, RequestAbundanceDetail());
}

// ---- Data from the server

Task<> AbundancePresenter::RequestAbundanceDetail() {
  auto reply = co_await Try(Send(AbundanceDetailCommand()));
  if (!reply) Pipe(ProjectScene::Area(), "LoadedAbundance");  // the area's loading screen waits for this call
  OnAbundanceDetail(reply.Take());
}

void AbundancePresenter::OnAbundanceDetail(std::shared_ptr<AbundanceDetailData> reply) {
  const auto &area = ProjectScene::Area(), &signs = ProjectScene::InformationUI();
  _details = reply;
  reply->IsEvent = reply->Event != nullptr;
  if (!reply->IsAvailable) {
    Pipe(area, "LoadedAbundance");
    return PipeWakeIfNotRunning(signs, "SetAbundanceUnAvailable");
  }
  _totalTime = reply->BaseTime + (reply->Event ? reply->Event->EffectTime : 0);
  _expire = reply->Expire;
  _view->DetailView().UpdateData(*reply);
  _view->DetailView().UpdateBonus(*reply);
  const bool isRunning = reply->IsActive, isKnown = Ask(area, "IsLoadedAbundance", false);
  const bool isNews = !isKnown || !ModeUtility::IsAbundance;
  if (!isRunning) _isEndAnnounced = false;
  const double filled = reply->Current >= 1 ? double(reply->Current) / reply->Max : 0;
  // Wakes the information scene, which opens after this one.
  PipeWakeIfNotRunning(signs, "SetAbundanceData", !isRunning, float(isRunning ? Elapsed() : filled),
                       _view->DetailView().IsBonus(), isRunning ? "ほうさく中！" : "", isKnown);
  if (isRunning) {
    PipeWakeIfNotRunning(area, "SetAbundance", true);
    _isLastMinuteAnnounced = false;
    if (isNews) UpdateArea();
    Count(*reply);
  } else {
    AwaitEventsEnd();
  }
  Pipe(area, "LoadedAbundance");
  AnalyticsManager::Instance().SetUserProfile("ほうさく_ほうさくタイムまでのカウント数", reply->Max - reply->Current);
}

void AbundancePresenter::AwaitEventsEnd() {
  if (!_details->Event || !_details->Event->Term) return;
  _clock = Every(*this, 1, [this, end = _details->Event->Term->End] {
    if (TimeLeft(end) > 0) return;
    _clock.Cancel();
    Start(*this, RequestAbundanceDetail());
  });
}

void AbundancePresenter::Keep(const AbundanceData& status) {
  if (!_details) return;
  const bool hasEvent = _details->Event != nullptr;
  const bool isOld = status.IsActive ? status.IsEventApplied && !hasEvent : status.IsEvent != hasEvent;
  static_cast<AbundanceData&>(*_details) = status;
  _expire = status.Expire;
  if (isOld) Start(*this, RequestAbundanceDetail());
}

void AbundancePresenter::UpdateStatus(const std::shared_ptr<AbundanceData>& status) {
  Keep(*status);
  _view->DetailView().UpdateStatus(*status);
  Count(*status);
}

void AbundancePresenter::OnAbundanceEvent(std::shared_ptr<AbundanceDetailEventData> event) {
  if (!_details) return;
  _details->IsEvent = event != nullptr;
  const auto before = std::exchange(_details->Event, std::move(event));
  if (!_details->IsActive) AwaitEventsEnd();  // otherwise the end of the harvest time requests everything
  if (before) return;
  _view->DetailView().UpdateBonus(*_details);
  Pipe(ProjectScene::InformationUI(), "UpdataBonusAbundanceIcon", _view->DetailView().IsBonus());
}

// ---- Harvest time

/// Starts a harvest time. The camera shows the player's avatar while the title is animated.
Task<> AbundancePresenter::StartHarvestTime() {
  AbundanceStartDecorationView& title = _view->StartDecorationView();
  YRThickButton& button = _view->DetailView().StartButton();
  ScreenLock lock(SceneCanvas::Abundance::Base);
  button.Disable();
  PipeWakeIfNotRunning(ProjectScene::Area(), "SetAbundance", false);
  auto reply = co_await Try(Send(AbundanceStartCommand()));
  if (!reply) button.Enable();
  BeginHarvestTime(*reply.Take());
  CloseAbundance(true, true);
  title.ShowUIMotion();
  Pipe(ProjectScene::Area(), "StartAbundance");
  co_await Seconds(2.6);
  Pipe(ProjectScene::Area(), "AbundanceZoomOutAvatar");
  co_await Seconds(1);
  lock.Release();
  co_await Seconds(1.2);
  title.Hide();
}

void AbundancePresenter::BeginHarvestTime(const AbundanceData& status) {
  _isLastMinuteAnnounced = false;
  Keep(status);
  _view->DetailView().UpdateStatus(status);
  if (_details) _view->DetailView().UpdateBonus(*_details);
  PipeWakeIfNotRunning(ProjectScene::Area(), "SetAbundance", true);
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceSplash);
  UpdateArea();
  Pipe(ProjectScene::InformationUI(), "ChangeAbundanceTimeMode", true);
  Count(status);
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Abundance_Start);
}

void AbundancePresenter::Count(const AbundanceData& status) {
  if (status.IsActive) {
    _clock = Every(*this, 1, [this] { CountDown(); });
    CountDown();
  } else if (status.Current >= 1) {
    Pipe(ProjectScene::InformationUI(), "UpdateAbundanceHarvestCount", float(double(status.Current) / status.Max));
  }
}

double AbundancePresenter::Elapsed() const {
  const double length = _totalTime + BEFORE;
  return (length - TimeLeft(_expire)) / length;
}

void AbundancePresenter::CountDown() {
  const double left = TimeLeft(_expire);
  if (_details) _view->DetailView().UpdateStatus(*_details);
  std::string time = TimeLeftText(left), message;
  if (!time.empty()) {
    time = "あと" + time;
  } else {
    time = "<color=#FFDF5C>まもなく終了</color>";
    if (!std::exchange(_isLastMinuteAnnounced, true)) message = "まもなく終了！";
  }
  Pipe(ProjectScene::InformationUI(), "UpdateAbundanceTime", float(Elapsed()), time, message);
  if (left <= 0 && ModeUtility::IsAbundance) EndHarvestTime();
}

void AbundancePresenter::EndHarvestTime() {
  _clock.Cancel();
  PipeWakeIfNotRunning(ProjectScene::Area(), "SetAbundance", false);
  UpdateArea();
  if (IsOpen()) _needsDetails = true;
  else if (!std::exchange(_isEndAnnounced, true)) Start(*this, RequestAbundanceDetail());
}

REGISTER_COMPONENT(AbundancePresenter);

}  // namespace Halvo
