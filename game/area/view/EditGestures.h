#pragma once
#include "game/framework/GestureDetectorBehaviour.h"

namespace Halvo {

class AreaBehaviour;

/// Touches in edit mode: picking objects up, dragging them or their handle, and dragging new ones out of the list.
/// AreaObjectManipulator does the rest.
class EditGestures {
 public:
  explicit EditGestures(AreaBehaviour& area) : _area(area) {}

  void OnPointerDownEdit(const GestureInformation& gesture);
  void OnSwipeEditMove(const GestureInformation& gesture);
  void OnPointerUpEditMove();
  void OnTapGestureEditMove(const GestureInformation& gesture);
  /// Creates the prepared object under the finger that drags it out of the list.
  void StartPutPreparedFurniture(Vec2 screenPoint);
  void MakeFurnitureSelectedToEditAt(Vec3 cell);

 private:
  AreaBehaviour& _area;
  bool _isPickingHandle = false;
  Vec3 _diffSelectedFurniture;  // offset from the finger to the object that is dragged by its handle
};

}  // namespace Halvo
