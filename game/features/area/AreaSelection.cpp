#include "game/features/area/AreaSelection.h"

#include <algorithm>

#include "game/avatar/AvatarView.h"
#include "game/core/services/ErrorMessages.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/RecentCodes.h"
#include "game/core/services/SoundManager.h"
#include "game/features/area/AreaPresenter.h"
#include "game/framework/SharedCamera.h"

namespace Halvo {
namespace {

constexpr size_t HISTORY = 30;
const ProjectScene& Tools() { return ProjectScene::AreaUI(); }
void PlaySe(const char* sound) { SoundManager::Instance().PlaySe(sound); }

}  // namespace

// ---- Modes

void AreaSelection::StandIfIdle() {
  if (Self() && !Self()->Moving().IsMoving()) _area.Own.PlayIdle();
}

void AreaSelection::Enter(SelectMode mode, bool stands) {
  _area.SelectMode.Set(mode);
  if (stands) StandIfIdle();
}

void AreaSelection::Begin(Callback<bool(Vec3)> accepts, Limit limit, std::optional<Vec3> first) {
  const auto selected = [this](Vec3 cell) {
    ShowPlantStatusByCoord(cell);
    const bool isWalking = Self() && Self()->Moving().IsMoving();
    if (View().MultiSelect.Cells.GetSelectedCount() == 1 || !isWalking) {
      View().Taps.MoveSelfAvatarNearGrowthTarget(cell);
    }
  };
  const auto deselected = [this, isWater = !first && _area.SelectMode.Get() == SelectMode::Water](Vec3 cell) {
    isWater ? ShowPlantStatusByCoord(cell) : ShowLastSelectedPlantStatus();
  };
  View().MultiSelect.ResetMultiSelector();  // a former selection may still be shown while its request is running
  if (!first) ShowSelectableCells(accepts);
  View().MultiSelect.StartMultiSelect(limit.Max,
                                      {.Predicate = std::move(accepts),
                                       .OnSelected = selected,
                                       .OnDeSelected = deselected,
                                       .OnSelectingCountChanged = std::move(limit.OnCount),
                                       .OnLimitOver = std::move(limit.OnOver)},
                                      first);
}

/// Moves the camera if no selectable cell is visible.
void AreaSelection::ShowSelectableCells(const Callback<bool(Vec3)>& accepts) {
  constexpr float VIEW_SHARE = 0.5f;  // keeps the cells away from the button that confirms the selection
  // Ignores cells that are too far from the nearest one.
  const float patch = std::min(350.f, AreaCamera::Get()->HalfHeight);
  AreaCameraWork& camera = View().CameraWork;
  std::vector<Vec3> fields;
  for (auto& [coord, soil] : Model().Soils()) {
    if (accepts(coord.ToVector3())) fields.push_back(View().Grid().CoordToPosition(coord.ToVector3()));
  }
  const Vec3 eye = camera.GetCurrentCameraPosition();
  const auto nearTo = [](Vec3 place) { return [place](Vec3 field) { return (field - place).Flat().Length(); }; };
  const auto nearest = std::ranges::min_element(fields, {}, nearTo(eye));
  if (nearest == fields.end()) return;
  std::erase_if(fields, [patch, toNearest = nearTo(*nearest)](Vec3 field) { return toNearest(field) > patch; });
  const auto aside = [eye](Vec3 field) { return std::abs(field.x - eye.x); };
  const auto up = [eye](Vec3 field) { return std::abs(field.y - eye.y); };
  camera.KeepInView({std::ranges::max_element(fields, {}, aside)->x, std::ranges::max_element(fields, {}, up)->y},
                    VIEW_SHARE);
}

void AreaSelection::SetAreaSelectedCount(int num, std::optional<int> maxCount) {
  Pipe(Tools(), "SetAreaSelectedCount", num, maxCount);
  PlaySe(SoundConstant::SoundSorceTapObject);
}

/// Explains why the cell can't be selected, unless the explanation is already shown.
void AreaSelection::ExplainRefusal(Vec3 cell, std::string why, Callback<void()> alert) {
  if (CheckAndShowPlantErrorStatusByCoord(cell, std::move(why))) {
    if (Self()) Self()->Avatar().PlayAction("commu_shake", false);
    alert();
  }
  PlaySe(SoundConstant::SoundSorceDisableTap);
}

void AreaSelection::StartPlant(std::shared_ptr<GardeningItemData> data, std::optional<Vec3> first) {
  if (!data) return;
  _area.SelectMode.Set(SelectMode::Plant);
  if (!first) _area.Own.PlayIdle();
  _itemDataToPlant = data;
  const int price = data->Price ? data->Price->Coin : 0;
  const int maxCount = price < 1 ? GetPlantableSoilNum() : Main().GetUserStatus()->Coin / price;
  const auto accepts = [this](Vec3 cell) {
    const auto* const top = View().Garden().GetObjectByCoord(cell);
    return top && top->Kind() == CellType::Soil;
  };
  const auto over = [this](Vec3) {
    if (Self()) Self()->Avatar().PlayAction("commu_shake", false);
    ShowErrorToast("ヴェスクチップが足りません");
    PlaySe(SoundConstant::SoundSorceDisableTap);
  };
  Begin(accepts, {maxCount, [this, maxCount](int count) { SetAreaSelectedCount(count, maxCount); }, over}, first);
}

void AreaSelection::StartStaminaWork(SelectMode mode, Callback<bool(Vec3)> accepts, std::optional<Vec3> first) {
  Enter(mode, !first);
  const auto over = [this](Vec3 cell) {
    ExplainRefusal(cell, ErrorMessages::getMessage("point.noStamina"), [this] {
      auto* const avatar = Self() ? Self()->Host().Get<AvatarView>() : nullptr;
      if (avatar) avatar->ShowNoStaminaIcon(true);
      Pipe(ProjectScene::GlobalUI(), "AlertGardeningJobMaxCount");
    });
  };
  Begin(std::move(accepts),
        {GetUsableStaminaValue(), [this](int count) { SetAreaSelectedCount(count, GetUsableStaminaValue()); }, over},
        first);
}

void AreaSelection::StartWater(std::optional<Vec3> first) {
  StartStaminaWork(
      SelectMode::Water, [this](Vec3 cell) { return IsCoordWaterable(cell); }, first);
}
void AreaSelection::StartHarvest(std::optional<Vec3> first) {
  StartStaminaWork(
      SelectMode::Harvest, [this](Vec3 cell) { return IsCoordHarvestable(cell); }, first);
}

void AreaSelection::StartHelp(std::optional<Vec3> first) {
  const auto& hud = ProjectScene::GlobalUI();
  const auto left = Ask(hud, "GetHelpLeftData", std::shared_ptr<HelpLeftData>());
  Enter(SelectMode::Help, !first);
  const auto over = [this, left, &hud](Vec3 cell) {
    ExplainRefusal(cell, "これ以上お手伝いできません", [this, left, &hud] {
      const int count = View().MultiSelect.Cells.GetSelectedCount();
      const bool isAll = count == HelpableCount();
      if (isAll) Pipe(hud, "AlertJobAreaHelpMaxCount");
      if (!isAll || (left && count == left->Today)) Pipe(hud, "AlertGardeningJobMaxCount");
    });
  };
  Begin([this](Vec3 cell) { return IsCoordHelpable(cell); },
        {HelpableCount(), [this](int count) { SetAreaSelectedCount(count, HelpableCount()); }, over}, first);
}

void AreaSelection::StartItem(std::shared_ptr<UserItemData> data) {
  if (!data) return;
  _area.Own.PlayIdle();
  if (Self()) Self()->Avatar().PlayAction("joy", false);
  View().MultiSelect.ResetMultiSelector();
  _selectedItemData = std::move(data);
  _area.SelectMode.Set(SelectMode::Item);
  BeginItem({});
}

void AreaSelection::StartItemWithInitialItem(Coordinate coord, std::shared_ptr<UserItemData> data) {
  if (!Model().PlantAt(coord)) return Log::Warning("No growth model at coord:", coord.ToString());
  if (!data || !Model().IsItemUsable(coord, data->Category)) return StartItem(std::move(data));
  _selectedItemData = std::move(data);
  _area.SelectMode.Set(SelectMode::Item);
  BeginItem(coord.ToVector3());
  Pipe(ProjectScene::GlobalUI(), "SetUserStatusTryingToUseItem", 1);
}

void AreaSelection::BeginItem(std::optional<Vec3> first) {
  const auto item = _selectedItemData;
  const auto counts = [this, item](int count) {
    Pipe(ProjectScene::GlobalUI(), "SetUserStatusTryingToUseItem", count);
    SetAreaSelectedCount(count, item->Quantity);
  };
  const auto over = [this](Vec3 cell) {
    ExplainRefusal(cell, "アイテムが足りません", [this] { Pipe(Tools(), "AlertItemMaxCount"); });
  };
  Begin([this, item](Vec3 cell) { return Model().IsItemUsable(Coordinate::From(cell), item->Category); },
        {item->Quantity, counts, over}, first);
}

void AreaSelection::Cancel(bool stands) {
  _area.SelectMode.Set(SelectMode::Normal);
  _itemDataToPlant = nullptr;
  View().MultiSelect.ResetMultiSelector();
  if (stands) _area.Own.PlayIdle();
}

// ---- Conditions

bool AreaSelection::IsCoordWaterable(Vec3 cell) const {
  const PlantModel* const plant = Model().PlantAt(Coordinate::From(cell));
  return plant && !plant->IsHarvestable() && plant->IsWaterable();
}
bool AreaSelection::IsCoordHelpable(Vec3 cell) const {
  const PlantModel* const plant = Model().PlantAt(Coordinate::From(cell));
  return plant && plant->IsHelpable(SelfCode());
}
bool AreaSelection::IsCoordHarvestable(Vec3 cell) const {
  const PlantModel* const plant = Model().PlantAt(Coordinate::From(cell));
  return plant && plant->IsHarvestable();
}

std::optional<int> AreaSelection::GetUsableStaminaValue() const {
  const auto stamina = Main().GetUserStamina();
  if (stamina->IsActiveUnlimitedStamina()) return std::nullopt;
  return stamina->Value;
}

int AreaSelection::HelpableCount() const {
  const auto left = Ask(ProjectScene::GlobalUI(), "GetHelpLeftData", std::shared_ptr<HelpLeftData>());
  return left ? std::min(left->Today, left->Area) : 0;
}

int AreaSelection::GetPlantableSoilNum() const {
  return int(std::ranges::count_if(Model().Soils(), [&](auto& soil) {
    return !View().Garden().GetObjectByCoord<PlantBehaviour>(soil.first.ToVector3());
  }));
}

// ---- Changes of plants during the selection

void AreaSelection::MarkIfSelectable(Coordinate coord) {
  const SelectMode mode = _area.SelectMode.Get();
  const Vec3 cell = coord.ToVector3();
  const bool isWanted = (mode == SelectMode::Water && IsCoordWaterable(cell)) ||
                        (mode == SelectMode::Help && IsCoordHelpable(cell)) ||
                        (mode == SelectMode::Plant && !Model().PlantAt(coord));
  if (isWanted) ApplyEffectToGardenPlant(coord, DisplayState::Selectable);
}

void AreaSelection::HideStatusOf(Coordinate coord) {
  if (!Reciprocate(Tools(), "IsEqualPlantStatusPosition", coord.ToVector3()).Or(false)) return;
  if (_selectedPlant == coord) ClearSingleSelect();
  else HidePlantStatus();
}

void AreaSelection::Deselect(Vec3 cell) {
  View().MultiSelect.RemoveSelectTarget(cell);
  ApplyEffectToGardenPlant(Coordinate::From(cell), DisplayState::Normal);
}

void AreaSelection::CheckWaterableAndDeselect(Vec3 cell) {
  const SelectMode mode = _area.SelectMode.Get();
  const bool isOver =
      (mode == SelectMode::Water && !IsCoordWaterable(cell)) || (mode == SelectMode::Help && !IsCoordHelpable(cell));
  if (isOver) Deselect(cell);
}

void AreaSelection::CheckWaterableAndDeselectGrowthPlant(Vec3 cell, int level) {
  const SelectMode mode = _area.SelectMode.Get();
  if (level >= AreaConstant::PlantMaxLevel && (mode == SelectMode::Water || mode == SelectMode::Help)) Deselect(cell);
}

void AreaSelection::UpdateStaminaLimit() {
  const SelectMode mode = _area.SelectMode.Get();
  if (mode != SelectMode::Water && mode != SelectMode::Harvest) return;
  View().MultiSelect.UpdateMultiSelectLimit(GetUsableStaminaValue().value_or(std::numeric_limits<int>::max()));
}

void AreaSelection::ResetFromError() {
  if (!IsGardenJob(_area.SelectMode.Get())) View().MultiSelect.ResetMultiSelector();
  View().Gestures.WaitingMotionUnLockScreen(0);
}

// ---- Single plant

void AreaSelection::SingleSelect(Coordinate coord) {
  if (_selectedPlant == coord) return ClearSingleSelect();
  if (!Model().PlantAt(coord)) return;
  if (_selectedPlant) ApplyEffectToGardenPlant(*_selectedPlant, DisplayState::Normal);
  _selectedPlant = coord;
  ShowPlantErrorStatusByCoord(coord.ToVector3(), "", {});
  ApplyEffectToGardenPlant(coord, DisplayState::Selected);
}

void AreaSelection::ClearSingleSelect() {
  if (!_selectedPlant) return;
  ApplyEffectToGardenPlant(*std::exchange(_selectedPlant, {}), DisplayState::Normal);
  Pipe(Tools(), "OnHideSelectedPlantInfoBalloon");
}

void AreaSelection::ApplyEffectToGardenPlant(Coordinate coord, DisplayState state) {
  for (auto* const object : View().Garden().GetObjectsByCoord(coord.ToVector3())) {
    if (object->IsSoilOrPlant()) object->SetDisplayState(state);
  }
}

// ---- Balloons

std::shared_ptr<PlantStatusData> AreaSelection::StatusAt(Coordinate coord) const {
  const PlantModel* const plant = Model().PlantAt(coord);
  return plant ? std::make_shared<PlantStatusData>(coord, *plant, SelfCode()) : nullptr;
}

void AreaSelection::ShowPlantStatusByCoord(Vec3 cell) {
  const Vec3 place = View().CameraWork.CoordToUIPosition(cell);
  const float zoom = View().CameraWork.CurrentCameraZoomRatio();
  if (const auto status = StatusAt(Coordinate::From(cell))) {
    Pipe(Tools(), "SetCurrentSelectedPlantStatus", status, place.Flat(), zoom);
  } else if (_area.SelectMode.Get() == SelectMode::Plant && _itemDataToPlant) {
    Pipe(Tools(), "SetPutPlantStatus", _itemDataToPlant);
  }
  Pipe(Tools(), "UpdateSelectedPlantInfoBalloonPosition", cell, place.Flat(), zoom);
}

void AreaSelection::ShowPlantErrorStatusByCoord(Vec3 cell, std::string errorTxt, std::optional<double> nextWaterTime) {
  const Vec3 place = View().CameraWork.CoordToUIPosition(cell);
  const float zoom = View().CameraWork.CurrentCameraZoomRatio();
  if (const auto status = StatusAt(Coordinate::From(cell))) {
    Pipe(Tools(), "SetCurrentSelectedPlantErrorStatus", status, place.Flat(), zoom, std::move(errorTxt), nextWaterTime);
  }
  Pipe(Tools(), "UpdateSelectedPlantInfoBalloonPosition", cell, place.Flat(), zoom);
  Pipe(Tools(), "HideGardeninguUIDiscriprion");  // the instruction would cover the plant's name
}

bool AreaSelection::CheckAndShowPlantErrorStatusByCoord(Vec3 cell, std::string errorTxt,
                                                        std::optional<double> nextWaterTime) {
  if (Reciprocate(Tools(), "IsEqualPlantStatusPosition", cell).Or(false)) {
    HidePlantStatus();
    return false;
  }
  ShowPlantErrorStatusByCoord(cell, std::move(errorTxt), nextWaterTime);
  return true;
}

void AreaSelection::HidePlantStatus() {
  Pipe(Tools(), "OnHideSelectedPlantInfoBalloon");
  if (View().MultiSelect.Cells.GetSelectedCount() == 0) Pipe(Tools(), "ShowGardeninguUIDiscriprion");
  ShowLastSelectedPlantStatus();
}

void AreaSelection::ShowLastSelectedPlantStatus() {
  if (const auto last = View().MultiSelect.Cells.GetLastSelectedCode()) ShowPlantStatusByCoord(*last);
}

void AreaSelection::SetAreaUISelectMode(Vec3 cell) {
  const auto status = StatusAt(Coordinate::From(cell));
  if (!status) return;
  Pipe(Tools(), "SetSelectMode", status, View().CameraWork.CoordToUIPosition(cell),
       View().CameraWork.CurrentCameraZoomRatio());
}

// ---- Recently planted seeds

std::vector<std::string> AreaSelection::GetPlantHistory() { return ReadHistory(LocalPreferences::PlantHistory); }

void AreaSelection::AddPlantHistory(const std::string& code) { AddToHistory(LocalPreferences::PlantHistory, code); }

std::vector<std::string> AreaSelection::ReadHistory(const PreferenceKey<std::string>& key) {
  return RecentCodes::Read(key, HISTORY);
}

void AreaSelection::AddToHistory(const PreferenceKey<std::string>& key, const std::string& code) {
  RecentCodes::Add(key, code, HISTORY);
}

void AreaSelection::Publish(MethodTable& methods) {
  using Seed = std::shared_ptr<GardeningItemData>;
  using Item = std::shared_ptr<UserItemData>;
  methods.Add("StartPlant", [this](Seed data) { StartPlant(std::move(data)); });
  methods.Add("StartPlantWithInitialItem", [this](Seed data, Vec3 coord) { StartPlant(std::move(data), coord); });
  methods.Add("StartWater", [this] { StartWater(); });
  methods.Add("StartHelp", [this] { StartHelp(); });
  methods.Add("StartHarvest", [this] { StartHarvest(); });
  methods.Add("StartWaterWithInitialItem", [this](Coordinate coord) { StartWater(coord.ToVector3()); });
  methods.Add("StartHelpWithInitialItem", [this](Coordinate coord) { StartHelp(coord.ToVector3()); });
  methods.Add("StartHarvestWithInitialItem", [this](Coordinate coord) { StartHarvest(coord.ToVector3()); });
  methods.Add("StartItem", *this, &AreaSelection::StartItem);
  methods.Add("StartItemWithInitialItem",
              [this](Coordinate coord, Item data) { StartItemWithInitialItem(coord, std::move(data)); });
  for (const char* name : {"CancelPlant", "CancelWater", "CancelHelp", "CancelHarvest"}) {
    methods.Add(name, [this] { Cancel(true); });
  }
  methods.Add("CancelItem", [this] { Cancel(false); });
  methods.Add("CancelMultiSelector", [this] { View().MultiSelect.ResetMultiSelector(); });
  methods.Add("StartSelectPlant", [this] { _area.SelectMode.Set(SelectMode::ShowPlantList); });
  methods.Add("EndSelectPlant", [this] { _area.SelectMode.Set(SelectMode::Normal); });
  methods.Add("SingleSelect", *this, &AreaSelection::SingleSelect);
  methods.Add("ClearSingleSelect", *this, &AreaSelection::ClearSingleSelect);
  methods.Add("GetSoilNum", [this] { return int(Model().Soils().size()); });
  methods.Add("GetPlantableSoilNum", *this, &AreaSelection::GetPlantableSoilNum);
  methods.Add("WaitingMotionLockScreen", [this](float time) { View().Gestures.WaitingMotionLockScreen(time); });
  methods.Add("WaitingMotionUnLockScreen", [this](float delay) { View().Gestures.WaitingMotionUnLockScreen(delay); });
  methods.Add("GetPlantHistory", [] { return GetPlantHistory(); });
  methods.Add("ShowPlantErrorStatusByCoord", *this, &AreaSelection::ShowPlantErrorStatusByCoord);
}

}  // namespace Halvo
