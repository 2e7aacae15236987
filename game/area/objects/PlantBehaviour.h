#pragma once
#include "game/area/objects/PlaceChangableObject.h"
#include "game/area/objects/PlantMetadata.h"
#include "game/area/objects/SpriteEffects.h"
#include "game/framework/RetryTimer.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {

class ContentLoader;

/// View of a plant. It sways and has a different picture for each of its four growth levels.
class PlantBehaviour final : public IPlaceChangableObject {
 public:
  static PlantBehaviour& Create(uint64_t id, std::string code, int level, const Isometric::Grid& grid,
                                WeakRef<ContentLoader> loader);

  CellType Kind() const override { return CellType::Plant; }
  int GrowthLevel() const { return _growthLevel; }
  void SetGrowthLevel(int level);
  /// Returns when the picture of the current level is shown. Logs an error if it can't be loaded, and tries again
  /// later. A newer call replaces an older one.
  Task<> LoadAndApplyImage(bool doMotion);

  void AdjustPosition() override;

  void ApplySelectEffect() override;
  void ApplyItemLuckEffect();
  void ApplyItemShizukusanEffect();

 private:
  void OnDisplayStateChanged() override;
  void ShowState();
  void ApplyImage(const PlantMetadata::PlantImageMetadata& place, const TextureRef& texture);
  void ApplyShakeEffect(ShaderType type);
  void Play(EffectType type) const;

  SpriteRenderer* _sprite = nullptr;  // component on the same node
  WeakRef<ContentLoader> _loader;
  int _growthLevel = 1;
  unsigned _loads = 0;
  RetryTimer _nextTry;
  float _offset = 0;  // distance from the upper corner of the cell down to the foot of the plant
};

}  // namespace Halvo
