#include "game/framework/MainModel.h"

#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Logger.h"
#include "game/core/services/UserSettings.h"

namespace Halvo {
namespace {

constexpr PreferenceKey<bool> IS_NEW{"IsNewPlayer"};

/// Logs which parts are missing in avatar data that can't be compared.
void LogMissingParts(const AvatarData* avatar, std::string_view name) {
  const auto missing = [&](std::string_view part) {
    Log::Error("Failed AnyChangeUserAvatarData - ", name, part, " is null");
  };
  if (!avatar) return missing("");
  if (!avatar->Body) return missing(".Body");
  const BodyData& body = *avatar->Body;
  if (!body.Color) missing(".Body.Color");
  if (!body.Part) missing(".Body.Part");
  if (!body.Position) missing(".Body.Position");
}

bool IsComplete(const AvatarData* avatar) {
  return avatar && avatar->Body && avatar->Body->Color && avatar->Body->Part && avatar->Body->Position;
}

}  // namespace

// ---- listeners

void MainModel::Bind(BindingCommand command) {
  std::erase_if(_bindings,
                // Removes the bindings whose owners were destroyed.
                [](const BindingCommand& known) { return known.IsSubscriberDestroyed(); });
  const auto isSame = [&](const BindingCommand& known) { return known.Key == command.Key && known.Id == command.Id; };
  if (std::ranges::any_of(_bindings, isSame)) return;
  _bindings.push_back(command);
  CatchAndLog([&] {
    if (command.Id == "UserStatusData") command.Action(UserStatus);
    if (command.Id == "StaminaData") command.Action(UserStamina);
  });
}

void MainModel::Unbind(const std::string& key) {
  std::erase_if(_bindings, [&](const BindingCommand& known) { return known.Key == key; });
}

void MainModel::Notify(std::string_view id, const std::shared_ptr<IBindableData>& data) {
  for (const BindingCommand& binding : std::vector(_bindings)) {
    if (binding.Id == id) CatchAndLog([&] { binding.Action(data); });
  }
}

// ---- values with listeners

void MainModel::SetUserStatusData(std::shared_ptr<UserStatusData> status) {
  UserStatus = std::move(status);
  if (UserStatus) {
    const auto shown = [this](int32_t all, std::string_view type) { return std::max(0, all - Pending.AmountOf(type)); };
    UserStatus->DisplayCoin = shown(UserStatus->Coin, "coin");
    UserStatus->DisplayGem = shown(UserStatus->TesselCoin ? UserStatus->TesselCoin->Balance : 0, "tesselCoin");
    if (const auto& garden = UserStatus->Garden) garden->DisplayValue = shown(garden->Exp, "garden");
  }
  Notify("UserStatusData", UserStatus);
}

void MainModel::SetUserStaminaData(std::shared_ptr<StaminaData> stamina) {
  UserStamina = std::move(stamina);
  if (UserStamina) UserStamina->DisplayValue = std::max(0, UserStamina->Value - Pending.AmountOf("stamina"));
  Notify("StaminaData", UserStamina);
}

void MainModel::SetUserAvatarData(std::shared_ptr<AvatarData> avatar, bool isForce) {
  if (!isForce && !AnyChangeUserAvatarData(avatar.get())) return;
  if (!avatar) return;
  avatar->IsSelf = true;
  UserAvatar = std::move(avatar);
  Notify("AvatarData", UserAvatar);
}

bool MainModel::AnyChangeUserAvatarData(const AvatarData* avatar) const {
  const AvatarData* const now = UserAvatar.get();
  if (avatar && now) {
    const auto who = [](const AvatarData& of) { return std::tie(of.ZamuId, of.Code, of.Name); };
    if (who(*avatar) != who(*now) || !now->Body) return true;
  }
  if (!IsComplete(avatar) || !IsComplete(now)) {
    LogMissingParts(avatar, "data");
    LogMissingParts(now, "UserAvatar");
    return true;
  }
  return ToJson(*avatar->Body) != ToJson(*now->Body);
}

bool MainModel::IsNew() const { return IS_NEW.Get(); }
void MainModel::SetNew(bool isNew) { IS_NEW.Set(isNew); }

void MainModel::ForgetPlayer() {
  SetNew(false);
  UserAvatar = std::make_shared<AvatarData>();
  Pending = {};
  SetUserStatusData(std::make_shared<UserStatusData>());
  SetUserStaminaData(std::make_shared<StaminaData>());
  GiftCount = 0;
  IsShowedInformationTutorial = IsShowedInformationArrow = false;
  UserSettings::NotificationSetting = nullptr;
  LocalPreferences::ForgetPlayer();
}

void MainModel::SetZovivuriId(std::string id) {
  const std::string former = LocalPreferences::ZoviVuriId.Get();
  if (!former.empty() && former != id) ForgetPlayer();
  _zovivuriId = std::move(id);
  LocalPreferences::ZoviVuriId.Set(_zovivuriId);
}

}  // namespace Halvo
