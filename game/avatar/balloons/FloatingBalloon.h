#pragma once
#include "engine/render/Renderer.h"
#include "game/core/Halvo.h"
#include "game/core/records/FieldNames.h"

namespace Halvo {

/// Balloon above an avatar that keeps its size on the screen at every zoom of the area's camera.
///
/// Balloons of a hidden avatar can already be marked as shown. They appear together with the avatar.
class FloatingBalloon : public Component {
 public:
  /// Saves the current position as offset from the avatar.
  void SetUpPosition();
  /// Arguments: position and scale of the avatar.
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
  /// Returns the camera's zoom relative to the initial zoom.
  static float Zoom();
  SortingGroup& Group() const;

  float _balloonPosX = 0, _balloonPosY = 0;
  bool _isShow = false;
};

}  // namespace Halvo
