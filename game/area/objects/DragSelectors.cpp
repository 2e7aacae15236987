#include "game/area/objects/DragSelectors.h"

namespace Halvo {

template <class Item> void DragSelector<Item>::Start(std::optional<int> limit, Callbacks callbacks) {
  _limit = limit;
  _callbacks = std::move(callbacks);
}

// ---- Dragging

template <class Item> void DragSelector<Item>::BeginSequence(Vec3 cell) {
  if (!Accepts(cell)) return;
  _state = State::Detecting;
  OnPointerMove(cell);
}

template <class Item> bool DragSelector<Item>::OnPointerMove(Vec3 cell) {
  if (_state == State::Stop) return false;
  if (cell == std::exchange(_current, cell) || !Accepts(cell)) return true;
  if (_state == State::Detecting) _state = IsSelected(*ItemAt(cell)) ? State::Removing : State::Adding;
  const int before = GetSelectedCount();
  _state == State::Adding ? Add(cell) : Remove(cell);
  if (GetSelectedCount() != before) _changed.push_back(cell);
  return true;
}

template <class Item> void DragSelector<Item>::EndSequence() {
  _state = State::Stop;
  _current = Unselected;
  _changed.clear();
}

template <class Item> void DragSelector<Item>::CancelSequence() {
  const bool adds = _state == State::Adding;
  const std::vector<Vec3> changed = _changed;
  EndSequence();
  for (const Vec3 cell : changed) adds ? Remove(cell) : Add(cell);
}

// ---- Selection

template <class Item> void DragSelector<Item>::Add(Vec3 cell) {
  const std::optional<Item> item = ItemAt(cell);
  if (!item || IsSelected(*item)) return;
  if (IsFull()) return _callbacks.OnLimitOver(cell);
  _selecting.push_back(*item);
  NotifyChange(_callbacks.OnSelected, cell);
}

template <class Item> void DragSelector<Item>::Remove(Vec3 cell) {
  const std::optional<Item> item = ItemAt(cell);
  if (item && std::erase(_selecting, *item) > 0) NotifyChange(_callbacks.OnDeselected, cell);
}

template <class Item> void DragSelector<Item>::NotifyChange(const Callback<void(Vec3)>& change, Vec3 cell) {
  const int count = GetSelectedCount();
  change(cell);
  _callbacks.OnSelectingCountChanged(count);
  ObserveSelectingCountChanged(count);
}

template <class Item> void DragSelector<Item>::Reset() {
  const std::vector<Item> selected = std::exchange(_selecting, {});
  _changed.clear();
  _callbacks.OnReset(selected);
}

template class DragSelector<Vec3>;
template class DragSelector<WeakRef<IPlaceChangableObject>>;

// ---- Cells and objects

std::optional<Vec3> MultiCellSelector::GetLastSelectedCode() const {
  if (GetSelected().empty()) return std::nullopt;
  return GetSelected().back();
}

void MultiAreaObjectSelector::StartMultiSelect(const AreaGardenView& area, int limit, Callbacks callbacks) {
  _area = &area;
  Start(limit, std::move(callbacks));
}

std::optional<WeakRef<IPlaceChangableObject>> MultiAreaObjectSelector::ItemAt(Vec3 cell) const {
  IPlaceChangableObject* const object = _area ? _area->GetObjectByCoord(cell) : nullptr;
  if (!object) return std::nullopt;
  return object;
}

}  // namespace Halvo
