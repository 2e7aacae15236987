#pragma once
#include "game/ui/toolkit/YRBalloon.h"
#include "game/ui/toolkit/YRBaseButton.h"

namespace Halvo {

/// The pond over the gardening menu. Marks tell what is new there, and a halo that many fish bite just now.
class FishingInformationButton final : public BaseUIComponent {
 public:
  void OnClick(Callback<void()> action);
  void SetLockImage(bool isLocked);
  void ShowLockInfoBalloon();
  void HideLockInfoBalloon();
  /// Without a text the one before stays until it is tapped away.
  void ShowNotification(bool isNew, bool isLimited, bool isUseChum, bool isAbundance, const std::string& text);
  void SetShown(bool isShown);
  void UpdateAbundanceTimer(std::string text);
  void HideAbundanceTimer();
  /// Empty while nothing is counted down.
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
