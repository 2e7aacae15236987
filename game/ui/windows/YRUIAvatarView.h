#pragma once
#include "game/avatar/AvatarView.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// A player or somebody of the world on a screen, with what they say.
class YRUIAvatarView final : public BaseUIComponent {
 public:
  bool IsLoaded = false;

  void Initialize(int sortingOrder, bool hasName = false, std::string name = {});
  /// Of the next one.
  void SetAvatarSize(int size) { _avatarSize = size; }
  Task<> SetAvatar(std::shared_ptr<AvatarData> data);
  void PlayAction(const std::string& actionCode);
  void StopAction(bool immediate);
  /// 0 front left, 1 front right, 2 back right, 3 back left.
  void ChangeDirection(int direction);
  void HideAvatar();
  /// Calls after so many milliseconds. The balloon stays.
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
