#pragma once
#include "game/framework/InstancePool.h"
#include "game/ui/effects/EffectBase.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {

/// Pool with the instances of one effect.
class EffectPool final : public InstancePool<EffectBase> {
 public:
  /// `limited`: maximum number of instances; 0 or less for no limit.
  static EffectPool& Create(EffectType type, EffectBase& effect, Node& container, int limited = -1, int min = 0);

  void ReturnEffect(EffectBase& effect);
  /// Returns whether the maximum number of instances is playing.
  bool IsExhausted() const { return _limited > 0 && _createCount >= _limited && IdleCount() == 0; }
  void Shrink() { InstancePool::Shrink(_min); }
  /// Allows the pool to create another instance.
  void OnDestroying(EffectBase& effect) override;

 private:
  void OnCreated(EffectBase& effect) override;

  int _limited = -1, _min = 0, _createCount = 0;
};

}  // namespace Halvo
