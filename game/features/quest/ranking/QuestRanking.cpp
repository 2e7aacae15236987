#include "game/features/quest/ranking/QuestRanking.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/UIMotionUtility.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/NativePlatformManager.h"
#include "game/protocol/commands/FrontSetting.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

static constexpr double FRESH_SECONDS = 30;
static constexpr const char *OVERALL = RankingWindow::OVERALL, *GROUP = RankingWindow::GROUP;

void QuestRanking::OnInitialize() {
  View().Actions.OnTappedRankingButton = {*this, [this] { OpenRankingPanel(); }};
  _shareView->Hide();
  _shareView->SaveButton().OnClick([this] { Start(*this, SaveRankingResultImage()); });
  _shareView->ShareButton().OnClick([this] { Start(*this, ShareRankingResultImage()); });
  _shareView->CloseButton().OnClick([this] { HideShareView(); });
  _shareView->FaqButton().OnClick([this] {
    Hints::Glitter(_shareView->FaqButton().Host(), SceneCanvas::Quest::Front);
    PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenQAPage", "option_sp", false, 0.24f);
  });
}

void QuestRanking::Publish(MethodTable& methods) {
  methods.Add("OpenRankingPanel", *this, &QuestRanking::OpenRankingPanel);
  methods.Add("EnableUpdateRanking", [this] { _overall.IsFresh = _group.IsFresh = false; });
}

std::string QuestRanking::SelfCode() const {
  const auto self = Main().GetSelfAvatarData();
  return self ? self->Code : "";
}

// ---- Panel

RankingWindow& QuestRanking::Window() {
  if (_window) return *_window;
  RankingWindow& window = *_windowTemplate->Clone().Get<RankingWindow>();
  _window = window;
  View().SetPanel(QuestLabel::Ranking, window);
  View().AddCanvas(int(SceneCanvas::Quest::Base), window, true);
  _panels->InitializeTab(window);
  window.OnSelectTab = [this](const std::string& tab) { ShowTab(tab); };
  window.OnTimeUp = [this] {
    _overall.IsFresh = _group.IsFresh = false;
    if (IsOpen()) ShowTab(_tab);
  };
  window.OverallRunningView().RewardListButton().OnClick([this] { _showing = Start(*this, ShowAllRewards()); });
  window.OverallRewardList().BackButton().OnClick([this] { ShowTab(OVERALL); });
  window.ResultView().ShareButton().OnClick([this] { ShowShareView(); });
  Hints::Connect(window.FaqButton(), Main(), "ranking", SceneCanvas::Quest::Base);
  return window;
}

void QuestRanking::OpenRankingPanel() {
  if (!_panels->TogglePanel(QuestLabel::Ranking)) return;
  Pipe(ProjectScene::InformationUI(), "SetEventIconMode", QuestLabel::Ranking, false);
  if (!_window) {
    _showing = Start(*this, Open());
    return;
  }
  ShowRankingView();
  ShowTab(_tab);
}

/// Opens the panel for the first time, behind the loading screen.
Task<> QuestRanking::Open() {
  constexpr double UNTIL_COVERED = 0.4;
  const LoadingScreenLock waiting(Main());
  co_await Seconds(UNTIL_COVERED);
  const auto shown = co_await Try(Show(OVERALL));
  if (!IsOpen()) co_return;  // the player has opened another panel
  if (shown) co_return ShowRankingView();
  _panels->CloseQuestView(true, true);
  std::rethrow_exception(shown.Error);
}

void QuestRanking::ShowRankingView() {
  RankingWindow& window = Window();
  if (View().CurrentType() != QuestLabel::Ranking) window.ShowRankingButtonEffect(true, true);
  View().SetCurrentType(QuestLabel::Ranking);
  window.ShowUIMotion();
  AnalyticsManager::Instance().Track(AnalyticsManager::Event_Quest_Event_Ranking);
  if (_eventState.empty() || _eventState == "prepare") return;
  LocalPreferences::IsRankingStarted.Set(true);
  _balloons = Start(*this, UpdateBalloons());
}

Task<> QuestRanking::Show(std::string tab) {
  _tab = tab;
  const bool isAnnounced = IsAnnounced();
  auto request = isAnnounced ? LearnRewards(tab) : Learn(tab);
  const auto known = co_await Try(std::move(request));
  if (known) co_return isAnnounced ? ShowRewards(tab) : ShowStandings(tab);
  if (_window) _window->ShowErrorMode(tab);
  std::rethrow_exception(known.Error);
}

Task<> QuestRanking::ShowAllRewards() {
  co_await LearnRewards(OVERALL);
  Window().ShowOverallRewardList(*_overall.Rewards, true);
}

/// Shows the rewards, for a ranking that has only been announced.
void QuestRanking::ShowRewards(const std::string& tab) {
  RankingWindow& window = Window();
  const RankingRewardListData& rewards = *Of(tab).Rewards;
  window.SetTitle(Model().EventData ? Model().EventData->Title : "");
  tab == GROUP ? window.ShowGroupRewardList(rewards) : window.ShowOverallRewardList(rewards, false);
}

void QuestRanking::ShowStandings(const std::string& tab) {
  RankingWindow& window = Window();
  const auto& data = Of(tab).Data;
  window.SetTitle(Model().EventData ? Model().EventData->Title : "");
  window.ShowData(tab, data, SelfCode());
  const std::string& state = data->State;
  if (tab == GROUP && !state.empty() && state != "prepare") LocalPreferences::IsGroupRankingStarted.Set(true);
  UpdateGroupBalloon();
  // A running ranking has a countdown that triggers the next request. If its end has passed, the server will publish
  // the next phase soon.
  _refresh.Cancel();
  if (state != "running" || HasGoneOn(tab)) _refresh = Start(*this, AskAgain());
}

// ---- Loading

static bool IsOver(const std::shared_ptr<TermData>& term, double TermData::*moment) {
  return term && VeskClock::At((*term).*moment) < VeskClock::UtcNow();
}

/// Returns whether the phase that was loaded last is over by now.
bool QuestRanking::HasGoneOn(std::string_view tab) {
  const auto& data = Of(tab).Data;
  if (!data || !data->Term) return false;
  const std::string& state = data->State;
  return (state == "aggregate" && IsOver(data->Term->Result, &TermData::Start)) ||
         (state == "running" && IsOver(data->Term->Ranking, &TermData::End)) ||
         (state == "prepare" && tab == GROUP && IsOver(data->Term->Ranking, &TermData::Start));
}

Task<> QuestRanking::Learn(std::string tab) {
  if (Of(tab).Data && Of(tab).IsFresh && !HasGoneOn(tab)) co_return;
  const auto data = co_await Send(RankingGetCommand{.Type = tab});
  Standings& standings = Of(tab);
  standings.Data = data;
  standings.IsFresh = true;
  if (tab == GROUP && _overall.Data) _overall.Data->GroupState = data->State;
  standings.Ages = After(*this, FRESH_SECONDS, [&standings] { standings.IsFresh = false; });
  if (tab != OVERALL) co_return;
  const auto own = OwnRank(*data, SelfCode());
  if (data->State == "running" && own) _selfRankingPoint = own->Point;
  if (data->CurrentGroup) {
    AnalyticsManager::Instance().SetUserProfile(StringUtility::join("クエスト_", _eventId, "ランキング"),
                                                data->CurrentGroup->Rank);
  }
}

Task<> QuestRanking::AskAgain() {
  if (HasGoneOn(_tab)) co_await Seconds(FRESH_SECONDS);
  while (IsOpen() && !HasGoneOn(_tab)) co_await Seconds(1);
  if (IsOpen()) ShowTab(_tab);
}

/// Requests the rewards once for each event, since they don't change.
Task<> QuestRanking::LearnRewards(std::string tab) {
  if (!Of(tab).Rewards) Of(tab).Rewards = co_await Send(RankingRewardListCommand{.Type = tab});
}

void QuestRanking::Forget() {
  for (Standings* const standings : {&_overall, &_group}) {
    standings->Data = nullptr;
    standings->Rewards = nullptr;
    standings->IsFresh = false;
  }
  _selfRankingPoint = 0;
  _tab = OVERALL;
}

// ---- Balloons that invite the player

void QuestRanking::OnEventChange() {
  const auto& event = Model().EventData;
  const std::string id = event ? event->EventId : "", state = event && event->Ranking ? event->Ranking->State : "";
  if (std::exchange(_eventId, id) != id) Forget();
  if (std::exchange(_eventState, state) != state) _overall.IsFresh = _group.IsFresh = false;
  _balloons = Start(*this, UpdateBalloons());
}

/// Updates the balloons on the ranking's bookmark in the event's panels.
Task<> QuestRanking::UpdateBalloons() {
  const auto each = [this](auto&& show) {
    for (QuestTabPanel* const panel : View().EventWindows()) {
      if (panel != _window.Get()) show(*panel);
    }
  };
  each([](QuestTabPanel& panel) { panel.HideRankingStartBalloon(); });
  if (_eventState != "running") co_return;
  if (!LocalPreferences::IsRankingStarted.Get()) {
    co_return each([](QuestTabPanel& panel) { panel.ShowRankingStartBalloon(); });
  }
  if (_overall.Data && _overall.Data->GroupState != "prepare") co_return;
  if (!co_await Try(Learn(OVERALL))) co_return;  // no error message: the player has not asked for the ranking
  const auto points = PointsToJoin();
  if (points) each([&](QuestTabPanel& panel) { panel.ShowGroupRequiredPointBalloon(*points); });
}

std::optional<int32_t> QuestRanking::PointsToJoin() const {
  const auto& data = _overall.Data;
  const bool canJoin = data && data->GroupState == "prepare" && _selfRankingPoint < data->RequiredPoint;
  return canJoin ? std::optional(data->RequiredPoint - _selfRankingPoint) : std::nullopt;
}

/// Updates the balloon on the group's tab in the ranking's panel.
void QuestRanking::UpdateGroupBalloon() {
  const auto points = PointsToJoin();
  const bool hasBegun = _overall.Data && _overall.Data->GroupState == "running";
  if (hasBegun && !LocalPreferences::IsGroupRankingStarted.Get()) _window->SetGroupStartBalloon();
  else if (points) _window->SetGroupRequiredPointBalloon(*points);
  else _window->HideGroupBalloon();
}

// ---- Certificate

void QuestRanking::OnClose() {
  _showing.Cancel();
  HideShareView();
}

void QuestRanking::ShowShareView() {
  _shareView->UpdateImage(_window->ResultView().TakePicture(Model().EventData ? Model().EventData->Title : ""));
  _shareView->SetBusy(false);
  _sharing.Open(*_shareView, SceneCanvas::Quest::Base);
  RotateUtility::AllowPortrait();
  if (!_shareData) Send(ShareGetCommand{.Type = "ranking"}, {*this, [this](auto& reply) { _shareData = reply; }});
}

void QuestRanking::HideShareView() {
  if (!_sharing.IsOpen()) return;
  RotateUtility::DenyPortrait();
  _sharing.Close();
}

Task<> QuestRanking::SaveRankingResultImage() {
  _shareView->SetBusy(true);
  co_await SavePicture(_shareView->Picture());
  _shareView->SetBusy(false);
}

Task<> QuestRanking::ShareRankingResultImage() {
  _shareView->SetBusy(true);
  const std::string message = _shareData ? _shareData->Message : "";
  const bool isShared =
      co_await NativePlatformManager::Instance().Share(_shareView->Picture(), Main().GetZovivuriId(), message);
  _shareView->SetBusy(false);
  if (!isShared) co_return ShowErrorToast("シェアに失敗しました");
  FrontLogCommand log;
  log.Type = "share_ranking";
  Send(log, [] {});
}

REGISTER_COMPONENT(QuestRanking);

}  // namespace Halvo
