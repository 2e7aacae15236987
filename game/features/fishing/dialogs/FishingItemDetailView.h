#pragma once
#include "engine/ui/Effects.h"
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRThickButton.h"

namespace Halvo {

/// Window with the details of a fish or of a reward.
class FishingItemDetailView final : public BaseUIComponent {
 public:
  YRBaseButton& CloseButton() const { return *_closeButton; }
  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const FishingFishData& fish);
  void UpdateData(const BaseItemData& item);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _closeButton, _background, _rewardContainer, _itemNameText, _itemDescriptionText, _itemCopyrightText,
           _itemThumbnail, _fishContainer, _fishNameText, _fishThumbnail, _kingSizeIcon, _rareIcon, _maxSizeLabel,
           _maxSizeText, _totalText);
  }

 private:
  void ShowHalf(bool isFish);

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRBaseButton> _closeButton;
  WeakRef<Gradient> _background;
  WeakRef<BaseUIComponent> _rewardContainer, _fishContainer;
  WeakRef<YRText> _itemNameText, _itemDescriptionText, _itemCopyrightText, _fishNameText, _maxSizeText, _totalText;
  WeakRef<ItemThumbnail> _itemThumbnail, _fishThumbnail;
  WeakRef<YRImage> _kingSizeIcon, _rareIcon, _maxSizeLabel;
};

}  // namespace Halvo
