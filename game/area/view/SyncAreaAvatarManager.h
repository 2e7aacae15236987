#pragma once
#include "game/area/view/AvatarDirector.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

/// One player of the area, and what the server has said about them that doesn't show yet.
struct SyncAreaAvatarData : Record {
  std::shared_ptr<Halvo::AvatarData> AvatarData;
  WeakRef<AreaAvatarView> AvatarView;  // none until they are placed

  std::shared_ptr<Halvo::BodyData> BodyData;
  std::optional<Vec3> Position;
  std::optional<Halvo::Direction> Direction;
  std::vector<std::string> ChatList;
  std::optional<AreaAvatarStatus> Status;
};

/// Keeps up with all players of the area, the own one too. What the server says may come while an avatar still loads,
/// walks or the player furnishes: it is reserved, and an update applies it when the moment is right.
///
/// Players are known by "user-" and their code.
class SyncAreaAvatarManager {
 public:
  explicit SyncAreaAvatarManager(AvatarDirector& director) : _director(director) {}

  /// Waits to be placed.
  SyncAreaAvatarData& AddSyncData(const std::string& code, std::shared_ptr<AvatarData> data);
  /// Null if nobody is known by it.
  SyncAreaAvatarData* GetSyncData(const std::string& code);
  void RemoveSyncData(const std::string& code);
  void ResetAllSyncData();
  int UserCount() const { return int(_records.size()); }
  const OrderedMap<std::shared_ptr<SyncAreaAvatarData>>& All() const { return _records; }
  /// Whether anybody but that one stands there, or will soon.
  bool IsTaken(Vec3 cell, std::string_view who) const;

  // ---- who still waits to be placed
  bool HasWaitPutAvatar() const { return !_waitPut.empty(); }
  /// The one who has waited longest. Null if nobody does.
  std::shared_ptr<SyncAreaAvatarData> GetWaitPutAvatar();
  void RequeueWaitPut(const std::shared_ptr<SyncAreaAvatarData>& data);
  /// Without a view they wait again, but for the player.
  void SetAreaAvataView(const std::string& code, WeakRef<AreaAvatarView> avatar);

  // ---- apply what is reserved
  void UpdateSyncPosition(const std::string& code);
  void UpdateSyncMoveEnd(const std::string& code);
  void UpdateSyncWarp(const std::string& code);
  void UpdateSyncDirection(const std::string& code);
  void UpdateSyncStatus(const std::string& code);
  void UpdateSyncChat(const std::string& code);
  void UpdateSyncBodyData(const std::string& code);
  /// While an area is built nobody moves.
  void SetStopSyncUpdateMove(bool stop) { _stopsMoves = stop; }
  /// They stand where they are.
  void CancelAllAvatarMove();

 private:
  /// With a view, and if moves count now.
  SyncAreaAvatarData* Movable(const std::string& code);
  void Warp(AreaAvatarView& view, Vec3 position);
  void Pose(AreaAvatarView& view);
  /// True if it has turned.
  bool Turn(SyncAreaAvatarData& data);

  OrderedMap<std::shared_ptr<SyncAreaAvatarData>> _records;
  std::vector<std::shared_ptr<SyncAreaAvatarData>> _waitPut;
  bool _stopsMoves = false;
  AvatarDirector& _director;
};

}  // namespace Halvo
