#pragma once
#include "game/ui/toolkit/AreaTouchSurface.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// A spot with its three layers: behind the fish, over them, and before the player. It tells where it is touched.
class FishingGroundView final : public AreaTouchSurface {
 public:
  Callback<void(Vec2)> PointerClick;  // from the middle of the screen, as soon as the finger is down

  void Initialize();
  void RestartPreparation();

  // Each throws if its layer can't be had.
  Task<> LoadBackgroundSkel(std::string code) { return Load(_backSkel, std::move(code)); }
  Task<> LoadWaterFrontSkel(std::string code) { return Load(_waterFrontSkel, std::move(code)); }
  Task<> LoadAvatarFrontSkel(std::string code) { return Load(_avatarFrontSkel, std::move(code)); }
  void SetupBackgroundSkel();
  void SetupWaterFrontSkel();
  void SetupAvatarFrontSkel();
  /// All layers, by this factor.
  void UpdateScale(float scale);
  void StartAnimation();

  YRImage& TapArea() const { return *_tapArea; }
  /// Its size and place stand for those of the scenery.
  YRImage& AreaRulerImage() const { return *_areaRulerImage; }
  // Null until they are loaded.
  YRSkel* BackgroundSkel() const { return _backSkel.Get(); }
  YRSkel* WaterFrontSkel() const { return _waterFrontSkel.Get(); }
  YRSkel* AvatarFrontSkel() const { return _avatarFrontSkel.Get(); }

  unsigned HandledEvents() const override { return Down; }
  void OnDown(const Pointer& pointer) override;

  void Describe(auto& field) {
    AreaTouchSurface::Describe(field);
    FIELDS(field, _tapArea, _areaRulerImage);
  }

 private:
  Task<> Load(WeakRef<YRSkel>& layer, std::string code);
  void Setup(YRSkel& layer, int canvas);

  WeakRef<YRImage> _tapArea, _areaRulerImage;
  WeakRef<YRSkel> _backSkel, _waterFrontSkel, _avatarFrontSkel;
};

/// Lies over the scene behind a window.
class FishingFrontUILayer final : public BaseUIComponent {
 public:
  using BaseUIComponent::Show;
  /// Good news have a bright background.
  void Show(bool isGradient);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background);
  }

 private:
  WeakRef<YRImage> _background;
};

}  // namespace Halvo
