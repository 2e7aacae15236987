#pragma once
#include "game/ui/toolkit/YRBalloon.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// Button of the fishing screen above the gardening menu. Shows badges for new fish and a glow while an abundance of
/// fish lasts.
class FishingInformationButton final : public BaseUIComponent {
 public:
  void OnClick(Callback<void()> action);
  void SetLockImage(bool isLocked);
  void ShowLockInfoBalloon();
  void HideLockInfoBalloon();
  /// `text`: shown in a balloon until the player taps it. If empty, an earlier balloon stays.
  void ShowNotification(bool isNew, bool isLimited, bool isUseChum, bool isAbundance, const std::string& text);
  void SetShown(bool isShown);
  void UpdateAbundanceTimer(std::string text);
  void HideAbundanceTimer();
  /// Returns an empty text unless a countdown runs.
  std::string GetAbundanceTimerTxt() const;
  bool IsUseChum() const { return _isUseChum; }
  bool IsAbundance() const { return _isAbundance; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _newIcon, _limitedBalloon, _useChumBalloon, _lockImage, _unlockImage, _timerDisplay,
           _timerText, _abundanceIcon, _abundanceGlow, _fishingTitle);
  }

 private:
  YRBalloon& MakeBalloon(bool isLock);
  void UpdateUI();
  void ShowAbundance();
  void StopMotions();

  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _newIcon, _limitedBalloon, _useChumBalloon;
  SpriteRef _lockImage, _unlockImage;
  WeakRef<YRImage> _timerDisplay;
  WeakRef<YRText> _timerText;
  WeakRef<YRImage> _abundanceIcon, _abundanceGlow, _fishingTitle;
  WeakRef<YRBalloon> _lockInfoBalloon, _textNotificationBalloon;
  bool _isShow = false, _isNew = false, _isLimited = false, _isUseChum = false, _isAbundance = false;
};

}  // namespace Halvo
