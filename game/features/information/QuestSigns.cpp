#include "game/features/information/QuestSigns.h"

#include "engine/async/AsyncResult.h"
#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/StringUtility.h"
#include "game/core/services/VeskClock.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/ReviewManager.h"

namespace Halvo {
namespace {

/// Returns the index of the current step, or the number of steps if there is none.
int CurrentStepOf(const DataList<EventData>& quests) {
  return int(std::ranges::find_if(quests, [](auto& quest) { return quest->IsNow; }) - quests.begin());
}

void CountSteps(StepQuestData& quests, bool isCleared) {
  if (quests.List.empty()) return;
  quests.Total = int(quests.List.size());
  const int now = isCleared ? quests.Total - 1 : CurrentStepOf(quests.List);
  if (now < quests.Total) quests.Step = now;
}

std::string ProgressOf(std::string_view quest) { return StringUtility::join("クエスト_", quest, "のクエスト進捗"); }

}  // namespace

void QuestSigns::Publish(MethodTable& methods) {
  methods.Add("RequestInformationGet", *this, &QuestSigns::RequestInformationGet);
  methods.Add("AskAnew", *this, &QuestSigns::RequestInformationGet);  // the lost answer may have had news about steps
  methods.Add("RequestInformationSpotGet", *this, &QuestSigns::RequestInformationSpotGet);
  methods.Add("RequestPresentchanceList", *this, &QuestSigns::RequestPresentchanceList);
  methods.Add("SetEventIconMode", *this, &QuestSigns::SetEventIconMode);
  methods.Add("EventIconType", [this] { return Model().EventIconType; });
  methods.Add("IsEventLock", [this] { return Model().IsEventLock(); });
  methods.Add("OnArchiveOpen", [this] { _isArchiveOpenSuccess = true; });
  methods.Add("OnQuestComplete", *this, &QuestSigns::OnQuestComplete);
  methods.Add("OnStandbyNoti", *this, &QuestSigns::OnStandbyNoti);
  methods.Add("OnQuestInfoEffect", *this, &QuestSigns::OnQuestInfoEffect);
  methods.Add("OnUpdateInformation", *this, &QuestSigns::OnUpdateInformation);
  methods.Add("QuestmotionLockScreen", [this] { Model().IsQuestMotion = true; });
  methods.Add("QuestmotionUnLockScreen", [this] { Model().IsQuestMotion = false; });
  methods.Add("OnQuestProceed", [this](const std::string& label) {
    if (label == "base") List().DropBaseIconArrow();
  });
}

// ---- Loading

Task<> QuestSigns::LoadQuests() {
  BeginChancesGap();
  auto reply = co_await Try(Send(InformationGetCommand()));
  if (!reply) Pipe(ProjectScene::Area(), "LoadedQuest");  // the area waits for this call behind its loading screen
  ReceiveInformation(reply.Take());
}

void QuestSigns::ReceiveInformation(std::shared_ptr<InformationGetData> reply) {
  const auto before = Model().Event();
  const bool wasArchive = Model().Data && Model().Data->Archive;
  Model().Data = reply;
  const auto& event = reply->Event;
  const auto& archive = reply->Archive;
  InformationEventIcon& icon = List().EventIcon();
  if (event) CountSteps(*event, event->IsCleared);
  const bool isKnown = before && event && before->EventId == event->EventId && before->Status == event->Status &&
                       before->Step == event->Step && before->IsCleared == event->IsCleared && !archive && !wasArchive;
  if (!isKnown) icon.HideNotiImage();  // otherwise the player may not have looked at the badge yet
  const bool isArchiveCleared = archive && !archive->List.empty() && archive->List.back()->IsCleared;
  if (archive) CountSteps(*archive, isArchiveCleared);
  List().SetData(*reply);

  const bool hasQuests = event && !event->List.empty(), hasRanking = event && event->Ranking;
  if (std::exchange(_isArchiveOpenSuccess, false)) {
    if (archive) {
      SetEventIconMode("archive", true);
      icon.StandbyNotiImage();
      icon.PlayEffect(EffectType::CommonGlittersmalllongyw);
    }
  } else if (isArchiveCleared) {
    SetEventIconMode("archive", true);
  } else if (hasQuests) {
    SetEventIconMode(event->IsCleared && hasRanking ? "ranking" : "event", true);
  } else if (hasRanking && !event->IsLocked) {
    SetEventIconMode("ranking", true);
  } else if (archive) {
    SetEventIconMode("archive", true);
  } else {
    const bool isNone = !event || event->Status.empty();
    SetEventIconMode(isNone ? "archiveList" : "event", !isNone);
  }
  UpdateLock();
  ReviewManager::Instance().SetIsEventLock(Model().IsEventLock());
  PipeWakeIfNotRunning(ProjectScene::Quest(), "OnRequestInformationGet", reply);
  TrackProgress();
}

void QuestSigns::TrackProgress() const {
  auto& analytics = AnalyticsManager::Instance();
  if (const auto& story = Model().Base()) {
    const auto parts = Strings::Split(story->QuestId, '_');
    const bool isSecond = parts.size() > 2 && parts[2] == "v2";
    const size_t now = size_t(CurrentStepOf(story->List));
    const std::string name = StringUtility::join(parts.empty() ? "" : parts[0], isSecond ? "v2" : "");
    if (now < story->List.size()) analytics.SetUserProfile(ProgressOf(name), int32_t(now + 1));
    KeepStoryCode(story->QuestId);
  }
  const auto& event = Model().Event();
  if (event && !event->List.empty()) {
    const size_t now = size_t(CurrentStepOf(event->List));
    if (now < event->List.size()) analytics.SetUserProfile(ProgressOf(event->EventId), int32_t(now + 1));
    if (event->Ranking) analytics.SetUserProfile("クエスト_" + event->EventId + "のランキング", event->EventId);
  }
  const auto& profile = Model().Data->Profile;
  if (!profile || !profile->Event || !profile->Event->LastComplete) return;
  analytics.SetUserProfile("クエスト_最後にイベントクエストをクリアした日",
                           VeskClock::At(profile->Event->LastComplete->Time));
}

void QuestSigns::KeepStoryCode(const std::string& code) const {
  if (LocalPreferences::StoryQuestCode.Get() != code) LocalPreferences::StoryQuestCode.Set(code);
}

void QuestSigns::RequestInformationSpotGet() {
  Send(InformationSpotGetCommand(), {*this, [this](const std::shared_ptr<InformationSpotGetData>& reply) {
                                       if (!Model().Data) return;
                                       Model().Data->Spot = reply->Spot;
                                       List().SpotQuestIcon().Show();
                                       PipeWakeIfNotRunning(ProjectScene::Quest(), "OnRequestInformationSpotGet",
                                                            reply->Spot);
                                     }});
}

// ---- Types and locks

/// All icons unlock at the end of the tutorial, the event's one later. The story is never locked.
void QuestSigns::UpdateLock() {
  const bool isTutorial = Main().IsTutorial();
  for (const InformationIconKind sign : INFORMATION_ICON_KINDS) {
    if (sign == InformationIconKind::Base) continue;
    List().SetLocked(sign, isTutorial || (sign == InformationIconKind::Event && Model().IsEventLock()));
  }
}

void QuestSigns::SetEventIconMode(std::string key, bool anytime) {
  const auto isShown = [&] { return !anytime && key == Model().EventIconType; };
  if (isShown() || !Model().Data) return;
  const auto& event = Model().Event();
  if (key == "archive" || key == "archiveList") {
    key = Model().Archive() ? "archive" : "archiveList";
  } else if (key == "ranking") {
    const bool isOver = event && (event->IsCleared || (event->List.empty() && event->Status != "notice"));
    if (!isOver) key = "event";
  }
  if (isShown()) return;
  Model().EventIconType = key;
  List().EventIcon().ChangeQuestType(key);
}

// ---- Progress

StepQuestData* QuestSigns::EventOf(const std::string& questId) const {
  const auto isOf = [&](auto& one) { return one && questId.starts_with("event_" + one->EventId); };
  if (isOf(Model().Event())) return Model().Event().get();
  if (isOf(Model().Archive())) return Model().Archive().get();
  return nullptr;
}

void QuestSigns::OnQuestComplete(const std::shared_ptr<QuestCompleteData>& quest) {
  const bool isEvent = quest->Label == "event", isAll = quest->Total > 0 && quest->Step == quest->Total;
  StepQuestData* const quests = isEvent                  ? EventOf(quest->QuestId)
                                : quest->Label == "base" ? Model().Base().get()
                                                         : nullptr;
  if (!quests) return;
  quests->Step = isAll ? quest->Total - 1 : quest->Step;
  if (!isEvent && isAll) List().BaseIcon().Reset();
  InformationQuestIcon& icon = isEvent ? static_cast<InformationQuestIcon&>(List().EventIcon()) : List().BaseIcon();
  isAll ? icon.Complete() : icon.StepComplete();
  if (isEvent || isAll) return;

  const std::string& code = Model().Base()->QuestId;  // for example "story02_02_v2"
  const auto parts = Strings::Split(code, '_');
  const std::string step = StringUtility::Stuff0(quest->Step, 2);
  if (parts.size() == 2) KeepStoryCode(StringUtility::join(parts[0], "_", step));
  else if (parts.size() == 3) KeepStoryCode(StringUtility::join(parts[0], "_", step, "_", parts[2]));
  else KeepStoryCode(code);
}

void QuestSigns::OnStandbyNoti(const std::string& key) {
  InformationEventIcon& event = List().EventIcon();
  if (key == "event") {
    const std::string status = Model().Event() ? Model().Event()->Status : "";
    const bool isOn = status == "start" || status == "join";
    if (isOn) event.StandbyNotiImage();
    if (isOn || (status == "notice" && !event.IsShowNoti())) SetEventIconMode("event", false);
  } else if (key == "archive") {
    event.StandbyNotiImage();
    SetEventIconMode("archive", false);
  } else if (key == "base") {
    List().BaseIcon().StandbyNotiImage();
    List().BaseIcon().HideClearImage();
  } else if (key == "spot") {
    List().SpotQuestIcon().StandbyNotiImage();
  }
}

void QuestSigns::OnQuestInfoEffect(const std::string& label) {
  if (label == "event" || label == "archive") List().EventIcon().Proceed();
  else if (label == "base") List().BaseIcon().Proceed();
  else if (label == "spot") List().SpotQuestIcon().Proceed();
}

void QuestSigns::OnUpdateInformation() {
  Model().IsQuestMotion = false;
  if (Model().Data) List().SetData(*Model().Data);
  List().EventIcon().ShowNotiImage();
  List().BaseIcon().ShowNotiImage();
  List().SpotQuestIcon().ShowNotiImage();
  UpdateLock();
}

// ---- Extra rewards

void QuestSigns::BeginChancesGap() {
  _laterChances.Cancel();
  _lastChances = World::Now(Clock::Real);
}

void QuestSigns::RequestPresentchanceList(bool required) {
  constexpr double GAP = 60.001;
  const auto& event = Model().Event();
  if (!event || event->PresentList.empty() || event->Step == 0) return;
  if (!_lastChances || World::Now(Clock::Real) - *_lastChances >= GAP) return SendPresentchanceList();
  if (required) _laterChances = After(*this, 0.6, [this] { SendPresentchanceList(); });
}

void QuestSigns::SendPresentchanceList() {
  const auto& event = Model().Event();
  if (!event || event->PresentList.empty()) return;
  const double now = double(Time::ToMilliseconds(VeskClock::UtcNow()));
  if (event->Term && (now <= event->Term->Start || now >= event->Term->End)) return;
  BeginChancesGap();
  Send(PresentchanceListCommand{.EventId = event->EventId},
       {*this, [this, requestedId = event->EventId](const std::shared_ptr<PresentchanceListData>& reply) {
          const auto& event = Model().Event();
          if (!event || event->EventId != requestedId || event->List.empty()) return;
          event->PresentList = reply->List;
          List().EventIcon().UpdatePresentChance();
          PipeWakeIfNotRunning(ProjectScene::Quest(), "OnRequestPresentchanceList", event);
        }});
}

REGISTER_COMPONENT(QuestSigns);

}  // namespace Halvo
