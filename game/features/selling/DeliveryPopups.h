#pragma once
#include "game/protocol/commands/Selling.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRStepper.h"

namespace Halvo {

using Goods = std::shared_ptr<SellListItemData>;

/// Coins for one piece.
int PriceOf(const SellListItemData& goods);

/// How many of a thing the player hands over.
class DeliveryExcuteView final : public BaseUIComponent {
 public:
  Callback<void(int count)> OnTappedExchangeButton;
  Callback<void()> OnTappedCancelButton;

  void Initialize(Ref<ITextureLoader> loader);
  void OnSelectItem(const SellListItemData& goods);
  /// The player has another number of them now. The count that he has chosen stays.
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

  Ref<ItemThumbnail> _thumb;
  Ref<YRText> _nameText, _divurText, _totalDivurLabel, _totalDivurText, _itemQuantityText, _questTaskText,
      _unlockHintText;
  Ref<BaseUIComponent> _currencyContainer, _questTaskContainer, _unlockHintContainer;
  Ref<YRImage> _totalDivurBackground, _lockIcon;
  Ref<YRStepper> _quantityStepper;
  Ref<YRThickButton> _makeButton, _cancelButton, _closeButton;
  Ref<ITextureLoader> _textureLoader;
  std::string _itemCode;
  int _producibleNum = 0, _cost = 0;
};

/// What the thing is.
class DeliveryHintView final : public BaseUIComponent {
 public:
  Callback<void()> OnClickBack;

  void Initialize(Ref<ITextureLoader> loader);
  void OnSelectItem(const SellListItemData& goods);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _materialThumbTmp, _materialNameTextTmp, _materialHintTextTmp, _backButton);
  }

 private:
  Ref<ItemThumbnail> _materialThumbTmp;
  Ref<YRText> _materialNameTextTmp, _materialHintTextTmp;
  Ref<YRThickButton> _backButton;
  Ref<ITextureLoader> _textureLoader;
};

/// One thing: to hand over, or to read about.
class DeliveryPopup final : public BaseUIComponent {
 public:
  DeliveryExcuteView& ExcuteView() const { return *_excuteView; }
  void Initialize(const Ref<ITextureLoader>& loader);
  void OnSelectItem(const SellListItemData& goods);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _hintButton, _excuteView, _hintView, _background, _hintBackgroundImage);
  }

 private:
  void ShowHintView();
  void HideHintView();

  Ref<YRBaseButton> _hintButton;
  Ref<DeliveryExcuteView> _excuteView;
  Ref<DeliveryHintView> _hintView;
  Ref<YRImage> _background;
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
  Ref<YRText> _itemNameText, _confirmText;
  Ref<YRThickButton> _excuteButton, _cancelButton;
};

/// What the player got.
class DeliveryCompletePopup final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  void UpdateData(const SellItemCoinData& coin);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _divurText, _closeButton);
  }

 private:
  Ref<YRText> _divurText;
  Ref<YRThickButton> _closeButton;
};

}  // namespace Halvo
