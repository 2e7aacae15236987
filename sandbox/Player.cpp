#include "sandbox/Player.h"

namespace Sandbox {

int64_t Now() { return Time::ToMilliseconds(Time::UtcNow()); }

Player::Player() {
  Stamina.Max = Stamina.Value = 30;
  Setting.FriendRequest = Setting.Favorite = Setting.Recommend = true;
}

StaminaValueData Player::StaminaNow() const {
  StaminaValueData now = Stamina;
  const int64_t grown = std::clamp<int64_t>((Now() - now.Time) / STAMINA_INTERVAL, 0, std::max(0, now.Max - now.Value));
  now.Value += int32_t(grown);
  now.Time = now.Value < now.Max ? now.Time + grown * STAMINA_INTERVAL : Now();
  return now;
}

}  // namespace Sandbox
