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

std::shared_ptr<UserStatusData> Player::Status() const {
  const auto begin = [](int32_t level) { return 50 * level * (level - 1); };
  auto status = std::make_shared<UserStatusData>();
  status->Garden = std::make_shared<LevelData>();
  status->Garden->Level = Level;
  status->Garden->Min = begin(Level);
  status->Garden->Max = begin(Level + 1);
  status->Garden->Exp = Exp;
  const StaminaValueData stamina = StaminaNow();
  status->Stamina = std::make_shared<StaminaData>();
  status->Stamina->Min = stamina.Min;
  status->Stamina->Max = stamina.Max;
  status->Stamina->Value = stamina.Value;
  status->Stamina->Time = stamina.Time;
  status->Stamina->StaminaInterval = STAMINA_INTERVAL;
  status->Coin = Coin;
  status->IsTutorial = IsTutorial;
  return status;
}

Garden Garden::Of(const Player& owner) {
  constexpr int32_t SIDE = 28;
  Garden garden;
  garden.AreaId = "land-" + owner.Code;
  garden.Name = owner.Name;
  garden.UserCode = owner.Code;
  garden.Size = std::make_shared<AreaSizeData>();
  garden.Size->Width = garden.Size->Depth = SIDE;
  garden.Position = std::make_shared<AreaPortalData>();
  garden.Position->X = garden.Position->Y = SIDE / 2;
  const auto scenery = [](auto& field, const char* code) {
    field = std::make_shared<typename std::remove_cvref_t<decltype(field)>::element_type>();
    field->Code = code;
  };
  scenery(garden.Sky, "furniture_landsky_1908_standard");
  scenery(garden.Background, "furniture_background_1908_standard");
  scenery(garden.Foreground, "furniture_foreground_1908_standard");
  scenery(garden.Foundation, "furniture_foundation_1908_standard");
  garden.Type = "user";
  return garden;
}

}  // namespace Sandbox

COMPILE_JSON(Sandbox::Player)
COMPILE_JSON(Sandbox::Garden)
COMPILE_JSON(Sandbox::Account)
