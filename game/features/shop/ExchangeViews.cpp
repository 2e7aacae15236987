#include "game/features/shop/ExchangeViews.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SetVisible.h"
#include "game/ui/windows/Prices.h"

namespace Halvo {

static bool Ends(const ExchangeListItemData& entry) { return entry.Term && entry.Term->End > 0; }

// ---- List

void ExchangeListItemView::UpdateData(const ExchangeListItemData& entry, WeakRef<ITextureLoader> loader) {
  _item->LoadItem(entry, loader);
  ShowMaterials(entry, loader);
  const bool isMakable = std::ranges::all_of(entry.Materials, [](auto& one) { return one->Quantity >= one->Value; });
  SetVisible(*_limitTermLabel, Ends(entry) && !entry.IsLocked);
  SetVisible(*_limitTermText, Ends(entry) && entry.IsLocked);
  if (Ends(entry)) _limitTermText->SetText("交換期間\n" + Prices::TermText(entry.Term));
  SetVisible(*_lockLayer, entry.IsLocked);
  SetVisible(*_makableLabel, isMakable && !entry.IsLocked);
  entry.IsLocked ? _button->Disable() : _button->Enable();
  _materialLabel->SetText(entry.IsLocked ? "交換の条件" : "必要な材料");
  _lockText->SetText(entry.Conditions.empty() ? "" : entry.Conditions.front()->Description);
  SetVisible(*_questTaskContainer, entry.QuestTaskCount >= 1);
  _questTaskText->SetText(std::to_string(entry.QuestTaskCount));
}

void ExchangeListItemView::ShowMaterials(const ExchangeListItemData& entry, WeakRef<ITextureLoader> loader) {
  for (size_t i = 0; i < _materials.size(); ++i) {
    SetVisible(*_materials[i], i < entry.Materials.size());
    if (i >= entry.Materials.size()) continue;
    _materials[i]->LoadItem(*entry.Materials[i], loader);
    _materials[i]->SetBackgroundColor(0xFFFFFF, 0);
    _materials[i]->SetValueText(StringUtility::join("x", entry.Materials[i]->Value));
  }
}

void KindExchangeListItemView::UpdateData(const ExchangeListItemData& entry, WeakRef<ITextureLoader> loader) {
  _item->LoadItem(entry, std::move(loader));
  _priceText->SetText(StringUtility::Digit3Separator(entry.Materials.empty() ? 0 : entry.Materials.front()->Value));
  _currencyContainer->SetSize(_priceText->X() + _priceText->TextPreferredWidth(), _currencyContainer->Height());
  SetVisible(*_limitTermLabel, Ends(entry));
}

// ---- Selected item

void ExchangeExcuteView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _makeButton->OnClick([this] { OnTappedExchangeButton(Stepper().Count); });
  _cancelButton->OnClick([this] { OnTappedCancelButton(); });
  for (auto& stepper : {_quantityStepper, _quantityStepperKind}) {
    stepper->Initialize().SetRange(1, 1, true);
    stepper->OnChangeCount = [this](int count) { OnChangeMakeNum(count); };
  }
  _questTaskText->MeshTextCharacterSpacing(-1.28f);
}

void ExchangeExcuteView::SetMode(bool isKind) {
  _isKind = isKind;
  SetVisible(*_normalContainer, !isKind);
  SetVisible(*_kindContainer, isKind);
  constexpr float WIDE = 250, BESIDE_PRICE = 150;
  _attentionBackground->SetSize(isKind ? BESIDE_PRICE : WIDE, _attentionBackground->Height());
  _attentionBackground->SetPosition(_attentionBackground->X(), isKind ? -124 : -142);
}

void ExchangeExcuteView::OnSelectItem(const ExchangeListItemData& entry, bool isCloth) {
  _thumb->LoadItem(entry, _textureLoader);
  SetVisible(*_previewButton, isCloth);
  _nameText->SetText(entry.Name);
  ShowMaterials(entry);

  int possible = entry.Materials.empty() ? 0 : std::numeric_limits<int>::max();
  for (auto& part : _materials) {
    possible = std::min(possible, part.NeedMaterialNum > 0 ? part.HasMaterialNum / part.NeedMaterialNum : 0);
  }
  if (entry.Limit >= 0) possible = std::min(possible, entry.Limit);
  _limitTextKind->SetText(entry.Limit < 0 ? "" : StringUtility::join("あと", entry.Limit, "個交換可能"));
  possible >= 1 ? _makeButton->Enable() : _makeButton->Disable();
  SetVisible(*_attentionBackground, possible < 1);
  _attentionText->SetText(entry.Limit == 0 ? "もう こうかんできません" : "もう すこし あつめよう");
  SetVisible(Stepper(), possible >= 1);
  Stepper().SetRange(1, std::max(1, possible), true);
  OnChangeMakeNum(1);
  ShowCount(entry);
  SetVisible(*_limitTermLabel, Ends(entry));
  _limitTermText->SetText(Prices::TermText(entry.Term));
}

void ExchangeExcuteView::ShowMaterials(const ExchangeListItemData& entry) {
  constexpr float COLUMN = 47;
  for (size_t i = 1; i < _materials.size(); ++i) {  // the first picture is the template for the others
    _materials[i].MaterialThumb->Host().Destroy();
    _materials[i].MaterialQuantityText->Host().Destroy();
  }
  _materials.clear();
  for (auto& material : entry.Materials) {
    const size_t i = _materials.size();
    Node* const row = &_materialContainer->Host();
    ItemThumbnail& picture = i == 0 ? *_materialThumbTmp : Clone(*_materialThumbTmp, row);
    YRText& count = i == 0 ? *_materialQuantityTextTmp : Clone(*_materialQuantityTextTmp, row);
    picture.SetPosition(_materialThumbTmp->X() + COLUMN * float(i), _materialThumbTmp->Y());
    count.SetPosition(_materialQuantityTextTmp->X() + COLUMN * float(i), _materialQuantityTextTmp->Y());
    picture.LoadItem(*material, _textureLoader);
    material->Quantity < material->Value ? picture.SetDisableColor() : picture.SetEnableColor();
    _materials.push_back({picture, count, material->Value, material->Quantity});
  }
}

void ExchangeExcuteView::OnChangeMakeNum(int count) {
  for (auto& part : _materials) {
    const int need = count * part.NeedMaterialNum;
    std::string has = std::to_string(part.HasMaterialNum);
    if (part.HasMaterialNum < need) has = "<color=#FF8B89>" + has + "</color>";
    part.MaterialQuantityText->SetText(StringUtility::join(has, "/", need));
  }
  if (!_materials.empty()) {
    _totalPriceKind->SetText(StringUtility::Digit3Separator(count * _materials.front().NeedMaterialNum));
  }
}

void ExchangeExcuteView::ShowCount(const ExchangeListItemData& entry) {
  const std::string owned = StringUtility::join("所持数 ", entry.Quantity);
  _itemQuantityText->SetText(owned);
  _itemQuantityTextKind->SetText(owned);
  SetVisible(*_questTaskContainer, entry.QuestTaskCount >= 1);
  _questTaskText->SetText(std::to_string(entry.QuestTaskCount));
}

// ---- Confirmation and result

void ExchangeConfirmPopup::UpdateData(const ExchangeListItemData& entry, int count, Callback<void()> excute,
                                      Callback<void()> cancel) {
  _itemNameText->SetText(entry.Name);
  _confirmText->SetText(StringUtility::ColorTag(YRColor::PinkFF8877, StringUtility::join(count, "個")) +
                        "と交換します。よろしいですか？");
  _excuteButton->OnClick(std::move(excute));
  _cancelButton->OnClick(std::move(cancel));
}

void ExchangeCompleteWindow::UpdateData(const DropData& drop, WeakRef<ITextureLoader> loader) {
  _nameText->SetText(drop.Name);
  _thumbnail->LoadItem(drop, std::move(loader));
  _thumbnail->SetValueText(drop.Value);
  _thumbnail->ShowValue();
}

REGISTER_COMPONENT(ExchangeListItemView);
REGISTER_COMPONENT(KindExchangeListItemView);
REGISTER_COMPONENT(ExchangeHintView);
REGISTER_COMPONENT(ExchangeExcuteView);
REGISTER_COMPONENT(ExchangeConfirmPopup);
REGISTER_COMPONENT(ExchangeCompleteWindow);
REGISTER_COMPONENT(ExchangeFittingView);

}  // namespace Halvo
