#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/commands/Visitors.h"

namespace Halvo {

/// Other users in the area: adds their avatars one after the other and applies their movements, clothes and status as
/// sent by the server.
class AreaVisitors final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  void StopPutting() { _putting.Cancel(); }
  /// Applies movements that were stored while the area was changing.
  void ResumeMoves();
  void PublishUserCount() const;
  /// Shows or hides the avatars of all other users. They stay in sync while hidden.
  void ShowOthers(bool areSeen);
  /// Adds or removes the avatars after the player has changed the setting that hides other users.
  void FollowSetting();
  /// Returns the entrance for this user: gardens can have one for visitors.
  Portal PortalFor(const std::string& key) const;
  /// Returns `cell`, or a cell beside it if another user stands there.
  Vec3 FreeCellNear(Vec3 cell, const std::string& who) const;
  /// Moves the own avatar to the next cell if another user with a smaller key stands on the same one.
  void LeaveSharedCell() const;
  /// Returns the cell at or near the entry where this user stands after a garden save. All clients compute the same
  /// one.
  Vec3 CellAfterSave(Vec3 entry, const std::string& who) const;
  static AreaAvatarStatus StatusOf(std::string_view name);
  /// Returns the user's cell, or nullopt if the record has none.
  static std::optional<Vec3> CoordOf(const AreaAvatarData& user);

  // ---- Own avatar: informs the other users
  void RequestAreaUserMove(std::optional<Vec3> to, std::optional<Direction> direction);
  void RequestAreaUserMoveEnd(Vec3 to, Direction direction, std::string actionCode = {});
  void RequestAreaUserState(AreaAvatarStatus status);

  // ---- Kicked by the owner
  bool IsSelfKickOut() const { return _isSelfKickOut; }
  /// Forgets a kick that came while the player was leaving anyway.
  void ClearKickOut();

  /// Applies a kick or a garden save that has arrived while the player was entering or leaving. Returns false if the
  /// player is sent home.
  bool ApplyPendingChanges();

  // ---- Garden changed by its owner
  void OnBroadcastAreaSave(std::shared_ptr<AreaUpdateData> saved);
  void PrepareOnAreaSave();
  void OnAreaSave(const std::shared_ptr<AreaUpdateData>& saved, bool isReplaceAreaDesign,
                  bool isSaveAndReplaceAreaDesign, Callback<void()> complete);
  void OnAreaSaveUserPositionUpdate();

 private:
  /// Returns `cell`, followed by the cells around it that can be reached.
  std::vector<Vec3> CellsAround(Vec3 cell) const;
  class AvatarCreationScope;
  void StartOtherUserPutAvatar();
  Task<> PutAvatars();
  void OnAvatarAdded(const SyncAreaAvatarData& user, WeakRef<AreaAvatarView> avatar);
  void OnUpdateOtherUser(const std::string& key);

  void Join(const std::shared_ptr<AreaUserJoinData>& joined);
  void Leave(const std::string& key);
  /// Compares all users with those known before the connection was lost.
  void OnReconnect(const std::shared_ptr<AreaEnterData>& now);
  void SyncUser(const std::string& key, const AreaAvatarData& user);
  void Kick(const std::shared_ptr<AreaUserLeaveData>& kicked);
  enum class Motion { Walk, Stop, Warp };
  void Move(const std::shared_ptr<AreaUserMoveData>& move, Motion motion);
  void SetState(const std::shared_ptr<AreaUserStateData>& state);
  void UpdateClothes(const std::shared_ptr<AreaUpdateUserData>& user);
  void UpdateChat(const std::shared_ptr<AreaOwnerSettingUpdateData>& setting);
  /// Returns null if the user is unknown or the player.
  SyncAreaAvatarData* FindOther(const std::string& key) const;

  bool CheckSelfKickOut();
  void StartSelfKickOut();
  bool IsWritingProfile() const;
  Task<> ApplyAfterWriting();
  void OtherUserAreaUpdate();
  Task<> UpdateArea(std::shared_ptr<AreaUpdateData> saved);
  void AreaSaveUserSyncPositionReset();

  ScopedSubscription _putting, _update, _profileWait;
  bool _isSelfKickOut = false, _isCommunicationEnable = false;
  std::shared_ptr<AreaUpdateData> _pendingSave;  // garden save by the owner that has not been applied yet
};

}  // namespace Halvo
