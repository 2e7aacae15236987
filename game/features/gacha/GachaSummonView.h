#pragma once
// The buttons that draw, with their prices.
#include "game/features/gacha/GachaUtility.h"

namespace Halvo {

/// A kind of draw and its price. Lies beside the button.
class GachaSummonButton final : public BaseUIComponent {
 public:
  YRThickButton& Button() const { return *Host().Get<YRThickButton>(); }
  void SetPrice(std::string text) { _price->SetText(std::move(text)); }
  void ShowDiscount(const GachaListPaymentData& payment);
  /// Says above it why it can't be pressed.
  void Enable();
  void Disable();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _priceBackground, _price, _note, _badge, _badgeText);
  }

 private:
  WeakRef<YRImage> _priceBackground, _badge;
  WeakRef<YRText> _price, _note, _badgeText;
};

/// One draw for gems, several, one for a rune. Who lacks the gems finds the way to the store in the same place.
class GachaSummonView : public BaseUIComponent {
 public:
  Callback<void(bool useLune, bool isConsecutive)> OnClickUse;
  Callback<void()> OnClickBuyGem;

  void Initialize();
  virtual void UpdateData(const GachaListData& gacha);
  virtual void UpdateButtons(const GachaListData& gacha);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _useGemButton, _useConsecutiveGemButton, _useLuneButton, _buyGemButton, _buyConsecutiveGemButton,
           _consecutiveBonusBalloon, _consecutiveBonusBalloonText);
  }

 protected:
  void HideButtons();

  float _buttonMargin = 10, _buttonDiffX = 0;

 private:
  void PlaceButtons(const GachaListData& gacha);

  WeakRef<GachaSummonButton> _useGemButton, _useConsecutiveGemButton, _useLuneButton, _buyGemButton,
      _buyConsecutiveGemButton;
  WeakRef<YRImage> _consecutiveBonusBalloon;
  WeakRef<YRText> _consecutiveBonusBalloonText;
};

/// Offers the same gacha once more.
class GachaRetryWindow final : public GachaSummonView {
 public:
  WeakRef<YRThickButton> CloseButton;

  void Initialize();
  void UpdateData(const GachaListData& gacha) override;
  void Describe(auto& field) {
    GachaSummonView::Describe(field);
    FIELDS(field, CloseButton, _nameText);
  }

 private:
  WeakRef<YRText> _nameText;
};

}  // namespace Halvo
