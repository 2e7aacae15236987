#include "game/features/gacha/GachaSummonView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

// ---- Button

void GachaSummonButton::ShowDiscount(const GachaListPaymentData& payment) {
  const bool isCheaper = payment.Price > 0 && payment.Price < payment.OriginalPrice;
  _badge->Host().SetActive(isCheaper);
  _note->Host().SetActive(isCheaper);
  if (!isCheaper) return;
  _badgeText->SetText(StringUtility::join(GachaUtility::Discount(payment.Price, payment.OriginalPrice), "%\nOFF"));
  _note->SetText(StringUtility::join(payment.OriginalPrice, "ジェム"));
}

void GachaSummonButton::Enable() {
  Button().Enable();
  _priceBackground->SetColor(0xFFFDF6);
  _note->Hide();
}

void GachaSummonButton::Disable() {
  Button().Disable();
  _priceBackground->SetColor(0xDCD3C0);
  _note->Show();
}

// ---- Row of buttons

void GachaSummonView::Initialize() {
  const auto draws = [this](GachaSummonButton& button, bool useLune, bool isConsecutive) {
    button.Button().OnClick([=, this] { OnClickUse(useLune, isConsecutive); });
  };
  draws(*_useGemButton, false, false);
  draws(*_useConsecutiveGemButton, false, true);
  draws(*_useLuneButton, true, false);
  for (auto& button : {_buyGemButton, _buyConsecutiveGemButton}) button->Button().OnClick([this] { OnClickBuyGem(); });
}

void GachaSummonView::UpdateData(const GachaListData& gacha) {
  using S = StringUtility;
  const auto show = [](GachaSummonButton& use, GachaSummonButton& buy, const GachaListPaymentData& payment) {
    const std::string price = S::Digit3Separator(payment.Price);
    use.SetPrice(price);
    use.ShowDiscount(payment);
    buy.SetPrice(S::join(payment.Times, "回", price, "ジェム"));
  };
  if (const auto payment = gacha.SinglePayment()) show(*_useGemButton, *_buyGemButton, *payment);
  if (const auto payment = gacha.ConsecutivePayment()) {
    show(*_useConsecutiveGemButton, *_buyConsecutiveGemButton, *payment);
    _useConsecutiveGemButton->Button().SetText(S::join("<size=18>", payment->Times, "</size>回召喚"));
  }
  UpdateButtons(gacha);
}

void GachaSummonView::HideButtons() {
  for (auto& button :
       {_useGemButton, _useConsecutiveGemButton, _useLuneButton, _buyGemButton, _buyConsecutiveGemButton}) {
    button->Hide();
  }
  _consecutiveBonusBalloon->Hide();
}

void GachaSummonView::UpdateButtons(const GachaListData& gacha) {
  HideButtons();
  const auto show = [&](GachaSummonButton& use, GachaSummonButton& buy, int price) {
    (GachaUtility::CanPay(gacha, price) ? use : buy).Show();
  };
  if (const auto payment = gacha.SinglePayment()) {
    show(*_useGemButton, *_buyGemButton, payment->Price);
    if (payment->IsEnableLune) {
      _useLuneButton->Show();
      gacha.Lune&& gacha.Lune->Balance > 0 ? _useLuneButton->Enable() : _useLuneButton->Disable();
    }
  }
  if (const auto payment = gacha.ConsecutivePayment()) {
    show(*_useConsecutiveGemButton, *_buyConsecutiveGemButton, payment->Price);
    GachaUtility::ShowGuarantee(*_consecutiveBonusBalloon, *_consecutiveBonusBalloonText, gacha);
  }
  PlaceButtons(gacha);
}

/// Centres the visible buttons in a row.
void GachaSummonView::PlaceButtons(const GachaListData& gacha) {
  constexpr float BALLOON_BELOW = 15;
  std::vector<GachaSummonButton*> row;
  if (gacha.SinglePayment()) row.push_back(&*_useGemButton);
  if (gacha.ConsecutivePayment()) row.push_back(&*_useConsecutiveGemButton);
  if (_useLuneButton->IsActive()) row.push_back(&*_useLuneButton);
  float width = -_buttonMargin;
  for (auto* button : row) width += button->Width() + _buttonMargin;
  float x = _buttonDiffX + (Width() - width) / 2;
  for (auto* button : row) {
    button->SetPosition(x, button->Y());
    x += button->Width() + _buttonMargin;
  }
  _buyGemButton->SetPosition(_useGemButton->UIRect().Position());
  const GachaSummonButton& several = *_useConsecutiveGemButton;
  _buyConsecutiveGemButton->SetPosition(several.UIRect().Position());
  _consecutiveBonusBalloon->SetPosition(several.X() + (several.Width() - _consecutiveBonusBalloon->Width()) / 2,
                                        several.Y() - BALLOON_BELOW);
}

// ---- Window for drawing again

void GachaRetryWindow::Initialize() {
  GachaSummonView::Initialize();
  _buttonDiffX = -2;
}

void GachaRetryWindow::UpdateData(const GachaListData& gacha) {
  GachaSummonView::UpdateData(gacha);
  _nameText->SetText(gacha.Name);
}

REGISTER_COMPONENT(GachaSummonButton);
REGISTER_COMPONENT(GachaRetryWindow);

}  // namespace Halvo
