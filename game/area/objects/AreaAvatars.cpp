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
constexpr std::array CACHED_NPCS{"spine_npc_non", "spine_npc_pixy_dividud"};

/// Inactive parent of the cached avatars, in the current area.
WeakRef<Node> cacheContainer;
std::map<std::string, WeakRef<AreaAvatarView>> cachedAvatars;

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
  const auto* const person = avatar->Host().Get<AvatarView>();
  const bool isNpcKept =
      std::ranges::find(CACHED_NPCS, avatar->Code()) != CACHED_NPCS.end() && !LocalPreferences::LowMemoryMode.Get();
  // An incomplete avatar is loaded again next time.
  const bool isCached = avatar->Avatar().IsSelf() ? person && person->HasAllParts : isNpcKept;
  if (isForceRemove || !isCached) {
    avatar->Host().Destroy();
    return true;
  }
  if (!cacheContainer) {
    cacheContainer = Node::Create("_avatarCacheContainer", &_objectsLayer);
    cacheContainer->SetActive(false);
  }
  avatar->Avatar().HideAreaAvatarBalloon();
  avatar->Host().SetParent(cacheContainer.Get());
  WeakRef<AreaAvatarView>& place = cachedAvatars[avatar->Code()];
  if (place) place->Host().Destroy();
  place = avatar;
  return true;
}

AreaAvatarView* AreaGardenView::TakeCacheAvatar(const std::string& code) {
  const auto found = cachedAvatars.find(code);
  if (found == cachedAvatars.end()) return nullptr;
  const WeakRef<AreaAvatarView> avatar = found->second;
  cachedAvatars.erase(found);
  if (!avatar || avatar->IsInCurrentQuality()) return avatar.Get();
  avatar->Host().Destroy();
  return nullptr;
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
