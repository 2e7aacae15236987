#pragma once
#include "game/core/records/ResponseData.h"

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
  OrderedMap<Quest> Quests;  // by code

  void Describe(auto& field) { FIELDS(field, Quests); }
  bool HasCleared(std::string_view code) const {
    const Quest* const quest = Quests.Find(code);
    return quest && quest->Cleared > 0;
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Progress)
