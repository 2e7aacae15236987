#include "game/platform/NativePlatformManager.h"

#include "engine/device/Device.h"
#include "game/core/services/AppLogger.h"

namespace Halvo {

std::string NativePlatformManager::GetAppVersion() const {
  const std::string version = Device::Now().Facts().AppVersion;
  AppLogger::Instance().Debug(version == "unknown" ? "get version:failed" : "get version:passed");
  return version;
}

std::optional<int64_t> NativePlatformManager::GetDiscFreeSpaceMB() const {
  try {
    if (const auto bytes = Device::Now().FreeSpace()) return int64_t(*bytes >> 20);
    AppLogger::Instance().Error("Failed GetDiscFreeSpaceMB: the system does not tell");
  } catch (const std::exception& e) {
    AppLogger::Instance().Error("Failed GetDiscFreeSpaceMB: ", e.what());
  }
  return std::nullopt;
}

}  // namespace Halvo
