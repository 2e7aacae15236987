#include "game/features/area/AreaEdit.h"

#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaPresenter.h"

namespace Halvo {

std::vector<std::string> AreaEdit::GetFurnitureHistory() {
  return AreaSelection::ReadHistory(LocalPreferences::FurnitureHistory);
}
void AreaEdit::AddFurnitureHistory(const std::string& code) {
  AreaSelection::AddToHistory(LocalPreferences::FurnitureHistory, code);
}

void AreaEdit::StartEdit() {
  _area.Gardening.SendConfirmedWork();
  CancelAllAvatarMove(true);
  _area.Arrival.CancelOwnerMemo();  // the owner's message would cover the tools
  View().MultiSelect.ResetMultiSelector();
  View().Manipulator.FinishManipulation();
  _area.SelectMode.Set(SelectMode::EditMoveFree);
  _area.Save.Begin();
  _area.Gardening.DeferChanges();
  for (auto& [key, user] : Sync().All()) {
    if (user->AvatarView) user->AvatarView->Avatar().Hide();
  }
  for (auto* const animal : Director().GetAnimalAvatars()) animal->Avatar().Hide();
  View().Marks.UpdateFurnitureHandleSize();
  Pipe(ProjectScene::GlobalUI(), "SetRecoveryLock", true);
}

void AreaEdit::EndEdit() {
  _area.SelectMode.Set(SelectMode::Normal);
  View().MultiSelect.ResetMultiSelector();
  View().Manipulator.FinishManipulation();
  View().CameraWork.LeaveLandscape();
  Pipe(ProjectScene::GlobalUI(), "SetRecoveryLock", false);
}

void AreaEdit::CancelAllAvatarMove(bool isStartAreaEdit) {
  View().Gestures.WaitingMotionUnLockScreen(0);
  View().Taps.DisposeSelfAvatarMove();
  if (isStartAreaEdit) return;
  _area.SelectForceMode.Set(SelectMode::Normal);
  _area.Gardening.RemoveAllAreaJob();
  Sync().CancelAllAvatarMove();
  _area.Arrival.CancelOwnerMemo();
}

// ---- New objects

void AreaEdit::Prepare(const std::string& code, Direction direction, FurnitureDescription description) {
  if (code.starts_with("soil_")) description = {};
  View().Placement.PrepareFurniture({UniqueId::Next(), code, direction, std::move(description)});
}

void AreaEdit::Put(const Item& item, FurnitureDescription description) {
  if (!item) return;
  AddFurnitureHistory(item->Code);
  View().CameraWork.LeaveLandscape();
  _area.SelectMode.Set(SelectMode::EditPut);
  Prepare(item->Code, item->Direction, std::move(description));
}

void AreaEdit::PutScenery(const FurnitureData& item) {
  if (item.Category == "landsky") Model().ChangeSky(item.Code);
  else if (item.Category == "background") Model().ChangeBackground(item.Code);
  else if (item.Category == "foreground") Model().ChangeForeground(item.Code);
  else if (item.Category == "foundation") Model().ChangeFoundation(item.Code);
}

void AreaEdit::SelectFurniture(AreaObjectManipulator::SelectType type, const WeakRef<IFurniture>& furniture) {
  using SelectType = AreaObjectManipulator::SelectType;
  const SelectMode mode = _area.SelectMode.Get();
  if (type == SelectType::Continue && (mode == SelectMode::EditMoveZ || mode == SelectMode::EditMoveFree)) return;
  if (furniture) {
    const auto* const piece = dynamic_cast<FurnitureBehaviour*>(furniture.Get());
    Prepare(furniture->Code(), Direction::FrontLeft, piece ? piece->Description() : FurnitureDescription());
    Pipe(ProjectScene::AreaUI(), "SelectAreaFurniture", furniture->Code(), true);
  }
  if (type != SelectType::NewItem) return;
  _area.SelectMode.Set(SelectMode::EditMoveFree);
  Pipe(ProjectScene::AreaUI(), "SetEditModeFreeMove");
}

/// Places a copy of the selected object beside it.
void AreaEdit::ContinuousPutFurniture(int diffX, int diffY) {
  auto& manipulator = View().Manipulator;
  const IFurniture* const furniture = manipulator.CurrentFurniture();
  if (!furniture) return;
  const std::string code = furniture->Code();
  if (manipulator.CopySelection(diffX, diffY)) return Pipe(ProjectScene::AreaUI(), "OnEditFurniturePut", code);
  manipulator.FinishManipulation();
  ShowErrorToast("そこには複製できません");
}

// ---- Removing several objects

bool AreaEdit::AnyRemovePlant(bool isBulk) const {
  if (!isBulk) {
    const auto coord = View().Manipulator.CurrentCoord();
    return coord && View().SelectionGarden().GetObjectByCoord<PlantBehaviour>(*coord);
  }
  return std::ranges::any_of(View().MultiSelect.Objects.GetSelected(), [&](auto& object) {
    return object && View().Garden().GetObjectByCoord<PlantBehaviour>(object->LogicalCoord);
  });
}

void AreaEdit::StartBulkRemove() {
  const auto& ui = ProjectScene::AreaUI();
  View().Manipulator.FinishManipulation();
  _area.SelectMode.Set(SelectMode::EditBulkRemove);
  const auto selected = [this, &ui](Vec3 coord) {
    if (auto* const furniture = View().Garden().GetObjectByCoord<IFurniture>(coord)) {
      Pipe(ui, "SelectAreaFurniture", furniture->Code(), false);
    }
  };
  const auto deselected = [this](Vec3 coord) {
    if (auto* const object = View().Garden().GetObjectByCoord(coord)) object->SetDisplayState(DisplayState::Normal);
  };
  const auto counts = [this, &ui](int count) {
    Pipe(ui, std::string(count < 1 ? "DisableBulkRemoveDecideButton" : "EnableBulkRemoveDecideButton"));
  };
  View().MultiSelect.StartMultiObjectsSelect(
      View().Placement.GetAllBulkRemovableAreaObjectNum(),
      {.Predicate = [this](Vec3 coord) { return View().Placement.IsBulkRemovableAreaObject(coord); },
       .OnSelected = selected,
       .OnDeSelected = deselected,
       .OnSelectingCountChanged = counts});
}

/// Soils and their plants are removed together.
void AreaEdit::DecideBulkRemove() {
  std::vector<uint64_t> ids;
  OrderedMap<int> codes;
  const auto take = [&](const IPlaceChangableObject& object) {
    if (std::ranges::find(ids, object.Id()) != ids.end()) return;
    ids.push_back(object.Id());
    if (object.Kind() != CellType::Plant) ++codes[object.Code()];
  };
  for (auto& object : View().MultiSelect.Objects.GetSelected()) {
    if (!object) continue;
    take(*object);
    if (!object->IsSoilOrPlant()) continue;
    for (auto* const other : View().Garden().GetObjectsByCoord(object->LogicalCoord)) {
      if (other->IsSoilOrPlant()) take(*other);
    }
  }
  View().MultiSelect.ResetMultiSelector();
  for (const uint64_t id : ids) View().Placement.Remove(id);
  View().ConnectWorld();
  Pipe(ProjectScene::AreaUI(), "OnEditFurnitureRemoved", codes);
}

void AreaEdit::Publish(MethodTable& methods) {
  auto& view = View();
  auto& manipulator = view.Manipulator;
  const auto mode = [this](SelectMode mode) { return [this, mode] { _area.SelectMode.Set(mode); }; };
  const auto finish = [&manipulator] { manipulator.FinishManipulation(); };
  methods.Add("StartEdit", *this, &AreaEdit::StartEdit);
  methods.Add("EndEdit", *this, &AreaEdit::EndEdit);
  methods.Add("StartSelectFurnitureList", [this, finish] {
    _area.SelectMode.Set(SelectMode::SelectFurniture);
    finish();
  });
  methods.Add("EditResetManipulator", finish);
  methods.Add("EndSelectFurnitureList", [this](SelectMode toMode) { _area.SelectMode.Set(toMode); });
  methods.Add("EditPutFurniture", *this, &AreaEdit::Put);
  methods.Add("EditPutSoil", [this](Item item) { Put(item, {}); });
  methods.Add("EditPutReplacementFurniture", [this](Item item) {
    if (item) PutScenery(*item);
  });
  methods.Add("EditStartPullOutFurniture", [&manipulator] {
    manipulator.End();
    manipulator.FinishManipulation();
  });
  methods.Add("EditPullOutFurniture", [&view](Vec2 point) { view.EditGestures.StartPutPreparedFurniture(point); });
  methods.Add("EditChangeMoveModeXY", mode(SelectMode::EditMoveXY));
  methods.Add("EditChangeMoveModeZ", mode(SelectMode::EditMoveZ));
  methods.Add("EditChangeMoveModeFree", mode(SelectMode::EditMoveFree));
  methods.Add("SetContinuousPutMode", mode(SelectMode::ContinuousPut));
  methods.Add("CanPlaceCurrentTarget", [&manipulator] { return manipulator.CanPlaceCurrentTarget(); });
  methods.Add("GetCurrentSelectFurnitureCode", [&manipulator] {
    const auto* const furniture = manipulator.CurrentFurniture();
    return furniture ? furniture->Code() : std::string();
  });
  methods.Add("ContinuousPutFurniture", *this, &AreaEdit::ContinuousPutFurniture);
  methods.Add("EditMoveFurniture", [&manipulator](int x, int y, int z) { manipulator.MoveSelectionBy(x, y, z); });
  methods.Add("EditRotateFurniture", [&manipulator] { manipulator.RotateSelection(); });
  methods.Add("EditRemoveFurniture", [&manipulator] {
    manipulator.RemoveSelection();
    manipulator.FinishManipulation();
  });
  methods.Add("OnPointerUpBalloon", [&view] { view.Gestures.OnPointerUp(); });
  methods.Add("PrepareFurniture", [this](const std::string& code, FurnitureDescription description) {
    Prepare(code, Direction::FrontLeft, std::move(description));
  });
  methods.Add("CancelEditPreparingFurniture", [&view] { view.Placement.RemovePreparedFurniture(); });
  methods.Add("GetFurnitureHistory", [] { return GetFurnitureHistory(); });
  methods.Add("GetPutFurnitureQuantity", [this] { return std::max(0, int(Model().Furnitures().size()) - 1); });
  methods.Add("IsEnabledOtherPortal", *this, &AreaEdit::IsEnabledOtherPortal);
  methods.Add("AnyRemovePlant", *this, &AreaEdit::AnyRemovePlant);

  methods.Add("StartBulkRemove", *this, &AreaEdit::StartBulkRemove);
  methods.Add("AllSelectRemovableAreaObject", [&view] { view.Placement.AllSelectRemovableAreaObject(); });
  methods.Add("CancelBulkRemove", [&view] { view.MultiSelect.ResetMultiSelector(); });
  methods.Add("DecideBulkRemove", *this, &AreaEdit::DecideBulkRemove);

  // ---- Pictures of the garden
  methods.Add("StartAreaDesign", mode(SelectMode::Design));
  methods.Add("EndAreaDesign", mode(SelectMode::Normal));
  methods.Add("CaptureAreaDesign", [&view] { return AreaUtility::CaptureAreaDesign(view.MainCamera()); });
  methods.Add("CaptureAreaRawForLocalSave", [this](TextureRef texture) -> Task<> {
    Pipe(ProjectScene::CommonUI(), "HideErrorToast");
    return AreaUtility::CaptureAreaRawForLocalSave(std::move(texture));
  });
  methods.Add("ClipAreaForLocalSave", [](TextureRef raw, TextureRef texture) {
    if (raw && texture) AreaUtility::ClipAreaForLocalSave(*raw, *texture);
  });
}

}  // namespace Halvo
