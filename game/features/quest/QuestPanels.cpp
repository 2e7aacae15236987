#include "game/features/quest/QuestPanels.h"

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/GardenPanels.h"
#include "game/framework/ViewConfiguration.h"
#include "game/platform/AnalyticsManager.h"
#include "game/ui/toolkit/Hints.h"

namespace Halvo {

void QuestPanels::OnInitialize() {
  QuestActions& actions = View().Actions;
  actions.Close = {*this, [this] { CloseQuestView(true, true); }};
  actions.OnTappedRewardItem = {
      *this, [this](const std::shared_ptr<BaseItemData>& item) {
        using Screen = ViewConfiguration;
        const Vec2 place{Screen::SafeAreaLeft() - Screen::SafeAreaRight(), -0.1f * Screen::SafeAreaBottom() - 2};
        Pipe(ProjectScene::CommonUI(), "ShowItemWindow", item, place);
      }};
  actions.OnTappedRewardsListButton = {*this, [this] { ShowRewardsList(); }};
  actions.OnTappedFaqButton = {*this, [this] { Hints::Open(Main(), "quest_preceding"); }};
  actions.OnUpdatePresentchanceView = {*this, [this](int page, bool doMotion) { UpdatePresentChance(page, doMotion); }};
  actions.OnTappedEventButton = {*this, [this] {
                                   if (Model().EventData && !Model().EventData->EventId.empty())
                                     OpenPanel(QuestLabel::Event);
                                 }};
  View().RewardsList().OnTappedRewardItem = actions.OnTappedRewardItem;
  View().RewardsList().CloseButton().OnClick([this] { _rewards.Close(); });
}

void QuestPanels::Publish(MethodTable& methods) {
  methods.Add("OpenBasePanel", [this] { OpenPanel(QuestLabel::Base); });
  methods.Add("OpenEventPanel", [this] { OpenPanel(QuestLabel::Event); });
  methods.Add("CloseQuestView", *this, &QuestPanels::CloseQuestView);
  methods.Add("OnRequestInformationGet", *this, &QuestPanels::OnRequestInformationGet);
  methods.Add("OnRequestInformationSpotGet", [this](const std::shared_ptr<InformationSpotData>& spots) {
    if (spots && !spots->Disabled) TakeSpots(spots);
    OnRefreshed();
  });
  methods.Add("OnRequestPresentchanceList", *this, &QuestPanels::OnRequestPresentchanceList);
  methods.Add("MemCleanWindow", *this, &QuestPanels::MemCleanWindow);
  PublishAnswers(methods);
}

// ---- Opening and closing

bool QuestPanels::TogglePanel(const std::string& label) {
  if (Model().CurrentType == label) {
    CloseQuestView(true, true);
    return false;
  }
  _hasReplaced = !Model().CurrentType.empty();
  if (_hasReplaced) CloseQuestView(false, false);
  Model().CurrentType = label;
  CloseGardenPanels(Main(), true, false, &ProjectScene::Quest());
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "ChangeSelectIcon", label, true, false);
  return true;
}

void QuestPanels::ShrinkRankingButton(QuestTabPanel& panel) const {
  if (_hasReplaced && View().CurrentType() == QuestLabel::Ranking) panel.ShowRankingButtonEffect(false, false);
}

void QuestPanels::OpenPanel(const std::string& label) {
  if (!TogglePanel(label)) return;
  if (label != QuestLabel::Base) {
    Pipe(ProjectScene::InformationUI(), "SetEventIconMode", label, false);
    View().SetTabNew(label, false);
  }
  if (!Model().Data(label)) return;
  ShowSeries(label);
  if (label != QuestLabel::Base) OnEventChange();
  if (label != QuestLabel::Event) return;
  const int hasRanking = Model().EventData->Ranking ? 1 : 0;
  AnalyticsManager::Instance().TrackWithProperties(AnalyticsManager::Event_Quest_Event_Panel,
                                                   {{"ランキングの有無", std::to_string(hasRanking)}});
}

void QuestPanels::CloseQuestView(bool, bool doResetSelfMode) {
  _rewards.Close();
  WillClose();
  // The label is cleared first, since SetNormalMode may call this function again.
  const std::string label = std::exchange(Model().CurrentType, {});
  if (label.empty()) return;
  if (doResetSelfMode) Pipe(ProjectScene::Area(), "SetNormalMode");
  View().HideTaskHint();
  if (auto* const panel = View().Panel(label)) panel->HideUIMotion();
  PipeWakeIfNotRunning(ProjectScene::InformationUI(), "ChangeSelectIcon", label, false, false);
}

void QuestPanels::ShowSeries(const std::string& label) {
  auto* const window = View().Window(label);
  if (!window) return;
  ShrinkRankingButton(*window);
  View().SetCurrentType(label);
  const auto quests = Model().Data(label);
  const auto before = std::exchange(Model().Stack(label).BeforePageStep, {});
  const bool hasUpdate = Model().Stack(label).HasUpdate(), hasCleared = !Model().Stack(label).Completes.empty();
  window->ShowPage(before ? *before : quests->GetList().empty() ? 0 : quests->Step + 1, true);
  if (before && hasUpdate) window->SetStepUpBeforeNavi(*before);
  if (hasUpdate) UpdateStackData(label);
  if (before && !hasCleared) StepUpMotion(label, *before);  // progress within a step turns no page
  window->ShowUIMotion();
}

// ---- Progress since the panel was last open

void QuestPanels::UpdateStackData(const std::string& label) {
  const QuestStack stack = std::exchange(Model().Stack(label), {});
  QuestWindow& window = *View().Window(label);
  // Applies the stored progress. Animates only the tasks of the step that the player sees.
  const auto counting = Model().GetQuest(label, Model().Data(label)->Step - (stack.Completes.size() > 1 ? 1 : 0));
  for (const auto& proceed : stack.Proceeds) {
    window.UpdateProgressData(*proceed, counting && proceed->QuestId == counting->QuestId);
  }
  for (const auto& complete : stack.Completes) window.UpdateCompleteData(*complete, complete == stack.Completes.back());
}

void QuestPanels::StepUpMotion(const std::string& label, int before) {
  QuestWindow& window = *View().Window(label);
  if (const auto quest = Model().GetQuest(label, before - 1)) window.StepUpMotion(quest->QuestId, before, quest->Total);
  else window.StepUpDokanMotion();
}

// ---- Data from the server

void QuestPanels::OnRequestInformationGet(const std::shared_ptr<InformationGetData>& data) {
  // Reports the end even if an exception is thrown, since the loading screen waits for it.
  struct SignalAtEnd {
    const QuestPanels& Panels;
    ~SignalAtEnd() {
      Panels.Pipe(ProjectScene::Area(), "LoadedQuest");
      Panels.OnRefreshed();
    }
  } const signal{*this};
  Pipe(ProjectScene::AreaList(), "SetDataUpdate");
  CloseQuestView(false, true);
  if (!data) return;
  const auto& archive = data->Archive;
  if (!archive || (!archive->Disabled && !archive->List.empty())) TakeArchive(archive);
  TakeEvent(data->Event);
  UpdateTabs();
  const auto& story = data->Base;
  if (story && !story->Disabled && !story->List.empty()) TakeStory(story);
  Model().ArchiveListData = nullptr;
  View().RemoveWindow(QuestLabel::ArchiveList);
  if (!data->Event || !data->Event->Ranking) {
    View().RemoveWindow(QuestLabel::Ranking);
    LocalPreferences::IsRankingStarted.Set(false);
    LocalPreferences::IsGroupRankingStarted.Set(false);
  }
  if (data->Spot && !data->Spot->Disabled) TakeSpots(data->Spot);
  OnEventChange();
}

/// Stores the event. If it is cleared, offers a photo of it for sharing.
void QuestPanels::TakeEvent(const std::shared_ptr<InformationEventData>& event) {
  const bool isOpen = event && !event->Disabled && !event->IsLocked && !event->Status.empty();
  if (isOpen || !event || event->Status.empty()) KeepEvent(event);
  if (Model().LastCompletedWasPastEvent) return;
  if (isOpen && event->IsCleared) {
    const std::string title = event->List.empty() ? "" : event->List.front()->Title;
    return Pipe(ProjectScene::GlobalUI(), "SetEventClearCapture", event->ClearTime, title);
  }
  LocalPreferences::SelectedEventClearShare.Set(false);
  Pipe(ProjectScene::GlobalUI(), "ResetEventClearCapture");
}

/// Returns whether both have the same progress. They differ if a push about progress was lost.
static bool IsAsFar(const IQuestData& known, const IQuestData& now) {
  const auto progress = [](const std::shared_ptr<EventTaskData>& task) { return task->Progress; };
  return std::ranges::equal(known.GetList(), now.GetList(), [&](const auto& one, const auto& other) {
    if (one->IsCleared || other->IsCleared) return one->IsCleared == other->IsCleared;
    return std::ranges::equal(one->Tasks, other->Tasks, {}, progress, progress);
  });
}

/// Compares start and end, since an event can be held again under the same id.
static bool IsSame(const std::shared_ptr<TermData>& term, const std::shared_ptr<TermData>& other) {
  return term && other ? term->Start == other->Start && term->End == other->End : term == other;
}

void QuestPanels::KeepEvent(const std::shared_ptr<InformationEventData>& event) {
  const auto before = Model().EventData;
  if (event) Model().SetEventData(event);
  if (!event || event->Status.empty()) {
    Model().ResetQuestStackData(QuestLabel::Event);
    return View().RemoveWindow(QuestLabel::Event);
  }
  const bool isSame = before && !before->List.empty() && before->EventId == event->EventId &&
                      before->Status == event->Status && IsSame(before->Term, event->Term);
  auto* const window = View().Window(QuestLabel::Event);
  if (!isSame || !window || !IsAsFar(*before, *event)) return RefreshWindow(QuestLabel::Event);
  window->UpdateTaskData(event);
  window->UpdatePresentChance(*event);
}

void QuestPanels::TakeArchive(const std::shared_ptr<InformationArchiveData>& archive) {
  const auto before = Model().ArchiveData;
  Model().SetArchiveData(archive);
  if (!archive) {
    Model().ResetQuestStackData(QuestLabel::Archive);
    return View().RemoveWindow(QuestLabel::Archive);
  }
  const auto onTimeUp = [this] { OnArchiveTimeUp(); };
  auto* const window = View().Window(QuestLabel::Archive);
  const bool isSame = before && before->EventId == archive->EventId && IsAsFar(*before, *archive);
  if (!window || !isSame) return RefreshWindow(QuestLabel::Archive, onTimeUp);
  window->UpdateTaskData(archive);
  window->UpdateArchiveTime(*archive, onTimeUp);
}

void QuestPanels::TakeSpots(const std::shared_ptr<InformationSpotData>& spots) {
  Model().SpotData = spots;
  OnSpotChange();
}

void QuestPanels::TakeStory(const std::shared_ptr<InformationBaseData>& story) {
  const auto before = Model().BaseData;
  if (before && before->QuestId == story->QuestId && IsAsFar(*before, *story)) return;
  Model().SetBaseData(story);
  RefreshWindow(QuestLabel::Base);
}

void QuestPanels::RefreshWindow(const std::string& label, Callback<void()> onTimeUp) {
  Model().ResetQuestStackData(label);
  const auto page = View().CreateWindow(label).UpdateData(Model().Data(label), std::move(onTimeUp));
  if (!page) return;
  Model().Stack(label).BeforePageStep = page;
  Pipe(ProjectScene::InformationUI(), "OnStandbyNoti", label);
}

void QuestPanels::InitializeTab(QuestTabPanel& panel) const {
  const auto& event = Model().EventData;
  panel.InitializeTab(event && !event->Status.empty(), event && event->Ranking);
}

void QuestPanels::UpdateTabs() {
  for (auto* const window : View().EventWindows()) InitializeTab(*window);
  for (const char* const label : {QuestLabel::Event, QuestLabel::Archive}) {
    View().SetTabNew(label, Model().Stack(label).BeforePageStep.has_value());
  }
}

void QuestPanels::OnRequestPresentchanceList(const std::shared_ptr<InformationEventData>& event) {
  if (!event || event->Disabled || event->IsLocked || event->Status.empty()) return;
  Model().SetEventData(event);
  if (auto* const window = View().Window(QuestLabel::Event)) window->UpdatePresentChance(*event);
}

void QuestPanels::MemCleanWindow() {
  if (Ask(ProjectScene::InformationUI(), "EventIconType", std::string()) == QuestLabel::ArchiveList) return;
  Model().ArchiveListData = nullptr;
  View().RemoveWindow(QuestLabel::ArchiveList);
}

// ---- Parts of the panels

void QuestPanels::ShowRewardsList() {
  QuestRewardsListView& list = View().RewardsList();
  const std::string& label = Model().CurrentType;
  const bool isEvent = label == QuestLabel::Event, isArchive = label == QuestLabel::Archive;
  const auto quests = Model().Data(isEvent || isArchive ? label : QuestLabel::Base);
  if (!quests) return;
  isEvent ? list.SetEventStyle() : isArchive ? list.SetArchiveStyle() : list.SetBaseStyle();
  list.UpdateData(quests->GetList(), isEvent ? quests->PresentList : DataList<PresentchanceData>());
  _rewards.Open(list, SceneCanvas::Quest::Base);
}

void QuestPanels::UpdatePresentChance(int page, bool doMotion) {
  auto* const window = View().Window(View().CurrentType());
  if (!window) return;
  if (View().CurrentType() == QuestLabel::Event) window->ShowPresentChance(page, *Model().EventData, doMotion);
  else window->HidePresentChance();
}

// ---- Values that other scenes ask for

void QuestPanels::PublishAnswers(MethodTable& methods) {
  methods.Add("CurrentType", [this] { return Model().CurrentType; });
  methods.Add("EventQuestAreaCode", [this] {
    const auto& event = Model().EventData;
    const bool isOn = event && (event->Status == "start" || event->Status == "join");
    return isOn ? event->AreaCategory : std::string();
  });
  methods.Add("ArchiveQuestAreaCode",
              [this] { return Model().ArchiveData ? Model().ArchiveData->AreaCategory : std::string(); });
  const auto isStoryOn = [this] { return Model().BaseData && !Model().BaseData->IsCleared; };
  methods.Add("BaseQuestAreaCode",
              [this, isStoryOn] { return isStoryOn() ? Model().BaseData->AreaCategory : std::string(); });
  methods.Add("BaseQuestSeries", [this, isStoryOn] {
    const auto first = Model().GetQuest(QuestLabel::Base, 0);
    return isStoryOn() && first ? first->Title : std::string();
  });
  methods.Add("GetBaseQuestId", [this] {
    const auto now = Model().BaseData ? Model().GetQuest(QuestLabel::Base, Model().BaseData->Step) : nullptr;
    return now ? now->QuestId : std::string();
  });
  methods.Add("GetBaseQuestSeriesNo", *this, &QuestPanels::SeriesNumber);
  methods.Add("GetBaseQuestStep", [this] { return Model().BaseData ? int(Model().BaseData->Step) : 0; });
  methods.Add("GetQuestProceedTaskData", *this, &QuestPanels::TasksOfNow);
  methods.Add("GetQuestUpdateTime", [this] { return Model().QuestUpdateTime(); });
}

/// Returns the chapter: 3 for "story03_11_v2". -1 if the story has another id.
int QuestPanels::SeriesNumber() const {
  constexpr std::string_view STORY = "story";
  const std::string quest = Model().BaseData ? Model().BaseData->QuestId : "";
  const auto parts = Strings::Split(quest, '_');
  if (parts.size() < 2 || !parts[0].starts_with(STORY)) return -1;
  return ParseNumber<int>(parts[0].substr(STORY.size())).value_or(-1);
}

DataList<EventTaskData> QuestPanels::TasksOfNow(const std::string& type) const {
  DataList<EventTaskData> tasks;
  for (const char* const label : {QuestLabel::Base, QuestLabel::Event, QuestLabel::Archive}) {
    const auto quests = Model().Data(label);
    const auto now = quests ? Model().GetQuest(label, quests->Step) : nullptr;
    if (!now) continue;
    std::ranges::copy_if(now->Tasks, std::back_inserter(tasks), [&](auto& task) { return task->Type == type; });
  }
  return tasks;
}

REGISTER_COMPONENT(QuestPanels);

}  // namespace Halvo
