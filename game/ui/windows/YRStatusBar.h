#pragma once
// Gauges for the player's status.
#include "game/core/names/ProjectScene.h"
#include "game/core/records/SharedData.h"
#include "game/ui/toolkit/YRElastic.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

class EffectBase;

/// Bar that grows with its value, with an icon, a button and a text below it.
class YRStatusBar : public InteractiveUIComponent {
 public:
  WeakRef<YRThickButton> RightButton;

  YRImage& IconImage() const { return *_iconImage; }
  YRStatusBar& SetProgress(float value, float max);
  YRStatusBar& SetValueTextMessage(std::string text);
  YRStatusBar& SetValueTextColor(uint32_t color);
  YRStatusBar& SetOutline(uint32_t color, int distanceX, int distanceY, float alpha = 1);
  YRStatusBar& UnsetOutline();
  YRStatusBar& SetIconTextMessage(std::string text);
  YRStatusBar& SetBottomTextMessage(std::string text) { return _bottomText->SetText(std::move(text)), *this; }
  void ShowBottomText() { _bottomContainer->Show(); }
  void HideBottomText() { _bottomContainer->Hide(); }

  void OnWake() override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _backgroundImage, _frameImage, _barImage, _iconImage);
    field("valueText", _valueText, Optional);
    field("iconText", _iconText, Optional);
    field("rightButton", RightButton);
    FIELDS(field, _bottomContainer, _bottomText);
  }

 protected:
  WeakRef<YRImage> _backgroundImage, _frameImage;
  WeakRef<YRElasticImage> _barImage;
  WeakRef<YRImage> _iconImage;
  WeakRef<YRText> _valueText, _iconText;
  WeakRef<YRImage> _bottomContainer;
  WeakRef<YRText> _bottomText;
};

/// Stamina gauge, which is golden while stamina is unlimited.
class YRStaminaBar final : public YRStatusBar {
 public:
  bool UnlimitedStaminaMode = false;

  void UpdateData(const StaminaData& data);
  void UpdateUnlimitedStaminaData(const StaminaData& data, bool playEffect);
  void SetUnlimitedStaminaMode();
  void SetNormalStaminaMode();
  void PlayUnlimitedStaminaEffect();
  void PlayUnlimitedStaminaEffectStart();
  void StopUnlimitedStaminaEffect();
  void BounceIcon();
  /// Must be called before the effect can be shown.
  void SetUnlimitedStaminaEffectSortingOrder(const ProjectScene& scene, int canvasLayer);

  void OnDestroy() override;
  void Describe(auto& field) {
    YRStatusBar::Describe(field);
    FIELDS(field, _normalFrameImage, _normalBarImage, _normalIconImage, _unlimitedStaminaFrameImage,
           _unlimitedStaminaBarImage, _unlimitedStaminaIconImage);
  }

 private:
  void Dress(const SpriteRef& frame, const SpriteRef& bar, const SpriteRef& icon, int fontSize, float indent);

  SpriteRef _normalFrameImage, _normalBarImage, _normalIconImage, _unlimitedStaminaFrameImage,
      _unlimitedStaminaBarImage, _unlimitedStaminaIconImage;
  WeakRef<EffectBase> _unlimitedStaminaEffect;
  std::string _scene;
  int _canvasLayer = 0;
};

}  // namespace Halvo
