#pragma once
#include "game/area/objects/DragSelectors.h"

namespace Halvo {

class AreaBehaviour;

/// Selects several cells or objects by dragging, and highlights what can be selected and what is.
class AreaMultiSelect {
 public:
  struct SelectionRules {
    Callback<bool(Vec3)> Predicate;  // whether a cell can be selected
    Callback<void(Vec3)> OnSelected, OnDeSelected;
    Callback<void(int)> OnSelectingCountChanged;
    Callback<void(Vec3)> OnLimitOver;
  };
  MultiCellSelector Cells;
  MultiAreaObjectSelector Objects;

  explicit AreaMultiSelect(AreaBehaviour& area) : _area(area) {}

  /// `limit`: nullopt for none. `initialItem` is selected immediately.
  void StartMultiSelect(std::optional<int> limit, SelectionRules choice, std::optional<Vec3> initialItem = {});
  void StartMultiObjectsSelect(int limit, SelectionRules choice);
  void UpdateMultiSelectLimit(int limit) { Cells.UpdateLimit(limit); }
  void RemoveSelectTarget(Vec3 cell) { Cells.Remove(cell); }
  void ResetMultiSelector();
  /// Ends all running drags.
  void EndSequences();
  void CancelSequences();

 private:
  template <class Selector> typename Selector::Callbacks CreateCallbacks(const SelectionRules& choice);
  void ShowSelectable(const SelectionRules& choice);
  void Mark(Vec3 cell, bool selected);
  void SetCheckMark(IPlaceChangableObject& object, bool on);
  void ShowNormal();

  AreaBehaviour& _area;
  std::vector<WeakRef<Node>> _checkMarks;  // check marks on objects selected for removal
};

}  // namespace Halvo
