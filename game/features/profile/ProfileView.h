#pragma once
#include "game/features/profile/ProfileAvatarView.h"
#include "game/features/profile/ProfileReactionView.h"
#include "game/features/profile/ProfileSelfView.h"
#include "game/features/profile/ProfileShareView.h"
#include "game/framework/BaseView.h"
#include "game/ui/windows/ProfileBlockConfirmView.h"
#include "game/ui/windows/YRConfirmWindow.h"

namespace Halvo {

/// View of a profile: card, avatar and the windows over them.
class ProfileView final : public BaseView {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  ProfileAvatarView& AvatarView() const { return *_avatarView; }
  ProfileSelfView& SelfView() const { return *_selfView; }
  Halvo::ProfileReactionView& ProfileReactionView() const { return *_profileReactionView; }
  YRConfirmWindow& ProfileReactionConfirmView() const { return *_profileReactionConfirmView; }
  ProfileBlockConfirmView& RequestFriendConfirmView() const { return *_requestFriendConfirmView; }
  ProfileBlockConfirmView& AcceptFriendConfirmView() const { return *_acceptFriendConfirmView; }
  ProfileBlockConfirmView& RemoveFriendConfirmView() const { return *_removeFriendConfirmView; }
  Halvo::ProfileShareView& ProfileShareView() const { return *_profileShareView; }
  ProfileBlockConfirmView& BlockConfirmView() const { return *_blockConfirmView; }
  ProfileBlockConfirmView& UnblockConfirmView() const { return *_unblockConfirmView; }
  YRThickButton& BlockFaqButton() const { return *_blockFaqButton; }

  void Initialize(const std::string& sceneName) override;
  void Show() { ShowCanvas(); }
  void Hide() { HideCanvas(); }
  /// Shows only the share card.
  void OpenShareViewOnly();

  void Describe(auto& field) {
    BaseView::Describe(field);
    FIELDS(field, _backdrop, _closeButton, _avatarView, _selfView, _profileReactionView, _profileReactionConfirmView,
           _requestFriendConfirmView, _acceptFriendConfirmView, _removeFriendConfirmView, _profileShareView,
           _blockConfirmView, _unblockConfirmView, _blockFaqButton);
  }

 private:
  WeakRef<Node> _backdrop;
  WeakRef<YRThickButton> _closeButton, _blockFaqButton;
  WeakRef<ProfileAvatarView> _avatarView;
  WeakRef<ProfileSelfView> _selfView;
  WeakRef<Halvo::ProfileReactionView> _profileReactionView;
  WeakRef<YRConfirmWindow> _profileReactionConfirmView;
  WeakRef<ProfileBlockConfirmView> _requestFriendConfirmView, _acceptFriendConfirmView, _removeFriendConfirmView,
      _blockConfirmView, _unblockConfirmView;
  WeakRef<Halvo::ProfileShareView> _profileShareView;
};

}  // namespace Halvo
