#pragma once
#include "game/area/model/PlantStatusData.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Items.h"

namespace Halvo {

/// Selection of cells for planting, watering, helping, harvesting and items. A balloon shows the plant on the last
/// cell, or why it can't be selected.
class AreaSelection final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  // ---- Modes
  void StartPlant(std::shared_ptr<GardeningItemData> data, std::optional<Vec3> first = {});
  void StartWater(std::optional<Vec3> first = {});
  void StartHelp(std::optional<Vec3> first = {});
  void StartHarvest(std::optional<Vec3> first = {});
  void StartItem(std::shared_ptr<UserItemData> data);
  void StartItemWithInitialItem(Coordinate coord, std::shared_ptr<UserItemData> data);
  void Cancel(bool stands);
  void ResetFromError();
  /// Returns the selected seed and deselects it.
  std::shared_ptr<GardeningItemData> TakeSeed() { return std::exchange(_itemDataToPlant, {}); }
  const std::shared_ptr<UserItemData>& SelectedItem() const { return _selectedItemData; }

  // ---- Conditions
  bool IsCoordWaterable(Vec3 cell) const;
  bool IsCoordHelpable(Vec3 cell) const;
  bool IsCoordHarvestable(Vec3 cell) const;
  /// Returns nullopt if stamina is unlimited.
  std::optional<int> GetUsableStaminaValue() const;
  int HelpableCount() const;
  int GetPlantableSoilNum() const;

  // ---- Changes of plants during the selection
  /// Highlights a new plant, or a plot that has lost its plant, if it can be selected in the current mode.
  void MarkIfSelectable(Coordinate coord);
  /// Hides the balloon of a removed plant.
  void HideStatusOf(Coordinate coord);
  void CheckWaterableAndDeselect(Vec3 cell);
  void CheckWaterableAndDeselectGrowthPlant(Vec3 cell, int level);
  void UpdateStaminaLimit();

  // ---- Single plant
  void SingleSelect(Coordinate coord);
  void ClearSingleSelect();

  // ---- Balloons
  void ShowPlantStatusByCoord(Vec3 cell);
  void ShowPlantErrorStatusByCoord(Vec3 cell, std::string errorTxt, std::optional<double> nextWaterTime);
  /// Returns false and hides the balloon if it is already shown above this cell.
  bool CheckAndShowPlantErrorStatusByCoord(Vec3 cell, std::string errorTxt, std::optional<double> nextWaterTime = {});
  /// Lets the garden's tools start the job that this plant needs.
  void SetAreaUISelectMode(Vec3 cell);

  // ---- Recently planted seeds, newest first
  static void AddPlantHistory(const std::string& code);
  static std::vector<std::string> GetPlantHistory();
  /// Returns a list of recently used codes without invalid ones.
  static std::vector<std::string> ReadHistory(const PreferenceKey<std::string>& key);
  static void AddToHistory(const PreferenceKey<std::string>& key, const std::string& code);

 private:
  struct Limit {
    std::optional<int> Max;
    Callback<void(int)> OnCount;
    Callback<void(Vec3)> OnOver;
  };
  void ShowSelectableCells(const Callback<bool(Vec3)>& accepts);
  void Begin(Callback<bool(Vec3)> accepts, Limit limit, std::optional<Vec3> first);
  void Enter(SelectMode mode, bool stands);
  void StandIfIdle();
  void StartStaminaWork(SelectMode mode, Callback<bool(Vec3)> accepts, std::optional<Vec3> first);
  void BeginItem(std::optional<Vec3> first);
  void SetAreaSelectedCount(int num, std::optional<int> maxCount);
  void ExplainRefusal(Vec3 cell, std::string why, Callback<void()> alert);
  void Deselect(Vec3 cell);
  void ShowLastSelectedPlantStatus();
  void HidePlantStatus();
  void ApplyEffectToGardenPlant(Coordinate coord, DisplayState state);
  std::shared_ptr<PlantStatusData> StatusAt(Coordinate coord) const;
  std::string SelfCode() const { return Main().GetSelfAvatarData()->Code; }

  std::shared_ptr<GardeningItemData> _itemDataToPlant;
  std::shared_ptr<UserItemData> _selectedItemData;
  std::optional<Coordinate> _selectedPlant;
};

}  // namespace Halvo
