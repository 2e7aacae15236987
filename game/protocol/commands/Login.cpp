#include "game/protocol/commands/Login.h"

#include "engine/device/Device.h"
#include "game/core/services/Settings.h"

namespace Halvo {

UserLoginCommand UserLoginCommand::Current(std::string userToken, std::string deviceId) {
  const auto known = [](const std::string& text) { return text.empty() ? std::nullopt : std::optional(text); };
  return {
      .UA = "Android",
      .ApiVersion = known(UserSettings::ApiVersion),
      .UserToken = std::move(userToken),
      .Code = known(UserSettings::UserCode),
      .SessionID = known(UserSettings::SessionID),
      .RegistrationToken = known(UserSettings::FcmRegistrationToken),
      .DeviceId = std::move(deviceId),
      .AppId = Settings::Text("appId"),
      .AppVersion = Device::Current().GetSystemInfo().AppVersion,
  };
}

}  // namespace Halvo
