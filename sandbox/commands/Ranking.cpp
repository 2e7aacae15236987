// Ranking of the fair.
#include "game/protocol/commands/Ranking.h"

#include "sandbox/Fair.h"
#include "sandbox/News.h"
#include "sandbox/Offers.h"
#include "sandbox/Rewards.h"
#include "sandbox/records/Diary.h"
#include "sandbox/records/Progress.h"

namespace Sandbox {
namespace {

struct RewardRow {
  std::string Type, Color;  // "overall" or "group"
  int32_t Rank = 0;         // last rank that gets this reward
  Amounts Gives;

  void Describe(auto& field) { FIELDS(field, Type, Color, Rank, Gives); }
};
struct JoinRow {
  int32_t JoinPoints = 0;

  void Describe(auto& field) { FIELDS(field, JoinPoints); }
};
struct RankingRows {
  std::vector<RewardRow> RankingRewards;
  JoinRow Ranking;

  void Describe(auto& field) { FIELDS(field, RankingRewards, Ranking); }
};

constexpr std::string_view OVERALL = "overall", GROUP = "group";
constexpr const char* LOWEST = "futaba";  // colour of all ranks without a reward of their own

struct Standing {
  std::string Code;
  int32_t Points = 0, Rank = 0;
};

/// Returns the reward for a rank, or null.
const RewardRow* RewardOf(std::string_view type, int32_t rank) {
  for (const RewardRow& row : ReadTables<RankingRows>().RankingRewards) {
    if (row.Type == type && rank <= row.Rank) return &row;
  }
  return nullptr;
}

/// Returns the items of a reward without unique ones that the player already owns. After the rewards were given,
/// returns those that the player received.
Amounts GivesOf(Transaction& transaction, const RewardRow& row) {
  const Progress::Standing& standing = transaction.Read<Progress>().Ranking;
  if (!standing.IsRewarded || standing.Fair != int64_t(FairTerm(transaction.Now)->Start))
    return WithoutOwnedUniques(transaction, row.Gives);
  Amounts gives = row.Gives;
  for (const std::string& code : standing.Had) gives.Remove(code);
  return gives;
}

DataList<BaseItemData> ToItems(Transaction& transaction, const RewardRow* row) {
  return row ? MakeReward(GivesOf(transaction, *row)) : DataList<BaseItemData>();
}

/// Returns a simulated player's points. They grow while the fair runs, and differ from fair to fair.
int32_t PointsOf(size_t bot, int64_t fair, int64_t passed) {
  const auto place = int64_t((bot * 17 + uint64_t(fair / DAY) * 5) % 42);
  const int64_t most = 4 + place * place / 2;
  return int32_t(
      std::max<int64_t>(1, most * std::clamp<int64_t>(passed, 0, RankingPhase::RUNNING) / RankingPhase::RUNNING));
}

/// Returns everybody with points in a fair, or the player's group, in the order of their ranks.
std::vector<Standing> Places(Transaction& transaction, std::string_view type, int64_t fair, int64_t passed) {
  constexpr size_t OTHERS = 29;  // number of other players in a group
  std::vector<Standing> places;
  const auto& bots = Tables::Get().Players;
  const int32_t least = type == GROUP ? ReadTables<RankingRows>().Ranking.JoinPoints : 1;
  for (size_t i = 0; i < (type == GROUP ? OTHERS : bots.size()); ++i) {
    const int32_t points = PointsOf(i, fair, passed);
    if (points >= least) places.push_back({bots[i].Code, points});
  }
  const auto add = [&](const std::string& code) {
    const int32_t points = transaction.Read<Progress>(code).PointsIn(fair);
    if (points > 0) places.push_back({code, points});
  };
  if (type == GROUP) {
    add(transaction.Code);
  } else {
    for (const std::string& code : transaction.World.Saved.Keys<Player>()) {
      if (!Tables::Find(bots, code)) add(code);
    }
  }
  std::ranges::stable_sort(places, std::greater(), &Standing::Points);
  for (size_t i = 0; i < places.size(); ++i) {
    const bool isEqual = i > 0 && places[i - 1].Points == places[i].Points;
    places[i].Rank = isEqual ? places[i - 1].Rank : int32_t(i) + 1;
  }
  return places;
}

std::shared_ptr<RankingGetRankData> ToRank(Transaction& transaction, const Standing& place, std::string_view type) {
  auto rank = std::make_shared<RankingGetRankData>();
  const RewardRow* const reward = RewardOf(type, place.Rank);
  rank->UserCode = place.Code;
  rank->Point = place.Points;
  rank->Rank = place.Rank;
  rank->Color = reward ? reward->Color : type == OVERALL ? LOWEST : "";
  rank->Rewards = ToItems(transaction, reward);
  return rank;
}

/// Returns the next better colour with the points that are missing. Null if there is none.
std::shared_ptr<RankingGetNextGroupData> NextColor(Transaction& transaction, const std::vector<Standing>& places,
                                                   int32_t rank, int32_t points) {
  const RewardRow* next = nullptr;
  for (const RewardRow& row : ReadTables<RankingRows>().RankingRewards) {
    if (row.Type == OVERALL && row.Rank < rank) next = &row;
  }
  if (!next) return nullptr;
  auto group = std::make_shared<RankingGetNextGroupData>();
  group->Color = next->Color;
  group->Rewards = ToItems(transaction, next);
  const auto last = std::min(places.size(), size_t(next->Rank)) - 1;
  group->NeedPoint = std::max(1, places[last].Points - points + 1);
  return group;
}

/// Returns the number of players with the same colour, and the player's position among them.
std::shared_ptr<RankingGetCurrentGroupData> SameColor(const std::vector<Standing>& places, int32_t rank) {
  auto group = std::make_shared<RankingGetCurrentGroupData>();
  const RewardRow* const color = RewardOf(OVERALL, rank);
  for (const Standing& place : places) {
    if (RewardOf(OVERALL, place.Rank) != color) continue;
    ++group->Count;
    group->Rank += place.Rank < rank;
  }
  ++group->Rank;
  return group;
}

std::string_view CheckType(const std::optional<std::string>& type) {
  for (const std::string_view known : {OVERALL, GROUP}) {
    if (type == known) return known;
  }
  throw Refused("ranking.invalidType");
}

}  // namespace

int32_t RankOf(Transaction& transaction) {
  const RankingPhase contest(transaction.World);
  if (contest.State != "running") return 0;
  const auto places =
      Places(transaction, OVERALL, int64_t(FairTerm(transaction.Now)->Start), transaction.Now - contest.Start);
  const auto mine = std::ranges::find(places, transaction.Code, &Standing::Code);
  return mine == places.end() ? 0 : mine->Rank;
}

void RewardRanking(Transaction& transaction) {
  const Progress::Standing& standing = transaction.Read<Progress>().Ranking;
  if (standing.Points == 0 || standing.IsRewarded) return;
  const bool isOver = standing.Fair != int64_t(FairTerm(transaction.Now)->Start);
  if (!isOver && RankingPhase(transaction.World).State != "result") return;
  for (const std::string_view type : {OVERALL, GROUP}) {
    if (type == GROUP && standing.Points < ReadTables<RankingRows>().Ranking.JoinPoints) continue;
    const auto places = Places(transaction, type, standing.Fair, RankingPhase::RUNNING);
    const auto mine = std::ranges::find(places, transaction.Code, &Standing::Code);
    const RewardRow* const reward = mine == places.end() ? nullptr : RewardOf(type, mine->Rank);
    if (!reward) continue;
    const Amounts gives = WithoutOwnedUniques(transaction, reward->Gives);
    for (auto& [code, count] : reward->Gives) {
      if (!gives.Has(code)) transaction.Change<Progress>().Ranking.Had.push_back(code);
    }
    transaction.Change<Diary>().Parcels.push_back(
        {"spine_npc_non", (type == GROUP ? "グループで " : "まつりで ") + std::to_string(mine->Rank) + "ばんでした。",
         gives, transaction.Now});
  }
  transaction.Change<Progress>().Ranking.IsRewarded = true;
}

COMMANDS(Ranking) {
  game.Add([&](Transaction& transaction, const RankingGetCommand& command) {
    const std::string_view type = CheckType(command.Type);
    const RankingPhase contest(game);
    if (contest.State.empty()) throw Refused("ranking.noEvent");
    const auto fair = int64_t(FairTerm(transaction.Now)->Start);
    const int32_t points = transaction.Read<Progress>().PointsIn(fair);

    RankingGetData reply;
    reply.RequiredPoint = ReadTables<RankingRows>().Ranking.JoinPoints;
    const bool hasJoined = points >= reply.RequiredPoint;
    // Players can join the group as long as the ranking runs.
    const bool isOpen = contest.State == "prepare" || contest.State == "running";
    reply.GroupState = hasJoined ? contest.State : isOpen ? "prepare" : "expired";
    reply.State = type == GROUP ? reply.GroupState : contest.State == "expired" ? "result" : contest.State;
    reply.Term = std::make_shared<RankingGetTermData>();
    reply.Term->Entry = reply.Term->Ranking = TermFrom(contest.Start, contest.Start + RankingPhase::RUNNING);
    reply.Term->Result = TermFrom(contest.Start + RankingPhase::RUNNING + RankingPhase::COUNTING,
                                  int64_t(FairTerm(transaction.Now)->End));
    if (reply.State != "running" && reply.State != "result") return reply;
    if (type == GROUP && !hasJoined) return reply;

    const auto places = Places(transaction, type, fair, transaction.Now - contest.Start);
    const auto mine = std::ranges::find(places, transaction.Code, &Standing::Code);
    const bool isResult = reply.State == "result";
    if (type == GROUP) {
      reply.CurrentGroup = std::make_shared<RankingGetCurrentGroupData>();
      reply.CurrentGroup->Count = int32_t(places.size());
      reply.CurrentGroup->Rank = mine->Rank;
      if (isResult) reply.Ranking.push_back(ToRank(transaction, *mine, type));
      for (const Standing& place : places) {
        if (!isResult || &place != &*mine) reply.Ranking.push_back(ToRank(transaction, place, type));
      }
      return reply;
    }
    reply.NextGroup = NextColor(transaction, places, mine == places.end() ? INT32_MAX : mine->Rank, points);
    if (mine == places.end()) {
      if (!isResult) return reply;
      // The page of a player without points would otherwise be empty.
      auto& rank = *reply.Ranking.emplace_back(std::make_shared<RankingGetRankData>());
      rank.UserCode = transaction.Code;
      rank.Color = LOWEST;
      return reply;
    }
    reply.CurrentGroup = SameColor(places, mine->Rank);
    if (isResult) {
      reply.Ranking.push_back(ToRank(transaction, *mine, type));
      return reply;
    }
    // Sends the player with one neighbour on each side, if possible.
    constexpr ptrdiff_t SHOWN = 3;
    const ptrdiff_t first =
        std::clamp<ptrdiff_t>(mine - places.begin() - 1, 0, std::max<ptrdiff_t>(0, std::ssize(places) - SHOWN));
    for (ptrdiff_t i = first; i < std::min(first + SHOWN, std::ssize(places)); ++i) {
      reply.Ranking.push_back(ToRank(transaction, places[size_t(i)], type));
    }
    return reply;
  });

  game.Add([](Transaction& transaction, const RankingRewardListCommand& command) {
    const std::string_view type = CheckType(command.Type);
    RankingRewardListData reply;
    const auto add = [&](const std::string& rank, const RewardRow& row) {
      reply.Rewards.push_back(std::make_shared<RankingRewardListDetailData>());
      reply.Rewards.back()->Rank = rank;
      reply.Rewards.back()->List = ToItems(transaction, &row);
    };
    for (const RewardRow& row : ReadTables<RankingRows>().RankingRewards) {
      if (row.Type != type) continue;
      // Clients expect one entry for each rank in a group.
      if (type == OVERALL) add(row.Color, row);
      else
        while (int32_t(reply.Rewards.size()) < row.Rank) add(std::to_string(reply.Rewards.size() + 1), row);
    }
    return reply;
  });
}

}  // namespace Sandbox
