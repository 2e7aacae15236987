#pragma once
#include "game/area/objects/PlaceChangableObject.h"
#include "game/area/objects/PlantMetadata.h"
#include "game/area/objects/SpriteEffects.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {

class ContentLoader;

/// A plant on a plot. It sways, and has another picture at each of its four levels.
class PlantBehaviour final : public IPlaceChangableObject {
 public:
  static PlantBehaviour& Create(uint64_t id, std::string code, int level, const Isometric::Grid& grid,
                                WeakRef<ContentLoader> loader);

  CellType Kind() const override { return CellType::Plant; }
  int GrowthLevel() const { return _growthLevel; }
  void SetGrowthLevel(int level);
  /// Ends when the picture is shown or, with a line in the log, can't be had. Of several only the latest shows its one.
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

  SpriteRenderer* _sprite = nullptr;  // beside it
  WeakRef<ContentLoader> _loader;
  int _growthLevel = 1;
  unsigned _loads = 0;
  float _offset = 0;  // of its foot from the upper corner of the cell
};

}  // namespace Halvo
