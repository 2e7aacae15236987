#pragma once
#include "sandbox/records/Purchases.h"

namespace Sandbox {

/// A player's draws, and the items of the last one until the player has chosen.
struct GachaState : PurchaseCounts {
  static constexpr std::string_view KIND = "draws";

  struct Choice {
    std::string Gacha;
    std::vector<std::string> Codes;
    int32_t Played = 0;  // number of draws, including this one
    bool UsedRune = false;

    void Describe(auto& field) { FIELDS(field, Gacha, Codes, Played, UsedRune); }
  };
  std::optional<Choice> Open;
  OrderedMap<int64_t> Offers;  // ends of the gachas that are open for this player only, by gacha

  void Describe(auto& field) {
    PurchaseCounts::Describe(field);
    FIELDS(field, Open, Offers);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::GachaState)
