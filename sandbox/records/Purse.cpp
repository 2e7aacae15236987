#include "sandbox/records/Purse.h"

#include "sandbox/Clock.h"
#include "sandbox/Refused.h"

namespace Sandbox {

int32_t Purse::Level() const {
  int32_t level = 1;
  while (ExpFor(level + 1) <= Exp) ++level;
  return level;
}

void Purse::PayCoin(int64_t amount) {
  if (amount > Coin) throw Refused("point.noCoin");
  Coin -= int32_t(amount);
}

void Purse::PayGems(int64_t amount) {
  if (amount > GemBalance()) throw Refused("purchase.insufficientAsCoin");
  for (int32_t* const balance : {&Gems.AdditionalBalance, &Gems.EarnedBalance, &Gems.PaidBalance}) {
    const auto part = int32_t(std::min<int64_t>(amount, *balance));
    *balance -= part;
    amount -= part;
  }
}

int32_t Purse::RuneBalance(int64_t now) const {
  int32_t balance = 0;
  for (const RuneLot& lot : RuneLots) AddClamped(balance, lot.End > now ? lot.Count : 0);
  return balance;
}

void Purse::PayRunes(int64_t amount, int64_t now) {
  if (amount > RuneBalance(now)) throw Refused("point.noLune");
  std::erase_if(RuneLots, [&](const RuneLot& lot) { return lot.End <= now; });
  for (RuneLot& lot : RuneLots) {
    const auto part = int32_t(std::min<int64_t>(amount, lot.Count));
    lot.Count -= part;
    amount -= part;
  }
  std::erase_if(RuneLots, [](const RuneLot& lot) { return lot.Count == 0; });
}

int64_t Purse::EndOfMonth(int64_t now, int32_t later) {
  using namespace std::chrono;
  constexpr int64_t JAPAN = 9 * HOUR;
  const year_month_day today(sys_days(floor<days>(milliseconds(now + JAPAN))));
  const sys_days next = (today.year() / today.month() + std::chrono::months(later + 1)) / day(1);
  return duration_cast<milliseconds>(next.time_since_epoch()).count() - JAPAN;
}

void Purse::AddRunes(int32_t count, int64_t now, int32_t months) {
  const int64_t end = EndOfMonth(now, months);
  const auto lot = std::ranges::lower_bound(RuneLots, end, {}, &RuneLot::End);
  if (lot != RuneLots.end() && lot->End == end) AddClamped(lot->Count, count);
  else RuneLots.insert(lot, {count, end});
}

StaminaValueData Purse::StaminaAt(int64_t now, int32_t interval) const {
  StaminaValueData stamina;
  stamina.Max = MaxStamina();
  const int64_t missing = std::max(0, stamina.Max - Stamina);
  const int64_t grown = std::clamp<int64_t>((now - StaminaTime) / interval, 0, missing);
  stamina.Value = Stamina + int32_t(grown);
  stamina.Time = stamina.Value < stamina.Max ? StaminaTime + grown * interval : now;
  return stamina;
}

void Purse::AddStamina(int32_t points, int64_t now, int32_t interval) {
  const StaminaValueData stamina = StaminaAt(now, interval);
  Stamina = std::min(stamina.Value + points, std::max(stamina.Value, stamina.Max));
  StaminaTime = stamina.Time;
}

void Purse::SpendStamina(int32_t points, int64_t now, int32_t interval) {
  if (HasUnlimitedStamina(now)) return;
  const StaminaValueData stamina = StaminaAt(now, interval);
  if (stamina.Value < points) throw Refused("point.noStamina");
  Stamina = stamina.Value - points;
  StaminaTime = stamina.Time;
}

std::shared_ptr<UnlimitedStaminaData> Purse::UnlimitedStamina(int64_t now) const {
  if (!HasUnlimitedStamina(now)) return nullptr;
  auto tireless = std::make_shared<UnlimitedStaminaData>();
  tireless->Type = "item";
  tireless->IsActive = true;
  tireless->Start = double(TirelessFrom);
  tireless->Expire = double(TirelessUntil);
  return tireless;
}

std::shared_ptr<UserStatusData> Purse::Status(bool isTutorial, int64_t now, int32_t interval) const {
  auto status = std::make_shared<UserStatusData>();
  status->Garden = std::make_shared<LevelData>();
  status->Garden->Level = Level();
  status->Garden->Min = ExpFor(Level());
  status->Garden->Max = ExpFor(Level() + 1);
  status->Garden->Exp = Exp;
  const StaminaValueData stamina = StaminaAt(now, interval);
  status->Stamina = std::make_shared<StaminaData>();
  status->Stamina->Min = stamina.Min;
  status->Stamina->Max = stamina.Max;
  status->Stamina->Value = stamina.Value;
  status->Stamina->Time = stamina.Time;
  status->Stamina->StaminaInterval = interval;
  status->Stamina->UnlimitedStamina = UnlimitedStamina(now);
  status->Coin = Coin;
  status->IsTutorial = isTutorial;
  return status;
}

}  // namespace Sandbox

COMPILE_JSON(Sandbox::Purse)
