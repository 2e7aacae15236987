#pragma once
#include "game/area/objects/LightPillarBehaviour.h"
#include "game/area/objects/PlaceChangableObject.h"
#include "game/core/names/Constant.h"
#include "game/framework/RetryTimer.h"
#include "game/ui/effects/EffectBase.h"
#include "game/ui/effects/EffectType.h"

namespace Halvo {

class ContentLoader;

/// View of a soil, the plot on which one plant can grow. It also plays the effects of gardening.
class SoilBehaviour final : public IFurniture {
 public:
  static constexpr const char* DEFAULT_CODE = "soil_normal_br_1905";

  /// An empty code stands for the default soil.
  static SoilBehaviour& Create(uint64_t id, const Isometric::Grid& grid, WeakRef<ContentLoader> loader,
                               std::string code);

  CellType Kind() const override { return CellType::Soil; }
  /// Shows the default soil until its own picture can be loaded. Never throws.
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
  /// Shows the picture of this soil. Returns false if it can't be loaded.
  Task<bool> Show(std::string code, bool animate);
  void OnDisplayStateChanged() override;
  EffectBase* Play(EffectType type, const LayerName& layer, int order) const;
  EffectBase* Play(EffectType type) const { return Play(type, SortingLayerDefine::Object, OrderAbove()); }
  int OrderAbove() const;
  Vec3 Middle() const;
  void ShowPillar(bool on);

  SpriteRenderer* _sprite = nullptr;  // component on the same node
  WeakRef<ContentLoader> _loader;
  WeakRef<LightPillarBehaviour> _lightPillar;  // created when the soil is first selected
  WeakRef<EffectBase> _selectedLoopEffect;
  RetryTimer _nextTry;
};

}  // namespace Halvo
