#pragma once
#include "game/framework/GestureDetectorBehaviour.h"

namespace Halvo {

class AreaBehaviour;

/// Fingers while the player furnishes: they pick a piece up, drag it, by its handle too, and pull new ones out of the
/// list. The manipulator does the rest.
class EditGestures {
 public:
  explicit EditGestures(AreaBehaviour& area) : _area(area) {}

  void OnPointerDownEdit(const GestureInformation& gesture);
  void OnSwipeEditMove(const GestureInformation& gesture);
  void OnPointerUpEditMove();
  void OnTapGestureEditMove(const GestureInformation& gesture);
  /// The prepared piece appears under the finger that has pulled it out of the list.
  void StartPutPreparedFurniture(Vec2 screenPoint);
  void MakeFurnitureSelectedToEditAt(Vec3 cell);

 private:
  AreaBehaviour& _area;
  bool _isPickingHandle = false;
  Vec3 _diffSelectedFurniture;  // from the finger to the piece that it holds by the handle
};

}  // namespace Halvo
