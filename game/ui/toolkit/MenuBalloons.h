#pragma once
// Badges and balloons on the buttons of menus, which announce something new.
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Picture that pops up, pulsates while it is in use, and grows under a finger.
class MenuBalloon : public BaseUIComponent {
 public:
  bool IsUse() const { return _isUse; }
  void Initialize() {}
  void ShowUIMotion();
  void HideUIMotion();
  // Hide and show the balloon together with its menu. It reappears only if it was in use.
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

/// Badge for something new, a work that can be made, or a player who has arrived.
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

/// Balloon that can also stay visible without pulsating.
class WaitingBalloon : public MenuBalloon {
 public:
  void WaitModeUIMotion(bool doPopMotion);

 protected:
  void StopAndHide();
};

/// Announces an offer and shows its remaining time.
class MenuIconTargetBalloon final : public WaitingBalloon {
 public:
  YRText& CountText() const { return *_countText; }
  /// Selects the text by the beginning of the label: "target", "beginner" or "sale". Other labels leave it unchanged.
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

/// Thick button with a name below it.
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
