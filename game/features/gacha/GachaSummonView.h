#pragma once
// Buttons that start a draw, with their prices.
#include "game/features/gacha/GachaUtility.h"

namespace Halvo {

/// Shows the price of a draw. Belongs to the node of its button.
class GachaSummonButton final : public BaseUIComponent {
 public:
  YRThickButton& Button() const { return *Host().Get<YRThickButton>(); }
  void SetPrice(std::string text) { _price->SetText(std::move(text)); }
  void ShowDiscount(const GachaListPaymentData& payment);
  /// Disable() also shows a note above the button with the reason.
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

/// Buttons for one draw with gems, for several, and for one with a rune. If the player has too few gems, a button that
/// leads to the gem store takes the place.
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

/// Window that offers the same gacha again.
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
