#pragma once
#include "game/avatar/AvatarView.h"
#include "game/protocol/Base64Image.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// The player in the mirror. A new look is loaded invisibly and replaces the old one when it is complete.
class DressupPreviewView final : public BaseUIComponent {
 public:
  Halvo::AvatarView* AvatarView() const { return _avatar.Get(); }
  bool NowLoading() const { return _isWanted; }
  /// Returns whether the mirror shows the latest requested look, perhaps without some of its parts.
  bool IsLatest() const { return _isLatest; }
  /// Returns whether the mirror shows the latest requested look with all its parts.
  bool IsWhole() const { return _isLatest && _avatar && _avatar->HasAllParts; }
  /// Turns the avatar to the front.
  void ShowFace();

  void Initialize();
  /// Starts loading a look that will probably be requested.
  void Prepare(const BodyData& body);
  void ForgetPrepared();
  /// Shows this body, then calls `onComplete`. Ignored while another look is loading.
  void UpdateAvatar(const BodyData& body, Callback<void()> onComplete);
  /// Stops loading a look. The mirror keeps the one before, as after a failure.
  void GiveUp();
  /// Returns a picture of the avatar for lists: facing left (0) or right (1). Throws if the look couldn't be loaded.
  Task<Base64Image> Capture(int direction);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _rotationButton, _avatarContainer);
    field("avatarSize", _avatarSize);
  }

 private:
  Task<> Make(WeakRef<Halvo::AvatarView> avatar, std::shared_ptr<AvatarData> data);
  void Exchange();
  void ChangeDirectionAvatar();
  int Order() const;

  WeakRef<YRBaseButton> _rotationButton;
  WeakRef<BaseUIComponent> _avatarContainer;
  float _avatarSize = 148;
  WeakRef<Halvo::AvatarView> _avatar, _next;
  std::string _nextLook;
  bool _isNextReady = false, _isWanted = false;
  bool _isLatest = false;  // whether the mirror shows the latest requested look
  Callback<void()> _onComplete;
  ScopedSubscription _making;
};

}  // namespace Halvo
