#pragma once
#include "engine/device/Device.h"
#include "game/core/services/Settings.h"
#include "game/core/services/UserSettings.h"

namespace Halvo {

/// Tells the service that knows where players come from how far this one has come. It knows each step by a code, which
/// is a setting; a step without one is not told.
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
