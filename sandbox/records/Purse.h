#pragma once
#include "game/protocol/records/PlayerStatusData.h"
#include "sandbox/Clock.h"
#include "sandbox/Count.h"

namespace Sandbox {

using namespace Halvo;

/// What a player has to spend and has reached: money, level and stamina.
struct Purse {
  static constexpr std::string_view KIND = "purse";
  int32_t Coin = 0;
  TesselCoinBreakdownData Gems;
  struct RuneLot {
    int32_t Count = 0;
    int64_t End = 0;  // when they expire

    void Describe(auto& field) { FIELDS(field, Count, End); }
  };
  std::vector<RuneLot> RuneLots;  // by their end
  int32_t RuneParts = 0;
  int32_t Exp = 0;
  int32_t Stamina = 30;  // as it was at that time
  int64_t StaminaTime = 0;
  int64_t TirelessFrom = 0, TirelessUntil = 0;

  void Describe(auto& field) {
    FIELDS(field, Coin, Gems, RuneLots, RuneParts, Exp, Stamina, StaminaTime, TirelessFrom, TirelessUntil);
  }

  bool SetBack(int64_t now) {
    const bool isTireless = Sandbox::ShiftToNow(TirelessFrom, now, {&TirelessUntil});
    return Sandbox::ShiftToNow(StaminaTime, now) || isTireless;
  }

  static constexpr int32_t MAX_EXP = 2'000'000'000;  // where the next level can still be told
  /// Where a level begins.
  static constexpr int32_t ExpFor(int32_t level) { return 50 * level * (level - 1); }
  int32_t Level() const;
  static constexpr int32_t MaxStamina(int32_t level) { return 29 + level; }
  int32_t MostStamina() const { return MaxStamina(Level()); }
  int32_t GemBalance() const {
    int32_t balance = Gems.PaidBalance;
    for (const int32_t more : {Gems.EarnedBalance, Gems.AdditionalBalance}) AddClamped(balance, more);
    return balance;
  }
  /// Refuses what it does not hold. Bought gems go last.
  void PayCoin(int64_t amount);
  void PayGems(int64_t amount);
  void PayRunes(int64_t amount, int64_t now);

  /// Runes are good until the second month after the one in which they came is over.
  static constexpr int32_t RUNE_MONTHS = 2;
  void AddRunes(int32_t count, int64_t now, int32_t months = RUNE_MONTHS);
  int32_t RuneBalance(int64_t now) const;
  /// What clients show of them: what ends this month, the next one, and so on, also where that is nothing.
  template <class T> std::shared_ptr<T> ShowRunes(int64_t now) const {
    auto runes = std::make_shared<T>();
    runes->Balance = RuneBalance(now);
    for (int32_t months = 0; months <= RUNE_MONTHS; ++months) {
      const int64_t end = EndOfMonth(now, months);
      auto& detail = runes->Details.emplace_back();
      detail = std::make_shared<std::remove_reference_t<decltype(*detail)>>();
      detail->Deadline = double(end - 1);  // still in that month
      for (const RuneLot& lot : RuneLots) {
        if (lot.End == end) detail->Value = lot.Count;
      }
    }
    return runes;
  }

  /// Stamina with the points that have grown by now, one in each interval.
  StaminaValueData StaminaAt(int64_t now, int32_t interval) const;
  bool HasUnlimitedStamina(int64_t now) const { return now < TirelessUntil; }
  /// Not beyond the most.
  void AddStamina(int32_t points, int64_t now, int32_t interval);
  /// Refuses the tired.
  void SpendStamina(int32_t points, int64_t now, int32_t interval);
  std::shared_ptr<UnlimitedStaminaData> UnlimitedStamina(int64_t now) const;
  std::shared_ptr<UserStatusData> Status(bool isTutorial, int64_t now, int32_t interval) const;

 private:
  /// Of the month in Japan, or of one so many months later: when the next one begins.
  static int64_t EndOfMonth(int64_t now, int32_t later);
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Purse)
