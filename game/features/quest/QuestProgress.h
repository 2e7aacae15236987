#pragma once
#include "game/features/quest/QuestClear.h"

namespace Halvo {

/// Handles progress and cleared quests, which any reply of the server can contain.
class QuestProgress final : public QuestSubPresenter {
 public:
  Callback<void(ClearedQuests)> Celebrate;

  void Publish(MethodTable& methods) override;
  /// `command`: name of the command whose reply contained the cleared quests.
  void OnQuestComplete(DataList<QuestCompleteData> quests, const std::string& command,
                       DataList<PresentchanceData> chances);
  /// Notifies the server that the tutorial is finished. `isLate`: also reloads the information icons, to unlock them.
  void EndTutorial(bool isLate = false);

 private:
  void OnQuestProceed(const DataList<QuestProceedData>& proceeds);
  void OnQuestCompleteTask(const std::shared_ptr<QuestCompleteTaskData>& data);
  void CheckAndStartReserveSpotQuestComplete();
  void MarkNew(const std::string& label);
  /// While the fishing scene is open, moves all quests except fishing quests, and all bonuses, to the reserve. They are
  /// celebrated in the garden.
  void HoldWhileFishing(DataList<QuestCompleteData>& quests, DataList<PresentchanceData>& chances);
  void Take(const QuestCompleteData& quest, ClearedQuests& all);
  void ResetLists() const;
  Task<> RequestTutorialEnd();
  static void Track(const QuestCompleteData& quest);

  DataList<QuestCompleteData> _reserveSpotQuestComplete;  // quests cleared while fishing
  DataList<PresentchanceData> _reservedChances;
  TaskHandle _endingTutorial;
  bool _areSignsLocked = false;  // the signs of the garden were requested before the tutorial ended
};

}  // namespace Halvo
