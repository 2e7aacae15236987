#pragma once
#include "game/core/records/ResponseData.h"
#include "sandbox/Clock.h"

namespace Sandbox {

using namespace Halvo;

/// A player's progress in quests.
struct Progress {
  static constexpr std::string_view KIND = "quests";

  struct Quest {
    std::vector<int32_t> Counts;  // counts by task
    int32_t Runs = 0;             // completed runs in the current period
    int64_t Period = 0;           // number of the day, week or fair to which the counts belong
    int64_t Cleared = 0;          // time of the last completion in any period; 0: never

    void Describe(auto& field) { FIELDS(field, Counts, Runs, Period, Cleared); }
  };
  /// Past event that the player has reopened. Stays after its end, until the player closes it.
  struct PastEvent {
    std::string Code;
    int64_t Start = 0, End = 0;

    void Describe(auto& field) { FIELDS(field, Code, Start, End); }
  };
  /// The player's points in one fair.
  struct Standing {
    int64_t Fair = 0;  // start of the fair
    int32_t Points = 0;
    bool IsRewarded = false;
    std::vector<std::string> Had;  // rewards that were left out because the player already had them

    void Describe(auto& field) { FIELDS(field, Fair, Points, IsRewarded, Had); }
  };
  OrderedMap<Quest> Quests;  // quests by code
  PastEvent Past;
  int64_t PastSaleEnd = 0;  // end of the reduced prices for past events
  Standing Ranking;
  std::vector<Standing> Rankings;   // earlier fairs, in which other players are still ranked against these points
  int64_t KnownFair = 0;            // start of the last fair that the client knows
  int64_t Tips = 0;                 // day on which a townsperson last gave the player something
  std::vector<std::string> Untold;  // cleared quests that the client may not have received
  std::vector<std::string> Unseen;  // cleared quests whose film was not watched
  int32_t KnownLevel = 0;           // last level that the client knows; 0: the current one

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
