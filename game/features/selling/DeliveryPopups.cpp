#include "game/features/selling/DeliveryPopups.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"

namespace Halvo {

int PriceOf(const SellListItemData& goods) {
  const auto coin = std::ranges::find(goods.Reward, "coin", [](auto& reward) { return reward->Type; });
  return coin == goods.Reward.end() ? 0 : (*coin)->Value;
}

// ---- DeliveryExcuteView

void DeliveryExcuteView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _makeButton->OnClick([this] { OnTappedExchangeButton(_quantityStepper->Count); });
  for (auto& button : {_cancelButton, _closeButton}) button->OnClick([this] { OnTappedCancelButton(); });
  _quantityStepper->Initialize().SetRange(1, 1, true);
  _quantityStepper->OnChangeCount = [this](int count) { OnChangeMakeNum(count); };
  _questTaskText->MeshTextCharacterSpacing(-1.28f);
}

void DeliveryExcuteView::ShowLock(const SellListItemData& goods) {
  const bool isLocked = goods.IsLocked;
  for (const BaseUIComponent* part : std::initializer_list<const BaseUIComponent*>{
           _currencyContainer.Get(), _quantityStepper.Get(), _itemQuantityText.Get(), _makeButton.Get(),
           _cancelButton.Get(), _totalDivurLabel.Get(), _totalDivurText.Get(), _totalDivurBackground.Get()}) {
    part->Host().SetActive(!isLocked);
  }
  for (const BaseUIComponent* part :
       std::initializer_list<const BaseUIComponent*>{_closeButton.Get(), _unlockHintContainer.Get(), _lockIcon.Get()}) {
    part->Host().SetActive(isLocked);
  }
  _unlockHintText->SetText(goods.Conditions.empty() ? "" : goods.Conditions.front()->Description);
}

void DeliveryExcuteView::OnSelectItem(const SellListItemData& goods) {
  ShowLock(goods);
  _itemCode = goods.Code;
  _cost = PriceOf(goods);
  _thumb->LoadItem(goods, _textureLoader);
  _nameText->SetText(goods.Name);
  _divurText->SetText(StringUtility::Digit3Separator(_cost));
  _currencyContainer->SetSize(_divurText->X() + _divurText->TextPreferredWidth(), _currencyContainer->Height());
  _quantityStepper->SetCount(1);
  UpdateCount(goods);
}

void DeliveryExcuteView::UpdateCount(const SellListItemData& goods) {
  _producibleNum = goods.Quantity;
  _itemQuantityText->SetText(StringUtility::join("所持数 ", goods.Quantity));
  _questTaskText->SetText(std::to_string(goods.QuestTaskCount));
  _questTaskContainer->Host().SetActive(goods.QuestTaskCount >= 1);
  _quantityStepper->SetRange(1, std::max(1, goods.Quantity), false);
  OnChangeMakeNum(_quantityStepper->Count);
}

void DeliveryExcuteView::OnChangeMakeNum(int count) {
  _totalDivurText->SetText(StringUtility::Digit3Separator(count * _cost));
  count >= 1 && _producibleNum >= 1 ? _makeButton->Enable() : _makeButton->Disable();
}

// ---- DeliveryHintView

void DeliveryHintView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _materialThumbTmp->Initialize();
  _backButton->OnClick([this] { OnClickBack(); });
}

void DeliveryHintView::OnSelectItem(const SellListItemData& goods) {
  _materialThumbTmp->LoadItem(goods, _textureLoader);
  _materialNameTextTmp->SetText(goods.Name);
  _materialHintTextTmp->SetText(goods.Description());
}

// ---- DeliveryPopup

void DeliveryPopup::Initialize(const WeakRef<ITextureLoader>& loader) {
  _backgroundImage = _background->ImageComponent().Picture;
  _hintButton->OnClick([this] { ShowHintView(); });
  _hintView->OnClickBack = [this] { HideHintView(); };
  _excuteView->Initialize(loader);
  _hintView->Initialize(loader);
}

void DeliveryPopup::OnSelectItem(const SellListItemData& goods) {
  HideHintView();
  _excuteView->OnSelectItem(goods);
  _hintView->OnSelectItem(goods);
}

void DeliveryPopup::ShowHintView() {
  constexpr float HEIGHT = 285;
  _excuteView->Hide();
  _hintView->Show();
  SetSize(Width(), HEIGHT);
  _background->SetImage(_hintBackgroundImage);
}

void DeliveryPopup::HideHintView() {
  constexpr float HEIGHT = 297;
  _hintView->Hide();
  _excuteView->Show();
  SetSize(Width(), HEIGHT);
  _background->SetImage(_backgroundImage);
}

// ---- Confirmation and result

void DeliveryConfirmPopup::UpdateData(const SellListItemData& goods, int count, Callback<void()> sell,
                                      Callback<void()> cancel) {
  _itemNameText->SetText(goods.Name);
  _confirmText->SetText(
      StringUtility::join(StringUtility::ColorTag(YRColor(0xFF8877), StringUtility::join(count, "個")),
                          "をおとどけして", PriceOf(goods) * count, "zoruを\nもらいます。よろしいですか？"));
  _excuteButton->OnClick(std::move(sell));
  _cancelButton->OnClick(std::move(cancel));
}

void DeliveryCompletePopup::UpdateData(const SellItemCoinData& coin) {
  _divurText->SetText(StringUtility::Digit3Separator(coin.Add));
  _divurText->SetPosition((Width() - _divurText->TextPreferredWidth()) * 0.5f + 7, -85);
}

REGISTER_COMPONENT(DeliveryExcuteView);
REGISTER_COMPONENT(DeliveryHintView);
REGISTER_COMPONENT(DeliveryPopup);
REGISTER_COMPONENT(DeliveryConfirmPopup);
REGISTER_COMPONENT(DeliveryCompletePopup);

}  // namespace Halvo
