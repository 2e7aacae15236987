#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"
#include "sandbox/records/Progress.h"

namespace Sandbox {

/// What tasks can ask for.
constexpr std::string_view TASK_TYPES[] = {
    "abundance",     "areaEnter", "areaSave", "barter",      "bodySave", "buy",  "catch", "coin",  "designSave",
    "dressupSave",   "gacha",     "get",      "harvest",     "help",     "make", "place", "plant", "point",
    "questComplete", "sell",      "sellCoin", "skinsetSave", "till",     "use",  "water"};
/// One of them: another word is refused when this is compiled.
struct TaskType {
  std::string_view Name;

  consteval TaskType(const char* name) : Name(*std::ranges::find(TASK_TYPES, std::string_view(name))) {}
};

/// The labels of quests that follow each other, those of the rest, and how often one of the rest can be done.
constexpr std::string_view STEP_LABELS[] = {"archive", "base", "event"};
constexpr std::string_view SINGLE_LABELS[] = {"fishing", "hiddenFishing", "spot"};
constexpr std::string_view SINGLE_TYPES[] = {"daily", "normal", "repeat", "weekly"};

/// The player has done something. Whatever quests ask for it go on, and the reply tells how far they are. The code is
/// that of the thing it was done with.
void AddTaskProgress(Transaction& transaction, TaskType type, std::string_view code = {}, int32_t count = 1);

/// Whether a task that asks for this pattern takes that code: one "*" stands for anything.
bool MatchesPattern(std::string_view pattern, std::string_view code);

/// Gives all that a quest brings, as if its tasks were done.
void ClearQuest(Transaction& transaction, const QuestRow& quest);

/// The line may have been cut before an answer told of a quest's end or a new level. The player hears of it on the way
/// in. A film waits until the player comes to where it plays, also if the quest ended at home or the line broke in the
/// middle. The oldest plays first, the next when the player comes again.
void ResendUnseenResults(Transaction& transaction, bool isComing);
/// The player has come to its end, or wanted no more of it.
void MarkFilmSeen(Transaction& transaction, std::string_view film);

/// Quests that follow each other, of which one runs at a time. The others are each a series of their own.
std::vector<const QuestRow*> SeriesOfQuest(const QuestRow& quest);
/// After how many days it begins anew. 0: never by itself.
inline int32_t DaysOf(const QuestRow& quest) {
  return quest.Type == "daily" ? 1 : quest.Type == "weekly" ? 7 : quest.Days;
}
/// How far the player is with it today.
Progress::Quest StateOf(Transaction& transaction, const QuestRow& quest);
bool IsOver(const QuestRow& quest, const Progress::Quest& state);
/// Clients hear of past events as of the one that runs.
inline std::string LabelOf(const QuestRow& quest) { return quest.Label == "archive" ? "event" : quest.Label; }
/// Those of a past event go on while the player has it open, and favours that come anew take turns.
bool IsOpen(Transaction& transaction, const QuestRow& quest);
/// Those that go on if the player does what they ask for.
std::vector<const QuestRow*> RunningQuests(Transaction& transaction);

}  // namespace Sandbox
