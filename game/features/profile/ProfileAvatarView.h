#pragma once
#include "game/avatar/AvatarView.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Avatar of the profile's owner. It steps aside while the player edits its phrases.
class ProfileAvatarView final : public BaseUIComponent {
 public:
  Callback<void()> OnCompleteNormalMode, OnCompleteReactionMode;

  BaseUIComponent& AvatarContainer() const { return *_avatarContainer; }
  void Initialize(int sortingOrder);
  /// Loads the avatar of a player, or of one of the townspeople who have a profile.
  Task<> SetAvatar(std::shared_ptr<AvatarData> userData);
  void PlayAction(const std::string& action);
  void HideAvatar();
  void UpdateAvatarOrder(int sortingOrder);
  void SetReactionMode();
  void SetNormalMode();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _avatarContainer);
  }

 private:
  void Walk(Vec2 to, int direction, Callback<void()> arrived);

  WeakRef<BaseUIComponent> _avatarContainer;
  WeakRef<AvatarView> _avatar;
  int _sortingOrder = 0;
  Vec2 _defaultAvatarContainerPosition;
};

}  // namespace Halvo
