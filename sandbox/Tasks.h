#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"
#include "sandbox/records/Progress.h"

namespace Sandbox {

/// Types of tasks.
constexpr std::string_view TASK_TYPES[] = {
    "abundance",     "areaEnter", "areaSave", "barter",      "bodySave", "buy",  "catch", "coin",  "designSave",
    "dressupSave",   "gacha",     "get",      "harvest",     "help",     "make", "place", "plant", "point",
    "questComplete", "sell",      "sellCoin", "skinsetSave", "till",     "use",  "water"};
/// Type of a task. An unknown name doesn't compile.
struct TaskType {
  std::string_view Name;

  consteval TaskType(const char* name) : Name(*std::ranges::find(TASK_TYPES, std::string_view(name))) {}
};

/// Labels of quests that follow each other, labels of single quests, and the types of single quests.
constexpr std::string_view STEP_LABELS[] = {"archive", "base", "event"};
constexpr std::string_view SINGLE_LABELS[] = {"fishing", "hiddenFishing", "spot"};
constexpr std::string_view SINGLE_TYPES[] = {"daily", "normal", "repeat", "weekly"};

/// Advances all running quests that ask for this, and reports their progress in the reply. `code`: what the player has
/// planted, sold, caught and so on.
void AddTaskProgress(Transaction& transaction, TaskType type, std::string_view code = {}, int32_t count = 1);

/// Returns whether `code` matches `pattern`, in which one "*" stands for any text.
bool MatchesPattern(std::string_view pattern, std::string_view code);

/// Completes a quest and gives its rewards, whether or not its tasks are done.
void ClearQuest(Transaction& transaction, const QuestRow& quest);

/// Repeats cleared quests and a new level that the client may have missed because of a lost connection. Films wait
/// until the player enters the area where they play. Only the oldest is sent, the next one at the next visit.
void ResendUnseenResults(Transaction& transaction, bool isComing);
/// Marks a film as watched or skipped, so that it isn't repeated.
void MarkFilmSeen(Transaction& transaction, std::string_view film);

/// Returns the steps of the quest's series in their order. A single quest is a series of its own.
std::vector<const QuestRow*> SeriesOfQuest(const QuestRow& quest);
/// Returns after how many days the quest starts again; 0 if it never does.
inline int32_t DaysOf(const QuestRow& quest) {
  return quest.Type == "daily" ? 1 : quest.Type == "weekly" ? 7 : quest.Days;
}
/// Returns the player's progress in the current day, week or fair.
Progress::Quest StateOf(Transaction& transaction, const QuestRow& quest);
bool IsOver(const QuestRow& quest, const Progress::Quest& state);
/// Returns the label for clients, which get past events as "event".
inline std::string LabelOf(const QuestRow& quest) { return quest.Label == "archive" ? "event" : quest.Label; }
/// Returns whether the quest is available now. Quests of a past event are while the player has it reopened; recurring
/// spot quests take turns.
bool IsOpen(Transaction& transaction, const QuestRow& quest);
/// Returns the quests that advance when the player does their tasks.
std::vector<const QuestRow*> RunningQuests(Transaction& transaction);

}  // namespace Sandbox
