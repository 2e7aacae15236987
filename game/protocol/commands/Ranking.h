#pragma once
// Commands for event rankings: among all players ("overall") or within the player's group ("group").
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct RankingGetTermData : ResponseData {
  std::shared_ptr<TermData> Entry, Ranking, Result;

  void Describe(auto& field) { FIELDS(field, Entry, Ranking, Result); }
};
struct RankingGetRankData : ResponseData {
  std::string UserCode, Color;
  int32_t Point = 0, Rank = 0;
  DataList<BaseItemData> Rewards;

  void Describe(auto& field) { FIELDS(field, UserCode, Color, Point, Rank, Rewards); }
};
/// Group above the player's own.
struct RankingGetNextGroupData : ResponseData {
  std::string Color;
  int32_t NeedPoint = 0;  // points that the player lacks for this group
  DataList<BaseItemData> Rewards;

  void Describe(auto& field) { FIELDS(field, Color, NeedPoint, Rewards); }
};
struct RankingGetCurrentGroupData : ResponseData {
  int32_t Count = 0, Rank = 0;  // number of players in the group, and the player's rank

  void Describe(auto& field) { FIELDS(field, Count, Rank); }
};
struct RankingGetData : ResponseData {
  std::string State, GroupState;  // "prepare", "running", "aggregate", "result" or "expired"
  std::shared_ptr<RankingGetTermData> Term;
  DataList<RankingGetRankData> Ranking;
  std::shared_ptr<RankingGetNextGroupData> NextGroup;
  std::shared_ptr<RankingGetCurrentGroupData> CurrentGroup;
  int32_t RequiredPoint = 0;  // points needed to take part

  void Describe(auto& field) {
    FIELDS(field, State, GroupState, Term, Ranking, NextGroup, CurrentGroup, RequiredPoint);
  }
};
struct RankingGetCommand : Command<"ranking.get", RankingGetData> {
  std::optional<std::string> Type;

  void Describe(auto& field) { FIELDS(field, Type); }
};

struct RankingRewardListDetailData : ResponseData {
  std::string Rank;  // a single rank or a range
  DataList<BaseItemData> List;

  void Describe(auto& field) { FIELDS(field, Rank, List); }
};
struct RankingRewardListData : ResponseData {
  DataList<RankingRewardListDetailData> Rewards;

  void Describe(auto& field) { FIELDS(field, Rewards); }
};
struct RankingRewardListCommand : Command<"ranking.reward.list", RankingRewardListData> {
  std::optional<std::string> Type;

  void Describe(auto& field) { FIELDS(field, Type); }
};

}  // namespace Halvo
