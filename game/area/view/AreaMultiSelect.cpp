#include "game/area/view/AreaMultiSelect.h"

#include "engine/data/Resources.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/services/ModeUtility.h"

namespace Halvo {

/// Combines highlighting with the callbacks of the caller.
template <class Selector> typename Selector::Callbacks AreaMultiSelect::CreateCallbacks(const SelectionRules& choice) {
  const auto mark = [this](bool selected, const Callback<void(Vec3)>& tell) {
    return [this, selected, tell](Vec3 cell) {
      Mark(cell, selected);
      tell(cell);
    };
  };
  return {.Predicate = choice.Predicate,
          .OnSelected = mark(true, choice.OnSelected),
          .OnDeselected = mark(false, choice.OnDeSelected),
          .OnSelectingCountChanged = choice.OnSelectingCountChanged,
          .OnReset = [this](const auto&) { ShowNormal(); },
          .OnLimitOver = choice.OnLimitOver};
}

void AreaMultiSelect::StartMultiSelect(std::optional<int> limit, SelectionRules choice,
                                       std::optional<Vec3> initialItem) {
  ShowSelectable(choice);
  Cells.StartMultiSelect(limit, CreateCallbacks<MultiCellSelector>(choice));
  if (initialItem) Cells.Add(*initialItem);
}

void AreaMultiSelect::StartMultiObjectsSelect(int limit, SelectionRules choice) {
  ShowSelectable(choice);
  Objects.StartMultiSelect(_area.Garden(), limit, CreateCallbacks<MultiAreaObjectSelector>(choice));
}

void AreaMultiSelect::ShowSelectable(const SelectionRules& choice) {
  for (auto& [cell, object] : _area.Garden().All()) {
    if (choice.Predicate(cell)) object->SetDisplayState(DisplayState::Selectable);
  }
}

void AreaMultiSelect::Mark(Vec3 cell, bool selected) {
  for (IPlaceChangableObject* const object : _area.Garden().GetObjectsByCoord(cell)) {
    object->SetDisplayState(selected ? DisplayState::Selected : DisplayState::Selectable);
    object->ApplySelectEffect();
  }
  IPlaceChangableObject* const object = _area.Garden().GetObjectByCoord(cell);
  if (object && ModeUtility::CurrentAreaMode == SelectMode::EditBulkRemove) SetCheckMark(*object, selected);
}

/// Shows a check mark, since the highlight alone is hard to see.
void AreaMultiSelect::SetCheckMark(IPlaceChangableObject& object, bool on) {
  constexpr const char* NAME = "tick";
  constexpr float SIZE = 60;
  if (Node* const before = object.Host().Find(NAME)) before->Destroy();
  if (!on) return;
  Vec3 middle;
  for (auto& cell : object.Cells()) middle += _area.Grid().CoordToPosition(object.DisplayCoord(*cell));
  if (object.Cells().empty()) middle = _area.Grid().CoordToPosition(object.LocalCoord());
  else middle = middle * (1 / float(object.Cells().size()));
  Node& node = Node::Create(NAME, &object.Host());
  node.SetPosition((middle - object.Host().Position()).Flat());
  auto& picture = node.Add<SpriteRenderer>();
  picture.Image = Resources::Get<Sprite>("ui/check-on");
  picture.DrawnSize = {SIZE, SIZE};
  picture.SortingLayer = SortingLayerDefine::Info;
  _checkMarks.emplace_back(node);
}

void AreaMultiSelect::ShowNormal() {
  for (auto& [cell, object] : _area.Garden().All()) {
    object->SetDisplayState(DisplayState::Normal);
  }
  for (auto& tick : std::exchange(_checkMarks, {})) {
    if (tick) tick->Destroy();
  }
  _area.Marks.Tiles().Clear();
}

void AreaMultiSelect::ResetMultiSelector() {
  Cells.Reset();
  Objects.Reset();
}

void AreaMultiSelect::EndSequences() {
  Cells.EndSequence();
  Objects.EndSequence();
}

void AreaMultiSelect::CancelSequences() {
  Cells.CancelSequence();
  Objects.CancelSequence();
}

}  // namespace Halvo
