#pragma once
#include <map>

#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/ui/effects/EffectPool.h"

namespace Halvo {

/// Plays the game's short effects anywhere: over a plant, on a button, in the water. All are made ready at the start,
/// so that playing one loads and builds nothing.
class YREffectManager final : public QNKit::ComponentSingleton<YREffectManager> {
 public:
  static constexpr Vec2 DEFAULT_SCALE{100,
                                      100};  // in the garden; on a canvas it is ViewConfiguration::EffectCanvasScale

  bool EffectEnable = true;  // else all that is played is empty

  void Initialize();
  /// Makes the pools, a little in each frame. True when all are there.
  Task<bool> Load();
  bool IsLoaded() const { return _isLoaded; }

  /// Null until the effects are loaded, later never. The position is one in the anchor or one in the world. Keep what
  /// loops in a Ref, to stop it.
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
  /// What plays goes on.
  void Remove(EffectType type);
  /// Gives the memory of half the waiting instances back.
  void Shrink();
  Task<> Preload(EffectType type, int count, int perFrame);

 private:
  std::map<EffectType, WeakRef<EffectPool>> _pools;
  bool _isLoaded = false;
};

}  // namespace Halvo
