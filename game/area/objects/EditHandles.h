#pragma once
#include "engine/motion/Skeleton.h"
#include "engine/render/text/WorldText.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Handle beside the object being moved, so that the finger does not hide the object. Its picture shows the possible
/// directions.
class MoveHandleBehaviour final : public Component {
 public:
  static MoveHandleBehaviour& Create();
  void ShowHandle(Vec3 baseHandlePosition, float cameraZoomRate);
  void UpdateHandleSize(float cameraZoomRate);
  /// Updates the picture for the current select mode.
  void SetMode();
  void HideHandle() { Host().SetActive(false); }

 private:
  SpriteRenderer* _renderer = nullptr;  // component on the same node
  Vec3 _baseHandlePosition;
};

/// Label with the height of the object being moved. Hidden at height 0.
class ZTextBehaviour final : public Component {
 public:
  /// Creates the label hidden.
  static ZTextBehaviour& Create();
  /// Shows this height. The label disappears one second after the height has returned to 0.
  void UpdateCoordZ(int z);
  /// Sets the height without showing the label.
  void InitCoordZ(int z) { _dispVal = z; }
  void SetBasePosition(Vec3 baseHandlePosition, float cameraZoomRate);
  void UpdateSize(float cameraZoomRate);
  void HideText();

 private:
  WorldText* _text = nullptr;  // component on the same node
  Vec3 _basePosition;
  int _dispVal = 0;
  ScopedSubscription _hide;
};

/// Tool shown above the furniture at which the player cooks or crafts.
class ProductionFurnitureOptionBehaviour final : public Component {
 public:
  static ProductionFurnitureOptionBehaviour& Create(Node& furniture);
  void ShowOption(std::string_view code, int order, bool isFront, bool isReverse);

 private:
  Skeleton* _skeleton = nullptr;  // component on a child node
};

}  // namespace Halvo
