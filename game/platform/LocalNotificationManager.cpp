#include "game/platform/LocalNotificationManager.h"

#include "engine/device/Device.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Logger.h"
#include "game/core/services/UserSettings.h"
#include "game/protocol/commands/UserSetting.h"

namespace Halvo {
namespace {

constexpr int CHANNELS_SINCE = 26;  // API level; with channels, the channel's name is the title

struct NotificationText {
  int Code;
  const char *Name, *Channel, *Title, *Body;
};
constexpr NotificationText PLANTS{LocalNotificationManager::PlantsGrewupRequestCode, "PlantsGrewup",
                                  "plant_grewup_channel", "植物全成長", "植物がすべて育ちました"};
constexpr NotificationText STAMINA{LocalNotificationManager::StaminaRecoveryRequestCode, "StaminaRecovery",
                                   "stamina_recovery_channel", "スタミナ全回復", "スタミナが全回復しました"};

void Schedule(const NotificationText& text, DateTime at) {
  const bool hasChannels = Device::Current().GetSystemInfo().ApiLevel >= CHANNELS_SINCE;
  try {
    Device::Current().Schedule({.Code = text.Code,
                                .At = at,
                                .Title = hasChannels ? text.Title : "トブヴェスク",
                                .Body = text.Body,
                                .Channel = hasChannels ? text.Channel : "",
                                .Icon = "icon_notification"});
  } catch (const std::exception& e) {
    Log::Error("Failed Set", text.Name, "Notification : ", e.what());
  }
}

}  // namespace

void LocalNotificationManager::Init() {
  _init = true;
  CancelPlantsGrewup();
  CancelStaminaRecovery();
}

DateTime LocalNotificationManager::CheckMidnight(DateTime at, bool isNightAllowed) {
  using namespace std::chrono;
  constexpr hours MORNING(7);
  const LocalDateTime here = Time::ToLocal(at);
  const auto sinceMidnight = here.time_since_epoch() - floor<days>(here.time_since_epoch());
  return isNightAllowed || sinceMidnight >= MORNING ? at : at + (MORNING - sinceMidnight);
}

void LocalNotificationManager::SetPlantsGrewup(DateTime at) {
  const auto setting = UserSettings::NotificationSetting;
  if (!_init || !setting || !setting->PlantGrowth) return;
  Schedule(PLANTS, CheckMidnight(at, LocalPreferences::EnableLocalNotificationPlantGrowthNight.Get()));
}

void LocalNotificationManager::SetStaminaRecovery(DateTime at) {
  const auto setting = UserSettings::NotificationSetting;
  if (!_init || !setting || !setting->Stamina) return;
  Schedule(STAMINA, CheckMidnight(at, LocalPreferences::EnableLocalNotificationStaminaNight.Get()));
}

void LocalNotificationManager::Cancel(int code) {
  if (!_init) return;
  try {
    Device::Current().Cancel({code});
  } catch (const std::exception& e) {
    Log::Error("Failed Cancel", (code == PLANTS.Code ? PLANTS : STAMINA).Name, "Notification : ", e.what());
  }
}

}  // namespace Halvo
