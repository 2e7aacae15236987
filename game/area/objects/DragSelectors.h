#pragma once
#include "game/area/objects/AreaGardenView.h"

namespace Halvo {

/// Selects items by dragging over cells. The first cell decides what the drag does: if its item is not selected yet,
/// the drag selects items, otherwise it deselects them. Callbacks show the result.
template <class Item> class DragSelector {
 public:
  enum class State { Stop, Detecting, Adding, Removing };
  struct Callbacks {
    Callback<bool(Vec3)> Predicate;  // whether the item on this cell can be selected
    Callback<void(Vec3)> OnSelected, OnDeselected;
    Callback<void(int)> OnSelectingCountChanged;
    Callback<void(const std::vector<Item>&)> OnReset;  // argument: the former selection
    Callback<void(Vec3)> OnLimitOver;                  // called instead of selecting the cell if the limit is reached
  };
  static inline const Vec3 Unselected{0, 0, -50000};  // stands for "no cell"

  Event<int> ObserveSelectingCountChanged;

  // ---- Dragging
  void BeginSequence(Vec3 cell);
  /// Returns false if no drag has begun.
  bool OnPointerMove(Vec3 cell);
  void EndSequence();
  /// Restores the selection from before the drag, for example if it turns out to be a pinch.
  void CancelSequence();
  State GetState() const { return _state; }

  // ---- Selection
  void Add(Vec3 cell);
  void Remove(Vec3 cell);
  const std::vector<Item>& GetSelected() const { return _selecting; }
  int GetSelectedCount() const { return int(_selecting.size()); }
  bool IsFull() const { return _limit && GetSelectedCount() >= *_limit; }
  void UpdateLimit(int limit) { _limit = limit; }
  /// Deselects everything.
  void Reset();

 protected:
  ~DragSelector() = default;
  /// Returns what a drag over this cell selects, or nullopt.
  virtual std::optional<Item> ItemAt(Vec3 cell) const = 0;
  /// Starts selecting. What is selected already stays selected.
  void Start(std::optional<int> limit, Callbacks callbacks);

 private:
  bool Accepts(Vec3 cell) const { return ItemAt(cell) && _callbacks.Predicate(cell); }
  bool IsSelected(const Item& item) const { return std::ranges::find(_selecting, item) != _selecting.end(); }
  void NotifyChange(const Callback<void(Vec3)>& change, Vec3 cell);

  Callbacks _callbacks;
  std::optional<int> _limit;
  State _state = State::Stop;
  std::vector<Item> _selecting;  // items in the order of selection
  Vec3 _current = Unselected;
  std::vector<Vec3> _changed;  // cells that the current drag has selected or deselected
};

class MultiCellSelector final : public DragSelector<Vec3> {
 public:
  /// nullopt: no limit.
  void StartMultiSelect(std::optional<int> limit, Callbacks callbacks) { Start(limit, std::move(callbacks)); }
  std::optional<Vec3> GetLastSelectedCode() const;

 private:
  std::optional<Vec3> ItemAt(Vec3 cell) const override { return cell; }
};

/// Selects objects. One that covers several cells is selected once.
class MultiAreaObjectSelector final : public DragSelector<WeakRef<IPlaceChangableObject>> {
 public:
  void StartMultiSelect(const AreaGardenView& area, int limit, Callbacks callbacks);

 private:
  std::optional<WeakRef<IPlaceChangableObject>> ItemAt(Vec3 cell) const override;
  const AreaGardenView* _area = nullptr;
};

}  // namespace Halvo
