#pragma once
#include "game/core/records/ResponseData.h"

namespace Sandbox {

using namespace Halvo;

/// What a player has done and seen on which days.
struct Diary {
  static constexpr std::string_view KIND = "diary";
  int64_t LastDay = 0, Days = 0;        // days with a login
  OrderedMap<int32_t> BonusDays;        // that each login bonus has given for, by type
  OrderedMap<int64_t> Gifts;            // received, and when
  std::vector<int64_t> Presents;        // more gifts, and when they came
  std::vector<std::string> News, Seen;  // read announcements; badges that were looked at
  std::vector<std::string> NewThings;   // types of things that came since they were looked at

  int64_t HelpHalfDay = 0;  // in which the counts below are right
  int32_t Helps = 0;
  OrderedMap<int32_t> HelpsIn;  // by garden
  bool HasHelped = false;

  static constexpr int32_t FULL_GAUGE = 20;
  int32_t Apples = 0;  // in the harvest boost's gauge
  int64_t BoostEnd = 0;
  OrderedMap<int32_t> Harvested;  // ever, by code

  void Describe(auto& field) {
    FIELDS(field, LastDay, Days, BonusDays, Gifts, Presents, News, Seen, NewThings, HelpHalfDay, Helps, HelpsIn,
           HasHelped, Apples, BoostEnd, Harvested);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Diary)
