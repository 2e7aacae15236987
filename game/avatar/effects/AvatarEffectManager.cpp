#include "game/avatar/effects/AvatarEffectManager.h"

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/avatar/AvatarTemplates.h"
#include "game/avatar/compose/AvatarCreator.h"
#include "game/core/names/Constant.h"
#include "game/core/services/Logger.h"

namespace Halvo {

// ---- AvatarEffectSkel

Node* AvatarEffectSkel::GetParentContainer(std::string_view slotName) const {
  const auto words = Strings::Split(slotName, '_');
  const bool isUnder = words[0].starts_with("back");
  const std::string_view side = !isUnder ? words[0] : words.size() > 1 ? words[1] : std::string_view();
  if (side.starts_with('f')) return &(isUnder ? _frontUnderContainer : _frontOverContainer)->Host();
  if (side.starts_with('b')) return &(isUnder ? _backUnderContainer : _backOverContainer)->Host();
  Halvo::Log::Debug("<color=#FF4001>【特殊着用】正しく命名されていないスロットがあります：</color>", slotName);
  return nullptr;
}

Task<> AvatarEffectSkel::Initialize(std::string key, LayerDic layerDic, int posX, int posY) {
  _layerDic = std::move(layerDic);
  const SkeletonRef data = co_await AvatarCreator::Loader().LoadSkel("avatar", std::move(key), false);
  if (!data) throw std::runtime_error("the effect has no skeleton");
  _skelSkeleton->Show(data);
  Pose().SetPosition({float(posX), float(posY)});
  SetAnchor({0.5f, 0.5f}, {0.5f, 0.5f});
  SetPivot({0.5f, 0.5f});

  int order = 0;
  _pieces = _skelSkeleton->SplitIntoPieces();
  for (const auto& piece : _pieces) {
    Node* const container = piece->RestImage.empty() ? nullptr : GetParentContainer(piece->Slot);
    piece->SetEnabled(container != nullptr);
    if (!container) continue;
    piece->Host().SetParent(container);
    piece->SortingLayer = SortingLayerDefine::Avatar;
    piece->Order = order++;
  }
  const std::pair<const char*, WeakRef<SortingGroup>> containers[]{{"frontOver", _frontOverContainer},
                                                                   {"frontUnder", _frontUnderContainer},
                                                                   {"backOver", _backOverContainer},
                                                                   {"backUnder", _backUnderContainer}};
  for (const auto& [name, group] : containers) {
    group->SortingLayer = SortingLayerDefine::Avatar;
    if (const auto entry = _layerDic.find(name); entry != _layerDic.end()) group->Order = entry->second;
  }
  AnimationList = data->Animations();
  SetAnimation("ready", false);
}

Task<> AvatarEffectSkel::Initialize(std::string key, float scale, LayerDic layerDic, int posX, int posY) {
  co_await Initialize(std::move(key), std::move(layerDic), posX, posY);
  Host().SetScale({scale, scale});  // scales the parent, since the pieces are in containers beside the skeleton
}

REGISTER_COMPONENT(AvatarEffectSkel);

// ---- AvatarEffectManager

Task<> AvatarEffectManager::CreateEffect(std::string code, YRLayeredSkel::LayerDic layerDic) {
  constexpr float SCALE = 0.25f;
  constexpr int SETTLES = 2;  // frames until the first pose of an animation is visible
  Node& node = AvatarTemplates::Instance().Effect->Clone(&Host());
  auto& effect = *node.Get<AvatarEffectSkel>();
  node.SetActive(false);
  _avatarEffectSkel = effect;
  _currentAnimationName.clear();
  const auto created = co_await Try(effect.Initialize(std::move(code), SCALE, std::move(layerDic), 0, 0));
  if (!created) {
    Clear();
    std::rethrow_exception(created.Error);
  }
  SetAnimation("ready", false);
  _createDelayObserver = AfterFrames(*this, SETTLES, [this] {
    if (!_avatarEffectSkel || !_container) return;
    Node& shown = _avatarEffectSkel->Host();
    shown.SetParent(_container.Get());
    shown.SetActive(true);
    for (Visual* const visual : shown.FindAllInSubtree<Visual>()) visual->Host().Layer = Host().Layer;
    SetWait();
  });
}

void AvatarEffectManager::Clear() {
  _createDelayObserver.Cancel();
  _directionDelayObserver.Cancel();
  if (_avatarEffectSkel) _avatarEffectSkel->Host().Destroy();
  _avatarEffectSkel = nullptr;
  _currentAnimationName.clear();
}

bool AvatarEffectManager::Has(std::string_view animation) const {
  return _avatarEffectSkel &&
         std::ranges::find(_avatarEffectSkel->AnimationList, animation) != _avatarEffectSkel->AnimationList.end();
}

void AvatarEffectManager::SetAnimation(const std::string& animationName, bool isLoop) {
  if (!Has(animationName) || animationName == _currentAnimationName) return;
  _currentAnimationName = animationName;
  _avatarEffectSkel->SetAnimation(animationName, isLoop);
}

Vec2 AvatarEffectManager::GetInvertScale(std::string_view key, int dir) {
  return {(dir == 1 || dir == 3) && !key.starts_with("r_") ? -1.f : 1.f, 1};
}

/// Chooses an animation drawn for this direction, if there is one. Others are mirrored.
std::string AvatarEffectManager::Choose(std::string_view name) const {
  const std::string back = "back_" + std::string(name);
  if (_direction == 1 && Has("r_" + std::string(name))) return "r_" + std::string(name);
  if (_direction == 3 && Has("r_" + back)) return "r_" + back;
  return !IsFront() && Has(back) ? back : std::string(name);
}

void AvatarEffectManager::SetWait() {
  if (!_avatarEffectSkel) return;
  const std::string name = Choose("waiting_0");
  Mirror(name);
  SetAnimation(name, true);
}

void AvatarEffectManager::SetMove() {
  if (!_avatarEffectSkel) return;
  if (!Has("move") && !Has("back_move")) return SetWait();
  _directionDelayObserver.Cancel();
  const std::string name = Choose("move");
  Mirror(name);
  SetAnimation(name, true);
}

void AvatarEffectManager::SetStop() { SetAnimation(!IsFront() && Has("back_stop") ? "back_stop" : "stop", false); }

void AvatarEffectManager::SetStopForShare() {
  if (!_avatarEffectSkel) return;
  _container->SetScale({1, 1});
  SetAnimation("stop", false);
}

void AvatarEffectManager::ChangeDirection(int dir) {
  _direction = dir;  // stored, since the effect may still be loading
  if (!_avatarEffectSkel || !_container) return;
  if (!_currentAnimationName.ends_with("waiting_0") || Choose("waiting_0") == _currentAnimationName) {
    return Mirror(_currentAnimationName);
  }
  SetAnimation("ready", false);
  // SetWait() chooses the animation after a frame, since the direction may change again until then.
  _directionDelayObserver = AfterFrames(*this, 1, [this] { SetWait(); });
}

REGISTER_COMPONENT(AvatarEffectManager);

}  // namespace Halvo
