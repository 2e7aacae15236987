#pragma once
#include "engine/base/Time.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Schedules notifications for when all plants are ripe or stamina is full. Avoids the night unless the player allows
/// it.
class LocalNotificationManager {
 public:
  static constexpr int PlantsGrewupRequestCode = 1000, StaminaRecoveryRequestCode = 1001;

  /// The other functions do nothing before this call.
  static void Init();
  static void SetPlantsGrewup(DateTime at);
  static void SetStaminaRecovery(DateTime at);
  static void CancelPlantsGrewup() { Cancel(PlantsGrewupRequestCode); }
  static void CancelStaminaRecovery() { Cancel(StaminaRecoveryRequestCode); }
  /// Moves a time between midnight and 7:00 to 7:00, in the device's time zone.
  static DateTime CheckMidnight(DateTime at, bool isNightAllowed);

 private:
  static void Cancel(int code);
  static inline bool _init = false;
};

}  // namespace Halvo
