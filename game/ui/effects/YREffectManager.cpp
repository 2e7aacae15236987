#include "game/ui/effects/YREffectManager.h"

#include "engine/base/Log.h"
#include "engine/scene/Layout.h"
#include "game/ui/effects/EffectDefine.h"

namespace Halvo {

static constexpr auto NAMES = EnumNames(EffectType());

std::string GetContentId(EffectType type) {
  std::string id = "effect-";
  for (const char c : NAMES.at(size_t(type))) {
    const bool isCapital = c >= 'A' && c <= 'Z';
    if (isCapital && !id.ends_with('-')) id += '-';
    id += isCapital ? char(c - 'A' + 'a') : c;
  }
  return id;
}

void YREffectManager::Initialize() {
  if (GetPool(EffectType::CommonEmpty)) return;
  auto& empty = Node::Create("CommonEmpty", &Host()).Add<CommonEmptyEffect>();
  _pools[EffectType::CommonEmpty] = EffectPool::Create(EffectType::CommonEmpty, empty, Host(), -1, 30);
}

Task<bool> YREffectManager::Load() {
  for (const EffectLoaderInfo& info : EffectDefine::COMMON_EFFECT_LIST) {
    const auto layout = Resources::Get<Template>("effects/" + GetContentId(info.effectType));
    if (!layout) continue;  // playing this effect later shows nothing
    Node& node = layout->Clone(&Host());
    EffectPool& pool = EffectPool::Create(info.effectType, *node.Get<EffectBase>(), Host(), info.limited, info.minHold);
    co_await NextFrame();
    co_await pool.Preload(info.preload, 2);
    _pools[info.effectType] = pool;
  }
  _isLoaded = true;
  co_return true;
}

EffectPool* YREffectManager::GetPool(EffectType type) const {
  const auto found = _pools.find(type);
  return found == _pools.end() ? nullptr : found->second.Get();
}

EffectBase* YREffectManager::Play(EffectType type, const LayerName& layerName, int sortingOrder, Node* anchor,
                                  Vec3 position, Vec2 scale, bool isLocalPosition, std::optional<Colour> color,
                                  std::optional<EffectCustomData> customData) {
  if (!_isLoaded) return nullptr;
  EffectPool* pool = GetPool(type);
  if (!pool || !EffectEnable || pool->IsExhausted()) pool = GetPool(EffectType::CommonEmpty);

  EffectBase& effect = pool->Rent();
  Node& node = effect.Host();
  if (anchor) node.SetParent(anchor);
  isLocalPosition ? node.SetPosition(position) : node.SetWorldPosition(position);
  node.SetWorldRotation(0);
  node.SetScale(scale);
  effect.SetLayer(node.Parent()->Layer);
  effect.SetSortingLayerName(layerName);
  effect.SetSortingOrder(sortingOrder);
  effect.SetColor(color);
  effect.CustomData = customData;
  return &effect.Play();
}

void YREffectManager::Remove(EffectType type) {
  if (EffectPool* const pool = GetPool(type)) pool->Host().Destroy();
  _pools.erase(type);
}

void YREffectManager::Shrink() {
  for (auto& [type, pool] : _pools) pool->Shrink();
}

Task<> YREffectManager::Preload(EffectType type, int count, int perFrame) {
  if (EffectPool* const pool = GetPool(type)) co_await pool->Preload(count, perFrame);
  else Engine::Log::Warning(std::string(NAMES.at(size_t(type))) + "is not exist.");
}

}  // namespace Halvo
