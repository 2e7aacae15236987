#include "game/features/bag/PocketDetailView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ModeUtility.h"
#include "game/core/services/StringUtility.h"
#include "game/features/bag/PocketListView.h"

namespace Halvo {

void PocketDetailView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _thumbnail->Initialize();
  _useButton->OnClick([this] { OnClickUseButton(_item); });
  _removeButton->OnClick([this] { OnClickRemoveButton(_item); });
  _closeButton->OnClick([this] { OnClickCloseButton(); });
  Hide();
}

void PocketDetailView::ShowItem() {
  constexpr float HIGH = -44, MIDDLE = -64;
  _nameText->SetText(_item->Name);
  _descriptionText->SetText(_item->Description());
  _copyrightText->SetText(_item->Copyright);
  _copyrightText->Host().SetActive(!_item->Copyright.empty());
  _thumbnail->SetPosition(_thumbnail->X(), _item->Description().empty() ? MIDDLE : HIGH);
  _thumbnail->SetValueFontSize(8);
  _thumbnail->SetValueText(StringUtility::join("所持数", _item->Quantity, "個"), TextAnchor::LowerRight,
                           "A-OTF-UDShinMGoPr6N-DeBold");
  _thumbnail->SetEnableColor();
  _thumbnail->LoadItem(*PictureOf(*_item), _textureLoader);
  _item->End ? _thumbnail->ShowLimitedRibbon() : _thumbnail->HideLimitedRibbon();
}

void PocketDetailView::Warn(const std::string& message) {
  _messageText->SetText(message);
  _messageText->Host().SetActive(!message.empty());
}

void PocketDetailView::UpdateData(const Item& item, const PocketUse& use) {
  constexpr float LOW = 272, HIGH = 290, BESIDE = 58, ALONE = 116;
  _item = item;
  ShowItem();
  const bool isExpired = item->IsExpired(), isUsable = use.IsUsable && !isExpired;
  std::string hint, obstacle;
  if (isExpired) {
    hint = "使用期限が過ぎています。捨てますか？";
    _thumbnail->SetDisableColor();
  } else if (isUsable && item->Category == "heal") {
    if (use.IsUnlimited) obstacle = "現在無限スタミナ発動中です";
    else if (use.IsStaminaMax) obstacle = "スタミナが既に最大です";
  } else if (isUsable && item->Category == "abundance") {
    if (ModeUtility::IsAbundance) obstacle = "ほうさくタイム中は使用できません";
    else if (use.IsGaugeMax) obstacle = "ほうさくゲージが既に満タンです";
  } else if (isUsable && item->Category == "unlimitedstamina") {
    hint = "すでに無限スタミナ発動中の場合は、\n使用すると時間が延長されます";
  }
  Warn(obstacle.empty() ? hint : StringUtility::ColorTag(YRColor(0xFF7C79), obstacle));
  SetSize(Width(), isUsable && _messageText->IsActive() ? HIGH : LOW);
  _useButton->Host().SetActive(isUsable);
  _removeButton->Host().SetActive(isExpired);
  obstacle.empty() ? _useButton->Enable() : _useButton->Disable();
  const bool isAlone = !isUsable && !isExpired;
  _closeButton->SetPosition(isAlone ? ALONE : BESIDE, _closeButton->Y());
  _closeButton->SetText(isAlone ? "とじる" : "やめる");
}

REGISTER_COMPONENT(PocketDetailView);

}  // namespace Halvo
