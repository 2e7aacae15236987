#pragma once
#include "engine/base/Time.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Tells a player whose game sleeps that all plants are ripe, or stamina is full again. Not at night, unless the player
/// allows that.
class LocalNotificationManager {
 public:
  static constexpr int PlantsGrewupRequestCode = 1000, StaminaRecoveryRequestCode = 1001;

  /// Until then all else does nothing.
  static void Init();
  static void SetPlantsGrewup(DateTime at);
  static void SetStaminaRecovery(DateTime at);
  static void CancelPlantsGrewup() { Cancel(PlantsGrewupRequestCode); }
  static void CancelStaminaRecovery() { Cancel(StaminaRecoveryRequestCode); }
  /// From midnight to seven it waits until seven, by the device's clock.
  static DateTime CheckMidnight(DateTime at, bool isNightAllowed);

 private:
  static void Cancel(int code);
  static inline bool _init = false;
};

}  // namespace Halvo
