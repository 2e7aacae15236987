#pragma once
// Dialogs for bait, chum and conch shells.
#include "game/protocol/commands/Fishing.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/YRStepper.h"
#include "game/ui/windows/YRStatusBar.h"

namespace Halvo {

/// Dialog that sells a pack of bait for coins.
class FishingBuyBaitConfirmView final : public BaseUIComponent {
 public:
  Callback<void()> OnDisableSubmit;  // called when the player has too few coins

  YRBaseButton& CancelButton() const { return *_cancelButton; }
  YRThickButton& SubmitButton() const { return *_submitButton; }
  ItemThumbnail& Thumbnail() const { return *_thumbnail; }
  YRBaseButton& HintButton() const { return *_hintButton; }
  void Initialize(WeakRef<ITextureLoader> loader) { _textureLoader = std::move(loader); }
  void UpdateData(const FishingBaitData& bait);
  void UpdateCoin(int divur);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _divurBar, _cancelButton, _submitButton, _priceText, _thumbnail, _warnText, _setQuantityText,
           _hintButton);
  }

 private:
  void UpdateSubmit();

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRStatusBar> _divurBar;
  WeakRef<YRBaseButton> _cancelButton, _hintButton;
  WeakRef<YRThickButton> _submitButton;
  WeakRef<YRText> _priceText, _warnText, _setQuantityText;
  WeakRef<ItemThumbnail> _thumbnail;
  int _coinValue = 0, _priceValue = 0;
};

/// Dialog that sells chum or shells for gems.
class FishingBuyItemConfirmView final : public BaseUIComponent {
 public:
  YRBaseButton& CancelButton() const { return *_cancelButton; }
  YRBaseButton& SubmitButton() const { return *_submitButton; }
  YRBaseButton& BuyGemButton() const { return *_buyGemButton; }
  YRBaseButton& GemBarBuyGemButton() const { return *_gemBarBuyGemButton; }
  YRStepper& Stepper() const { return *_stepper; }
  int Count() const { return _stepper->Count; }
  ItemThumbnail& Thumbnail() const { return *_thumbnail; }
  YRBaseButton& HintButton() const { return *_hintButton; }
  void Initialize(WeakRef<ITextureLoader> loader);
  void UpdateData(const ShopListItemData& item);
  void UpdateGem(int gems);
  void OnChangeCount(int count);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _gemBar, _cancelButton, _submitButton, _buyGemButton, _gemBarBuyGemButton, _priceText, _stepper,
           _thumbnail, _hintButton);
  }

 private:
  void UpdateButtons();

  WeakRef<ITextureLoader> _textureLoader;
  WeakRef<YRStatusBar> _gemBar;
  WeakRef<YRBaseButton> _cancelButton, _submitButton, _buyGemButton, _gemBarBuyGemButton, _hintButton;
  WeakRef<YRText> _priceText;
  WeakRef<YRStepper> _stepper;
  WeakRef<ItemThumbnail> _thumbnail;
  int _tesselCoinValue = 0, _priceValue = 0;
};

/// Asks whether to use chum or a shell that the player owns.
class FishingUseItemConfirmView final : public BaseUIComponent {
 public:
  YRBaseButton& CancelButton() const { return *_cancelButton; }
  YRBaseButton& SubmitButton() const { return *_submitButton; }
  YRBaseButton& HintButton() const { return *_hintButton; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _cancelButton, _submitButton, _hintButton);
  }

 private:
  WeakRef<YRBaseButton> _cancelButton, _submitButton, _hintButton;
};

/// Speech balloon of the guide beside an open dialog.
class FishingUseItemHintView final : public BaseUIComponent {
 public:
  YRText& HintText() const { return *_hintText; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _hintText);
  }

 private:
  WeakRef<YRText> _hintText;
};

}  // namespace Halvo
