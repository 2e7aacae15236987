#include "game/features/fishing/dialogs/FishingItemDialogs.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SetVisible.h"

namespace Halvo {

static void ShowBalance(YRStatusBar& bar, int balance) {
  constexpr int MAX = 99'999'999;
  bar.SetValueTextMessage(Format::N0(std::min(balance, MAX)) + (balance > MAX ? "+" : ""));
}

// ---- Bait

void FishingBuyBaitConfirmView::UpdateData(const FishingBaitData& bait) {
  const auto item = bait.Item ? bait.Item : std::make_shared<ShopListItemData>();
  _thumbnail->LoadItem(*item, _textureLoader);
  _priceValue = item->Price ? item->Price->Coin : -1;  // not for sale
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
  SetVisible(*_warnText, !canBuy);
  if (canBuy) {
    _submitButton->Enable();
    _submitButton->SetTextColor(0xFFFFFF);
  } else {
    _submitButton->Disable();
    if (_coinValue < _priceValue) OnDisableSubmit();
  }
}

// ---- Chum and shells

void FishingBuyItemConfirmView::Initialize(WeakRef<ITextureLoader> loader) {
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

/// Limits the count to what the player can pay. That can lower the count, so the total is calculated afterwards.
void FishingBuyItemConfirmView::UpdateButtons() {
  if (_priceValue > 0) _stepper->SetRange(1, _tesselCoinValue / _priceValue, false);
  const int64_t price = int64_t(_priceValue) * Count();
  _priceText->SetText(Format::N0(std::max<int64_t>(price, 0)));
  const bool isEnough = _tesselCoinValue >= price;
  _priceValue < 0 ? _submitButton->Disable() : _submitButton->Enable();
  SetVisible(*_submitButton, isEnough);
  SetVisible(*_buyGemButton, !isEnough);
}

REGISTER_COMPONENT(FishingBuyBaitConfirmView);
REGISTER_COMPONENT(FishingBuyItemConfirmView);
REGISTER_COMPONENT(FishingUseItemConfirmView);
REGISTER_COMPONENT(FishingUseItemHintView);

}  // namespace Halvo
