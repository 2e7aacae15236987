#pragma once
#include "engine/device/Device.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// The link that the player came by.
struct UniversalLinksUtility {
  /// Nothing if there was none.
  static std::string GetLocalUniversalLink() { return Device::Current().LaunchLink(); }
  static void ClearLocalUniversalLink() {}  // this platform keeps it
};

}  // namespace Halvo
