#pragma once
#include "engine/device/Device.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Link by which the player has started the game.
struct UniversalLinksUtility {
  /// Returns an empty string if there is none.
  static std::string GetLocalUniversalLink() { return Device::Current().LaunchLink(); }
  static void ClearLocalUniversalLink() {}  // this platform doesn't clear the link
};

}  // namespace Halvo
