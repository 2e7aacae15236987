#pragma once
#include "game/core/services/ModeUtility.h"
#include "game/features/garden/PlantBalloons.h"
#include "game/protocol/commands/Items.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Bar for the work in the garden: the instruction at the top, and the buttons that carry it out or cancel at the
/// bottom.
class GardeningUIView final : public BaseUIComponent {
 public:
  /// Called with the current mode. SelectMode::ShowPlantList counts as SelectMode::Plant.
  Callback<void(SelectMode mode)> OnDecide, OnEnd;
  std::string UseItemCategory;  // category of the selected item

  void Initialize();
  void SetMode(SelectMode mode, std::shared_ptr<UserItemData> useItemData);
  void ShowUIMotion();
  void HideUIMotion(bool doMotion);
  void EnableDecideButton() { _decideButton->Enable(); }
  void DisableDecideButton() { _decideButton->Disable(); }
  /// Shows the total cost on the button, or nothing if it is 0.
  void ShowPrice(int zoru);
  void ShowDiscription();
  void HideDiscription();
  /// Animates the item count, because no more of the item is left.
  void AlertItemMaxCount();

  SelectMode GardeningMode() const { return _mode; }
  YRThickButton& ModeHintButton() const { return *_modeHintButton; }
  SelectedPlantInfoCount& SelectedItemCount() const { return *_selectedItemCount; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _plantModeImage, _waterModeImage, _harvestModeImage, _boostModeImage, _luckModeImage,
           _shizukusanModeImage, _plantModeButtonIcon, _waterModeButtonIcon, _harvestModeButtonIcon,
           _boostModeButtonIcon, _luckModeButtonIcon, _shizukusanModeButtonIcon);
    FIELDS(field, _decideButton, _endButton, _buttonIcon, _modeImage, _descriptionContainer, _descriptionText,
           _modeHintButton, _selectedItemCount, _itemCountText, _priceContainer, _priceText);
  }

 private:
  void ChangeModeUI(std::shared_ptr<UserItemData> item);
  void SettingModeUI(const UserItemData* item);
  void SettingItemUI(const UserItemData& item);
  void Setup(std::string label, const SpriteRef& icon, const SpriteRef& title, std::string description);
  void SetDescriptionTxt(std::string text);
  float HiddenButtonY() const;
  void StopMotions();

  SpriteRef _plantModeImage, _waterModeImage, _harvestModeImage, _boostModeImage, _luckModeImage, _shizukusanModeImage;
  SpriteRef _plantModeButtonIcon, _waterModeButtonIcon, _harvestModeButtonIcon, _boostModeButtonIcon,
      _luckModeButtonIcon, _shizukusanModeButtonIcon;
  WeakRef<YRThickButton> _decideButton, _endButton;
  WeakRef<YRImage> _buttonIcon, _modeImage, _descriptionContainer;
  WeakRef<YRText> _descriptionText;
  WeakRef<YRThickButton> _modeHintButton;
  WeakRef<SelectedPlantInfoCount> _selectedItemCount;
  WeakRef<YRText> _itemCountText, _priceText;
  WeakRef<BaseUIComponent> _priceContainer;
  SelectMode _mode = SelectMode::Normal;
  bool _isInstructed = true;   // whether the instruction is shown; it hides once a plant is selected
  ScopedSubscription _change;  // shows the new mode after the old one has slid out
};

}  // namespace Halvo
