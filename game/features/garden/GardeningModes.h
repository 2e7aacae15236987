#pragma once
#include "game/area/model/PlantStatusData.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/garden/AreaUIModel.h"
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/protocol/commands/Area.h"

namespace Halvo {

/// Modes for planting, watering, harvesting, helping and using items on plants. The Area scene selects plants and does
/// the work; this class switches the tools into each mode and back.
class GardeningModes final : public AreaUISubPresenter {
 public:
  using AreaUISubPresenter::Initialize;
  void Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  /// Called when the player chooses `plant` in the list.
  void OnSelectedPlant(std::shared_ptr<GardeningItemData> plant);

 private:
  using Plant = std::shared_ptr<PlantStatusData>;
  using Item = std::shared_ptr<UserItemData>;

  void Decide(SelectMode mode);
  void End(SelectMode mode);
  void SetPlantMode();
  void CancelSelectPlantItem();
  // Call `start` of the Area scene, whose mode the tools follow.
  template <class... A> void StartWater(MethodName start, A... with);
  template <class... A> void StartHarvest(MethodName start, A... with);
  template <class... A> void StartHelp(MethodName start, A... with);
  void OnClickHelpModeButton();
  void EnterWaterMode(const PlantStatusData& plant);

  void SetSelectMode(const PlantStatusData& plant);
  void HelpPlant(const PlantStatusData& plant);
  void RefuseHelp(const PlantStatusData& plant, std::string why);
  void ShowPlantError(const PlantStatusData& plant, std::string text,
                      std::optional<double> nextWaterSeconds = {}) const;
  std::shared_ptr<HelpLeftData> HelpLeft() const;

  void RequestUsableInstant(Callback<void()> then = {});
  void TryEnterItemMode(const std::string& type);
  void EnterItemMode(Item item);
  void ShowItemTutorial(const std::string& code);
  void ShowHelp();
  void ShowTutorial(bool& isShown);

  bool _showedTutorialItemBoostFaq = false, _showedTutorialItemLuckFaq = false,
       _showedTutorialItemShizukusanFaq = false;
};

}  // namespace Halvo
