#pragma once
#include "game/area/objects/AreaAvatarView.h"

namespace Halvo {

class AreaBehaviour;

/// Adds, removes and moves all characters of the area. Characters are identified by their key in AreaGardenView;
/// unknown keys are ignored.
class AvatarDirector {
 public:
  using Path = MovingBehaviour::Path;
  enum class WalkResult { Arrived, NoPath, Stopped };

  Event<std::string, Vec3> StartMoveAvatar;            // arguments: key, destination
  Event<std::string, Vec3, Direction> StopMoveAvatar;  // arguments: key, cell, direction

  explicit AvatarDirector(AreaBehaviour& area) : _area(area) {}

  // ---- Adding and removing. Tasks return when the avatar is in the area, and throw if it can't be loaded.
  Task<WeakRef<AreaAvatarView>> AddAvatar(std::shared_ptr<AvatarData> userData, Vec3 coord, bool isUpdate, bool isSave);
  Task<WeakRef<AreaAvatarView>> AddNPC(std::string id, std::vector<std::string> items, Vec3 coord, Direction direction);
  Task<WeakRef<AreaAvatarView>> AddSkelNPC(std::string id, std::string skin, Vec3 coord, Direction direction,
                                           bool useUpdateAddByte);
  /// Adds a farm animal beside the entrance.
  Task<WeakRef<AreaAvatarView>> AddFarmAnimal(std::string id, std::string color, Direction direction);
  void RemoveAvatar(const std::string& id, bool isForceRemove);
  void RemoveAnimalAvatar();
  /// For animals that were added before the area was complete.
  void PutAnimalsBesidePortal();

  AreaAvatarView* GetAvatar(const std::string& id) const;
  /// Returns null if the own avatar is not in the area.
  WeakRef<AreaAvatarView> GetSelfAvatar() const;
  std::vector<AreaAvatarView*> GetAnimalAvatars() const;
  /// Returns the origin if the own avatar is not in the area.
  Vec3 GetSelfAvatarCoords() const;

  // ---- Movement
  void WarpAvatar(AreaAvatarView& avatar, Vec3 position, Direction direction);
  bool MovableAvater(const std::string& id, Vec3 to) const;
  AsyncResult<WalkResult> MoveAvatar(const std::string& id, Vec3 to);
  /// On arrival the avatar turns to `target`.
  AsyncResult<WalkResult> MoveAvatar(const std::string& id, Path path, std::optional<Vec3> target = {});
  /// Moves the avatar beside `to`, where both are visible. If there is no path, it only turns to `to`.
  void MoveAvatarNearTarget(const std::string& id, Vec3 to);

  // ---- Posture and status
  /// Plays the animation that fits the situation: walking, sitting or standing.
  void PlayIdle(AreaAvatarView& avatar) const;
  /// Lets the avatar sit or stand, depending on the furniture on this cell.
  void ApplyPostureForCoord(AreaAvatarView& avatar, Vec3 coord, std::optional<Vec3> target, bool keepDirection);
  /// Returns whether the avatar is on a chair, even if it is playing a standing action.
  bool IsOnSeat(const AreaAvatarView& avatar) const;
  /// Turns to FrontLeft or FrontRight, whichever side `direction` is on, as scripts expect.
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
