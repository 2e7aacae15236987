#pragma once
#include "game/area/model/PlantStatusData.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/garden/AreaUIModel.h"
#include "game/features/garden/AreaUISubPresenter.h"
#include "game/protocol/commands/Area.h"

namespace Halvo {

/// How the player plants, waters, harvests, helps, and uses items on plants. The garden itself lets the plants be
/// chosen and does the work; what is here brings all into the right mode before, and back after it.
class GardeningModes final : public AreaUISubPresenter {
 public:
  using AreaUISubPresenter::Initialize;
  void Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) override;
  void Publish(MethodTable& methods) override;

  /// One of the plants in the list.
  void OnSelectedPlant(std::shared_ptr<GardeningItemData> plant);

 private:
  using Plant = std::shared_ptr<PlantStatusData>;
  using Item = std::shared_ptr<UserItemData>;

  void Decide(SelectMode mode);
  void End(SelectMode mode);
  void SetPlantMode();
  void CancelSelectPlantItem();
  void SetWaterMode();
  void SetHarvestMode();
  void SetHelpMode();
  void OnClickWaterModeButton();
  void OnClickHarvestModeButton();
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

  Item _itemData;  // in use
  bool _showedTutorialItemBoostFaq = false, _showedTutorialItemLuckFaq = false,
       _showedTutorialItemShizukusanFaq = false;
};

}  // namespace Halvo
