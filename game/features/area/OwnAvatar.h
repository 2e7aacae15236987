#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Visitors.h"

namespace Halvo {

/// Status, clothes and actions of the own avatar, and the chat of all users.
class OwnAvatar final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);
  /// Observes the player's clothes and stamina. Call once the area is built.
  void Bind();
  void Unbind();
  /// Cancels a change of clothes, since the area gets a new avatar.
  void CancelDressing();
  /// Applies clothes that were changed while the area was being built.
  void ApplyPendingLook();

  void SetForceSelfAreaAvatarStatus(AreaAvatarStatus status);
  void ChackSelfAreaAvatarStatus();
  void SelfAvatarPlayAction(const std::string& code);
  void RequestAreaUserAction(std::string code);
  /// Lets the avatar sit or stand, depending on its cell.
  void PlayIdle();
  void StopAndPlayIdle();
  /// Sends position and direction to the other users.
  void SendMoveEnd(const std::string& actionCode = {});

 private:
  AreaAvatarStatus StatusOfModes() const;
  void SetSelfAreaAvatarStatus(AreaAvatarStatus status);
  void OnUpdateSelfAvatar(const std::shared_ptr<AvatarData>& data);
  Task<> ReplaceAvatar(std::shared_ptr<AvatarData> data);

  /// Sits or stands, keeping the current direction.
  void ApplyPosture(AreaAvatarView& avatar);
  /// Sits or stands, turning as the chair requires.
  void ApplyPostureAndTurn(AreaAvatarView& avatar);
  void PlayAvatarAction(WeakRef<AreaAvatarView> avatar, const std::string& itemCode, const std::string& motionCode);
  Task<> PlayWithItem(WeakRef<AreaAvatarView> avatar, std::string itemCode, std::string motionCode);
  void OnUseItem(const std::shared_ptr<UserItemUseData>& used);
  void StopAndDirectionResetSelfAvatar();
  void ChangeSelfAvatarDirectionToward(Vec3 target, const std::string& actionCode);

  void OnTalk(const std::shared_ptr<AreaUserTalkData>& talk);
  void OnTyping(const std::shared_ptr<AreaUserTypingData>& typing);
  void OnAction(const std::shared_ptr<AreaUserActionData>& action);
  void SetTyping(bool isTyping);
  AreaAvatarView* FindAvatar(const std::string& key) const;

  std::optional<AreaAvatarStatus> _forceAreaAvatarStatus;
  ScopedSubscription _replacement;
  std::shared_ptr<AvatarData> _pendingLook;  // clothes that were changed during the last change
};

}  // namespace Halvo
