#pragma once
#include "game/area/view/AvatarDirector.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// One user in the area, with the updates from the server that have not been applied yet.
struct SyncAreaAvatarData : Record {
  std::shared_ptr<Halvo::AvatarData> AvatarData;
  WeakRef<AreaAvatarView> AvatarView;  // null until the avatar has been added

  std::shared_ptr<Halvo::BodyData> BodyData;
  std::optional<Vec3> Position;
  std::optional<Halvo::Direction> Direction;
  std::vector<std::string> ChatList;
  std::optional<AreaAvatarStatus> Status;
};

/// Keeps the avatars of all users in the area, including the own one, in sync with the server. Updates may arrive while
/// an avatar is still loading or must not move. They are stored in SyncAreaAvatarData, and the UpdateSync functions
/// apply them when possible.
///
/// Users are identified by "user-" followed by their code.
class SyncAreaAvatarManager {
 public:
  explicit SyncAreaAvatarManager(AvatarDirector& director) : _director(director) {}

  /// Adds a user, whose avatar then waits to be added.
  SyncAreaAvatarData& AddSyncData(const std::string& code, std::shared_ptr<AvatarData> data);
  /// Returns null if the user is unknown.
  SyncAreaAvatarData* GetSyncData(const std::string& code);
  void RemoveSyncData(const std::string& code);
  void ResetAllSyncData();
  int UserCount() const { return int(_records.size()); }
  const OrderedMap<std::shared_ptr<SyncAreaAvatarData>>& All() const { return _records; }
  /// Returns whether another user stands on this cell or is walking there.
  bool IsTaken(Vec3 cell, std::string_view who) const;

  // ---- Users whose avatar has not been added yet
  bool HasWaitPutAvatar() const { return !_waitPut.empty(); }
  /// Removes the first user from the queue and returns the user's data. Null if the queue is empty.
  std::shared_ptr<SyncAreaAvatarData> GetWaitPutAvatar();
  void RequeueWaitPut(const std::shared_ptr<SyncAreaAvatarData>& data);
  /// Sets a user's avatar. Null puts the user back into the queue, unless it is the own avatar.
  void SetAreaAvataView(const std::string& code, WeakRef<AreaAvatarView> avatar);

  // ---- Applying stored updates
  void UpdateSyncPosition(const std::string& code);
  void UpdateSyncMoveEnd(const std::string& code);
  void UpdateSyncWarp(const std::string& code);
  void UpdateSyncDirection(const std::string& code);
  void UpdateSyncStatus(const std::string& code);
  void UpdateSyncChat(const std::string& code);
  void UpdateSyncBodyData(const std::string& code);
  /// Stores movements instead of applying them, while the area is being built.
  void SetStopSyncUpdateMove(bool stop) { _areMovesSuspended = stop; }
  /// Stops all avatars on their current cell.
  void CancelAllAvatarMove();

 private:
  /// Returns null if the user has no avatar yet or movements are suspended.
  SyncAreaAvatarData* FindMovable(const std::string& code);
  void Warp(AreaAvatarView& view, Vec3 position);
  void ApplyPosture(AreaAvatarView& view);
  /// Returns whether the direction has changed.
  bool Turn(SyncAreaAvatarData& data);

  OrderedMap<std::shared_ptr<SyncAreaAvatarData>> _records;
  std::vector<std::shared_ptr<SyncAreaAvatarData>> _waitPut;
  bool _areMovesSuspended = false;
  AvatarDirector& _director;
};

}  // namespace Halvo
