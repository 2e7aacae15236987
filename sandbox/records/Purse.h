#pragma once
#include "game/protocol/records/PlayerStatusData.h"
#include "sandbox/Clock.h"
#include "sandbox/Count.h"

namespace Sandbox {

using namespace Halvo;

/// Money, experience and stamina of a player.
struct Purse {
  static constexpr std::string_view KIND = "purse";
  int32_t Coin = 0;
  TesselCoinBreakdownData Gems;
  struct RuneLot {
    int32_t Count = 0;
    int64_t End = 0;  // when these runes expire

    void Describe(auto& field) { FIELDS(field, Count, End); }
  };
  std::vector<RuneLot> RuneLots;  // runes, sorted by the time when they expire
  int32_t RuneParts = 0;
  int32_t Exp = 0;
  int32_t Stamina = 30;  // stamina at the time StaminaTime
  int64_t StaminaTime = 0;
  int64_t TirelessFrom = 0, TirelessUntil = 0;

  void Describe(auto& field) {
    FIELDS(field, Coin, Gems, RuneLots, RuneParts, Exp, Stamina, StaminaTime, TirelessFrom, TirelessUntil);
  }

  bool SetBack(int64_t now) {
    const bool isTireless = Sandbox::ShiftToNow(TirelessFrom, now, {&TirelessUntil});
    return Sandbox::ShiftToNow(StaminaTime, now) || isTireless;
  }

  static constexpr int32_t MAX_EXP = 2'000'000'000;  // low enough that the next level's experience fits into the type
  /// Returns the experience with which a level begins.
  static constexpr int32_t ExpFor(int32_t level) { return 50 * level * (level - 1); }
  int32_t Level() const;
  static constexpr int32_t MaxStamina(int32_t level) { return 29 + level; }
  int32_t MaxStamina() const { return MaxStamina(Level()); }
  int32_t GemBalance() const {
    int32_t balance = Gems.PaidBalance;
    for (const int32_t more : {Gems.EarnedBalance, Gems.AdditionalBalance}) AddClamped(balance, more);
    return balance;
  }
  /// Pay with money or gems, or refuse the command if there isn't enough. Gems that were bought for money are spent
  /// last.
  void PayCoin(int64_t amount);
  void PayGems(int64_t amount);
  void PayRunes(int64_t amount, int64_t now);

  /// Runes expire at the end of the second month after the one in which they were received.
  static constexpr int32_t RUNE_MONTHS = 2;
  void AddRunes(int32_t count, int64_t now, int32_t months = RUNE_MONTHS);
  int32_t RuneBalance(int64_t now) const;
  /// Returns the balance as clients show it: how many expire at the end of this month, the next one and so on, with
  /// entries for 0, too.
  template <class T> std::shared_ptr<T> ShowRunes(int64_t now) const {
    auto runes = std::make_shared<T>();
    runes->Balance = RuneBalance(now);
    for (int32_t months = 0; months <= RUNE_MONTHS; ++months) {
      const int64_t end = EndOfMonth(now, months);
      auto& detail = runes->Details.emplace_back();
      detail = std::make_shared<std::remove_reference_t<decltype(*detail)>>();
      detail->Deadline = double(end - 1);  // last millisecond of the month
      for (const RuneLot& lot : RuneLots) {
        if (lot.End == end) detail->Value = lot.Count;
      }
    }
    return runes;
  }

  /// Returns the stamina, which grows by a point in each interval.
  StaminaValueData StaminaAt(int64_t now, int32_t interval) const;
  bool HasUnlimitedStamina(int64_t now) const { return now < TirelessUntil; }
  /// Adds stamina, up to the maximum.
  void AddStamina(int32_t points, int64_t now, int32_t interval);
  /// Takes away stamina, or refuses the command if there isn't enough.
  void SpendStamina(int32_t points, int64_t now, int32_t interval);
  std::shared_ptr<UnlimitedStaminaData> UnlimitedStamina(int64_t now) const;
  std::shared_ptr<UserStatusData> Status(bool isTutorial, int64_t now, int32_t interval) const;

 private:
  /// Returns when a month ends in Japan: that of `now`, or the one `later` months after it.
  static int64_t EndOfMonth(int64_t now, int32_t later);
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Purse)
