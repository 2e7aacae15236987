#pragma once
#include "game/features/gacha/GachaUtility.h"
#include "game/ui/toolkit/YRItemWindow.h"

namespace Halvo {

/// Cell of an item that can be drawn.
class GachaItemThumbnail final : public BaseUIComponent {
 public:
  WeakRef<YRBaseButton> Button;

  void UpdateData(const GachaItemData& item, WeakRef<ITextureLoader> loader);
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, Button, _outlineImage, _itemThumb, _rarityLabelText, _hasLabel, _animationLabel, _productionLabel,
           _itemSetLabel, _crystalHighRareBackground, _crystalSuperRareBackground, _crystalIcon);
  }

 private:
  WeakRef<YRImage> _outlineImage, _itemThumb, _animationLabel, _productionLabel, _itemSetLabel,
      _crystalHighRareBackground, _crystalSuperRareBackground, _crystalIcon;
  WeakRef<YRText> _rarityLabelText, _hasLabel;
};

/// Adds a button for trying clothes on to the item window of the same node.
class GachaItemWindow final : public BaseUIComponent {
 public:
  Callback<void()> OnTappedFittingButton;

  YRItemWindow& Window() const { return *Host().Get<YRItemWindow>(); }
  void Initialize(WeakRef<ITextureLoader> loader);
  void SetData(const BaseItemData& item, bool isCloth);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _fittingButton);
  }

 private:
  WeakRef<YRBaseButton> _fittingButton;
};

}  // namespace Halvo
