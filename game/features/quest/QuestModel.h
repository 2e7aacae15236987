#pragma once
#include "game/core/services/VeskClock.h"
#include "game/features/quest/QuestPanelFormat.h"
#include "game/protocol/commands/ArchivedEvents.h"
#include "game/protocol/commands/Quests.h"

namespace Halvo {

/// Progress made since the panel was last open. The panel animates it when it opens again.
struct QuestStack {
  DataList<QuestProceedData> Proceeds;
  DataList<QuestCompleteData> Completes;
  std::optional<int> BeforePageStep;  // page shown first, before the panel turns to the next step

  bool HasUpdate() const { return !Proceeds.empty() || !Completes.empty(); }
};

/// Quests that the player can do now, and their progress. Other scenes share these records, so updates are written into
/// them in place.
class QuestModel {
 public:
  std::string CurrentType;  // label of the open panel; empty if none is open
  std::shared_ptr<InformationBaseData> BaseData;
  std::shared_ptr<InformationEventData> EventData;
  std::shared_ptr<InformationArchiveData> ArchiveData;
  std::shared_ptr<InformationSpotData> SpotData;
  std::shared_ptr<Halvo::ArchiveListData> ArchiveListData;
  std::shared_ptr<ArchiveConditionGetData> CurrentArchiveItemData;  // past event whose days are being offered
  bool LastCompletedWasPastEvent = false;                           // the quest completed last is of a past event

  // ---- Quests by label
  /// Returns null if the label has no quests, or they were not received yet.
  std::shared_ptr<IQuestData> Data(std::string_view label) const;
  QuestStack& Stack(std::string_view label);
  void ResetQuestStackData(std::string_view label);
  /// Returns null if there is no such step. `step` counts from 0.
  std::shared_ptr<Halvo::EventData> GetQuest(std::string_view label, int step) const;
  std::shared_ptr<Halvo::EventData> FindQuest(std::string_view label, const std::string& questId) const;

  bool IsRunningEvent() const { return EventData && !EventData->List.empty(); }
  void SetBaseData(std::shared_ptr<InformationBaseData> data);
  void SetEventData(std::shared_ptr<InformationEventData> data);
  void SetArchiveData(std::shared_ptr<InformationArchiveData> data);
  void UpdateTime() { _questUpdateTime = VeskClock::UtcNow(); }
  std::optional<DateTime> QuestUpdateTime() const { return _questUpdateTime; }
  /// Returns whether at least one task of the current story step is done and at least one is not.
  bool IsBetweenTasks() const;

  // ---- Updates. They return the label of the updated quests, empty if the quest is unknown
  std::string UpdateProceedData(const std::shared_ptr<QuestProceedData>& data);
  std::string UpdateCompleteData(const std::shared_ptr<QuestCompleteData>& data);
  /// Returns the progress that results from the finished task, or null if the quest is unknown.
  std::shared_ptr<QuestProceedData> UpdateCompleteTaskData(const QuestCompleteTaskData& data);

 private:
  /// Returns `label`, or the label of past events for a quest of a past event, since the server labels all events
  /// "event". Empty if the event is neither running nor reopened.
  std::string LabelOf(const std::string& label, const std::string& questId) const;

  std::map<std::string, QuestStack, std::less<>> _stacks;
  std::optional<DateTime> _questUpdateTime;
};

}  // namespace Halvo
