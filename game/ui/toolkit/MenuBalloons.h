#pragma once
// What stands on the buttons of menus to tell of something new.
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// A picture that pops up and breathes for as long as it is in use, and grows under a finger.
class MenuBalloon : public BaseUIComponent {
 public:
  bool IsUse() const { return _isUse; }
  void Initialize() {}
  void ShowUIMotion();
  void HideUIMotion();
  // With its menu. It comes back if it was in use.
  void OnHideMenuUI();
  void OnShowMenuUI();
  void OnEnter() { Grow(1.2f, 0.24f); }
  void OnExit() { Grow(1, 0.3f); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _balloonImage);
  }

 protected:
  void Grow(float scale, float seconds);
  virtual Node& Grown() const { return Host(); }

  WeakRef<YRImage> _balloonImage;
  bool _isUse = false;
};

/// The badge: something is new, a work can be made, or somebody has come.
class NotificationBalloon final : public MenuBalloon {
 public:
  void SetNewIcon() { SetIcon(_newNotification, 25, 22); }
  void SetNewWorkIcon() { SetIcon(_newworkNotification, 24, 21); }
  void SetArrivalIcon() { SetIcon(_arrivalNotification, 24, 21); }

  void Describe(auto& field) {
    MenuBalloon::Describe(field);
    FIELDS(field, _anchorObject, _newNotification, _newworkNotification, _arrivalNotification);
  }

 private:
  void SetIcon(const SpriteRef& icon, float width, float height);
  Node& Grown() const override { return _anchorObject->Host(); }

  WeakRef<BaseUIComponent> _anchorObject;
  SpriteRef _newNotification, _newworkNotification, _arrivalNotification;
};

/// Can also wait: then it is there, but doesn't go on breathing.
class WaitingBalloon : public MenuBalloon {
 public:
  void WaitModeUIMotion(bool doPopMotion);

 protected:
  void StopAndHide();
};

/// Announces an offer, with the time that is left.
class MenuIconTargetBalloon final : public WaitingBalloon {
 public:
  YRText& CountText() const { return *_countText; }
  /// By how the label begins: "target", "beginner" or "sale". Of others it keeps what it says.
  void UpdateBalloon(std::string_view label);
  void Reset();

  void Describe(auto& field) {
    MenuBalloon::Describe(field);
    FIELDS(field, _countText, _descriptionText);
  }

 private:
  WeakRef<YRText> _countText, _descriptionText;
};

/// Announces a special shop.
class SpecialShopBalloon final : public WaitingBalloon {
 public:
  YRText& BalloonText() const { return *_text; }
  void Reset();

  void Describe(auto& field) {
    MenuBalloon::Describe(field);
    FIELDS(field, _text);
  }

 private:
  WeakRef<YRText> _text;
};

/// A thick button with a name below it.
class MenuButton final : public YRThickButton {
 public:
  WeakRef<YRText> NameLabel;

  void SetNameText(std::string text) { NameLabel->SetText(std::move(text)); }
  void SetNameTextColor(uint32_t color) { NameLabel->SetColor(color); }

  void Describe(auto& field) {
    YRThickButton::Describe(field);
    field("nameLabel", NameLabel);
  }
};

}  // namespace Halvo
