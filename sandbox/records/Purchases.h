#pragma once
#include "game/core/records/ResponseData.h"
#include "sandbox/Clock.h"

namespace Sandbox {

using namespace Halvo;

/// Number of sold pieces by offer.
struct PurchaseCounts {
  static constexpr std::string_view KIND = "sold", EVERYBODY = "all";  // key of the record that counts for all players

  struct Count {
    int32_t Pieces = 0;
    int64_t Period = 0;  // period in which the pieces were sold

    void Describe(auto& field) { FIELDS(field, Pieces, Period); }
  };
  OrderedMap<Count> Counts;

  void Describe(auto& field) { FIELDS(field, Counts); }
  int32_t In(int64_t period, std::string_view offer) const {
    const Count* const count = Counts.Find(offer);
    return count && count->Period == period ? count->Pieces : 0;
  }
  void Add(int64_t period, std::string_view offer, int32_t pieces) {
    Count& count = Counts[offer];
    count = {(count.Period == period ? count.Pieces : 0) + pieces, period};
  }
};

/// Purchases and payments of a player.
struct Purchases : PurchaseCounts {
  static constexpr std::string_view KIND = "purchases";
  static constexpr size_t REMEMBERED = 100;

  struct Payment {
    std::string Kind, Code, Name;
    int32_t Gems = 0, Pieces = 0;  // price and number of pieces
    int64_t Time = 0;

    void Describe(auto& field) { FIELDS(field, Kind, Code, Name, Gems, Pieces, Time); }
  };
  std::vector<Payment> Payments;  // latest payments in gems
  // Sale and visit of the wagon that each player gets once. An end of 0 means that they are still to come.
  int64_t SaleStart = 0, SaleEnd = 0, WagonStart = 0, WagonEnd = 0;
  int32_t VisitSentAway = 0;  // last visit of the wagon to all players that this player has ended early

  bool SetBack(int64_t now) {
    const bool isSale = Sandbox::ShiftToNow(SaleStart, now, {&SaleEnd});
    return Sandbox::ShiftToNow(WagonStart, now, {&WagonEnd}) || isSale;
  }
  void Describe(auto& field) {
    PurchaseCounts::Describe(field);
    FIELDS(field, Payments, SaleStart, SaleEnd, WagonStart, WagonEnd, VisitSentAway);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::PurchaseCounts)
COMPILED_JSON(Sandbox::Purchases)
