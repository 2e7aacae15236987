#include "game/features/fishing/dialogs/FishingItemDialogs.h"

#include "engine/scene/Kinds.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/Shown.h"

namespace Halvo {

static void ShowBalance(YRStatusBar& bar, int balance) {
  constexpr int MOST = 99'999'999;
  bar.SetValueTextMessage(Format::N0(std::min(balance, MOST)) + (balance > MOST ? "+" : ""));
}

// ---- bait

void FishingBuyBaitConfirmView::UpdateData(const FishingBaitData& bait) {
  const auto item = bait.Item ? bait.Item : std::make_shared<ShopListItemData>();
  _thumbnail->LoadItem(*item, _textureLoader);
  _priceValue = item->Price ? item->Price->Coin : -1;  // not to be had
  _priceText->SetText(Format::N0(std::max(_priceValue, 0)));
  _setQuantityText->SetText(StringUtility::join("x", item->Effects.empty() ? 1 : item->Effects.front()->Power));
  UpdateSubmit();
}

void FishingBuyBaitConfirmView::UpdateCoin(int divur) {
  _coinValue = divur;
  ShowBalance(*_divurBar, divur);
  UpdateSubmit();
}

void FishingBuyBaitConfirmView::UpdateSubmit() {
  const bool canBuy = _priceValue >= 0 && _coinValue >= _priceValue;
  SetShown(*_warnText, !canBuy);
  if (canBuy) {
    _submitButton->Enable();
    _submitButton->SetTextColor(0xFFFFFF);
  } else {
    _submitButton->Disable();
    if (_coinValue < _priceValue) OnDisableSubmit();
  }
}

// ---- chum and shell

void FishingBuyItemConfirmView::Initialize(Ref<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _stepper->OnChangeCount = [this](int count) { OnChangeCount(count); };
  _stepper->SetRange(1, 999, true);
}

void FishingBuyItemConfirmView::UpdateData(const ShopListItemData& item) {
  _thumbnail->LoadItem(item, _textureLoader);
  _priceValue = item.Price ? item.Price->TesselCoin : -1;
  _stepper->SetCount(1);
  UpdateButtons();
}

void FishingBuyItemConfirmView::UpdateGem(int gems) {
  _tesselCoinValue = gems;
  ShowBalance(*_gemBar, gems);
  UpdateButtons();
}

void FishingBuyItemConfirmView::OnChangeCount(int) { UpdateButtons(); }

/// With fewer gems the stepper may have to count down, and then the price of all changes too.
void FishingBuyItemConfirmView::UpdateButtons() {
  if (_priceValue > 0) _stepper->SetRange(1, _tesselCoinValue / _priceValue, false);
  const int64_t price = int64_t(_priceValue) * Count();
  _priceText->SetText(Format::N0(std::max<int64_t>(price, 0)));
  const bool isEnough = _tesselCoinValue >= price;
  _priceValue < 0 ? _submitButton->Disable() : _submitButton->Enable();
  SetShown(*_submitButton, isEnough);
  SetShown(*_buyGemButton, !isEnough);
}

LAYOUT_KIND(FishingBuyBaitConfirmView);
LAYOUT_KIND(FishingBuyItemConfirmView);
LAYOUT_KIND(FishingUseItemConfirmView);
LAYOUT_KIND(FishingUseItemHintView);

}  // namespace Halvo
