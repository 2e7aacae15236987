#pragma once
#include "game/protocol/commands/Exchange.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/FittingView.h"
#include "game/ui/windows/MaterialHints.h"

namespace Halvo {

using ExchangeEntry = std::shared_ptr<ExchangeListItemData>;

/// Item of the list with the materials that it costs.
class ExchangeListItemView : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  virtual void UpdateData(const ExchangeListItemData& entry, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _item, _limitTermLabel);
    field("materials", _materials, Optional);
    field("lockLayer", _lockLayer, Optional);
    field("lockText", _lockText, Optional);
    field("limitTermText", _limitTermText, Optional);
    field("makableLabel", _makableLabel, Optional);
    field("materialLabel", _materialLabel, Optional);
    field("questTaskContainer", _questTaskContainer, Optional);
    field("questTaskText", _questTaskText, Optional);
  }

 protected:
  WeakRef<ItemThumbnail> _item;
  WeakRef<YRImage> _limitTermLabel;

 private:
  void ShowMaterials(const ExchangeListItemData& entry, WeakRef<ITextureLoader> loader);

  WeakRef<YRBaseButton> _button;
  std::vector<WeakRef<ItemThumbnail>> _materials;  // pictures of as many materials as fit into the cell
  WeakRef<YRImage> _lockLayer, _makableLabel;
  WeakRef<YRText> _lockText, _limitTermText, _materialLabel, _questTaskText;
  WeakRef<BaseUIComponent> _questTaskContainer;
};

/// Item that costs drops of kindness.
class KindExchangeListItemView final : public ExchangeListItemView {
 public:
  void UpdateData(const ExchangeListItemData& entry, WeakRef<ITextureLoader> loader) override;
  void Describe(auto& field) {
    ExchangeListItemView::Describe(field);
    FIELDS(field, _currencyContainer, _priceText);
  }

 private:
  WeakRef<BaseUIComponent> _currencyContainer;
  WeakRef<YRText> _priceText;
};

/// Explains where to get each of the materials.
class ExchangeHintView final : public MaterialHints {
 public:
  YRThickButton& BackButton() const { return *_backButton; }
  YRImage& Background() const { return *_background; }
  void OnSelectItem(const ExchangeListItemData& entry, WeakRef<ITextureLoader> loader) {
    constexpr float ROW = 50, FRAME = 88;
    SetSize(Width(), FRAME + ROW * float(entry.Materials.size()));
    ShowMaterials(entry.Materials, ROW, std::move(loader));
  }

  void Describe(auto& field) {
    MaterialHints::Describe(field);
    FIELDS(field, _background, _backButton);
  }

 private:
  WeakRef<YRImage> _background;
  WeakRef<YRThickButton> _backButton;
};

/// Selected item with its materials and the possible number of exchanges.
class ExchangeExcuteView final : public BaseUIComponent {
 public:
  Callback<void(int count)> OnTappedExchangeButton;
  Callback<void()> OnTappedCancelButton;

  YRThickButton& InfoButton() const { return *_infoButton; }
  YRThickButton& HintButton() const { return *_hintButton; }
  YRThickButton& PreviewButton() const { return *_previewButton; }
  YRImage& Background() const { return *_background; }

  void Initialize(WeakRef<ITextureLoader> loader);
  /// `isKind`: items cost drops of kindness instead of materials.
  void SetMode(bool isKind);
  void OnSelectItem(const ExchangeListItemData& entry, bool isCloth);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _hintButton, _infoButton, _previewButton, _thumb, _nameText, _materialContainer,
           _materialThumbTmp, _materialQuantityTextTmp, _questTaskContainer, _questTaskText, _limitTermLabel,
           _limitTermText, _attentionBackground, _itemQuantityText, _quantityStepper, _makeButton, _cancelButton,
           _normalContainer, _kindContainer, _limitTextKind, _itemQuantityTextKind, _quantityStepperKind,
           _totalPriceKind, _attentionText);
  }

 private:
  struct MaterialParts {
    WeakRef<ItemThumbnail> MaterialThumb;
    WeakRef<YRText> MaterialQuantityText;
    int NeedMaterialNum = 0, HasMaterialNum = 0;
  };

  void ShowMaterials(const ExchangeListItemData& entry);
  void ShowCount(const ExchangeListItemData& entry);
  void OnChangeMakeNum(int count);
  YRStepper& Stepper() const { return _isKind ? *_quantityStepperKind : *_quantityStepper; }

  WeakRef<YRImage> _background, _limitTermLabel, _attentionBackground;
  WeakRef<YRThickButton> _hintButton, _infoButton, _previewButton, _makeButton, _cancelButton;
  WeakRef<ItemThumbnail> _thumb, _materialThumbTmp;
  WeakRef<YRText> _nameText, _materialQuantityTextTmp, _questTaskText, _limitTermText, _itemQuantityText,
      _limitTextKind, _itemQuantityTextKind, _totalPriceKind, _attentionText;
  WeakRef<BaseUIComponent> _materialContainer, _questTaskContainer, _normalContainer, _kindContainer;
  WeakRef<YRStepper> _quantityStepper, _quantityStepperKind;
  WeakRef<ITextureLoader> _textureLoader;
  std::vector<MaterialParts> _materials;
  bool _isKind = false;
};

/// Asks before the exchange.
class ExchangeConfirmPopup final : public BaseUIComponent {
 public:
  YRImage& Background() const { return *_background; }
  void UpdateData(const ExchangeListItemData& entry, int count, Callback<void()> excute, Callback<void()> cancel);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _itemNameText, _confirmText, _excuteButton, _cancelButton);
  }

 private:
  WeakRef<YRImage> _background;
  WeakRef<YRText> _itemNameText, _confirmText;
  WeakRef<YRThickButton> _excuteButton, _cancelButton;
};

/// Shows the received item.
class ExchangeCompleteWindow final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRImage& Background() const { return *_background; }
  void UpdateData(const DropData& drop, WeakRef<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _nameText, _thumbnail, _closeButton);
  }

 private:
  WeakRef<YRImage> _background;
  WeakRef<YRText> _nameText;
  WeakRef<ItemThumbnail> _thumbnail;
  WeakRef<YRThickButton> _closeButton;
};

class ExchangeFittingView final : public FittingView {
 public:
  YRImage& Background() const { return *_background; }
  void Describe(auto& field) {
    FittingView::Describe(field);
    FIELDS(field, _background);
  }

 private:
  WeakRef<YRImage> _background;
};

}  // namespace Halvo
