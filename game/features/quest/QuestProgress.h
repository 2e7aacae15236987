#pragma once
#include "game/features/quest/QuestClear.h"

namespace Halvo {

/// Any answer of the server may tell that tasks have moved on, or that quests are cleared.
class QuestProgress final : public QuestSubPresenter {
 public:
  Callback<void(ClearedQuests)> Celebrate;

  void Publish(MethodTable& methods) override;
  /// The command is the one whose answer has brought them.
  void OnQuestComplete(DataList<QuestCompleteData> quests, const std::string& command,
                       DataList<PresentchanceData> chances);
  /// The first steps are done: from now on all is open.
  void EndTutorial();

 private:
  void OnQuestProceed(const DataList<QuestProceedData>& proceeds);
  void OnQuestCompleteTask(const std::shared_ptr<QuestCompleteTaskData>& data);
  void CheckAndStartReserveSpotQuestComplete();
  void MarkNew(const std::string& label);
  /// Those on the way wait until the player has put the rod away, and what was won with them.
  void HoldWhileFishing(DataList<QuestCompleteData>& quests, DataList<PresentchanceData>& chances);
  void Take(const QuestCompleteData& quest, ClearedQuests& all);
  void LeaveScreen(const std::string& command, ClearedQuests& quests) const;
  Task<> RequestTutorialEnd();
  static void Track(const QuestCompleteData& quest);

  DataList<QuestCompleteData> _reserveSpotQuestComplete;  // quests of every kind but those of the pond itself
  DataList<PresentchanceData> _reservedChances;
  TaskHandle _endingTutorial;
};

}  // namespace Halvo
