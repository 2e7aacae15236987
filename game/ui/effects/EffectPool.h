#pragma once
#include "game/ui/effects/EffectBase.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {

/// The instances of one effect. Those that don't play wait below its node for their turn.
class EffectPool final : public Component {
 public:
  /// The template sleeps here from now on. A limit of 0 or less is none.
  static EffectPool& Create(EffectType type, EffectBase& effect, Node& container, int limited = -1, int min = 0);

  /// The one that has waited longest, or a new one.
  EffectBase& Rent();
  void ReturnEffect(EffectBase& effect);
  bool Contains(const EffectBase& effect) const;
  int EffectCount() const { return int(_idle.size()); }
  /// Whether all that may exist are playing.
  bool IsUsedUp() const { return _limited > 0 && _createCount >= _limited && _idle.empty(); }

  /// Makes more until so many wait.
  Task<> Preload(int count, int perFrame);
  /// Lets half of those go that wait, the oldest first, and keeps the least number.
  void Shrink();
  /// One is gone. So another may be made.
  void Forget(EffectBase& effect);

 private:
  void CreateInstance();

  EffectType _type = EffectType::CommonEmpty;
  Ref<EffectBase> _template;
  std::vector<EffectBase*> _idle;
  int _limited = -1, _min = 0, _createCount = 0;
};

}  // namespace Halvo
