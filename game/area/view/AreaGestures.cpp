#include "game/area/view/AreaGestures.h"

#include "engine/ui/PointerDispatcher.h"
#include "engine/ui/Ui.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/services/ModeUtility.h"

namespace Halvo {

void AreaGestures::ListenTo(GestureDetectorBehaviour& detector) {
  const auto listen = [&](const GestureEvent& event, auto& on, auto handler) {
    event.Subscribe(_area, [&on, handler](const GestureInformation& gesture) { (on.*handler)(gesture); });
  };
  using Handler = void (AreaGestures::*)(const GestureInformation&);
  listen(detector.OnPointerDown, *this, &AreaGestures::OnPointerDown);
  listen(detector.OnPointerUp, *this, Handler(&AreaGestures::OnPointerUp));
  listen(detector.OnTap, *this, &AreaGestures::OnTapGesture);
  listen(detector.OnSwipe, *this, &AreaGestures::OnSwipeGesture);
  listen(detector.OnPinchIn, _area.CameraWork, &AreaCameraWork::OnPinchInGesture);
  listen(detector.OnPinchOut, _area.CameraWork, &AreaCameraWork::OnPinchOutGesture);
  detector.OnRest.Subscribe(_area, [this](const GestureInformation& gesture) {
    if (!_questmotionLockScreen) _area.CameraWork.MoveCamera(gesture);
  });
  detector.OnCancelled.Subscribe(_area, [this] { OnPointerCancelled(); });
}

void AreaGestures::ChangeSelectMode() {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  _area.Marks.UpdateFurnitureHandleMode();
  _area.Placement.ShowHiddenFurniture(mode == SelectMode::SelectFurniture || IsEditOrRemoval(mode));

  using MoveMode = AreaObjectManipulator::MoveMode;
  auto& manipulator = _area.Manipulator;
  switch (mode) {
    case SelectMode::Normal:
    case SelectMode::Design:
      _area.MultiSelect.EndSequences();
      _area.Marks.Clear();
      break;
    case SelectMode::EditPut:
    case SelectMode::EditMoveXY: return manipulator.SetMoveMode(MoveMode::XY);
    case SelectMode::ContinuousPut:
    case SelectMode::EditMoveFree: return manipulator.SetMoveMode(MoveMode::Free);
    case SelectMode::EditMoveZ: return manipulator.SetMoveMode(MoveMode::Z);
    default: break;
  }
}

// ---- Locks

void AreaGestures::WaitingMotionLockScreen(float autoUnlockTime) {
  _waitingMotionLockScreen = true;
  _waitingMotionUnLockObserver.Cancel();
  if (autoUnlockTime > 0) WaitingMotionUnLockScreen(autoUnlockTime);
}

void AreaGestures::WaitingMotionUnLockScreen(float delay) {
  _waitingMotionUnLockObserver.Cancel();
  const auto unlock = [this] { _waitingMotionLockScreen = false; };
  if (delay == 0) unlock();
  else _waitingMotionUnLockObserver = After(_area, delay, unlock);
}

// ---- Gestures

Vec3 AreaGestures::WorldPoint(Vec3 screen) const { return _area.MainCamera().ToWorld(screen); }

void AreaGestures::OnPointerDown(const GestureInformation& gesture) {
  _manualCollectingDrop = false;
  _area.CameraWork.StopFling();
  UpdatePositionIndicator(gesture);
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  const Vec3 point = WorldPoint(gesture.Current), cell = ToCellCoord(point);
  _isSecondPress = IsSecondPress(gesture, point, cell);
  if (IsEdit(mode)) _area.EditGestures.OnPointerDownEdit(gesture);  // also starts drags
  else if (_isSecondPress) return;
  else if (IsGardenJob(mode)) BeginSelection(point, cell);
  else if (mode == SelectMode::EditBulkRemove) _area.MultiSelect.Objects.BeginSequence(ToCellCoordOfPicture(point));
}

void AreaGestures::BeginSelection(Vec3 point, Vec3 cell) {
  const Vec3 intended = ToIntendedCoord(point, cell);
  _isPlantBehind = intended != cell;
  _area.MultiSelect.Cells.BeginSequence(intended);
}

/// Returns whether this press is the second one of a double tap. OnTapGesture() ignores such a tap, since it would undo
/// what the first tap has done, or hit what the first tap has uncovered. While the player selects cells, a quick tap on
/// another cell counts, and so does a quick tap that aims at another plant.
bool AreaGestures::IsSecondPress(const GestureInformation& gesture, Vec3 point, Vec3 cell) {
  const Vec3 lastPoint = std::exchange(_pressedPoint, point), lastCell = std::exchange(_pressedCell, cell);
  if (!IsGardenJob(ModeUtility::CurrentAreaMode)) return gesture.IsRepeat;
  const bool isQuick = World::Now() - _tapTime < PointerDispatcher::DOUBLE_CLICK;
  return isQuick && lastCell == cell && ToIntendedCoord(lastPoint, cell) == ToIntendedCoord(point, cell);
}

void AreaGestures::OnPointerUp(const GestureInformation& gesture) {
  _manualCollectingDrop = false;
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  const bool slides = mode == SelectMode::Normal || mode == SelectMode::ShowPlantList ||
                      mode == SelectMode::SelectFurniture || mode == SelectMode::Design;
  _area.CameraWork.Release(gesture, slides && !_questmotionLockScreen);
  UpdatePositionIndicator(gesture);

  if (IsGardenJob(mode)) {
    auto& cells = _area.MultiSelect.Cells;
    if (const auto last = cells.GetLastSelectedCode()) {
      _area.OnUpdateSelectedPlantInfoBalloon(*last);
      if (cells.GetState() == MultiCellSelector::State::Adding) _area.Taps.MoveSelfAvatarNearGrowthTarget(*last);
    }
    cells.EndSequence();
  } else if (IsEdit(mode)) {
    _area.EditGestures.OnPointerUpEditMove();
  } else if (mode == SelectMode::EditBulkRemove) {
    _area.MultiSelect.Objects.EndSequence();
  }
  OnPointerUp();
}

void AreaGestures::OnPointerCancelled() {
  _manualCollectingDrop = false;
  _area.CameraWork.Release({}, false);
  _area.MultiSelect.EndSequences();
  if (IsEdit(ModeUtility::CurrentAreaMode)) _area.EditGestures.OnPointerUpEditMove();
  OnPointerUp();
}

void AreaGestures::OnPointerUp() {
  if (IsEditOrRemoval(ModeUtility::CurrentAreaMode)) _area.OnEditViewRaycast(true);
}

void AreaGestures::OnTapGesture(const GestureInformation& gesture) {
  _tapTime = World::Now();
  if (_questmotionLockScreen || _waitingMotionLockScreen) {
    // Ends the drag, so that the next press doesn't continue it.
    _area.MultiSelect.EndSequences();
    return;
  }
  if (_isSecondPress) return OnPointerCancelled();
  _area.OnCloseMenuUI();
  UpdatePositionIndicator(gesture);
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  if (IsGardenJob(mode)) {
    _area.Taps.OnTapGestureGardenJob(gesture);
    _area.Taps.MoveWorkingAvatar(gesture);
    _area.MultiSelect.Cells.EndSequence();
  } else if (IsEdit(mode)) {
    _area.EditGestures.OnTapGestureEditMove(gesture);
    _area.OnEditViewRaycast(true);
  } else if (IsPullUp(mode)) {
    _area.OnEndPullUpUI();
  } else {
    switch (mode) {
      case SelectMode::Normal: return _area.Taps.SmartSelect(WorldPoint(gesture.Origin));
      case SelectMode::ShowPlantList: return _area.OnEndShowPlantList();
      case SelectMode::SelectFurniture: return _area.OnEndShowFurnitureList();
      case SelectMode::EditBulkRemove: _area.MultiSelect.Objects.EndSequence(); return _area.OnEditViewRaycast(true);
      case SelectMode::ShowFriendsList: return _area.OnEndShowFriendsList();
      case SelectMode::Camera:
      case SelectMode::Playing: return _area.Taps.OnTapGestureCamera(gesture);
      case SelectMode::Information: return _area.OnCloseInfoUI();
      default: break;
    }
  }
}

void AreaGestures::OnSwipeGesture(const GestureInformation& gesture) {
  if (_manualCollectingDrop || _questmotionLockScreen) return;
  UpdatePositionIndicator(gesture);
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  if (IsEditOrRemoval(mode)) _area.OnEditViewRaycast(false);
  if (IsGardenJob(mode) || mode == SelectMode::EditBulkRemove) OnSwipeMultiSelect(gesture);
  else if (IsEdit(mode)) _area.EditGestures.OnSwipeEditMove(gesture);
  else _area.CameraWork.MoveCamera(gesture);
}

void AreaGestures::OnSwipeMultiSelect(const GestureInformation& gesture) {
  const Vec3 point = WorldPoint(gesture.Current);
  auto& cells = _area.MultiSelect.Cells;
  if (std::exchange(_isPlantBehind, false) && cells.GetState() == MultiCellSelector::State::Adding) {
    cells.CancelSequence();  // this is a drag, which starts at the frontmost plant instead
    cells.BeginSequence(_pressedCell);
  }
  const bool selects = ModeUtility::CurrentAreaMode == SelectMode::EditBulkRemove
                           ? _area.MultiSelect.Objects.OnPointerMove(ToCellCoordOfPicture(point))
                           : cells.OnPointerMove(ToCellCoord(point));
  if (!selects) _area.CameraWork.MoveCamera(gesture);
}

void AreaGestures::UpdatePositionIndicator(const GestureInformation& gesture) {
  if (!_area.IsCellPositionIndicatorActive()) return;  // looking up the cell is expensive
  const Vec3 point = WorldPoint(gesture.Current);
  _area.CellPositionIndicator().UpdateInfo(point, _area.World().FindCeilingCoordByPosition(point));
}

// ---- Cells

Vec3 AreaGestures::ToCellCoord(Vec3 point) const {
  // Plants extend beyond their cells.
  const auto touched = Ui::ShapesAt(point.Flat());
  const auto* const plant = touched.empty() ? nullptr : touched.front()->Get<PlantBehaviour>();
  return plant ? plant->LogicalCoord : ToGroundCoord(point);
}

Vec3 AreaGestures::ToGroundCoord(Vec3 point) const {
  if (const auto cell = _area.World().FindMostForwardPlacedCellByPosition(point)) return cell->first;
  return _area.Grid().PositionToCoord(point, 0);
}

/// Returns the cell that the player probably means. If the frontmost plant is already selected and the touch is above
/// its soil, that is a selectable plant behind it, provided that one more can be selected.
Vec3 AreaGestures::ToIntendedCoord(Vec3 point, Vec3 cell) const {
  constexpr float FINGER = 16;
  if (_area.MultiSelect.Cells.IsFull()) return cell;
  const auto isPlant = [](const IPlaceChangableObject* object, DisplayState state) {
    return object && object->Kind() == CellType::Plant && object->DisplayState() == state;
  };
  const bool isAbovePlot = ToGroundCoord(point) != cell;
  if (!isAbovePlot || !isPlant(_area.Garden().GetObjectByCoord(cell), DisplayState::Selected)) return cell;
  for (const float up : {0.f, FINGER, -FINGER}) {
    for (const float aside : {0.f, FINGER, -FINGER}) {
      const auto* const seen = _area.Garden().GetObjectByPosition(point + Vec3(aside, up));
      if (isPlant(seen, DisplayState::Selectable)) return seen->LogicalCoord;
    }
  }
  return cell;
}

Vec3 AreaGestures::ToCellCoordOfPicture(Vec3 point) const {
  const auto* const seen = _area.Garden().GetObjectByPosition(point);
  return seen ? seen->LogicalCoord : ToCellCoord(point);
}

Vec3 AreaGestures::ToCellCoordWithTempWorld(Vec3 point) const {
  if (const auto cell = _area.SelectionWorld().FindMostForwardPlacedCellByPosition(point)) return cell->first;
  return ToCellCoord(point);
}

}  // namespace Halvo
