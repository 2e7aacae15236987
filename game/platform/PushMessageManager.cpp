#include "game/platform/PushMessageManager.h"

#include "engine/device/Device.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/Logger.h"
#include "game/core/services/UserSettings.h"
#include "game/protocol/commands/UserSetting.h"

namespace Common {

void PushMessageManager::Init(Execute execute) {
  if (std::exchange(_init, true)) return;
  _execute = std::move(execute);
  Device::Current()
      .GetService(Device::Service::Push)
      .Received.Subscribe(*this, [this](const std::string& what, const std::string& text) {
        if (what == "token") OnTokenReceived(text);
        else if (what == "message") OnMessageReceived(text);
      });
}

void PushMessageManager::OnTokenReceived(const std::string& token) {
  Halvo::Log::Info("[PushMessageManager]Received registration token");
  UserSettings::FcmRegistrationToken = token;
  _execute(Request(UserSettingMessageSaveCommand(), [] {}));
}

void PushMessageManager::OnMessageReceived(const std::string& message) {
  const auto json = TobuKit::Serialization::Json::Deserialize(message);
  if (json["title"].As<std::string>().empty()) return;
  const auto* const data = json.TryGetValue("data");
  const auto* const link = data ? data->TryGetValue("uri") : nullptr;
  const std::string uri = link ? link->As<std::string>() : "";
  if (uri.empty()) {
    Halvo::Log::Warning("[PushMessageManager] Received an unrecognized message from: " +
                        json["from"].As<std::string>());
  } else {
    Halvo::Log::Warning("[PushMessageManager] Unknown message: " + uri);  // no link has an effect yet
  }
}

}  // namespace Common
