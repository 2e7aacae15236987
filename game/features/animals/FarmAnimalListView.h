#pragma once
#include "game/protocol/commands/FarmAnimals.h"
#include "game/ui/toolkit/YRScrollPageViewController.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Cell with an animal, possibly with a small companion, or with no animal.
class FarmAnimalItemView final : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  void UpdateData(const PcFarmAnimalData& animal, WeakRef<ITextureLoader> loader);
  void Select() { ShowSelected(true); }
  void Unselect() { ShowSelected(false); }
  bool IsSelected() const { return _selectedMark->IsActive(); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _selectedBlur, _thumbnailImage, _buddyImage, _nameText, _animalNameText, _selectedMark);
  }

 private:
  void ShowBuddy(std::string_view code, const WeakRef<ITextureLoader>& loader);
  void ShowSelected(bool on);

  WeakRef<YRBaseButton> _button;
  WeakRef<YRImage> _selectedBlur, _thumbnailImage, _buddyImage;
  WeakRef<YRText> _nameText, _animalNameText, _selectedMark;
};

/// The player's animals in a row that slides up from the lower edge. The first cell stands for no animal.
class FarmAnimalListView final : public BaseUIComponent {
 public:
  Callback<void(const std::string& code)> OnClickItem;

  YRBaseButton& CloseButton() const { return *_closeButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void SetData(const PcFarmAnimalListData& reply);
  void SelectedItem(const std::string& code);
  void ShowUIMotion(Callback<void()> complete);
  void HideUIMotion(bool doMotion);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _title, _closeButton, _noAnimal);
  }

 private:
  void Fill(const PcFarmAnimalListData& reply);
  void Add(FarmAnimalItemView& cell, const std::string& code);

  WeakRef<YRImage> _title;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<FarmAnimalItemView> _noAnimal;  // template of the first cell
  WeakRef<YRScrollPageViewController> _row;
  WeakRef<ITextureLoader> _textureLoader;
  OrderedMap<WeakRef<FarmAnimalItemView>> _cells;  // cells by animal code
};

}  // namespace Halvo
