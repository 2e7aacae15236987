#pragma once
#include "game/core/records/ResponseData.h"
#include "sandbox/Clock.h"

namespace Sandbox {

using namespace Halvo;

/// Fish that a player sees in the water, and the catches so far.
struct FishingState {
  static constexpr std::string_view KIND = "angler";

  /// A fish in the water that can be caught. Clients call these entries signs, too.
  struct Sign {
    std::string Hash, Code;
    double Size = 0;
    bool HasBitten = false;  // whether the fish has bitten and used up a bait

    void Describe(auto& field) { FIELDS(field, Hash, Code, Size, HasBitten); }
  };
  struct Catches {
    int32_t Count = 0;
    double Largest = 0;

    void Describe(auto& field) { FIELDS(field, Count, Largest); }
  };
  std::string Spot;  // spot where the fish of `Signs` swim
  std::vector<Sign> Signs;
  std::string ChumSpot;
  int64_t ChumFrom = 0, ChumEnd = 0;
  bool HasCalled = false;  // whether the player has used a conch shell here
  int64_t Day = 0;
  int32_t Today = 0, Ever = 0;  // numbers of catches
  OrderedMap<Catches> Book;     // catches by fish

  void Describe(auto& field) {
    FIELDS(field, Spot, Signs, ChumSpot, ChumFrom, ChumEnd, HasCalled, Day, Today, Ever, Book);
  }
  bool SetBack(int64_t now) { return Sandbox::ShiftToNow(ChumFrom, now, {&ChumEnd}); }
  bool IsChummed(std::string_view spot, int64_t now) const { return spot == ChumSpot && now < ChumEnd; }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::FishingState)
