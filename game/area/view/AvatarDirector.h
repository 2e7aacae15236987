#pragma once
#include "game/area/objects/AreaAvatarView.h"

namespace Halvo {

class AreaBehaviour;

/// Brings all characters into the area and takes them out, walks, turns and seats them. Whom it means it finds by the
/// key under which the garden knows them; if nobody has it, nothing happens.
class AvatarDirector {
 public:
  using Path = MovingBehaviour::Path;
  enum class WalkResult { Arrived, NoPath, Stopped };

  Event<std::string, Vec3> StartMoveAvatar;            // who, and where to
  Event<std::string, Vec3, Direction> StopMoveAvatar;  // who, where, and how they look then

  explicit AvatarDirector(AreaBehaviour& area) : _area(area) {}

  // ---- who comes. The task ends when they stand there, and throws if they can't be loaded.
  Task<WeakRef<AreaAvatarView>> AddAvatar(std::shared_ptr<AvatarData> userData, Vec3 coord, bool isUpdate, bool isSave);
  Task<WeakRef<AreaAvatarView>> AddNPC(std::string id, std::vector<std::string> items, Vec3 coord, Direction direction);
  Task<WeakRef<AreaAvatarView>> AddSkelNPC(std::string id, std::string skin, Vec3 coord, Direction direction,
                                           bool useUpdateAddByte);
  /// Comes in beside the portal.
  Task<WeakRef<AreaAvatarView>> AddFarmAnimal(std::string id, std::string color, Direction direction);
  void RemoveAvatar(const std::string& id, bool isForceRemove);
  void RemoveAnimalAvatar();

  AreaAvatarView* GetAvatar(const std::string& id) const;
  /// Null if it is not there.
  WeakRef<AreaAvatarView> GetSelfAvatar() const;
  std::vector<AreaAvatarView*> GetAnimalAvatars() const;
  /// The origin if the own avatar is not there.
  Vec3 GetSelfAvatarCoords() const;

  // ---- where they go
  void WarpAvatar(AreaAvatarView& avatar, Vec3 position, Direction direction);
  bool MovableAvater(const std::string& id, Vec3 to) const;
  AsyncResult<WalkResult> MoveAvatar(const std::string& id, Vec3 to);
  /// They look at the target when they have arrived.
  AsyncResult<WalkResult> MoveAvatar(const std::string& id, Path path, std::optional<Vec3> target = {});
  /// Beside the target, where the player sees both. Who can't get there turns to it.
  void MoveAvatarNearTarget(const std::string& id, Vec3 to);

  // ---- what they do
  /// Goes on walking, sits on its chair or stands.
  void PlayIdle(AreaAvatarView& avatar) const;
  /// Sits down or stands, as the place asks for.
  void ApplyPostureForCoord(AreaAvatarView& avatar, Vec3 coord, std::optional<Vec3> target, bool keepDirection);
  /// Whatever they do there: who waves on a chair doesn't sit.
  bool IsOnSeat(const AreaAvatarView& avatar) const;
  /// As scripts mean it: to the front left or right, also for the back.
  void ChangeDirectionAvatar(const std::string& id, Direction direction);
  void SetAreaAvatarStatus(const std::string& id, AreaAvatarStatus status);
  AreaAvatarStatus GetAreaAvatarStatus(const std::string& id) const;
  void ShowAllNpcNameLabel();
  void HideAllNpcNameLabel();
  void OnMoveCamera();

 private:
  Task<WeakRef<AreaAvatarView>> Add(std::shared_ptr<AvatarData> data, Vec3 coord, bool isUpdate = false,
                                    bool isSave = false, bool useUpdateAddByte = false);
  std::optional<Path> GetMovableNeighboringCoord(const AreaAvatarView& avatar, Vec3 to) const;
  std::optional<Path> GetShortestMovablePath(std::span<const Vec2> offsets, Vec3 from, Vec3 to) const;

  AreaBehaviour& _area;
};

}  // namespace Halvo
