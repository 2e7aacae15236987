#pragma once
#include "game/features/information/WaitBalloon.h"
#include "game/ui/effects/EffectType.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// Icon in the column at the left edge, which shows something current and opens its screen. It only draws; the
/// presenter decides what it shows.
///
/// A locked icon still takes touches, to explain why it is locked. The base class's `Enable` and `Disable` therefore
/// only change the look.
class InformationIcon : public InteractiveUIComponent {
 public:
  bool IsEnter = false;  // whether a finger is on the icon

  virtual void Initialize(WeakRef<ITextureLoader> loader);

  bool IsLocked() const { return _isLocked; }
  virtual void Lock() { SetLocked(true); }
  virtual void Unlock() { SetLocked(false); }
  virtual void SetSelect(bool isSelect, bool isEffect);
  void OnDownMotion();
  void OnUpMotion();
  /// Hides the badge. Icons without a badge do nothing.
  virtual void HideNotiImage() {}

  /// Plays an effect at the icon's centre and scale.
  class EffectBase* PlayEffect(EffectType type, Vec3 offset = {}) const;
  /// Plays a repeated effect that windows cover.
  class EffectBase* PlayLoop(EffectType type) const;
  /// Plays an effect that stays in the column if the icon itself moves.
  void PlayEffectInColumn(EffectType type) const;

  /// Returns null if this icon has no balloon.
  Halvo::WaitBalloon* JustWaitBalloon() const { return _justWaitBalloon.Get(); }
  void ShowJustWaitBalloon(float delay, double seconds);
  void HideJustWaitBalloon(bool doMotion);

  void Enable() override {}
  void Disable() override {}
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _selectImage, _lockFrameImage, _lockIconImage);
    field("justWaitBalloon", _justWaitBalloon, Optional);
  }

 protected:
  void SetLocked(bool isLocked);

  WeakRef<ITextureLoader> _textureLoader;

 private:
  WeakRef<YRImage> _selectImage, _lockFrameImage, _lockIconImage;
  WeakRef<Halvo::WaitBalloon> _justWaitBalloon;
  bool _isLocked = false;
};

/// Icon whose badge shows a count.
class InformationCountIcon : public InformationIcon {
 public:
  int NotificationCount() const { return _notificationCount; }
  void UpdateNotification(int count);
  /// Sets the count to 0 without hiding the badge, which disappears with the tap.
  void ResetNotificationCount() { _notificationCount = 0; }
  void HideNotiImage() override { _notiImage->Hide(); }

  void Describe(auto& field) {
    InformationIcon::Describe(field);
    FIELDS(field, _notiImage, _notiText);
  }

 private:
  WeakRef<YRImage> _notiImage;
  WeakRef<YRText> _notiText;
  int _notificationCount = 0;
};

class InformationNewsIcon final : public InformationCountIcon {};

/// Opens the player's own board. Grey while the board is unavailable, except for its name, which stays legible.
class InformationBbsIcon final : public InformationCountIcon {
 public:
  void Enable() override { SetTint(0xFFFFFF); }
  void Disable() override { SetTint(0x7C7C7C); }

  void Describe(auto& field) {
    InformationCountIcon::Describe(field);
    FIELDS(field, _backgroundImage, _iconImage);
  }

 private:
  void SetTint(uint32_t color);
  WeakRef<YRImage> _backgroundImage, _iconImage;
};

}  // namespace Halvo
