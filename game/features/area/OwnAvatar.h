#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Items.h"
#include "game/protocol/commands/Visitors.h"

namespace Halvo {

/// What the own avatar does and shows to the others, and what they say and do.
class OwnAvatar final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);
  /// Follows the player's looks and stamina, once an area is there.
  void Bind();
  void Unbind();
  /// The area gets another avatar.
  void CancelDressing();
  /// What came while the area was being built.
  void ApplyPendingLook();

  void SetForceSelfAreaAvatarStatus(AreaAvatarStatus status);
  void ChackSelfAreaAvatarStatus();
  void SelfAvatarPlayAction(const std::string& code);
  void RequestAreaUserAction(std::string code);
  /// Stands, or sits if that is its place.
  void PlayIdle();
  void StopAndPlayIdle();
  /// Where it is now, for the others.
  void SendMoveEnd(const std::string& actionCode = {});

 private:
  AreaAvatarStatus StatusOfModes() const;
  void SetSelfAreaAvatarStatus(AreaAvatarStatus status);
  void OnUpdateSelfAvatar(const std::shared_ptr<AvatarData>& data);
  Task<> Redress(std::shared_ptr<AvatarData> data);

  /// Sits or stands, as the cell asks for, and keeps looking there.
  void Pose(AreaAvatarView& avatar);
  /// The same, and looks where its chair does: it may have turned to be seen.
  void TurnBack(AreaAvatarView& avatar);
  void PlayAvatarAction(WeakRef<AreaAvatarView> avatar, const std::string& itemCode, const std::string& motionCode);
  Task<> PlayWithItem(WeakRef<AreaAvatarView> avatar, std::string itemCode, std::string motionCode);
  void OnUseItem(const std::shared_ptr<UserItemUseData>& used);
  void StopAndDirectionResetSelfAvatar();
  void ChangeSelfAvatarDirectionToward(Vec3 target, const std::string& actionCode);

  void OnTalk(const std::shared_ptr<AreaUserTalkData>& talk);
  void OnTyping(const std::shared_ptr<AreaUserTypingData>& typing);
  void OnAction(const std::shared_ptr<AreaUserActionData>& action);
  void SetTyping(bool isTyping);
  AreaAvatarView* AvatarOf(const std::string& key) const;

  std::optional<AreaAvatarStatus> _forceAreaAvatarStatus;
  ScopedSubscription _dressing;
  std::shared_ptr<AvatarData> _nextLooks;  // came while it was being dressed
};

}  // namespace Halvo
