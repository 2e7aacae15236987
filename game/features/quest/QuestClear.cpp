#include "game/features/quest/QuestClear.h"

#include "engine/async/AsyncResult.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/GardenPanels.h"
#include "game/framework/GardenSight.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/ReviewManager.h"

namespace Halvo {

/// Blocks all other input while a celebration runs. Its destructor unblocks everything, however the celebration ends.
class QuestClear::Stage {
 public:
  explicit Stage(IMainPresenter& main) : _main(main), _lock(SceneCanvas::Quest::Base) {
    Tell(ProjectScene::Area(), "QuestmotionLockScreen");
    Tell(ProjectScene::InformationUI(), "QuestmotionLockScreen");
  }
  Stage(const Stage&) = delete;
  ~Stage() {
    FreeArea();
    ShowMenus();
    FreeSigns();
  }

  /// Hides the garden's menus. Does nothing while the player is gardening or furnishing, since hiding the tools would
  /// end that work.
  void HideMenus() {
    if (HasTools(ModeUtility::CurrentAreaMode)) return;
    _hasHiddenMenus = true;
    Tell(ProjectScene::AreaUI(), "SetHideUIMode", true);
  }
  void ShowMenus() {
    if (std::exchange(_hasHiddenMenus, false)) Tell(ProjectScene::AreaUI(), "SetShowUIMode");
  }
  void FreeArea() {
    if (std::exchange(_hasArea, false)) Tell(ProjectScene::Area(), "QuestClearZoomOutAvatar");
  }
  void FreeSigns() {
    if (std::exchange(_hasSigns, false)) Tell(ProjectScene::InformationUI(), "OnUpdateInformation");
    _lock.Release();
  }

 private:
  template <class... A> void Tell(const ProjectScene& scene, MethodName method, A... with) {
    if (_main) _main->PipeScene({scene, std::move(method), PipeCommand::List(with...)}, false);
  }

  WeakRef<IMainPresenter> _main;
  ScreenLock _lock;
  bool _hasArea = true, _hasSigns = true, _hasHiddenMenus = false;
};

void QuestClear::Publish(MethodTable& methods) {
  methods.Add("OnEndCinema", [this] { _isPlayCinema = false; });
  methods.Add("OnUpdateLevelUp", [this] { _isWaitLevelUp = true; });
  methods.Add("OnCompleteLevelUp", [this] { _isWaitLevelUp = false; });
  methods.Add("IsPlayingQuestClearAnimation", [this] { return _celebrating.Active(); });
  // Otherwise a new day would begin before the player has seen the new level.
  methods.Add("IsUnfinished", [this] { return _celebrating.Active() || _isWaitLevelUp; });
}

void QuestClear::Celebrate(ClearedQuests quests) {
  quests.Area = CurrentArea();
  _waiting.push_back(std::move(quests));
  if (!_celebrating.Active()) _celebrating = Start(*this, CelebrateAll());
}

Task<> QuestClear::CelebrateAll() {
  while (!_waiting.empty()) {
    ClearedQuests next = std::move(_waiting.front());
    _waiting.erase(_waiting.begin());
    const auto shown = co_await Try(Direct(std::move(next)));
    if (shown.Error) LogError(shown.Error);
  }
}

Task<> QuestClear::Direct(ClearedQuests quests) {
  const std::unique_ptr<Stage> stage = co_await Enter(quests.Begins);
  if (quests.IsSeriesComplete && quests.IsEvent) Model().LastCompletedWasPastEvent = !quests.PastEvent.empty();
  if (HasFilm(quests, true) || (quests.IsEmpty() && HasFilm(quests, false))) {
    co_await ShowFilm(quests.Cinema->End);
    co_await Seconds(0.4);
  }
  if (quests.IsEmpty()) co_return;
  co_await ShowClear(quests, *stage);
  co_await Refresh(quests, *stage);
  const auto& event = Model().EventData;
  if (quests.IsEvent && event && !event->PresentList.empty())
    Pipe(ProjectScene::InformationUI(), "RequestPresentchanceList", true);
  stage->FreeSigns();
  if (HasFilm(quests, false)) {
    ScreenLock lock(SceneCanvas::Quest::Base);  // a player who leaves the area now would miss the film
    co_await Seconds(0.4);
    CollectDrops();
    lock.Release();
    co_await ShowFilm(quests.Cinema->End);
  }
  if (!quests.PastEvent.empty()) {  // the game would otherwise put the current event's title on the photo
    const auto now = int64_t(TobuKit::UnixTimestamp::ToMilliseconds(VeskClock::UtcNow()));
    Pipe(ProjectScene::GlobalUI(), "SetEventClearCapture", now, quests.PastEvent);
  }
  if (quests.IsSeriesComplete && quests.IsEvent) Pipe(ProjectScene::GlobalUI(), "ShowEventClearShareBalloon");
  if (quests.IsTutorialEnd) co_await EndTutorial();
  Start(*this, NotifyAndReport(std::move(quests)));
}

// ---- Waiting for the area

bool QuestClear::IsAreaSeen() const {
  return !_isWaitLevelUp && GardenSight::IsSeen(Main(), ProjectScene::Quest().ToString());
}

/// Waits until the area can be seen, and blocks input from then on. Waits again if a page that was already being opened
/// covers the area before the celebration begins.
Task<std::unique_ptr<QuestClear::Stage>> QuestClear::Enter(double begins) {
  constexpr double AFTER_ARRIVAL = 1.4;
  while (true) {
    ClosePanels();
    while (!IsAreaSeen()) {
      const bool hasArrived = Ask(ProjectScene::Area(), "IsEndAreaEnterProcess", true);
      if (!hasArrived) begins = World::Now() + AFTER_ARRIVAL;
      co_await NextFrame();
    }
    auto stage = std::make_unique<Stage>(Main());
    co_await Seconds(std::max(begins - World::Now(), 0.0));
    if (IsAreaSeen()) co_return stage;
  }
}

// ---- The celebration

Task<> QuestClear::ShowClear(const ClearedQuests& quests, Stage& stage) {
  if (quests.IsSeriesComplete) stage.HideMenus();
  co_await Seconds(0.4);
  CollectDrops();
  ClosePanels();
  View().ClearDecoration().ShowUIMotion(quests.IsSeriesComplete, quests.IsEvent);
  co_await Seconds(0.2);
  CollectDrops();
  Pipe(ProjectScene::Area(), "QuestStepClear", quests.IsSeriesComplete);
  co_await Seconds(0.82);
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceClearQuest);
  co_await Seconds(0.58);
  CollectDrops();
  if (!quests.Drops.empty()) {  // quests reported late come without drops, and an empty box would never open
    Pipe(ProjectScene::GlobalUI(), "ShowGiftBox", quests.PresentChanceType, quests.IsBase || quests.IsEvent,
         quests.IsSpot);
  }
  co_await Seconds(1.8);
  CollectDrops();
  stage.FreeArea();
  View().ClearDecoration().HideUIMotion(true);
  const auto hasAvatar = [this] {
    return Ask(ProjectScene::Area(), "HasSelfAvatarView", false) ||
           !Main().IsLoadedOrLoadingScene(ProjectScene::Area());
  };
  co_await Until(hasAvatar);
  Pipe(ProjectScene::GlobalUI(), "OnQuestClear", quests.Drops);
}

Task<> QuestClear::Refresh(const ClearedQuests& quests, Stage& stage) {
  if (quests.IsSeriesComplete) {
    co_await Seconds(0.5);
    ReviewManager::Instance().StandbyReview();
    co_await AwaitInformation("RequestInformationGet");
    co_await Seconds(0.06);
    stage.ShowMenus();
  } else if (quests.IsSpot) {
    co_await AwaitInformation("RequestInformationSpotGet");
  }
  co_await Seconds(0.64);
}

/// Requests quest data and waits up to ten seconds for it. Errors don't stop the celebration.
Task<> QuestClear::AwaitInformation(MethodName request) {
  constexpr double TIMEOUT = 10;
  _isWaitUpdateInfo = true;
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), std::move(request));
  const auto isThere = [this] {
    return !_isWaitUpdateInfo || !Main().IsLoadedOrLoadingScene(ProjectScene::InformationUI());
  };
  co_await Try(WithTimeout(TIMEOUT, Until(isThere)));
}

// ---- Films

/// Returns whether a film is to be played now. Films play in areas of the story, never in players' gardens, where they
/// would add their characters. If the player has left the area, the server sends the film again when they return.
bool QuestClear::HasFilm(const ClearedQuests& quests, bool isBefore) const {
  return quests.Cinema && !quests.Cinema->End.empty() && quests.Cinema->IsPrevious == isBefore &&
         !Main().IsUserArea() && quests.Area == CurrentArea();
}

std::string QuestClear::CurrentArea() const {
  const auto entered = Main().GetAreaEnterData();
  return entered && entered->Area ? entered->Area->AreaId : std::string();
}

Task<> QuestClear::ShowFilm(std::string code) {
  ClosePanels();
  _isPlayCinema = true;
  Pipe(ProjectScene::Area(), "StartCinema", std::move(code), std::string());
  const auto isOver = [this] { return !_isPlayCinema || !Main().IsLoadedOrLoadingScene(ProjectScene::Area()); };
  co_await Until(isOver);
}

// ---- End of the tutorial

Task<> QuestClear::EndTutorial() {
  Pipe(ProjectScene::InformationUI(), "SetFirstAppriseNews");
  PipeWakeIfNotRunning(ProjectScene::Apprise(), "ShowPanelFromTutorialEnd");
  const auto isRead = [this] {
    if (!Main().IsLoadedOrLoadingScene(ProjectScene::Apprise())) return true;
    return Main().IsLoadedScene(ProjectScene::Apprise()) &&
           !Ask(ProjectScene::Apprise(), "IsEndTutorialApprise", false);
  };
  co_await Until(isRead);
  const auto hasNoneLeft = [this] { return !Ask(ProjectScene::CommonUI(), "CheckHasPcTransferData", false); };
  if (hasNoneLeft()) co_return;
  Pipe(ProjectScene::CommonUI(), "ShowPcTransferView");
  co_await Until(hasNoneLeft);
}

void QuestClear::ClosePanels() const {
  CloseQuestView();
  CloseGardenPanels(Main(), true, true, &ProjectScene::Quest());
  ClosePulledUpPanels(Main(), true, true);
  Pipe(ProjectScene::AreaList(), "CloseAreaList");
  // Shops may have been opened meanwhile, and would cover the film.
  Pipe(ProjectScene::Exchange(), "CloseExchange");
  Pipe(ProjectScene::Delivery(), "CloseDelivery");
  Pipe(ProjectScene::DedazavShop(), "CloseShop");
  Pipe(ProjectScene::DivurShop(), "CloseShop");
}

Task<> QuestClear::NotifyAndReport(ClearedQuests quests) {
  Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");  // the offer of more days was closed with the other panels
  if (!Main().IsTutorial()) {
    co_await Seconds(2);
    PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestNotificationCheck", true,
                         DataList<BaseItemData>(quests.Drops.begin(), quests.Drops.end()));
  }
  Report(quests);
}

void QuestClear::Report(const ClearedQuests& quests) const {
  auto& analytics = AnalyticsManager::Instance();
  for (const auto& story : quests.Stories) {
    analytics.TrackWithProperties(AnalyticsManager::Event_Quest_Base_Complete,
                                  {{"ストーリーナンバー", story->QuestId}});
  }
  const std::string last = quests.Stories.empty() ? "" : quests.Stories.back()->QuestId;
  if (last.starts_with("story00_") || last.starts_with("story01_"))
    Pipe(ProjectScene::InformationUI(), "SetupBaseIconArrow");
  if (quests.IsEvent) {
    const std::string event = Model().EventData ? Model().EventData->EventId : "";
    analytics.TrackWithProperties(AnalyticsManager::Event_Quest_Event_Complete, {{"イベントクエストナンバー", event}});
  }
  for (const auto& spot : quests.Spots) {
    const auto* const name = spot->Type == "daily" ? AnalyticsManager::Event_Quest_Daily_Complete
                                                   : AnalyticsManager::Event_Quest_Raraz_Complete;
    analytics.TrackWithProperties(name, {{"クエスト名", spot->Title}, {"クエストID", spot->QuestId}});
  }
}

REGISTER_COMPONENT(QuestClear);

}  // namespace Halvo
