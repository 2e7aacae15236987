#pragma once
#include <map>

#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/ui/effects/EffectPool.h"

namespace Halvo {

/// Plays the game's short effects anywhere, for example over a plant, on a button or in the water. All effects are
/// created at the start, so that playing one loads and allocates nothing.
class YREffectManager final : public QNKit::ComponentSingleton<YREffectManager> {
 public:
  /// Scale in the garden. Effects on a canvas use ViewConfiguration::EffectCanvasScale.
  static constexpr Vec2 DEFAULT_SCALE{100, 100};

  bool EffectEnable = true;  // while false, all effects are invisible

  void Initialize();
  /// Creates the pools, a few instances in each frame. Returns true when all are ready.
  Task<bool> Load();
  bool IsLoaded() const { return _isLoaded; }

  /// Returns null until the effects have been loaded, never afterwards. `position` is relative to `anchor`, or in world
  /// coordinates if `isLocalPosition` is false. Keep a looping effect in a WeakRef to stop it.
  EffectBase* Play(EffectType type, const LayerName& layerName, int sortingOrder, Node* anchor, Vec3 position,
                   Vec2 scale, bool isLocalPosition = true, std::optional<Colour> color = {},
                   std::optional<EffectCustomData> customData = {});
  EffectBase* Play(EffectType type, const LayerName& layerName, int sortingOrder, Node* anchor, Vec3 position,
                   bool isLocalPosition = true, std::optional<Colour> color = {},
                   std::optional<EffectCustomData> customData = {}) {
    return Play(type, layerName, sortingOrder, anchor, position, DEFAULT_SCALE, isLocalPosition, color, customData);
  }

  bool Contains(EffectType type) const { return _pools.contains(type); }
  EffectPool* GetPool(EffectType type) const;
  /// Removes the pool of an effect. Playing instances continue.
  void Remove(EffectType type);
  /// Destroys half of the idle instances.
  void Shrink();
  Task<> Preload(EffectType type, int count, int perFrame);

 private:
  std::map<EffectType, WeakRef<EffectPool>> _pools;
  bool _isLoaded = false;
};

}  // namespace Halvo
