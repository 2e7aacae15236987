#pragma once
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Text such as "+ 120" beside a counter. Slides in, counts up as icons land, and fades out a while after the last one.
class DropCountView final : public BaseUIComponent {
 public:
  bool HelpMode = false;  // whether the player is in another garden, where the text slides in from further down

  /// `type`: "stamina", "furniture", "item", "coin", "garden" or "gem".
  void Initialize(Vec2 defaultPosition, std::string_view type, bool isRare);
  void AddValue(int val, bool isLast, std::optional<Vec2> initDefaultPos = {});
  void ShowUIMotion(std::optional<Vec2> initDefaultPos = {});
  void HideUIMotion(float delay, std::optional<Vec2> initDefaultPos = {});
  void Reset();
  bool IsShow() const { return _isShow; }

  void OnUpdate(float dt) override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _valueText);
  }

 private:
  void ShowValue(int value);
  void SetAlpha(float alpha);
  float HiddenX() const { return _defaultPosition.x + (_isRight ? 8 : -8); }

  WeakRef<YRText> _valueText;
  uint32_t _color = 0;
  bool _isRare = false, _isRight = true, _isShow = false;
  int _dispValue = 0, _value = 0;
  int _from = 0;                   // value at which the current count began
  float _time = 0, _duration = 0;  // seconds since the count began, and seconds that it takes
  Vec2 _defaultPosition;
  ScopedSubscription _hideObserver;
};

/// Basket that appears when items fly to the bag, bounces with each one and disappears after the last.
class BasketView final : public BaseUIComponent {
 public:
  void Reset();
  void Show() override;
  void HideIcon();
  void Collect(bool isLast);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _icon);
  }

 private:
  WeakRef<YRImage> _icon;
  ScopedSubscription _hideTimer;
};

}  // namespace Halvo
