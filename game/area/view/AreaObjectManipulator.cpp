#include "game/area/view/AreaObjectManipulator.h"

#include "game/area/objects/FurnitureBehaviour.h"
#include "game/area/objects/PlantBehaviour.h"
#include "game/area/objects/SoilBehaviour.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/services/ModeUtility.h"

namespace Halvo {
namespace {

constexpr float LAST_X = AreaConstant::MaxAreaWidthF - 1, LAST_Y = AreaConstant::MaxAreaDepthF - 1,
                TOP = AreaConstant::MaxAreaHeightF;

}  // namespace

// ---- Touches

void AreaObjectManipulator::OnPointerDownPut(Vec3 cell, Vec3 point, IFurniture& furniture) {
  const auto& garden = _area.Garden();
  if (!garden.IsInAvailableArea(cell)) cell = {garden.GetNearestValidFootprint(cell.x, cell.y), cell.z};
  End();
  _pointOrigin = point;
  _coordOrigin = cell;
  _coordDiff = {};
  furniture.SetLocalCoord(cell);
  auto target = std::make_unique<AreaObjectGroup>(cell);
  target->Add(furniture);
  _area.SelectionGarden().Add(cell, furniture);
  _isSwipingObject = true;
  OnEditFurnitureSelected(SelectType::NewItem, &furniture);
  Begin(std::move(target), std::nullopt);
}

bool AreaObjectManipulator::OnPointerDown(Vec3 cell, Vec3 point) {
  Register();
  _isSwipingObject = _target && !_area.SelectionGarden().GetObjectsByCoord(cell).empty();
  if (!_isSwipingObject) return false;
  _pointOrigin = point;
  _coordOrigin = cell;
  _coordDiff = _coord - cell;
  OnEditFurnitureSelected(SelectType::Continue, CurrentFurniture());
  return true;
}

bool AreaObjectManipulator::OnPointerMove(Vec3 cell, Vec3 point) {
  if (!_target || !_isSwipingObject) return false;
  const auto& grid = _area.Grid();
  const Vec3 offset = point - _pointOrigin;
  Vec3 coord = _coordOrigin;
  if (_mode == MoveMode::XY) {
    coord += grid.PositionToCoord(offset, 0).Flat();
  } else if (_mode == MoveMode::Z) {
    coord.z += std::trunc(grid.PositionYToCoordZ(offset.y));
  } else if (_area.Garden().IsInAvailableArea(cell)) {
    coord = cell;
  } else {
    coord = {_area.Garden().GetNearestValidFootprint(cell.x, cell.y), cell.z};
  }
  MoveTo(ToLimitedCoord(coord + _coordDiff));
  return true;
}

bool AreaObjectManipulator::OnTap(Vec3 cell, Vec3 point) {
  End();
  const auto objects = _area.Garden().GetObjectsByCoord(cell);
  if (objects.empty()) {
    FinishManipulation();
    return false;
  }
  _pointOrigin = point;
  _coordOrigin = cell;
  auto target = std::make_unique<AreaObjectGroup>(objects.front()->LogicalCoord);
  for (auto* const object : objects) target->Add(*object);
  target->SetDirection(objects.front()->Direction());
  const AreaObjectPosture before{objects.front()->LogicalCoord, objects.front()->Direction()};
  _target = std::move(target);
  Transfer(_area.Garden(), _area.SelectionGarden(), before.Coord);
  Begin(std::move(_target), before);
  for (auto* const object : objects) {
    object->ApplySelectEffect();
    if (dynamic_cast<IFurniture*>(object)) break;
  }
  OnEditFurnitureSelected(SelectType::OtherItem, CurrentFurniture());
  return true;
}

// ---- Picking up, moving and putting down

void AreaObjectManipulator::Begin(std::unique_ptr<AreaObjectGroup> target, std::optional<AreaObjectPosture> before) {
  _target = std::move(target);
  _before = before;
  _coord = _target->LocalCoord();
  _isManipulating = true;
  _target->SetHeld(true);
  _area.Marks.IsGridLinesActive(true);
  OnStartManipulation();
  UpdateExtent();
  if (IFurniture* const furniture = CurrentFurniture()) _area.Marks.ShowFurnitureHandle(*furniture);
  Show();
  CheckRestriction();
}

void AreaObjectManipulator::MoveTo(Vec3 coord) {
  coord = {std::max(coord.x, 0.f), std::max(coord.y, 0.f), std::max(coord.z, 0.f)};
  if (coord == _coord) return;
  _coord = coord;
  _target->SetLocalCoord(coord);
  Show();
  CheckRestriction();
}

void AreaObjectManipulator::UpdateExtent() {
  _extent = {};
  const auto* const furniture = dynamic_cast<FurnitureBehaviour*>(CurrentFurniture());
  if (!furniture) return;
  for (const auto& cell : furniture->Cells()) {
    const Vec3 at = cell->Coord;
    _extent.MinX = std::min(_extent.MinX, at.x);
    _extent.MaxX = std::max(_extent.MaxX, at.x);
    _extent.MinY = std::min(_extent.MinY, at.y);
    _extent.MaxY = std::max(_extent.MaxY, at.y);
    _extent.Height = std::max(_extent.Height, cell->Height);
  }
}

/// Limits the cell so that all parts of the object stay in the area.
Vec3 AreaObjectManipulator::ToLimitedCoord(Vec3 coord) const {
  const bool isFurniture = !IsGrowthObject();
  const auto limit = [&](float value, float min, float max, float last) {
    const bool isUnlimited = isFurniture && max == 0;
    return std::max(isUnlimited ? value : std::min(value, last - max), -min);
  };
  return {limit(coord.x, _extent.MinX, _extent.MaxX, LAST_X), limit(coord.y, _extent.MinY, _extent.MaxY, LAST_Y),
          std::clamp(coord.z, 0.f, TOP - _extent.Height)};
}

void AreaObjectManipulator::Register() {
  _coordDiff = {};
  if (!_target) return;
  auto& selection = _area.SelectionGarden();
  Transfer(selection, selection, _coord);
}

void AreaObjectManipulator::Transfer(AreaGardenView& from, AreaGardenView& to, Vec3 coord) {
  for (auto* const object : _target->Members()) from.RemoveObjectById(object->Id());
  for (auto* const object : _target->Members()) to.Add(coord, *object);
  from.World().Connect();
  if (&from != &to) to.World().Connect();
}

void AreaObjectManipulator::End() {
  if (!_target) return;
  _isSwipingObject = false;
  _area.Marks.HideFurnitureHandle();
  _area.Marks.Clear();
  _target->SetDisplayState(DisplayState::Normal);
  _target->SetHeld(false);
  if (CanPlace(*_target)) Transfer(_area.SelectionGarden(), _area.Garden(), _coord);
  else Rollback();
  _target = nullptr;
}

void AreaObjectManipulator::Rollback() {
  if (_before) {
    _target->SetDirection(_before->Direction);
    _target->SetLocalCoord(_before->Coord);
    Transfer(_area.SelectionGarden(), _area.Garden(), _before->Coord);
    OnEditFurnitureRollbackMove();
  } else {
    const IFurniture* const furniture = CurrentFurniture();
    const std::string code = furniture ? furniture->Code() : "";
    DestroyTarget();
    OnEditFurnitureRollbackRemove(code);
  }
}

void AreaObjectManipulator::DestroyTarget() {
  for (auto* const object : _target->Members()) _area.SelectionGarden().RemoveObjectById(object->Id());
  _area.SelectionWorld().Connect();
  _target->Destroy();
}

void AreaObjectManipulator::FinishManipulation() {
  if (!_isManipulating) return;
  End();
  _isManipulating = false;
  _area.Marks.Clear();
  _area.Marks.IsGridLinesActive(false);
  OnFinishManipulation();
}

void AreaObjectManipulator::DiscardSelection() {
  if (_target) {
    _area.Marks.HideFurnitureHandle();
    _area.Marks.Clear();
  }
  _target = nullptr;
  _isManipulating = _isSwipingObject = false;
}

// ---- Buttons

void AreaObjectManipulator::MoveSelectionBy(int x, int y, int z) {
  if (!_target) return;
  _isSwipingObject = false;
  MoveTo(ToLimitedCoord(_coord + Vec3(float(x), float(y), float(z))));
  Register();
  KeepInView();
}

void AreaObjectManipulator::KeepInView() {
  constexpr float BESIDE_THE_BUTTONS = 0.25f;  // the buttons cover a corner of the screen
  _area.CameraWork.KeepInView(_area.Grid().CoordToPosition(_coord), BESIDE_THE_BUTTONS);
}

void AreaObjectManipulator::RotateSelection() {
  if (!_target) return;
  _isSwipingObject = false;
  _target->RotateRight();
  UpdateExtent();
  if (IFurniture* const furniture = CurrentFurniture()) _area.Marks.ShowFurnitureHandle(*furniture);
  MoveTo(ToLimitedCoord(_coord));  // moves the object if it would extend beyond the area
  Register();
  Show();
  CheckRestriction();
}

void AreaObjectManipulator::RemoveSelection() {
  if (!_target) return;
  _isSwipingObject = false;
  _area.Marks.HideFurnitureHandle();
  std::vector<std::string> codes;
  for (auto* const object : _target->Members()) {
    if (const auto* const furniture = dynamic_cast<IFurniture*>(object)) codes.push_back(furniture->Code());
  }
  DestroyTarget();
  _target = nullptr;
  for (auto& code : codes) OnEditFurnitureRemoved(code);
}

bool AreaObjectManipulator::CopySelection(int x, int y) {
  const IFurniture* const original = CurrentFurniture();
  if (!original || !CanPlace(*_target)) return false;
  const float width = _extent.MaxX - _extent.MinX + 1, depth = _extent.MaxY - _extent.MinY + 1;
  const Vec3 to = _coord + Vec3(width * float(x), depth * float(y));
  IFurniture& copy = _area.Placement.CreateCopy(*original);
  copy.SetLocalCoord(to);
  AreaObjectGroup target(to);
  target.Add(copy);
  if (!CanPlace(target)) {
    target.Destroy();
    return false;
  }
  _area.Garden().Add(to, copy);
  _area.Placement.LoadPrepared(copy);
  OnTap(to, _area.Grid().CoordToPosition(to));
  KeepInView();
  return true;
}

// ---- State

std::optional<Vec3> AreaObjectManipulator::CurrentCoord() const {
  if (!_target) return std::nullopt;
  return _coord;
}

IFurniture* AreaObjectManipulator::CurrentFurniture() const {
  if (!_target) return nullptr;
  for (auto* const object : _target->Members()) {
    if (auto* const furniture = dynamic_cast<IFurniture*>(object)) return furniture;
  }
  return nullptr;
}

bool AreaObjectManipulator::IsInBox(Vec3 point) const {
  const auto* const furniture = CurrentFurniture();
  if (!furniture) return false;
  const auto& grid = _area.Grid();
  return std::ranges::any_of(furniture->Cells(), [&](auto& cell) {
    const Vec3 coord = furniture->DisplayCoord(*cell);
    const float above = point.y - grid.CoordToPosition(coord).y;
    return grid.Contains(coord, point - Vec3(0, std::clamp(above, 0.f, _extent.Height * grid.Scale())));
  });
}

bool AreaObjectManipulator::IsGrowthObject() const {
  return HasMember(
      [](auto* object) { return dynamic_cast<SoilBehaviour*>(object) || dynamic_cast<PlantBehaviour*>(object); });
}

bool AreaObjectManipulator::IsPortal(std::string_view code) const {
  const auto* const furniture = CurrentFurniture();
  return furniture && furniture->Code().starts_with(code);
}

/// Anything that this accepts can be saved: the server refuses gardens with overlapping objects.
bool AreaObjectManipulator::CanPlace(const AreaObjectGroup& target) const {
  const auto& garden = _area.Garden();
  const auto isFree = [&](Vec3 cell) {
    return garden.IsInAvailableArea(cell) && std::ranges::find(ReservedCells, cell) == ReservedCells.end();
  };
  for (const auto* const member : target.Members()) {
    for (auto& cell : member->Cells()) {
      if (!isFree(member->DisplayCoord(*cell))) return false;
    }
  }
  return !garden.GetObjectIntersection(target).second;
}

void AreaObjectManipulator::Show() {
  const bool fits = CanPlace(*_target);
  _target->SetDisplayState(fits ? DisplayState::Selected : DisplayState::CanNotPut);
  _area.Marks.ShowGround(*_target, fits ? AreaConstant::ColorType::Normal : AreaConstant::ColorType::Error);
  if (IFurniture* const furniture = CurrentFurniture()) _area.Marks.ShowFurnitureZText(*furniture);
}

void AreaObjectManipulator::CheckRestriction() {
  AreaEditOperationRestriction restriction;
  restriction.NegativeZ = _coord.z > 0;
  restriction.PositiveZ = _coord.z + _extent.Height < TOP;
  restriction.Rotation = !IsGrowthObject();
  restriction.Remove = restriction.ContinuousPut = !IsPortal(PORTAL);
  const Isometric::Wall edge = _area.Garden().EdgeForFootprint(_coord.Flat());
  restriction.PositiveX = !(edge.South && edge.East) && _coord.x + _extent.MaxX < LAST_X;
  restriction.NegativeX = !(edge.North && edge.West) && _coord.x + _extent.MinX > 0;
  restriction.PositiveY = !(edge.South && edge.West) && _coord.y + _extent.MaxY < LAST_Y;
  restriction.NegativeY = !(edge.North && edge.East) && _coord.y + _extent.MinY > 0;
  const bool canCopy = CanPlace(*_target) && !IsPortal(PORTAL) && !IsPortal(OTHER_PORTAL);
  if (ModeUtility::CurrentAreaMode == SelectMode::ContinuousPut && !canCopy) {
    restriction.PositiveX = restriction.NegativeX = restriction.PositiveY = restriction.NegativeY = false;
  }
  Restriction.Set(restriction);
}

}  // namespace Halvo
