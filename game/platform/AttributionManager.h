#pragma once
#include "engine/device/Device.h"
#include "game/core/services/Settings.h"
#include "game/core/services/UserSettings.h"

namespace Halvo {

/// Reports a player's progress to the service that tracks where new players come from. Each event has a code in the
/// settings; events without a code aren't sent.
struct AttributionManager {
  static void TrackRegister() { Track("attributionRegister"); }
  static void TrackTutorial() { Track("attributionTutorial"); }
  static void TrackLoginDay7() { Track("attributionLoginDay7"); }
  static void TrackEventUnlock() { Track("attributionEventUnlock"); }

 private:
  static void Track(std::string_view step) {
    const std::string code = Settings::Text(step);
    if (!code.empty()) Device::Current().Track("attribution", {{"event", code}, {"user_id", UserSettings::UserCode}});
  }
};

}  // namespace Halvo
