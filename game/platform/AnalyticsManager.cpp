#include "game/platform/AnalyticsManager.h"

#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "game/core/names/Constant.h"
#include "game/core/services/UserSettings.h"
#include "game/platform/NativePlatformManager.h"

namespace Halvo {

void AnalyticsManager::OnAwake() {
  SetUserProfile("ゲームのバージョン", NativePlatformManager::Instance().GetAppVersion());
  SetUserProfile("OS", std::string(QNBConstant::PLATFORM));
}

void AnalyticsManager::SetUserID() { Device::Current().Track("user", {{"id", UserSettings::UserCode}}); }

void AnalyticsManager::TrackWithProperties(std::string_view name, const Properties& properties) {
  Device::Current().Track(name, properties);
}

void AnalyticsManager::SetUserProfile(std::string_view key, std::string value) {
  Device::Current().Track("profile", {{std::string(key), std::move(value)}});
}
void AnalyticsManager::SetUserProfile(std::string_view key, float value) {
  SetUserProfile(key, Format::Shortest(value));
}
void AnalyticsManager::SetUserProfile(std::string_view key, DateTime value) {
  SetUserProfile(key, std::to_string(Time::ToMilliseconds(value)));
}

}  // namespace Halvo
