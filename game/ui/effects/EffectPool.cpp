#include "game/ui/effects/EffectPool.h"

#include "engine/base/Log.h"

namespace Halvo {

EffectPool& EffectPool::Create(EffectType type, EffectBase& effect, Node& container, int limited, int min) {
  Node& node = Node::Create(GetContentId(type) + "_pool", &container);
  effect.Host().SetActive(false);
  effect.Host().SetParent(&node);
  auto& pool = node.Add<EffectPool>();
  pool._type = type;
  pool._template = effect;
  pool._limited = limited;
  pool._min = min;
  return pool;
}

void EffectPool::CreateInstance() {
  EffectBase& effect = Clone(*_template, &Host());
  effect.Initalize();
  effect._pool = *this;
  ++_createCount;
  _idle.push_back(&effect);
}

EffectBase& EffectPool::Rent() {
  if (_idle.empty()) CreateInstance();
  EffectBase& effect = *_idle.front();
  _idle.erase(_idle.begin());
  effect.Host().SetScale({1, 1});
  effect.Host().SetActive(true);
  return effect;
}

void EffectPool::ReturnEffect(EffectBase& effect) {
  if (Contains(effect)) {
    Log::Info("this effect exists pool!!: pieceType = " + effect.Host().Name);
    return;
  }
  _idle.push_back(&effect);
  effect.Host().SetActive(false);
  effect.Host().SetParent(&Host());
}

bool EffectPool::Contains(const EffectBase& effect) const { return std::ranges::count(_idle, &effect) > 0; }

Task<> EffectPool::Preload(int count, int perFrame) {
  while (EffectCount() < count) {
    for (int i = 0; i < perFrame && EffectCount() < count; ++i) CreateInstance();
    co_await NextFrame();
  }
}

void EffectPool::Shrink() {
  for (const int keep = std::max(_min, EffectCount() / 2); EffectCount() > keep;) {
    EffectBase& oldest = *_idle.front();
    Forget(oldest);
    oldest.Host().Destroy();
  }
}

void EffectPool::Forget(EffectBase& effect) {
  effect._pool = nullptr;
  std::erase(_idle, &effect);
  --_createCount;
}

}  // namespace Halvo
