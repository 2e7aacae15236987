#pragma once
#include "game/core/records/ResponseData.h"
#include "sandbox/Clock.h"

namespace Sandbox {

using namespace Halvo;

/// What a player has done and seen on which days.
struct Diary {
  static constexpr std::string_view KIND = "diary";
  /// Something that somebody sends to this player alone.
  struct Parcel {
    std::string Person, Description;
    OrderedMap<int32_t> Gives;
    int64_t Time = 0;

    void Describe(auto& field) { FIELDS(field, Person, Description, Gives, Time); }
  };
  int64_t LastDay = 0, Days = 0;   // days with a login
  int64_t BonusShown = 0;          // the day whose bonus has been told
  int64_t BonusSeen = 0;           // and the one whose panel the player has closed
  OrderedMap<int32_t> BonusDays;   // that each login bonus has given for, by type
  OrderedMap<int64_t> BonusSince;  // on which day those began that end by themselves
  OrderedMap<int64_t> Gifts;       // received, and when
  std::vector<int64_t> Presents;   // more gifts, and when they came
  std::vector<Parcel> Parcels;
  std::vector<std::string> News, Seen;  // read announcements; badges that were looked at
  std::vector<std::string> Promotions;  // entered
  int64_t NewsListed = 0;               // when the player saw their list
  std::vector<std::string> NewThings;   // types of things that came since they were looked at

  int64_t HelpHalfDay = 0;  // in which the counts below are right
  int32_t Helps = 0;
  OrderedMap<int32_t> HelpsIn;  // by garden
  bool HasHelped = false;

  static constexpr int32_t FULL_GAUGE = 20;
  int32_t Apples = 0;  // in the harvest boost's gauge
  int64_t BoostFrom = 0, BoostEnd = 0;
  bool IsLongBoost = false;       // an event has made it longer
  OrderedMap<int32_t> Harvested;  // ever, by code; also from the water
  int32_t TitlesSeen = 0;         // that were open when the player looked at them
  int32_t FramesSeen = 0;         // that the player had then

  bool SetBack(int64_t now) {
    bool isChanged = SetDayBack(LastDay, now);
    isChanged |= Sandbox::ShiftToNow(BoostFrom, now, {&BoostEnd});
    isChanged |= Sandbox::ShiftToNow(NewsListed, now);
    for (auto& [type, day] : BonusSince) isChanged |= std::exchange(day, std::min(day, LastDay)) > LastDay;
    return isChanged;
  }
  void Describe(auto& field) {
    FIELDS(field, LastDay, Days, BonusShown, BonusSeen, BonusDays, BonusSince, Gifts, Presents, Parcels, News, Seen,
           Promotions, NewsListed, NewThings, HelpHalfDay, Helps, HelpsIn, HasHelped, Apples, BoostFrom, BoostEnd,
           IsLongBoost, Harvested, TitlesSeen, FramesSeen);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Diary)
