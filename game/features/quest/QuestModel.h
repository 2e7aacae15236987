#pragma once
#include "game/core/services/VeskClock.h"
#include "game/features/quest/QuestPanelFormat.h"
#include "game/protocol/commands/ArchivedEvents.h"
#include "game/protocol/commands/Quests.h"

namespace Halvo {

/// What has happened since the panel was last open. It is shown when the panel opens again.
struct QuestStack {
  DataList<QuestProceedData> Proceeds;
  DataList<QuestCompleteData> Completes;
  std::optional<int> BeforePageStep;  // the page from which the panel turns on

  bool HasUpdate() const { return !Proceeds.empty() || !Completes.empty(); }
};

/// All that the player can do now, and how far it is. Other scenes hold the same records, so whatever comes in is
/// written into them at once.
class QuestModel {
 public:
  std::string CurrentType;  // the label of the open panel; empty if none is
  std::shared_ptr<InformationBaseData> BaseData;
  std::shared_ptr<InformationEventData> EventData;
  std::shared_ptr<InformationArchiveData> ArchiveData;
  std::shared_ptr<InformationSpotData> SpotData;
  std::shared_ptr<Halvo::ArchiveListData> ArchiveListData;
  std::shared_ptr<ArchiveConditionGetData> CurrentArchiveItemData;  // the past event that is offered
  bool LastCompletedWasPastEvent = false;                           // that was the last to come to its end

  // ---- by label
  /// Null for those without steps, and if nothing is known.
  std::shared_ptr<IQuestData> Data(std::string_view label) const;
  QuestStack& Stack(std::string_view label);
  void ResetQuestStackData(std::string_view label);
  /// Null if there is no such step.
  std::shared_ptr<Halvo::EventData> GetQuest(std::string_view label, int step) const;
  std::shared_ptr<Halvo::EventData> FindQuest(std::string_view label, const std::string& questId) const;

  bool IsRunningEvent() const { return EventData && !EventData->List.empty(); }
  void SetBaseData(std::shared_ptr<InformationBaseData> data);
  void SetEventData(std::shared_ptr<InformationEventData> data);
  void SetArchiveData(std::shared_ptr<InformationArchiveData> data);
  void UpdateTime() { _questUpdateTime = VeskClock::UtcNow(); }
  std::optional<DateTime> QuestUpdateTime() const { return _questUpdateTime; }
  /// One task of the story's step is done, and another has not been begun.
  bool IsBetweenTasks() const;

  // ---- what comes in. Each gives the label under which it is kept; empty: it belongs to nothing that runs
  std::string UpdateProceedData(const std::shared_ptr<QuestProceedData>& data);
  std::string UpdateCompleteData(const std::shared_ptr<QuestCompleteData>& data);
  /// The progress that comes of it, or null.
  std::shared_ptr<QuestProceedData> UpdateCompleteTaskData(const QuestCompleteTaskData& data);

 private:
  /// Events and past ones both come as "event".
  std::string LabelOf(const std::string& label, const std::string& questId) const;

  std::map<std::string, QuestStack, std::less<>> _stacks;
  std::optional<DateTime> _questUpdateTime;
};

}  // namespace Halvo
