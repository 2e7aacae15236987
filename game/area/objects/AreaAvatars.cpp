// The avatar functions of AreaGardenView.
#include "game/area/objects/AreaAvatarView.h"
#include "game/area/objects/AreaGardenView.h"
#include "game/area/objects/FurnitureBehaviour.h"
#include "game/avatar/AvatarView.h"
#include "game/avatar/npc/NPCView.h"
#include "game/avatar/npc/SkelNPCView.h"
#include "game/core/services/LocalPreferences.h"

namespace Halvo {
namespace {

/// NPCs that are cached, since they appear often and are expensive to build.
constexpr std::array KEPT{"spine_npc_non", "spine_npc_pixy_dividud"};

/// Inactive parent of the cached avatars, in the current area.
WeakRef<Node> parked;
std::map<std::string, WeakRef<AreaAvatarView>> kept;

}  // namespace

void AreaGardenView::AddAvatar(const std::string& id, AreaAvatarView& avatar, Vec3 coord) {
  RemoveAvatar(id, false);
  _avatars[id] = avatar;
  avatar.Host().SetParent(&_objectsLayer);
  avatar.SetCoord(coord);
}

bool AreaGardenView::RemoveAvatar(const std::string& id, bool isForceRemove) {
  const auto found = _avatars.find(id);
  if (found == _avatars.end()) return false;
  const WeakRef<AreaAvatarView> avatar = found->second;
  _avatars.erase(found);
  if (!avatar) return false;
  const bool isKept = avatar->Avatar().IsSelf() ||
                      (std::ranges::find(KEPT, avatar->Code()) != KEPT.end() && !LocalPreferences::LowMemoryMode.Get());
  if (isForceRemove || !isKept) {
    avatar->Host().Destroy();
    return true;
  }
  if (!parked) {
    parked = Node::Create("_avatarCacheContainer", &_objectsLayer);
    parked->SetActive(false);
  }
  avatar->Avatar().HideAreaAvatarBalloon();
  avatar->Host().SetParent(parked.Get());
  WeakRef<AreaAvatarView>& place = kept[avatar->Code()];
  if (place) place->Host().Destroy();
  place = avatar;
  return true;
}

AreaAvatarView* AreaGardenView::TakeCacheAvatar(const std::string& code) {
  const auto found = kept.find(code);
  if (found == kept.end()) return nullptr;
  const WeakRef<AreaAvatarView> avatar = found->second;
  kept.erase(found);
  return avatar.Get();
}

void AreaGardenView::ResetAvatars() {
  while (!_avatars.empty()) RemoveAvatar(std::string(_avatars.begin()->first), false);
}

AreaAvatarView* AreaGardenView::GetAvatar(const std::string& id) const {
  const auto found = _avatars.find(id);
  return found == _avatars.end() ? nullptr : found->second.Get();
}

bool AreaGardenView::IsSomebodyAt(Vec3 coord) const {
  return std::ranges::any_of(_avatars, [&](auto& one) { return one.second && one.second->Coord() == coord; });
}

std::vector<AreaAvatarView*> AreaGardenView::GetAnimalAvatars() const {
  std::vector<AreaAvatarView*> animals;
  for (auto& [id, avatar] : _avatars) {
    if (id.starts_with("farmanimal_") && avatar) animals.push_back(avatar.Get());
  }
  return animals;
}

void AreaGardenView::SetNameLabels(bool on) {
  for (auto& [id, entry] : _objects) {
    auto* const furniture = dynamic_cast<FurnitureBehaviour*>(entry.Object.Get());
    if (furniture) on ? furniture->ShowNameLabel() : furniture->HideNameLabel();
  }
  const auto set = [on](auto* person) {
    if (person) on ? person->ShowNameLabel() : person->HideNameLabel();
  };
  for (auto& [id, avatar] : _avatars) {
    if (!avatar) continue;
    set(avatar->Host().Get<NPCView>());
    set(avatar->Host().Get<SkelNPCView>());
  }
}

void AreaGardenView::OnMoveCamera() {
  for (auto& [id, avatar] : _avatars) {
    if (auto* const view = avatar ? avatar->Host().Get<AvatarView>() : nullptr) view->OnMoveCamera();
  }
}

}  // namespace Halvo
