#pragma once
#include "engine/motion/Motion.h"
#include "game/features/information/InformationIcon.h"
#include "game/ui/effects/EffectBase.h"

namespace Halvo {

/// Icon of the harvest boost: an apple that fills with each harvest. During a boost it empties again beside a
/// countdown. A squirrel shows that boosts currently last longer.
class InformationAbundanceIcon final : public InformationIcon {
 public:
  /// `part`: how full the apple is, or how much of the boost has passed, from 0 to 1. `firstMessage` is shown once the
  /// icon is visible.
  void SetData(bool isCountUp, float part, bool isBonus, std::string firstMessage, bool doMotion);
  void SetUnAvailable();
  void SetBonus(bool isBonus);
  void StartTimer() { ChangeLook(Timer, true); }
  void UpdateAbundanceHarvestCount(float part);
  /// Called every second of a boost. An empty message shows no balloon.
  void UpdateAbundanceTime(float part, std::string timerText, std::string message);
  /// Called when the column of icons appears.
  void ShowInformationIcon(float delay);
  void HideInformationIcon();

  void Unlock() override;
  void SetSelect(bool isSelect, bool isEffect) override;

  void Describe(auto& field) {
    InformationIcon::Describe(field);
    FIELDS(field, _rectMask, _countUp, _full, _timer, _stringImgMax, _timerDisplay, _timerText, _title, _bonusIcon,
           _risuTail);
  }

 private:
  enum Look { CountUp, Full, Timer };

  /// Without `doMotion` the look changes at once.
  void ChangeLook(Look look, bool doMotion);
  void ShowParts(Look look, bool on, bool doMotion, float seconds, Ease ease);
  void ShowLettering(bool doMotion);
  void HideLettering(bool doMotion, float seconds);
  void Pulse(float delay);
  void Pop(float from, float seconds);
  void FillUp();
  void ShowMessage(std::string message, float delay, double seconds);
  void WagTail(float seconds);
  Vec2 GetCountGaugeSize() const;

  WeakRef<BaseUIComponent> _rectMask, _bonusIcon, _title;
  std::vector<WeakRef<YRImage>> _countUp, _full, _timer;  // plate, fruit and glow for each look of the icon
  WeakRef<YRImage> _stringImgMax, _timerDisplay, _risuTail;
  WeakRef<YRText> _timerText;
  WeakRef<EffectBase> _timerLoopEffect;
  Tween _bodyTween;
  std::string _message;  // message that is shown once the icon is visible
  float _part = 0;
  bool _isAvailable = false, _isShown = false, _isBonus = false;
};

}  // namespace Halvo
