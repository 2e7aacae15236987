#pragma once
#include <memory>
#include <string>

#include "game/core/Halvo.h"

namespace Halvo {

struct UserMessageSettingData;

/// Data of the current login, and whether the device meets the system requirements. Kept until the program ends.
struct UserSettings {
  static inline std::string UserCode;
  static inline std::string UserStatus;  // "new": has no avatar yet; "zamu" and "tessel" are the two kinds of accounts
  static inline std::string SessionID;
  static inline std::string ApiVersion;
  static inline std::string Host;  // host of the game server
  static inline std::string FcmRegistrationToken;
  static inline std::shared_ptr<UserMessageSettingData> NotificationSetting;
  static inline bool IsEnoughStorage = true;
  static inline bool IsEnoughMemory = true;
  static inline bool IsPermittedModel = true;

  static bool IsEnoughSystemRequirements() { return IsEnoughStorage && IsEnoughMemory && IsPermittedModel; }
  static bool IsReviewTarget() { return IsEnoughMemory && IsPermittedModel; }
};

}  // namespace Halvo
