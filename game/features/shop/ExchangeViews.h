#pragma once
#include "game/protocol/commands/Exchange.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/FittingView.h"
#include "game/ui/windows/MaterialHints.h"

namespace Halvo {

using ExchangeEntry = std::shared_ptr<ExchangeListItemData>;

/// Something, and the things that it takes.
class ExchangeListItemView : public BaseUIComponent {
 public:
  YRBaseButton& Button() const { return *_button; }
  virtual void UpdateData(const ExchangeListItemData& entry, Ref<ITextureLoader> loader);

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
  Ref<ItemThumbnail> _item;
  Ref<YRImage> _limitTermLabel;

 private:
  void ShowMaterials(const ExchangeListItemData& entry, Ref<ITextureLoader> loader);

  Ref<YRBaseButton> _button;
  std::vector<Ref<ItemThumbnail>> _materials;  // as many kinds of things as there is room for
  Ref<YRImage> _lockLayer, _makableLabel;
  Ref<YRText> _lockText, _limitTermText, _materialLabel, _questTaskText;
  Ref<BaseUIComponent> _questTaskContainer;
};

/// Something for drops of kindness.
class KindExchangeListItemView final : public ExchangeListItemView {
 public:
  void UpdateData(const ExchangeListItemData& entry, Ref<ITextureLoader> loader) override;
  void Describe(auto& field) {
    ExchangeListItemView::Describe(field);
    FIELDS(field, _currencyContainer, _priceText);
  }

 private:
  Ref<BaseUIComponent> _currencyContainer;
  Ref<YRText> _priceText;
};

/// Where each of the things comes from.
class ExchangeHintView final : public MaterialHints {
 public:
  YRThickButton& BackButton() const { return *_backButton; }
  YRImage& Background() const { return *_background; }
  void OnSelectItem(const ExchangeListItemData& entry, Ref<ITextureLoader> loader) {
    constexpr float ROW = 50, FRAME = 88;
    SetSize(Width(), FRAME + ROW * float(entry.Materials.size()));
    ShowMaterials(entry.Materials, ROW, std::move(loader));
  }

  void Describe(auto& field) {
    MaterialHints::Describe(field);
    FIELDS(field, _background, _backButton);
  }

 private:
  Ref<YRImage> _background;
  Ref<YRThickButton> _backButton;
};

/// The chosen thing: what it takes, and how often that is there.
class ExchangeExcuteView final : public BaseUIComponent {
 public:
  Callback<void(int count)> OnTappedExchangeButton;
  Callback<void()> OnTappedCancelButton;

  YRThickButton& InfoButton() const { return *_infoButton; }
  YRThickButton& HintButton() const { return *_hintButton; }
  YRThickButton& PreviewButton() const { return *_previewButton; }
  YRImage& Background() const { return *_background; }

  void Initialize(Ref<ITextureLoader> loader);
  /// For kindness, or for things.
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
    Ref<ItemThumbnail> MaterialThumb;
    Ref<YRText> MaterialQuantityText;
    int NeedMaterialNum = 0, HasMaterialNum = 0;
  };

  void ShowMaterials(const ExchangeListItemData& entry);
  void ShowCount(const ExchangeListItemData& entry);
  void OnChangeMakeNum(int count);
  YRStepper& Stepper() const { return _isKind ? *_quantityStepperKind : *_quantityStepper; }

  Ref<YRImage> _background, _limitTermLabel, _attentionBackground;
  Ref<YRThickButton> _hintButton, _infoButton, _previewButton, _makeButton, _cancelButton;
  Ref<ItemThumbnail> _thumb, _materialThumbTmp;
  Ref<YRText> _nameText, _materialQuantityTextTmp, _questTaskText, _limitTermText, _itemQuantityText, _limitTextKind,
      _itemQuantityTextKind, _totalPriceKind, _attentionText;
  Ref<BaseUIComponent> _materialContainer, _questTaskContainer, _normalContainer, _kindContainer;
  Ref<YRStepper> _quantityStepper, _quantityStepperKind;
  Ref<ITextureLoader> _textureLoader;
  std::vector<MaterialParts> _materials;
  bool _isKind = false;
};

/// Asks once more.
class ExchangeConfirmPopup final : public BaseUIComponent {
 public:
  YRImage& Background() const { return *_background; }
  void UpdateData(const ExchangeListItemData& entry, int count, Callback<void()> excute, Callback<void()> cancel);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _itemNameText, _confirmText, _excuteButton, _cancelButton);
  }

 private:
  Ref<YRImage> _background;
  Ref<YRText> _itemNameText, _confirmText;
  Ref<YRThickButton> _excuteButton, _cancelButton;
};

/// Hands over what came first.
class ExchangeCompleteWindow final : public BaseUIComponent {
 public:
  YRThickButton& CloseButton() const { return *_closeButton; }
  YRImage& Background() const { return *_background; }
  void UpdateData(const DropData& drop, Ref<ITextureLoader> loader);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _nameText, _thumbnail, _closeButton);
  }

 private:
  Ref<YRImage> _background;
  Ref<YRText> _nameText;
  Ref<ItemThumbnail> _thumbnail;
  Ref<YRThickButton> _closeButton;
};

class ExchangeFittingView final : public FittingView {
 public:
  YRImage& Background() const { return *_background; }
  void Describe(auto& field) {
    FittingView::Describe(field);
    FIELDS(field, _background);
  }

 private:
  Ref<YRImage> _background;
};

}  // namespace Halvo
