#pragma once
#include "game/ui/toolkit/YRImage.h"

namespace Halvo {

/// Arrow that points at something: it springs towards it, rests and springs again.
class YRArrow final : public BaseUIComponent {
 public:
  bool IsUseable() const { return _isUseable; }
  void SetUseable(bool val) { _isUseable = val; }
  void Initialize(std::string_view direction) { UpdateDirection(direction); }
  /// `direction`: "up", "down", "left" or "right". Hides the arrow.
  void UpdateDirection(std::string_view direction);
  /// Does nothing unless the arrow is useable.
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
  Vec2 _movePosition;  // position at rest
  bool _isUseable = true;
};

}  // namespace Halvo
