#include "sandbox/Fair.h"

#include "sandbox/Count.h"
#include "sandbox/Offers.h"
#include "sandbox/Places.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Purchases.h"

namespace Sandbox {
namespace {

struct ChanceRow {
  std::string Code, Quest, Type;
  int32_t Days = 0, Stock = 0;  // days after the start, or number of rewards; 0: no limit
  Amounts Gives;

  void Describe(auto& field) { FIELDS(field, Code, Quest, Type, Days, Stock, Gives); }
};
struct FairRows {
  std::vector<ChanceRow> PresentChances;

  void Describe(auto& field) { FIELDS(field, PresentChances); }
};

int64_t FairStart(int64_t now) { return int64_t(FairTerm(now)->Start); }

/// Returns the early reward as a free offer, which each player gets once before its end or while stock lasts.
Offer ToOffer(const ChanceRow& row, int64_t now) {
  const int64_t start = FairStart(now);
  Offer offer{.Kind = "presentchance", .Code = row.Code, .Limit = 1, .Period = start};
  if (row.Days > 0) offer.End = start + row.Days * DAY;
  if (row.Stock > 0) offer.Stock = row.Stock;
  return offer;
}

/// Returns how many rewards the simulated players have taken by now. They never take all.
int32_t TakenByBots(const Offer& offer, int64_t now) {
  const std::shared_ptr<TermData> fair = FairTerm(now);
  const double passed = (double(now) - fair->Start) / (fair->End - fair->Start);
  return int32_t(offer.Stock.value_or(0) * 0.9 * passed);
}

std::shared_ptr<PresentchanceData> ToChance(Transaction& transaction, const ChanceRow& row) {
  auto chance = std::make_shared<PresentchanceData>();
  chance->Code = row.Code;
  chance->QuestId = row.Quest;
  chance->Type = row.Type;
  Offer offer = ToOffer(row, transaction.Now);
  const bool isWon = transaction.Read<Purchases>().In(offer.Period, row.Code) > 0;
  offer.Limit.reset();
  if (offer.Stock) chance->Stock = std::max(0, RemainingOf(transaction, offer) - TakenByBots(offer, transaction.Now));
  const bool isOver = (offer.Stock && chance->Stock == 0) || (offer.End && *offer.End <= transaction.Now);
  if (offer.End) {
    chance->Term = FairTerm(transaction.Now);
    chance->Term->End = double(*offer.End);
  }
  chance->Status = isWon ? "complete" : isOver ? "finished" : "current";
  chance->Rewards = MakeReward<QuestRewardData>(isWon ? row.Gives : WithoutOwnedUniques(transaction, row.Gives));
  return chance;
}

}  // namespace

const EventRow& FairRow() { return Tables::First(Tables::Get().Events, false, &EventRow::Past); }

std::shared_ptr<TermData> FairTerm(int64_t now) {
  return TermOf(*Tables::Find(Tables::Get().Places, FairRow().Place), now);
}

DataList<PresentchanceData> EarlyRewardsOf(Transaction& transaction, std::string_view place) {
  DataList<PresentchanceData> chances;
  for (const ChanceRow& row : ReadTables<FairRows>().PresentChances) {
    const QuestRow* const quest = Tables::Find(Tables::Get().Quests, row.Quest);
    if (quest && quest->Place == place) chances.push_back(ToChance(transaction, row));
  }
  return chances;
}

void GiveEarlyRewards(Transaction& transaction, const QuestRow& quest) {
  for (const ChanceRow& row : ReadTables<FairRows>().PresentChances) {
    if (row.Quest != quest.Code) continue;
    if (ToChance(transaction, row)->Status != "current") continue;
    Buy(transaction, ToOffer(row, transaction.Now));
    auto chance = ToChance(transaction, row);
    chance->Drops = Give(transaction, row.Gives);
    transaction.Lists.PresentchanceComplete.push_back(std::move(chance));
  }
}

// ---- Points

void AddPoints(Transaction& transaction, int32_t points) {
  if (RankingPhase(transaction.World).State != "running" || transaction.Read<Player>().IsTutorial) return;
  const int64_t fair = FairStart(transaction.Now);
  if (transaction.Read<Progress>().Ranking.Fair != fair) {
    RewardRanking(transaction);
    Progress& progress = transaction.Change<Progress>();
    if (progress.Ranking.Points > 0) progress.Rankings.push_back(progress.Ranking);
    progress.Ranking = {fair};
  }
  AddClamped(transaction.Change<Progress>().Ranking.Points, points);
}

void GivePoints(Transaction& transaction, int32_t points, DataList<DropData>& drops) {
  auto drop = Give(transaction, "rankingPoint", points);
  if (RankingPhase(transaction.World).State == "running") drops.push_back(std::move(drop));
}

RankingPhase::RankingPhase(const Game& game) : Start(FairStart(game.Now())), State(game.State.Ranking) {
  const int64_t now = game.Now();
  constexpr std::pair<std::string_view, int64_t> STATES[] = {{"running", 3 * DAY},
                                                             {"aggregate", RUNNING + COUNTING / 2},
                                                             {"result", RUNNING + 2 * COUNTING},
                                                             {"expired", RUNNING + 2 * COUNTING}};
  const auto wanted = std::ranges::find(STATES, State, &std::pair<std::string_view, int64_t>::first);
  if (wanted != std::end(STATES)) {
    Start = now - wanted->second;  // a state set on demand pretends that the fair started this long ago
  } else if (!State.empty()) {
    const int64_t passed = now - Start;
    State = game.State.Fair == "notice"   ? "prepare"
            : passed < RUNNING            ? "running"
            : passed < RUNNING + COUNTING ? "aggregate"
                                          : "result";
  }
}

}  // namespace Sandbox
