#pragma once
#include "game/features/information/WaitBalloon.h"
#include "game/ui/effects/EffectType.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// A sign. It tells of something that goes on, and leads there. Signs only draw: the presenter knows what they mean.
///
/// A locked one takes touches all the same, to say why it is locked. The toolkit's `Enable` and `Disable` only change
/// looks here.
class InformationIcon : public InteractiveUIComponent {
 public:
  bool IsEnter = false;  // a finger is on it

  virtual void Initialize(WeakRef<ITextureLoader> loader);

  bool IsLocked() const { return _isLocked; }
  virtual void Lock() { SetLocked(true); }
  virtual void Unlock() { SetLocked(false); }
  virtual void SetSelect(bool isSelect, bool isEffect);
  void OnDownMotion();
  void OnUpMotion();
  /// The mark that says that something waits, where it has one.
  virtual void HideNotiImage() {}

  /// On the sign, whose size it shares.
  class EffectBase* PlayEffect(EffectType type, Vec3 offset = {}) const;
  /// Windows cover it.
  class EffectBase* PlayLoop(EffectType type) const;
  /// At the sign's place in the column.
  void PlayEffectInColumn(EffectType type) const;

  /// Null if it never says anything.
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

/// One whose mark counts what is new.
class InformationCountIcon : public InformationIcon {
 public:
  int NotificationCount() const { return _notificationCount; }
  void UpdateNotification(int count);
  /// The player looks at them. The mark goes with the tap.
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

/// Leads to the player's own board. It is grey while that is closed.
class InformationBbsIcon final : public InformationCountIcon {
 public:
  void Enable() override { Paint(0xFFFFFF); }
  void Disable() override { Paint(0x7C7C7C); }

  void Describe(auto& field) {
    InformationCountIcon::Describe(field);
    FIELDS(field, _backgroundImage, _iconImage, _titleText);
  }

 private:
  void Paint(uint32_t color);
  WeakRef<YRImage> _backgroundImage, _iconImage;
  WeakRef<YRText> _titleText;
};

}  // namespace Halvo
