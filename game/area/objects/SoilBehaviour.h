#pragma once
#include "game/area/objects/LightPillarBehaviour.h"
#include "game/area/objects/PlaceChangableObject.h"
#include "game/core/names/Constant.h"
#include "game/ui/effects/EffectBase.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {

class ContentLoader;

/// A plot, on which one plant can grow. It also shows what is done to that plant.
class SoilBehaviour final : public IFurniture {
 public:
  static constexpr const char* DEFAULT_CODE = "soil_normal_br_1905";

  /// Without a code it is the soil that everybody has.
  static SoilBehaviour& Create(uint64_t id, const Isometric::Grid& grid, WeakRef<ContentLoader> loader,
                               std::string code);

  CellType Kind() const override { return CellType::Soil; }
  /// Shows the usual soil if its own can't be had. Ends in any case.
  Task<> LoadAndApplyImage(bool animate);
  void ApplyImage(const TextureRef& texture, bool animate);

  void AdjustPosition() override;
  Vec3 GetHandlePosition() const override;

  void ApplySelectEffect() override;
  void ApplyWaterEffect();
  void ApplyHarvestEffect();
  void ApplyPlantEffect();
  void CleanSelectedLoopEffect();

  void OnDestroy() override { CleanSelectedLoopEffect(); }

 private:
  void OnDisplayStateChanged() override;
  EffectBase* Play(EffectType type, const LayerName& layer, int order) const;
  EffectBase* Play(EffectType type) const { return Play(type, SortingLayerDefine::Object, OrderAbove()); }
  int OrderAbove() const;
  Vec3 Middle() const;
  void ShowPillar(bool on);

  SpriteRenderer* _sprite = nullptr;  // beside it
  WeakRef<ContentLoader> _loader;
  WeakRef<LightPillarBehaviour> _lightPillar;  // made when it is first chosen
  WeakRef<EffectBase> _selectedLoopEffect;
};

}  // namespace Halvo
