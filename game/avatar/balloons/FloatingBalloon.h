#pragma once
#include "engine/render/Renderer.h"
#include "game/core/Halvo.h"
#include "game/core/records/FieldNames.h"

namespace Halvo {

/// A balloon above an avatar that keeps its size on the screen, however far the area's camera looks.
///
/// It may be marked as shown while its avatar is hidden. Then it appears with the avatar.
class FloatingBalloon : public Component {
 public:
  /// From now on it stands where it is now, seen from the avatar.
  void SetUpPosition();
  /// For an avatar at this place and of this size.
  virtual void UpdatePosition(Vec3 localPosition, Vec2 localScale) = 0;

  bool IsShow() const { return _isShow; }
  void ShowBalloon(bool isActive);
  void HideBalloon();
  virtual void Show() { Host().SetActive(true); }
  virtual void Hide() { Host().SetActive(false); }
  virtual void Clean() { HideBalloon(); }

  virtual void SetSortingLayer(const std::string& layer);
  virtual void SetSortingOrder(int order) = 0;

 protected:
  /// How far the area's camera looks, in parts of the first zoom.
  static float Zoom();
  SortingGroup& Group() const;

  float _balloonPosX = 0, _balloonPosY = 0;
  bool _isShow = false;
};

}  // namespace Halvo
