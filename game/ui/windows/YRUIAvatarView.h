#pragma once
#include "game/avatar/AvatarView.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Shows a player or townsperson on a screen, with a speech balloon.
class YRUIAvatarView final : public BaseUIComponent {
 public:
  bool IsLoaded = false;

  void Initialize(int sortingOrder, bool hasName = false, std::string name = {});
  /// Applies to the next avatar.
  void SetAvatarSize(int size) { _avatarSize = size; }
  Task<> SetAvatar(std::shared_ptr<AvatarData> data);
  void PlayAction(const std::string& actionCode);
  void StopAction(bool immediate);
  /// `direction`: 0 front left, 1 front right, 2 back right, 3 back left.
  void ChangeDirection(int direction);
  void HideAvatar();
  /// Calls `onComplete` after `displayMS` milliseconds. The balloon stays visible.
  void Talk(const std::string& message, std::string_view balloonType, double displayMS,
            Callback<void()> onComplete = {});
  void ShowBalloon() { _balloon->ShowBalloon(); }
  void HideBalloon() { _balloon->HideBalloon(); }
  void SetBalloonNameLabelColor(std::string_view colorName) { _balloon->SetNameLabelColor(colorName); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _avatarContainer, _balloon);
  }

 private:
  WeakRef<BaseUIComponent> _avatarContainer;
  WeakRef<BalloonView> _balloon;
  WeakRef<AvatarView> _avatar;
  int _avatarSize = 180, _sortingOrder = 0;
};

}  // namespace Halvo
