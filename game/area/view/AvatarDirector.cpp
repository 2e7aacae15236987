#include "game/area/view/AvatarDirector.h"

#include "game/area/model/AreaUtility.h"
#include "game/area/objects/PlantBehaviour.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/avatar/AvatarView.h"
#include "game/avatar/npc/SkelNPCView.h"
#include "game/core/names/UserKey.h"
#include "game/protocol/records/FarmAnimalData.h"

namespace Halvo {

// ---- Adding and removing

Task<WeakRef<AreaAvatarView>> AvatarDirector::Add(std::shared_ptr<AvatarData> data, Vec3 coord, bool isUpdate,
                                                  bool isSave, bool useUpdateAddByte) {
  auto& garden = _area.Garden();
  WeakRef<AreaAvatarView> avatar;
  if (!isUpdate) avatar = garden.TakeCacheAvatar(AreaAvatarView::KeyOf(*data));
  if (avatar) {
    avatar->Host().SetActive(true);
    if (auto* const person = avatar->Host().Get<SkelNPCView>())
      person->HideNameLabel();  // the label differs between areas
  } else {
    avatar =
        co_await AreaAvatarView::Create(_area.ObjectsLayer(), data, _area.Grid(), isUpdate, isSave, useUpdateAddByte);
  }
  if (avatar->IsFarmAnimal()) coord = _area.Scripts.FindFarmAnimalPortal();
  garden.AddAvatar(avatar->Code(), *avatar, coord);
  if (avatar->Avatar().IsSelf()) _area.SelfAvatarView = avatar;
  if (auto* const view = avatar->Host().Get<AvatarView>()) view->OnIdle = [this, avatar] { PlayIdle(*avatar); };
  avatar->ChangeDirection(data->Direction);
  ApplyPostureForCoord(*avatar, coord, {}, false);
  co_return avatar;
}

Task<WeakRef<AreaAvatarView>> AvatarDirector::AddAvatar(std::shared_ptr<AvatarData> userData, Vec3 coord, bool isUpdate,
                                                        bool isSave) {
  return Add(std::move(userData), coord, isUpdate, isSave);
}

Task<WeakRef<AreaAvatarView>> AvatarDirector::AddNPC(std::string id, std::vector<std::string> items, Vec3 coord,
                                                     Direction direction) {
  const auto data = std::make_shared<AvatarData>();
  data->Code = std::move(id);
  data->Direction = direction;
  data->Body = std::make_shared<BodyData>();
  data->Body->Item = std::move(items);
  return Add(data, coord);
}

Task<WeakRef<AreaAvatarView>> AvatarDirector::AddSkelNPC(std::string id, std::string skin, Vec3 coord,
                                                         Direction direction, bool useUpdateAddByte) {
  const auto data = std::make_shared<AvatarData>();
  data->Code = std::move(id);
  data->Skin = std::move(skin);
  data->Direction = direction;
  return Add(data, coord, false, false, useUpdateAddByte);
}

Task<WeakRef<AreaAvatarView>> AvatarDirector::AddFarmAnimal(std::string id, std::string color, Direction direction) {
  const auto data = std::make_shared<FarmAnimalData>();
  data->Code = data->AnimalCode = std::move(id);
  data->Direction = direction;
  data->Color = std::make_shared<FarmAnimalColorData>();
  data->Color->Code = std::move(color);
  return Add(data, {});
}

void AvatarDirector::RemoveAvatar(const std::string& id, bool isForceRemove) {
  const WeakRef<AreaAvatarView> avatar = GetAvatar(id);
  if (!avatar) return;
  avatar->StopMove(true);
  avatar->Avatar().Leave();
  if (_area.SelfAvatarView == avatar) _area.SelfAvatarView = nullptr;
  _area.Garden().RemoveAvatar(id, isForceRemove);
}

void AvatarDirector::RemoveAnimalAvatar() {
  for (AreaAvatarView* const animal : GetAnimalAvatars()) RemoveAvatar(std::string(animal->Code()), false);
}

void AvatarDirector::PutAnimalsBesidePortal() {
  const auto animals = GetAnimalAvatars();
  for (AreaAvatarView* const animal : animals) animal->SetCoord(_area.Portal.ToVector3());
  for (AreaAvatarView* const animal : animals) animal->SetCoord(_area.Scripts.FindFarmAnimalPortal());
}

AreaAvatarView* AvatarDirector::GetAvatar(const std::string& id) const { return _area.Garden().GetAvatar(id); }

WeakRef<AreaAvatarView> AvatarDirector::GetSelfAvatar() const { return _area.SelfAvatarView; }

std::vector<AreaAvatarView*> AvatarDirector::GetAnimalAvatars() const { return _area.Garden().GetAnimalAvatars(); }

Vec3 AvatarDirector::GetSelfAvatarCoords() const {
  return _area.SelfAvatarView ? _area.SelfAvatarView->Coord() : Vec3();
}

// ---- Movement

void AvatarDirector::WarpAvatar(AreaAvatarView& avatar, Vec3 position, Direction direction) {
  const bool isWalking = avatar.Moving().IsMoving();
  avatar.StopMove(false);
  avatar.SetCoord(position);
  avatar.ChangeDirection(direction);
  if (isWalking || avatar.Avatar().IsSit() != IsOnSeat(avatar)) PlayIdle(avatar);
}

bool AvatarDirector::MovableAvater(const std::string& id, Vec3 to) const {
  const AreaAvatarView* const avatar = GetAvatar(id);
  if (!avatar) return false;
  const auto path = _area.Garden().FindAvaterMovablePath(avatar->Coord(), to);
  return path && !path->empty();
}

AsyncResult<AvatarDirector::WalkResult> AvatarDirector::MoveAvatar(const std::string& id, Vec3 to) {
  const AreaAvatarView* const avatar = GetAvatar(id);
  const auto path = avatar ? _area.Garden().FindAvaterMovablePath(avatar->Coord(), to) : std::nullopt;
  if (path && !path->empty()) return MoveAvatar(id, *path);
  const AsyncResult<WalkResult> end;
  end(WalkResult::NoPath);
  return end;
}

AsyncResult<AvatarDirector::WalkResult> AvatarDirector::MoveAvatar(const std::string& id, Path path,
                                                                   std::optional<Vec3> target) {
  /// Reports Stopped if the avatar is removed on its way.
  struct WalkReporter {
    const AsyncResult<WalkResult> end;
    ~WalkReporter() { end.TrySet(WalkResult::Stopped); }
  };
  const auto reporter = std::make_shared<WalkReporter>();
  const AsyncResult<WalkResult> end = reporter->end;
  AreaAvatarView* const avatar = GetAvatar(id);
  if (!avatar || path.empty()) {
    end(WalkResult::NoPath);
    return end;
  }
  _area.Garden().DrawPath(path);
  const Vec3 to = path.front();
  const auto walk = avatar->Moving().Move(std::move(path));
  walk.Then(*avatar, [this, avatar, to, target, reporter](bool arrived) {
    if (!arrived) return;
    ApplyPostureForCoord(*avatar, to, target, false);
    reporter->end(WalkResult::Arrived);
    StopMoveAvatar(avatar->Code(), to, avatar->Direction());
  });
  StartMoveAvatar(id, to);
  avatar->Avatar().Move();
  return end;
}

void AvatarDirector::MoveAvatarNearTarget(const std::string& id, Vec3 to) {
  AreaAvatarView* const avatar = GetAvatar(id);
  if (!avatar) return;
  const auto path = GetMovableNeighboringCoord(*avatar, to);
  if (path && !path->empty()) MoveAvatar(id, *path, to);
  else ApplyPostureForCoord(*avatar, avatar->Coord(), to, false);
}

std::optional<AvatarDirector::Path> AvatarDirector::GetMovableNeighboringCoord(const AreaAvatarView& avatar,
                                                                               Vec3 to) const {
  constexpr float NEAR_ZOOM = 460;
  // Prefers cells in the same row of the screen, and one step farther away if the camera is farther away.
  static constexpr Vec2 BESIDE[]{{-1, 1}, {1, -1}}, FARTHER[]{{-2, 2}, {2, -2}},
      ASIDE[]{{-2, 1}, {1, -2}, {-1, 2}, {2, -1}},
      AROUND[]{{0, 1}, {1, 0}, {1, 1}, {-1, 1}, {1, -1}, {-1, 0}, {0, -1}, {-1, -1}, {-2, 0}, {0, -2}, {2, 0}, {0, 2}};
  std::vector<std::span<const Vec2>> rings{FARTHER, ASIDE, AROUND};
  if (_area.MainCamera().HalfHeight <= NEAR_ZOOM) rings.insert(rings.begin(), BESIDE);
  const std::string key = ToUserKey(ToUserCode(avatar.Code()));
  const auto isTaken = [&](Vec3 cell) { return _area.GardenSyncAreaAvatarManager.IsTaken(cell, key); };
  const auto hides = [&](Vec3 cell) { return _area.Garden().GetObjectByCoord<PlantBehaviour>(cell) != nullptr; };
  // The second pass also accepts cells with plants, the third one also occupied cells.
  for (const int pass : {0, 1, 2}) {
    for (const auto& ring : rings) {
      std::vector<Vec2> good;
      std::ranges::copy_if(ring, std::back_inserter(good), [&](Vec2 offset) {
        return (pass > 0 || !hides(to + offset)) && (pass > 1 || !isTaken(to + offset));
      });
      if (auto path = GetShortestMovablePath(good, avatar.Coord(), to)) return path;
    }
  }
  return {};
}

std::optional<AvatarDirector::Path> AvatarDirector::GetShortestMovablePath(std::span<const Vec2> offsets, Vec3 from,
                                                                           Vec3 to) const {
  std::optional<Path> shortest;
  for (const Vec2 offset : offsets) {
    auto path = _area.Garden().FindAvaterMovablePath(from, to + offset);
    if (path && (!shortest || path->size() < shortest->size())) shortest = std::move(path);
  }
  return shortest;
}

// ---- Posture and status

void AvatarDirector::PlayIdle(AreaAvatarView& avatar) const {
  if (avatar.Moving().IsMoving()) avatar.Avatar().Move();
  else if (!IsOnSeat(avatar)) avatar.Avatar().Stand(false, true);
  else if (!avatar.Avatar().IsSit()) avatar.Avatar().Sit();
}

void AvatarDirector::ApplyPostureForCoord(AreaAvatarView& avatar, Vec3 coord, std::optional<Vec3> target,
                                          bool keepDirection) {
  if (target) avatar.ChangeDirection(AreaUtility::DirectionToward(Coordinate::From(coord), Coordinate::From(*target)));
  const auto cell = _area.World().TryGetValueByCeilingCoord(coord);
  if (cell && cell->Sittable) {
    if (cell->SitDirection && !keepDirection) avatar.ChangeDirection(*cell->SitDirection);
    if (!avatar.Avatar().IsSit()) avatar.Avatar().Sit();
    return;
  }
  if (cell && cell->AttachDirection) avatar.ChangeDirection(*cell->AttachDirection);
  avatar.Avatar().Stand(false, true);
}

bool AvatarDirector::IsOnSeat(const AreaAvatarView& avatar) const {
  const auto cell = _area.World().TryGetValueByCeilingCoord(avatar.Coord());
  return cell && cell->Sittable;
}

void AvatarDirector::ChangeDirectionAvatar(const std::string& id, Direction direction) {
  const bool isLeft = direction == Direction::FrontLeft || direction == Direction::BackLeft;
  if (auto* const avatar = GetAvatar(id))
    avatar->ChangeDirection(isLeft ? Direction::FrontLeft : Direction::FrontRight);
}

void AvatarDirector::SetAreaAvatarStatus(const std::string& id, AreaAvatarStatus status) {
  if (AreaAvatarView* const avatar = GetAvatar(id)) avatar->Avatar().SetAreaAvatarStatus(status);
}

AreaAvatarStatus AvatarDirector::GetAreaAvatarStatus(const std::string& id) const {
  const AreaAvatarView* const avatar = GetAvatar(id);
  return avatar ? avatar->Avatar().GetAreaAvatarStatus() : AreaAvatarStatus::Normal;
}

void AvatarDirector::ShowAllNpcNameLabel() { _area.Garden().ShowAllNpcNameLabel(); }
void AvatarDirector::HideAllNpcNameLabel() { _area.Garden().HideAllNpcNameLabel(); }
void AvatarDirector::OnMoveCamera() { _area.Garden().OnMoveCamera(); }

}  // namespace Halvo
