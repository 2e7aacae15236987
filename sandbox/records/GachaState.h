#pragma once
#include "sandbox/records/Purchases.h"

namespace Sandbox {

/// What a player has drawn from gachas, and the last draw while nothing is chosen from it.
struct GachaState : PurchaseCounts {
  static constexpr std::string_view KIND = "draws";

  struct Choice {
    std::string Gacha;
    std::vector<std::string> Codes;
    int32_t Played = 0;  // with this draw
    bool UsedRune = false;

    void Describe(auto& field) { FIELDS(field, Gacha, Codes, Played, UsedRune); }
  };
  std::optional<Choice> Open;
  OrderedMap<int64_t> Offers;  // gachas that are there for this player alone, and how long

  void Describe(auto& field) {
    PurchaseCounts::Describe(field);
    FIELDS(field, Open, Offers);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::GachaState)
