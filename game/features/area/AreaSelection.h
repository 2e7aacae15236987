#pragma once
#include "game/area/model/PlantStatusData.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/GardenItems.h"
#include "game/protocol/commands/Items.h"

namespace Halvo {

/// The player chooses cells to plant, water, help, harvest or use an item on. A balloon over the last one tells what is
/// there, and why something can't be done.
class AreaSelection final : public AreaSubPresenter {
 public:
  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  // ---- modes
  void StartPlant(std::shared_ptr<GardeningItemData> data, std::optional<Vec3> first = {});
  void StartWater(std::optional<Vec3> first = {});
  void StartHelp(std::optional<Vec3> first = {});
  void StartHarvest(std::optional<Vec3> first = {});
  void StartItem(std::shared_ptr<UserItemData> data);
  void StartItemWithInitialItem(Coordinate coord, std::shared_ptr<UserItemData> data);
  void Cancel(bool stands);
  void ResetFromError();
  /// The chosen seed. The next one must be chosen anew.
  std::shared_ptr<GardeningItemData> TakeSeed() { return std::exchange(_itemDataToPlant, {}); }
  const std::shared_ptr<UserItemData>& SelectedItem() const { return _selectedItemData; }

  // ---- what can be done where
  bool IsCoordWaterable(Vec3 cell) const;
  bool IsCoordHelpable(Vec3 cell) const;
  bool IsCoordHarvestable(Vec3 cell) const;
  /// None: as often as the player likes.
  std::optional<int> GetUsableStaminaValue() const;
  int HelpableCount() const;
  int GetPlantableSoilNum() const;

  // ---- plants change while they are chosen
  /// One has come: it can be chosen at once, if it needs what is being done.
  void MarkIfSelectable(Coordinate coord);
  /// One has gone, and what was told of it.
  void HideStatusOf(Coordinate coord);
  void CheckWaterableAndDeselect(Vec3 cell);
  void CheckWaterableAndDeselectGrowthPlant(Vec3 cell, int level);
  void UpdateStaminaLimit();

  // ---- one plant alone
  void SingleSelect(Coordinate coord);
  void ClearSingleSelect();

  // ---- balloons
  void ShowPlantStatusByCoord(Vec3 cell);
  void ShowPlantErrorStatusByCoord(Vec3 cell, std::string errorTxt, std::optional<double> nextWaterTime);
  /// False if it was shown over this cell already: then it is hidden.
  bool CheckAndShowPlantErrorStatusByCoord(Vec3 cell, std::string errorTxt, std::optional<double> nextWaterTime = {});
  /// A plant was touched while nothing else was going on.
  void SetAreaUISelectMode(Vec3 cell);

  // ---- the seeds that were planted last, newest first
  static void AddPlantHistory(const std::string& code);
  static std::vector<std::string> GetPlantHistory();
  /// Any list of recently used things. What is damaged in it is left out.
  static std::vector<std::string> ReadHistory(const PreferenceKey<std::string>& key);
  static void AddToHistory(const PreferenceKey<std::string>& key, const std::string& code);

 private:
  struct Limit {
    std::optional<int> Most;
    Callback<void(int)> OnCount;
    Callback<void(Vec3)> OnOver;
  };
  void ShowField(const Callback<bool(Vec3)>& accepts);
  void Begin(Callback<bool(Vec3)> accepts, Limit limit, std::optional<Vec3> first);
  void Enter(SelectMode mode, bool stands);
  void StandIfIdle();
  void StartStaminaWork(SelectMode mode, Callback<bool(Vec3)> accepts, std::optional<Vec3> first);
  void BeginItem(std::optional<Vec3> first);
  void SetAreaSelectedCount(int num, std::optional<int> maxCount);
  void Refuse(Vec3 cell, std::string why, Callback<void()> alert);
  void Drop(Vec3 cell);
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
