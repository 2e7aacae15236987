#include "game/ui/effects/EffectPool.h"

#include "engine/base/Log.h"

namespace Halvo {

EffectPool& EffectPool::Create(EffectType type, EffectBase& effect, Node& container, int limited, int min) {
  auto& pool = Node::Create(GetContentId(type) + "_pool", &container).Add<EffectPool>();
  pool.SetTemplate(effect);
  pool._limited = limited;
  pool._min = min;
  return pool;
}

void EffectPool::OnCreated(EffectBase& effect) {
  effect._pool = *this;
  ++_createCount;
}

void EffectPool::OnDestroying(EffectBase& effect) {
  effect._pool = nullptr;
  --_createCount;
}

void EffectPool::ReturnEffect(EffectBase& effect) {
  if (effect.Host().IsDestroyed()) return;  // the effect was stopped because its anchor is being destroyed
  if (Contains(effect)) return Log::Info("this effect exists pool!!: pieceType = " + effect.Host().Name);
  Return(effect);
}

}  // namespace Halvo
