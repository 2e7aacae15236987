#pragma once
#include "game/protocol/commands/Selling.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRStepper.h"

namespace Halvo {

using Goods = std::shared_ptr<SellListItemData>;

/// Price for one piece.
int PriceOf(const SellListItemData& goods);

/// Page on which the player chooses how many of a thing to sell.
class DeliveryExcuteView final : public BaseUIComponent {
 public:
  Callback<void(int count)> OnTappedExchangeButton;
  Callback<void()> OnTappedCancelButton;

  void Initialize(WeakRef<ITextureLoader> loader);
  void OnSelectItem(const SellListItemData& goods);
  /// Updates how many the player has. The chosen quantity stays if possible.
  void UpdateCount(const SellListItemData& goods);
  const std::string& ItemCode() const { return _itemCode; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _thumb, _nameText, _currencyContainer, _divurText, _totalDivurLabel, _totalDivurText,
           _totalDivurBackground, _itemQuantityText, _quantityStepper, _questTaskContainer, _questTaskText, _makeButton,
           _cancelButton, _closeButton, _unlockHintContainer, _unlockHintText, _lockIcon);
  }

 private:
  void OnChangeMakeNum(int count);
  void ShowLock(const SellListItemData& goods);

  WeakRef<ItemThumbnail> _thumb;
  WeakRef<YRText> _nameText, _divurText, _totalDivurLabel, _totalDivurText, _itemQuantityText, _questTaskText,
      _unlockHintText;
  WeakRef<BaseUIComponent> _currencyContainer, _questTaskContainer, _unlockHintContainer;
  WeakRef<YRImage> _totalDivurBackground, _lockIcon;
  WeakRef<YRStepper> _quantityStepper;
  WeakRef<YRThickButton> _makeButton, _cancelButton, _closeButton;
  WeakRef<ITextureLoader> _textureLoader;
  std::string _itemCode;
  int _producibleNum = 0, _cost = 0;
};

/// Page with the thing's description.
class DeliveryHintView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickBack;

  void Initialize(WeakRef<ITextureLoader> loader);
  void OnSelectItem(const SellListItemData& goods);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _materialThumbTmp, _materialNameTextTmp, _materialHintTextTmp, _backButton);
  }

 private:
  WeakRef<ItemThumbnail> _materialThumbTmp;
  WeakRef<YRText> _materialNameTextTmp, _materialHintTextTmp;
  WeakRef<YRThickButton> _backButton;
  WeakRef<ITextureLoader> _textureLoader;
};

/// Window for one thing, with a page to sell it and one with its description.
class DeliveryPopup final : public BaseUIComponent {
 public:
  DeliveryExcuteView& ExcuteView() const { return *_excuteView; }
  void Initialize(const WeakRef<ITextureLoader>& loader);
  void OnSelectItem(const SellListItemData& goods);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _hintButton, _excuteView, _hintView, _background, _hintBackgroundImage);
  }

 private:
  void ShowHintView();
  void HideHintView();

  WeakRef<YRBaseButton> _hintButton;
  WeakRef<DeliveryExcuteView> _excuteView;
  WeakRef<DeliveryHintView> _hintView;
  WeakRef<YRImage> _background;
  SpriteRef _hintBackgroundImage, _backgroundImage;
};

class DeliveryConfirmPopup final : public BaseUIComponent {
 public:
  void UpdateData(const SellListItemData& goods, int count, Callback<void()> sell, Callback<void()> cancel);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _itemNameText, _confirmText, _excuteButton, _cancelButton);
  }

 private:
  WeakRef<YRText> _itemNameText, _confirmText;
  WeakRef<YRThickButton> _excuteButton, _cancelButton;
};

/// Window with the money that the player has received.
class DeliveryCompletePopup final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  void UpdateData(const SellItemCoinData& coin);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _divurText, _closeButton);
  }

 private:
  WeakRef<YRText> _divurText;
  WeakRef<YRThickButton> _closeButton;
};

}  // namespace Halvo
