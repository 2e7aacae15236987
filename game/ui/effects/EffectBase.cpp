#include "game/ui/effects/EffectBase.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/ui/effects/EffectPool.h"

namespace Halvo {

REGISTER_COMPONENT(ParticleEffect);
REGISTER_COMPONENT(ParticleLoopEffect);
REGISTER_COMPONENT(EffectParticleSystemApplyColor);
REGISTER_COMPONENT(EffectForceSortingOrder);

void EffectBase::Initalize() { _colorChangeTargets = Host().FindAllInSubtree<IEffectApplyColor>(); }

void EffectBase::SetColor(std::optional<Colour> color) {
  _color = color;
  for (auto* target : _colorChangeTargets) target->SetColor(color);
}

void EffectBase::Stop(bool) { ReturnToPool(); }

void EffectBase::ReturnToPool() {
  if (_pool && !_pool->Contains(*this)) _pool->ReturnEffect(*this);
}

void EffectBase::OnDestroy() {
  if (_pool) _pool->OnDestroying(*this);
}

EffectBase& CommonEmptyEffect::Play() {
  ReturnToPool();
  return *this;
}

// ---- particles

void ParticleEffectBase::Initalize() {
  _particleSystems = Host().FindAllInSubtree<Particles>();
  _renderers = Host().FindAllInSubtree<Renderer>();
  for (auto* one : _particleSystems) one->Live.reserve(one->Limit);  // avoids allocations while the effect plays
  EffectBase::Initalize();
}

void ParticleEffectBase::SetLayer(int layer) {
  EffectBase::SetLayer(layer);
  for (auto* one : _particleSystems) one->Host().Layer = layer;
}

void ParticleEffectBase::SetSortingLayerName(const LayerName& name) {
  EffectBase::SetSortingLayerName(name);
  for (auto* one : _renderers) one->SortingLayer = name;
}

void ParticleEffectBase::SetSortingOrder(int order) {
  EffectBase::SetSortingOrder(order);
  for (auto* one : _renderers) one->Order = order;
}

EffectBase& ParticleEffectBase::Play() {
  _stopping = false;
  Host().SetActive(true);
  for (auto* one : _particleSystems) {
    one->Stop();  // an earlier playback may have been interrupted
    one->Clear();
    one->Play();
  }
  return *this;
}

void ParticleEffectBase::Stop(bool) {
  if (!Active()) return ReturnToPool();
  // Moves the effect out of its anchor, which the caller often hides next.
  Node* const anchor = Host().Parent();
  if (anchor && anchor->Parent()) Host().SetParent(anchor->Parent(), true);
  for (auto* one : _particleSystems) one->Stop();
  _stopping = true;
}

bool ParticleEffectBase::HasFadedOut() const {
  return _stopping && std::ranges::all_of(_particleSystems, [](auto* one) { return one->Live.empty(); });
}

void ParticleEffect::Initalize() {
  ParticleEffectBase::Initalize();
  _hasEffectForceSortingOrder = !Host().FindAllInSubtree<EffectForceSortingOrder>().empty();
}

void ParticleEffect::SetSortingOrder(int order) {
  if (!_hasEffectForceSortingOrder) ParticleEffectBase::SetSortingOrder(order);
}

float ParticleEffect::Duration() {
  if (_duration >= 0) return _duration;
  for (const auto* one : _particleSystems) {
    _duration = std::max(_duration, one->Duration() + one->LongestDelay() + one->LongestLife());
  }
  return _duration;
}

EffectBase& ParticleEffect::Play() {
  _left = Duration();
  return ParticleEffectBase::Play();
}

void ParticleEffect::OnUpdate(float dt) {
  _left -= dt;
  if (_left <= 0 || HasFadedOut()) ReturnToPool();
}

void ParticleLoopEffect::Stop(bool isImmediately) { isImmediately ? ImmediatelyStop() : ParticleEffectBase::Stop(); }

void ParticleLoopEffect::ImmediatelyStop() {
  for (auto* one : _particleSystems) {
    one->Stop();
    one->Clear();
  }
  ReturnToPool();
}

void ParticleLoopEffect::Pause() {
  for (auto* one : _particleSystems) one->Pause();
}

void ParticleLoopEffect::Resume() {
  for (auto* one : _particleSystems) one->Play();
}

void ParticleLoopEffect::OnUpdate(float) {
  if (HasFadedOut()) ReturnToPool();
}

// ---- components inside effects

void EffectParticleSystemApplyColor::OnWake() { _defaultColor = Host().Get<Particles>()->StartColour; }

void EffectParticleSystemApplyColor::SetColor(std::optional<Colour> color) {
  if (color && _useDefaultAlpha) color->a = _defaultColor.a;
  Host().Get<Particles>()->StartColour = color.value_or(_defaultColor);
}

void EffectForceSortingOrder::SetSortingOrder(int order) {
  for (auto* one : Host().FindAllInSubtree<Renderer>()) one->Order = order;
}

}  // namespace Halvo
