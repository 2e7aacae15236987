#pragma once
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// The event that runs now. It begins anew whenever it is over.
const EventRow& FairRow();
std::shared_ptr<TermData> FairTerm(int64_t now);
/// Neither only announced nor at its end.
inline bool IsFairOpen(const Game& game) { return game.State.Fair == "start" || game.State.Fair == "join"; }

// ---- rewards for being early

/// Those that the quests of an event bring, and what has become of them.
DataList<PresentchanceData> EarlyRewardsOf(Transaction& transaction, std::string_view place);
/// Whoever has cleared this quest gets what is still to be had.
void GiveEarlyRewards(Transaction& transaction, const QuestRow& quest);

// ---- who has most points

/// Those that count as "rankingPoint", once the player has them.
void AddPoints(Transaction& transaction, int32_t points);
/// Gives points for something. Quests ask for them also when nobody is ranked, but then they aren't shown.
void GivePoints(Transaction& transaction, int32_t points, DataList<DropData>& drops);

/// The ranking of a fair: when it goes through its states, and which one it is in. Empty: there is none.
struct RankingPhase {
  static constexpr int64_t RUNNING = 6 * DAY, COUNTING = HOUR;

  explicit RankingPhase(const Game& game);
  int64_t Start;
  std::string State;  // "prepare", "running", "aggregate", "result" or "expired"
};
/// The player's place among all, from 1 on; 0 without points, and while nobody gets any.
int32_t RankOf(Transaction& transaction);
/// Sends the player what the last fair's ranking has brought, once.
void RewardRanking(Transaction& transaction);

}  // namespace Sandbox
