#include "game/features/main/StaminaCounter.h"

#include "game/core/services/LocalPreferences.h"
#include "game/core/services/VeskClock.h"
#include "game/features/main/MainPresenter.h"
#include "game/framework/GardenSight.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/protocol/commands/PlayerStatus.h"
#include "game/protocol/commands/Shop.h"

namespace Halvo {
namespace {

constexpr double CHECK_SECONDS = 2.2, LEVEL_UP_SECONDS = 2;
constexpr std::string_view TIME_SAND = "material_timesand_normal";

bool IsSame(const std::shared_ptr<UnlimitedStaminaData>& a, const std::shared_ptr<UnlimitedStaminaData>& b) {
  if (!a || !b) return !a && !b;
  return a->IsActive == b->IsActive && a->Expire == b->Expire;
}

}  // namespace

void StaminaCounter::SetUserStaminaDataAndCheckTimer(std::shared_ptr<StaminaData> stamina) {
  int64_t left = 0, all = 0;  // seconds
  bool ticks = stamina->IsActiveUnlimitedStamina();
  if (stamina->Value < stamina->Max) {
    const int64_t interval = stamina->StaminaInterval;
    const int64_t remaining = stamina->Time + interval - Time::ToMilliseconds(VeskClock::UtcNow());
    ticks = remaining > 0;
    if (ticks) left = (remaining + 999) / 1000;
    else RequestStaminaCheck();
    all = left + interval * (stamina->Max - stamina->Value - 1) / 1000;
  }
  constexpr int64_t MAX = INT32_MAX;
  stamina->RecoveryTimeSec = int32_t(std::min(left, MAX));
  stamina->AllRecoveryTimeSec = int32_t(std::min(all, MAX));
  if (ticks) _timer = After(_root, 1, [this] { SetUserStaminaDataAndCheckTimer(_root.Model.UserStamina); });
  else _timer.Cancel();
  _root.Model.SetUserStaminaData(std::move(stamina));
}

void StaminaCounter::RequestStaminaCheck() {
  const double now = World::Now(Clock::Real), due = _lastCheck ? *_lastCheck + CHECK_SECONDS : now;
  const auto check = [this] {
    _lastCheck = World::Now(Clock::Real);
    _root.ExecuteCommand(Request(UserStaminaCheckCommand(), [] {}));
  };
  if (now < due) _check = After(_root, due - now, check, Clock::Real);
  else check();
}

void StaminaCounter::UpdateStamina(const DataList<UserStaminaUpdateData>& updates) {
  UserStatusData& status = *_root.Model.UserStatus;
  bool isChanged = false;
  for (auto& update : updates) {
    const auto now = update->ConvertStaminaData();
    const auto before = status.Stamina;
    if (!before) {
      status.Stamina = now;
      isChanged = true;
      continue;
    }
    if (now->Value == before->Value) {
      if (!IsSame(before->UnlimitedStamina, now->UnlimitedStamina)) before->UnlimitedStamina = now->UnlimitedStamina;
      before->Min = now->Min;
      before->Max = now->Max;
      before->Time = now->Time;
      before->StaminaInterval = now->StaminaInterval;
      continue;
    }
    const bool isDrop = update->Type == "level" || update->Type == "useItem";
    if (isDrop && !now->IsActiveUnlimitedStamina()) DelayDisplay(now->Value - before->Value);
    status.Stamina = now;
    isChanged = true;
  }
  if (!status.Stamina) return;
  SetUserStaminaDataAndCheckTimer(status.Stamina);
  if (isChanged) AnalyticsManager::Instance().SetUserProfile("ユーザー情報_スタミナ数", status.Stamina->Value);
}

/// Displays these points only when they have flown to the gauge: after the level-up window was closed, or the player
/// has eaten. If that doesn't happen within 15 seconds, they are shown anyway.
void StaminaCounter::DelayDisplay(int32_t points) {
  constexpr double MAX_LENGTH = 15;
  if (points < 1) return;
  if (!_refill) {
    _refill = std::make_shared<DropData>();
    _refill->Type = "stamina";
    _root.Model.Pending.Add({_refill});
  }
  _refill->Value += points;
  _refillEnds = After(_root, MAX_LENGTH, [this] {
    _refill = nullptr;
    _root.Model.SetUserStaminaData(_root.Model.UserStamina);
  });
}

void StaminaCounter::UpdateLevel(const DataList<UserLevelupData>& levels) {
  const std::string self = _root.GetSelfCode();
  const auto own = std::ranges::find(levels.rbegin(), levels.rend(), self, [](auto& level) { return level->Code; });
  if (own == levels.rend() || (*own)->Type != "garden") return;
  const auto level = *own;
  if (const auto& garden = _root.Model.UserStatus->Garden) {
    garden->Level = level->Level;
    if (level->Point) {
      garden->Min = level->Point->Min;
      garden->Max = level->Point->Max;
    }
  }
  _root.PipeWakeIfNotRunning(ProjectScene::Quest(), "OnUpdateLevelUp");
  _levelUp = Start(_root, ShowLevelUp(level));
}

Task<> StaminaCounter::ShowLevelUp(std::shared_ptr<UserLevelupData> level) {
  const auto isSeen = [this] { return GardenSight::IsSeen(_root); };
  co_await Until(isSeen);
  _root.PipeWakeIfNotRunning(ProjectScene::CommonUI(), "PrepareShowLevelUp");
  co_await Seconds(LEVEL_UP_SECONDS);
  _root.Model.SetUserStatusData(_root.Model.UserStatus);
  _root.PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowLevelUp", level);
}

void StaminaCounter::AddToStatus(const DataList<DropData>& drops) {
  UserStatusData& status = *_root.Model.UserStatus;
  for (auto& drop : drops) {
    if (!drop || std::exchange(drop->IsAdded, true)) continue;
    if (drop->Type == "garden" && status.Garden) status.Garden->Exp += drop->Value;
    else if (drop->Type == "coin") status.Coin += drop->Value;
    else if (drop->Type == "tesselCoin") status.TesselCoin->Balance += drop->Value;
    else if (drop->Type == "item" && drop->Code == TIME_SAND) status.TimeSand += drop->Value;
  }
}

void StaminaCounter::AddEarnings(const ResponseData& reply) {
  DataList<DropData> drops;
  const auto add = [&](const DataList<DropData>& some) { drops.insert(drops.end(), some.begin(), some.end()); };
  if (const auto* const earnings = dynamic_cast<const WithDrops*>(&reply)) add(earnings->Drops);
  if (reply.Lists) {
    for (auto& quest : reply.Lists->QuestComplete) add(quest->Drops);
    for (auto& chance : reply.Lists->PresentchanceComplete) add(chance->Drops);
  }
  if (drops.empty()) return;
  AddToStatus(drops);
  _root.Model.Pending.Add(drops);
  // One frame later all drops that will fly are registered, so the counters then show the amounts of all others.
  _publishing = AfterFrames(_root, 1, [this] { _root.Model.SetUserStatusData(_root.Model.UserStatus); });
}

void StaminaCounter::OnEndDropItem(const DataList<DropData>& drops) {
  const auto status = _root.Model.UserStatus;
  AddToStatus(drops);
  _root.Model.Pending.Remove(drops);
  if (std::ranges::any_of(drops, [](auto& drop) { return drop && drop->Type == "stamina"; })) _refill = nullptr;
  _root.Model.SetUserStatusData(status);
  if (status->Stamina) SetUserStaminaDataAndCheckTimer(status->Stamina);
}

void StaminaCounter::OnBuy(std::shared_ptr<ShopItemData> bought) {
  const auto status = _root.Model.UserStatus;
  if (bought->Coin) status->Coin = *bought->Coin;
  if (bought->TesselCoin) status->TesselCoin->Balance = *bought->TesselCoin;
  const auto& item = bought->Item;
  if (item && item->Code == TIME_SAND) {
    const bool isTotal = item->Type == "timesand";
    status->TimeSand = item->Quantity + (isTotal ? 0 : status->TimeSand);
  }
  _root.Model.SetUserStatusData(status);
}

void StaminaCounter::RecoveryStaminaWithDrop(int healValue, int waitMs) {
  if (healValue < 1) return;
  const auto drop = std::make_shared<DropData>();
  drop->Type = "stamina";
  drop->Value = healValue;
  drop->Divide = 1;
  const std::vector drops{drop};
  const auto from = _root.ReciprocateScene({ProjectScene::Area(), "SelfAvatarUIPosition"});
  if (from.IsNull()) return OnEndDropItem(drops);  // without an avatar the points can't fly
  const Vec3 place = from.As<Vec3>();
  _root.Pipe(ProjectScene::Area(), "WaitingMotionLockScreen", 3.0);
  _root.Pipe(ProjectScene::GlobalUI(), "ShowDropItem", drops, int(place.x), int(place.y), waitMs, false);
}

void StaminaCounter::RequestUserInformationGet() {
  _root.ExecuteCommand(
      Request(UserInformationGetCommand(), {_root, [this](auto& reply) { OnUserInformationGet(*reply); }}));
}

void StaminaCounter::OnUserInformationGet(const UserInformationGetData& reply) {
  const auto status = _root.Model.UserStatus;
  if (reply.Coin) status->Coin = reply.Coin->Balance;
  if (reply.TesselCoin) status->TesselCoin = reply.TesselCoin;
  for (auto& item : reply.Item) {
    if (item->Code == TIME_SAND) status->TimeSand = item->Quantity;
  }
  _root.Model.SetUserStatusData(status);

  auto& profile = AnalyticsManager::Instance();
  const auto& gems = *status->TesselCoin;
  profile.SetUserProfile("ユーザー情報_保有ジェム数", gems.Balance);
  profile.SetUserProfile("ユーザー情報_保有ジェム数_有償分", gems.Breakdown ? gems.Breakdown->PaidBalance : 0);
  profile.SetUserProfile("ユーザー情報_保有zoru数", status->Coin);
  profile.SetUserProfile("ユーザー情報_保有ガチャルーン数", reply.Lune ? reply.Lune->Balance : 0);
  profile.SetUserProfile("チュートリアル_完了フラグ", int32_t(LocalPreferences::IsEndTutorial.Get()));
  profile.SetUserProfile("効果測定フラグ", int32_t(reply.IsOddUser));
  profile.SetUserProfile("日数_最後にプレイした日", VeskClock::UtcNow());
  profile.SetUserProfile("日数_ゲーム開始日", VeskClock::At(reply.CreateTime));
  profile.SetUserProfile("課金_課金経験の有無", int32_t(gems.IsShopHistory));
}

void StaminaCounter::UpdateStaminaRecoveryNotification() {
  LocalNotificationManager::CancelStaminaRecovery();
  const StaminaData& stamina = *_root.Model.UserStamina;
  if (stamina.Value >= stamina.Max) return;
  LocalNotificationManager::SetStaminaRecovery(VeskClock::UtcNow() + std::chrono::seconds(stamina.AllRecoveryTimeSec));
}

}  // namespace Halvo
