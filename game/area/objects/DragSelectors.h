#pragma once
#include "game/area/objects/AreaGardenView.h"

namespace Halvo {

/// A finger chooses what it passes over. The first cell decides the whole drag: if it isn't chosen yet, the drag adds,
/// else it takes away. What that looks like is up to the callbacks.
template <class Item> class DragSelector {
 public:
  enum class State { Stop, Detecting, Adding, Removing };
  struct Callbacks {
    Callback<bool(Vec3)> Predicate;  // which cells may take part
    Callback<void(Vec3)> OnSelected, OnDeselected;
    Callback<void(int)> OnSelectingCountChanged;
    Callback<void(const std::vector<Item>&)> OnReset;  // what was chosen until then
    Callback<void(Vec3)> OnLimitOver;                  // this cell was one too many
  };
  static inline const Vec3 Unselected{0, 0, -50000};  // no cell

  Event<int> ObserveSelectingCountChanged;

  // ---- a drag
  void BeginSequence(Vec3 cell);
  /// False if no drag has begun.
  bool OnPointerMove(Vec3 cell);
  void EndSequence();
  /// It was no drag: two fingers zoom. What it has chosen so far is as before.
  void CancelSequence();
  State GetState() const { return _state; }

  // ---- what is chosen
  void Add(Vec3 cell);
  void Remove(Vec3 cell);
  const std::vector<Item>& GetSelected() const { return _selecting; }
  int GetSelectedCount() const { return int(_selecting.size()); }
  bool IsFull() const { return _limit && GetSelectedCount() >= *_limit; }
  void UpdateLimit(int limit) { _limit = limit; }
  /// Nothing is chosen any more.
  void Reset();

 protected:
  ~DragSelector() = default;
  /// What a finger chooses there.
  virtual std::optional<Item> ItemAt(Vec3 cell) const = 0;
  /// What is chosen stays.
  void Start(std::optional<int> limit, Callbacks callbacks);

 private:
  bool Accepts(Vec3 cell) const { return ItemAt(cell) && _callbacks.Predicate(cell); }
  bool IsSelected(const Item& item) const { return std::ranges::find(_selecting, item) != _selecting.end(); }
  void Tell(const Callback<void(Vec3)>& change, Vec3 cell);

  Callbacks _callbacks;
  std::optional<int> _limit;
  State _state = State::Stop;
  std::vector<Item> _selecting;  // in the order in which they were chosen
  Vec3 _current = Unselected;
  std::vector<Vec3> _changed;  // by this drag
};

class MultiCellSelector final : public DragSelector<Vec3> {
 public:
  /// No limit: as many as there are.
  void StartMultiSelect(std::optional<int> limit, Callbacks callbacks) { Start(limit, std::move(callbacks)); }
  std::optional<Vec3> GetLastSelectedCode() const;

 private:
  std::optional<Vec3> ItemAt(Vec3 cell) const override { return cell; }
};

/// A thing of several cells is chosen once, whichever of them the finger passes.
class MultiAreaObjectSelector final : public DragSelector<WeakRef<IPlaceChangableObject>> {
 public:
  void StartMultiSelect(const AreaGardenView& area, int limit, Callbacks callbacks);

 private:
  std::optional<WeakRef<IPlaceChangableObject>> ItemAt(Vec3 cell) const override;
  const AreaGardenView* _area = nullptr;
};

}  // namespace Halvo
