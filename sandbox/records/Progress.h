#pragma once
#include "game/core/records/ResponseData.h"
#include "sandbox/Clock.h"

namespace Sandbox {

using namespace Halvo;

/// How far a player is with quests.
struct Progress {
  static constexpr std::string_view KIND = "quests";

  struct Quest {
    std::vector<int32_t> Counts;  // by task
    int32_t Runs = 0;             // how often it was cleared
    int64_t Period = 0;           // the day, week or fair of these
    int64_t Cleared = 0;          // when it was the last time, ever

    void Describe(auto& field) { FIELDS(field, Counts, Runs, Period, Cleared); }
  };
  /// A past event that is open again. It stays until the player closes it, also when its days are over.
  struct PastEvent {
    std::string Code;
    int64_t Start = 0, End = 0;

    void Describe(auto& field) { FIELDS(field, Code, Start, End); }
  };
  /// What the player's sales and dishes have brought in one fair.
  struct Standing {
    int64_t Fair = 0;  // its start
    int32_t Points = 0;
    bool IsRewarded = false;
    std::vector<std::string> Had;  // what it would have brought, if the player hadn't had it

    void Describe(auto& field) { FIELDS(field, Fair, Points, IsRewarded, Had); }
  };
  OrderedMap<Quest> Quests;  // by code
  PastEvent Past;
  int64_t PastSaleEnd = 0;  // until then days for past events cost less
  Standing Ranking;
  std::vector<Standing> Rankings;   // of the fairs before, by which others are ranked still
  int64_t KnownFair = 0;            // the start of the last one of which the client has heard
  int64_t Tips = 0;                 // the day of the last thing that a townsperson gave
  std::vector<std::string> Untold;  // cleared quests of which the player may not have heard
  std::vector<std::string> Unseen;  // those whose film has not come to its end
  int32_t KnownLevel = 0;           // 0: the player has heard of the present one

  void Describe(auto& field) {
    FIELDS(field, Quests, Past, PastSaleEnd, Ranking, Rankings, KnownFair, Tips, Untold, Unseen, KnownLevel);
  }
  bool SetBack(int64_t now) {
    const bool isTips = SetDayBack(Tips, now);
    return Sandbox::ShiftToNow(Past.Start, now, {&Past.End}) || isTips;
  }
  int32_t PointsIn(int64_t fair) const {
    if (Ranking.Fair == fair) return Ranking.Points;
    const auto before = std::ranges::find(Rankings, fair, &Standing::Fair);
    return before == Rankings.end() ? 0 : before->Points;
  }
  bool HasCleared(std::string_view code) const {
    const Quest* const quest = Quests.Find(code);
    return quest && quest->Cleared > 0;
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Progress)
