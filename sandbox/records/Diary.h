#pragma once
#include "game/core/records/ResponseData.h"
#include "sandbox/Clock.h"

namespace Sandbox {

using namespace Halvo;

/// Daily counts of a player's actions, and the news and badges that the player has seen.
struct Diary {
  static constexpr std::string_view KIND = "diary";
  /// A gift for this player alone.
  struct Parcel {
    std::string Person, Description;
    OrderedMap<int32_t> Gives;
    int64_t Time = 0;

    void Describe(auto& field) { FIELDS(field, Person, Description, Gives, Time); }
  };
  int64_t LastDay = 0, Days = 0;   // number of days with a login
  int64_t BonusShown = 0;          // last day whose bonus was sent to the client
  int64_t BonusSeen = 0;           // last day whose panel the player has closed
  OrderedMap<int32_t> BonusDays;   // number of days for which each login bonus has been given, by type
  OrderedMap<int64_t> BonusSince;  // day on which each login bonus with an end began, by type
  OrderedMap<int64_t> Gifts;       // received gifts, with their time
  std::vector<int64_t> Presents;   // when each further gift was ordered, see POST /world
  std::vector<Parcel> Parcels;
  std::vector<std::string> News, Seen;  // read announcements, and badges that the player has seen
  std::vector<std::string> Promotions;  // promotions that the player takes part in
  int64_t NewsListed = 0;               // when the player last opened the list of announcements
  std::vector<std::string> NewThings;   // types of things received since the player last looked at them

  int64_t HelpHalfDay = 0;  // half day to which the two counts below belong
  int32_t Helps = 0;
  OrderedMap<int32_t> HelpsIn;  // number of plants that the player has helped, by garden
  bool HasHelped = false;

  static constexpr int32_t FULL_GAUGE = 20;
  int32_t Apples = 0;  // number of apples in the gauge of the harvest boost
  int64_t BoostFrom = 0, BoostEnd = 0;
  bool IsLongBoost = false;       // whether an event has prolonged the boost
  OrderedMap<int32_t> Harvested;  // numbers of everything that was ever harvested or caught, by code
  int32_t TitlesSeen = 0;         // number of unlocked titles when the player last looked at them
  int32_t FramesSeen = 0;         // number of owned frames when the player last looked at them

  static std::string ParcelCode(size_t index) { return "parcel_" + std::to_string(index); }
  /// Whether a parcel that the player has not opened yet contains the item.
  bool IsInParcel(std::string_view code) const {
    for (size_t i = 0; i < Parcels.size(); ++i) {
      if (Parcels[i].Gives.Has(code) && !Gifts.Has(ParcelCode(i))) return true;
    }
    return false;
  }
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
