#pragma once
#include "engine/motion/Skeleton.h"
#include "engine/render/text/WorldText.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Lies beside the piece that is being moved, for fingers that would hide the piece itself. It shows which ways it
/// goes.
class MoveHandleBehaviour final : public Component {
 public:
  static MoveHandleBehaviour& Create();
  void ShowHandle(Vec3 baseHandlePosition, float cameraZoomRate);
  void UpdateHandleSize(float cameraZoomRate);
  /// Follows the select mode.
  void SetMode();
  void HideHandle() { Host().SetActive(false); }

 private:
  SpriteRenderer* _renderer = nullptr;  // beside it
  Vec3 _baseHandlePosition;
};

/// The height of the piece that is being moved. On the ground there is none to see.
class ZTextBehaviour final : public Component {
 public:
  /// Hidden.
  static ZTextBehaviour& Create();
  /// Back on the ground it tells so for a second.
  void UpdateCoordZ(int z);
  /// As if it had told this height.
  void InitCoordZ(int z) { _dispVal = z; }
  void SetBasePosition(Vec3 baseHandlePosition, float cameraZoomRate);
  void UpdateSize(float cameraZoomRate);
  void HideText();

 private:
  WorldText* _text = nullptr;  // beside it
  Vec3 _basePosition;
  int _dispVal = 0;
  ScopedSubscription _hide;
};

/// The sign of a work over the furniture where it is done.
class ProductionFurnitureOptionBehaviour final : public Component {
 public:
  static ProductionFurnitureOptionBehaviour& Create(Node& furniture);
  void ShowOption(std::string_view code, int order, bool isFront, bool isReverse);

 private:
  Skeleton* _skeleton = nullptr;  // below it
};

}  // namespace Halvo
