#include "game/area/view/EditGestures.h"

#include "engine/ui/Ui.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/services/ModeUtility.h"

namespace Halvo {

void EditGestures::OnPointerDownEdit(const GestureInformation& gesture) {
  Vec3 point = _area.MainCamera().ToWorld(gesture.Origin);
  _isPickingHandle = false;  // the last drag may have ended over the UI
  const auto touched = Ui::ShapesAt(point.Flat());
  const bool isHandle = std::ranges::find(touched, &_area.Marks.Handle()) != touched.end();
  const bool isCell = _area.SelectionWorld().FindMostForwardPlacedCellByPosition(point).has_value();
  // The object can also be dragged by its handle or anywhere above its cells, since thin objects are hard to hit.
  const bool isBody = _area.SelectionGarden().GetObjectByPosition(point) || _area.Manipulator.IsInBox(point);
  const bool isAside = isHandle || (!isCell && isBody);
  if (auto* const held = isAside ? _area.Manipulator.CurrentFurniture() : nullptr) {
    const bool isSoil = dynamic_cast<SoilBehaviour*>(held);
    const Vec3 place = held->Host().Position() + Vec3(0, isSoil ? 16 : -32);
    _isPickingHandle = true;
    _diffSelectedFurniture = place - point;
    point = place;
  }
  _area.Manipulator.OnPointerDown(_area.Gestures.ToCellCoordWithTempWorld(point), point);
}

void EditGestures::OnSwipeEditMove(const GestureInformation& gesture) {
  const bool puts = ModeUtility::CurrentAreaMode == SelectMode::EditPut;
  Vec3 point = _area.MainCamera().ToWorld(gesture.Current);
  if (_isPickingHandle && !puts) point += _diffSelectedFurniture;
  const Vec3 cell = _area.World().FindAttachableCeilingCoordByPosition(point);
  if (!_area.Manipulator.OnPointerMove(cell, point)) _area.CameraWork.MoveCamera(gesture);
  else if (!puts) _area.OnHideEditDescription();
}

void EditGestures::OnPointerUpEditMove() {
  _isPickingHandle = false;
  _area.Manipulator.OnPointerUp();
}

void EditGestures::OnTapGestureEditMove(const GestureInformation& gesture) {
  const Vec3 point = _area.MainCamera().ToWorld(gesture.Current);
  // The selected object is in SelectionGarden(), not in Garden().
  const bool isInHand = _area.SelectionGarden().GetObjectByPosition(point);
  const auto held = isInHand ? _area.Manipulator.CurrentCoord() : std::nullopt;
  _area.Manipulator.OnTap(held.value_or(_area.Gestures.ToCellCoordOfPicture(point)), point);
}

void EditGestures::StartPutPreparedFurniture(Vec2 screenPoint) {
  const Vec3 cell = _area.Gestures.ToCellCoordWithTempWorld(_area.MainCamera().ToWorld(screenPoint));
  IFurniture* const furniture = _area.Placement.CreatePrepared();
  if (!furniture) return;
  _area.Marks.ShowFurnitureHandle(*furniture);
  _isPickingHandle = true;
  _diffSelectedFurniture = Vec3(-32, 32) - _area.Marks.Handle().Position().Flat();
  _area.Manipulator.OnPointerDownPut(cell, _area.Grid().CoordToPosition(cell), *furniture);
  if (auto* const fingers = _area.Host().Get<GestureDetectorBehaviour>()) fingers->ContinueDrag(screenPoint);
  _area.Placement.LoadPrepared(*furniture);
  _area.OnEditFurniturePut(furniture->Code());  // removes the piece again if the player has none left
}

void EditGestures::MakeFurnitureSelectedToEditAt(Vec3 cell) {
  _area.Manipulator.OnPointerDown(cell, _area.Grid().CoordToPosition(cell));
}

}  // namespace Halvo
