#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Visitors.h"

namespace Halvo {

/// The other players who are in the area: they come, walk, change and leave as the server tells. One after the other
/// they get their avatars.
class AreaVisitors final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  bool IsWaitPutAvatar() const { return _isWaitPutAvatar; }
  void StopPutting() { _putting.Cancel(); }
  /// Whoever was held up by a change of the area goes on from where the server has them.
  void ResumeMoves();
  void PublishUserCount() const;
  /// Other players. They come, go and talk all the same.
  void ShowOthers(bool areSeen);
  /// They go and come back at once when the player hides or shows them.
  void FollowSetting();
  /// Where this one comes in.
  Portal PortalFor(const std::string& key) const;
  /// That cell, or one beside it: nobody stands in somebody else.
  Vec3 FreeCellNear(Vec3 cell, const std::string& who) const;
  /// Two may have gone to the same cell at once. One of them goes on to the next, so that both are seen.
  void LeaveSharedCell() const;
  /// Another one for each, and the same on all devices: all find themselves at the entry together then.
  Vec3 CellAfterSave(Vec3 entry, const std::string& who) const;
  static AreaAvatarStatus StatusOf(std::string_view name);
  /// Where the server has this one. None: where one comes in.
  static std::optional<Vec3> CoordOf(const AreaAvatarData& user);

  // ---- what the own avatar does, for the others
  void RequestAreaUserMove(std::optional<Vec3> to, std::optional<Direction> direction);
  void RequestAreaUserMoveEnd(Vec3 to, Direction direction, std::string actionCode = {});
  void RequestAreaUserState(AreaAvatarStatus status);

  // ---- the player was sent away
  bool IsSelfKickOut() const { return _isSelfKickOut; }
  void ClearKickOut() { _isSelfKickOut = false; }

  /// The player stays in this area, and what others have done while it was uncertain comes now. False if that sends the
  /// player away.
  bool ApplyPendingChanges();

  // ---- the owner has changed the garden
  void OnBroadcastAreaSave(std::shared_ptr<AreaUpdateData> saved);
  void PrepareOnAreaSave();
  void OnAreaSave(const std::shared_ptr<AreaUpdateData>& saved, bool isReplaceAreaDesign,
                  bool isSaveAndReplaceAreaDesign, Callback<void()> complete);
  void OnAreaSaveUserPositionUpdate();

 private:
  /// That cell first, then those around it to which a way leads.
  std::vector<Vec3> CellsAround(Vec3 cell) const;
  class Arrival;
  void StartOtherUserPutAvatar();
  Task<> PutAvatars();
  void Settle(const SyncAreaAvatarData& user, WeakRef<AreaAvatarView> avatar);
  void OnUpdateOtherUser(const std::string& key);

  void Join(const std::shared_ptr<AreaUserJoinData>& joined);
  void Leave(const std::string& key);
  bool IsFurnishing() const;
  /// The connection was lost for a moment: whoever came or went meanwhile did so now.
  void OnReconnect(const std::shared_ptr<AreaEnterData>& now);
  void CatchUp(const AreaAvatarData& user);
  void Kick(const std::shared_ptr<AreaUserLeaveData>& kicked);
  enum class Motion { Walk, Stop, Warp };
  void Move(const std::shared_ptr<AreaUserMoveData>& move, Motion motion);
  void SetState(const std::shared_ptr<AreaUserStateData>& state);
  void Redress(const std::shared_ptr<AreaUpdateUserData>& user);
  void UpdateChat(const std::shared_ptr<AreaOwnerSettingUpdateData>& setting);
  /// Null if nobody is known by it, or if it is the player.
  SyncAreaAvatarData* Other(const std::string& key) const;

  bool CheckSelfKickOut();
  void StartSelfKickOut();
  void CancelModes();
  void OtherUserAreaUpdate();
  void AreaSaveUserSyncPositionReset();

  ScopedSubscription _putting;
  bool _isWaitPutAvatar = false, _isSelfKickOut = false, _isCommunicationEnable = false;
  std::shared_ptr<AreaUpdateData> _saved;  // what the owner has saved meanwhile
};

}  // namespace Halvo
