#pragma once
#include "game/framework/InstancePool.h"
#include "game/ui/effects/EffectBase.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {

/// The instances of one effect.
class EffectPool final : public InstancePool<EffectBase> {
 public:
  /// A limit of 0 or less is none.
  static EffectPool& Create(EffectType type, EffectBase& effect, Node& container, int limited = -1, int min = 0);

  void ReturnEffect(EffectBase& effect);
  /// Whether all that may exist are playing.
  bool IsExhausted() const { return _limited > 0 && _createCount >= _limited && IdleCount() == 0; }
  void Shrink() { InstancePool::Shrink(_min); }
  /// One is gone. So another may be made.
  void OnDestroying(EffectBase& effect) override;

 private:
  void OnCreated(EffectBase& effect) override;

  int _limited = -1, _min = 0, _createCount = 0;
};

}  // namespace Halvo
