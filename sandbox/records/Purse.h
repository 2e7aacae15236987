#pragma once
#include "game/protocol/records/PlayerStatusData.h"

namespace Sandbox {

using namespace Halvo;

/// What a player has to spend and has reached: money, level and stamina.
struct Purse {
  static constexpr std::string_view KIND = "purse";
  int32_t Coin = 0;
  TesselCoinBreakdownData Gems;
  int32_t Runes = 0, RuneParts = 0;
  int32_t Exp = 0;
  int32_t Stamina = 30;  // as it was at that time
  int64_t StaminaTime = 0;
  int64_t TirelessFrom = 0, TirelessUntil = 0;

  void Describe(auto& field) {
    FIELDS(field, Coin, Gems, Runes, RuneParts, Exp, Stamina, StaminaTime, TirelessFrom, TirelessUntil);
  }

  /// Where a level begins.
  static constexpr int32_t ExpFor(int32_t level) { return 50 * level * (level - 1); }
  int32_t Level() const;
  int32_t MostStamina() const { return 29 + Level(); }
  int32_t GemBalance() const { return Gems.PaidBalance + Gems.EarnedBalance + Gems.AdditionalBalance; }
  /// Refuses what it does not hold. Bought gems go last.
  void PayCoin(int64_t amount);
  void PayGems(int32_t amount);

  /// Stamina with the points that have grown by now, one in each interval.
  StaminaValueData StaminaAt(int64_t now, int32_t interval) const;
  bool IsTireless(int64_t now) const { return now < TirelessUntil; }
  /// Not beyond the most.
  void Refresh(int32_t points, int64_t now, int32_t interval);
  /// Refuses the tired.
  void Tire(int32_t points, int64_t now, int32_t interval);
  std::shared_ptr<UnlimitedStaminaData> Tireless(int64_t now) const;
  std::shared_ptr<UserStatusData> Status(bool isTutorial, int64_t now, int32_t interval) const;
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Purse)
