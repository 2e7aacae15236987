#pragma once
#include "game/features/fishing/spots/FishingFishListView.h"
#include "game/features/fishing/spots/FishingRewardListView.h"

namespace Halvo {

/// Tab of the notebook. Belongs to the node of its button.
class FishingListButton final : public Component {
 public:
  YRBaseButton& Button() const { return *Host().Get<YRBaseButton>(); }
  /// `kind`: "base" or "limited". Takes effect at the next Select() or Unselect().
  void ApplyFormat(std::string_view kind);
  void Select() { Show(true); }
  void Unselect() { Show(false); }

  void OnWake() override { ApplyFormat("base"); }
  void Describe(auto& field) {
    FIELDS(field, _selectedImageBase, _unselectedImageBase, _selectedImageLimited, _unselectedImageLimited);
  }

 private:
  void Show(bool isSelected);

  SpriteRef _selectedImage, _unselectedImage;
  SpriteRef _selectedImageBase, _unselectedImageBase, _selectedImageLimited, _unselectedImageLimited;
};

/// Notebook of a spot with the tabs for its fish and its rewards.
class FishingListView final : public BaseUIComponent {
 public:
  YRBaseButton& FishListButton() const { return _fishListButton->Button(); }
  YRBaseButton& RewardListButton() const { return _rewardListButton->Button(); }
  FishingFishListView& FishListView() const { return *_fishListView; }
  FishingRewardListView& RewardListView() const { return *_rewardListView; }
  YRBaseButton& FaqButton() const { return *_faqButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const std::string& spot, bool isLimitedArea);
  void ShowFishList() { ShowTab(true); }
  void ShowRewardList() { ShowTab(false); }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _fishListButton, _rewardListButton, _fishListView, _rewardListView, _titleImage, _backgroundGradient,
           _faqButton);
  }

 private:
  void ShowTab(bool isFish);

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<FishingListButton> _fishListButton, _rewardListButton;
  WeakRef<FishingFishListView> _fishListView;
  WeakRef<FishingRewardListView> _rewardListView;
  WeakRef<YRImage> _titleImage;
  WeakRef<Gradient> _backgroundGradient;
  WeakRef<YRBaseButton> _faqButton;
};

}  // namespace Halvo
