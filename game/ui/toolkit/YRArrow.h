#pragma once
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// "Here!": springs towards what it points at, rests and springs again.
class YRArrow final : public BaseUIComponent {
 public:
  bool IsUseable() const { return _isUseable; }
  void SetUseable(bool val) { _isUseable = val; }
  void Initialize(std::string_view direction) { UpdateDirection(direction); }
  /// "up", "down", "left" or "right". It is hidden then.
  void UpdateDirection(std::string_view direction);
  /// One that may not be used is hidden.
  void ShowUIMotion(bool doMotion = true, float delay = 0);
  void HideUIMotion(bool doMotion = true);
  void Clean();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _arrow, _upArrow, _downArrow, _leftArrow, _rightArrow);
  }

 private:
  void Spring(float delay);

  WeakRef<YRImage> _arrow;
  SpriteRef _upArrow, _downArrow, _leftArrow, _rightArrow;
  Vec2 _movePosition;  // where it rests
  bool _isUseable = true;
};

}  // namespace Halvo
