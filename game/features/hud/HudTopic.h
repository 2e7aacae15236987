#pragma once
#include "game/framework/BaseUIComponent.h"
#include "game/framework/SceneTopic.h"

namespace Halvo {

/// Something that the frame around a garden looks after beside its menu and its gauges.
class HudTopic : public SceneTopic {
 protected:
  // Keeps touches from the garden and its frame.
  static void LockHud(float alpha = 0.5f);
  static void UnlockHud();

  // The garden knows people by "user-" and their code.
  static std::string KeyOf(const std::string& code) { return USER + code; }
  static std::string CodeOf(std::string key) {
    if (key.starts_with(USER)) key.erase(0, USER.size());
    return key;
  }

  /// Over a button, in answer to a touch.
  static void PlayGlitter(const BaseUIComponent& button, Vec3 offset = {-7, 10, 0});

 private:
  static inline const std::string USER = "user-";
};

}  // namespace Halvo
