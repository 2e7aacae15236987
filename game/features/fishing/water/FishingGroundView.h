#pragma once
#include "game/ui/toolkit/AreaTouchSurface.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRSkel.h"

namespace Halvo {

/// Scenery of a spot in three layers: behind the fish, in front of them, and in front of the avatar. Also receives
/// touches.
class FishingGroundView final : public AreaTouchSurface {
 public:
  Callback<void(Vec2)> PointerClick;  // position relative to the middle of the screen, called when the finger goes down

  void Initialize();
  void RestartPreparation();

  // Each function throws if its layer can't be loaded.
  Task<> LoadBackgroundSkel(std::string code) { return Load(_backSkel, std::move(code)); }
  Task<> LoadWaterFrontSkel(std::string code) { return Load(_waterFrontSkel, std::move(code)); }
  Task<> LoadAvatarFrontSkel(std::string code) { return Load(_avatarFrontSkel, std::move(code)); }
  void SetupBackgroundSkel();
  void SetupWaterFrontSkel();
  void SetupAvatarFrontSkel();
  /// Multiplies the scale of all layers.
  void UpdateScale(float scale);
  void StartAnimation();

  YRImage& TapArea() const { return *_tapArea; }
  /// Invisible image whose size and position are those of the scenery.
  YRImage& AreaRulerImage() const { return *_areaRulerImage; }
  // These return null until the layer has loaded.
  YRSkel* BackgroundSkel() const { return _backSkel.Get(); }
  YRSkel* WaterFrontSkel() const { return _waterFrontSkel.Get(); }
  YRSkel* AvatarFrontSkel() const { return _avatarFrontSkel.Get(); }

  // Includes clicks, so that PointerDispatcher leaves out the second press of a double click on another element.
  unsigned HandledEvents() const override { return Down | Click; }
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

/// Layer that covers the scene behind a window.
class FishingFrontUILayer final : public BaseUIComponent {
 public:
  using BaseUIComponent::Show;
  /// `isGradient`: adds a bright background, for pleasant news.
  void Show(bool isGradient);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background);
  }

 private:
  WeakRef<YRImage> _background;
};

}  // namespace Halvo
