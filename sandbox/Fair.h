#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Returns the current event, which starts again whenever it ends.
const EventRow& FairRow();
std::shared_ptr<TermData> FairTerm(int64_t now);
/// Returns whether the event runs, and is neither only announced nor over.
inline bool IsFairOpen(const Game& game) { return game.State.Fair == "start" || game.State.Fair == "join"; }

// ---- Rewards for being early

/// Returns the early rewards of an event's quests with their status.
DataList<PresentchanceData> EarlyRewardsOf(Transaction& transaction, std::string_view place);
/// Gives the early rewards of a cleared quest, if any are left.
void GiveEarlyRewards(Transaction& transaction, const QuestRow& quest);

// ---- Ranking

/// Adds points to the player's sum in the ranking. Called when the player receives "rankingPoint".
void AddPoints(Transaction& transaction, int32_t points);
/// Gives ranking points. Adds them to `drops` only while the ranking runs, but they always count for quests.
void GivePoints(Transaction& transaction, int32_t points, DataList<DropData>& drops);

/// Phase of the current ranking. `State` is empty if there is none.
struct RankingPhase {
  static constexpr int64_t RUNNING = 6 * DAY, COUNTING = HOUR;

  explicit RankingPhase(const Game& game);
  int64_t Start;
  std::string State;  // "prepare", "running", "aggregate", "result" or "expired"
};
/// Returns the player's overall rank, counted from 1. 0 if the player has no points, or the ranking doesn't run.
int32_t RankOf(Transaction& transaction);
/// Sends the player the rewards of the last ranking, once it has ended. Sends them only once.
void RewardRanking(Transaction& transaction);

}  // namespace Sandbox
