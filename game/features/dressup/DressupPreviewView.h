#pragma once
#include "game/avatar/AvatarView.h"
#include "game/protocol/Base64Image.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// The player before the mirror. Another look is made out of sight, and until it is ready the old one stays.
class DressupPreviewView final : public BaseUIComponent {
 public:
  Halvo::AvatarView* AvatarView() const { return _avatar.Get(); }
  bool NowLoading() const { return _isWanted; }
  /// Shows what was asked for last, with all that belongs to it.
  bool IsWhole() const { return _isLatest && _avatar && _avatar->HasAllParts; }
  /// Turns the player round who shows the back.
  void ShowFace();

  void Initialize();
  /// This may soon be wanted. If something else is, only some work was in vain.
  void Prepare(const BodyData& body);
  void ForgetPrepared();
  /// Shows it and calls. While one is being made others are ignored.
  void UpdateAvatar(const BodyData& body, Callback<void()> onComplete);
  /// A picture for others: 0 looks to the left, 1 to the right. Throws if the look could not be made.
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
  bool _isLatest = false;  // else the one that was asked for could not be made
  Callback<void()> _onComplete;
  ScopedSubscription _making;
};

}  // namespace Halvo
