#include "game/features/dressup/DressupView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/LocalPreferences.h"
#include "game/framework/SetVisible.h"

namespace Halvo {

void DressupView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _list->Initialize(UITextureLoader());
  _createList->Initialize();
  _preview->Initialize();
  _showSceneConfirmWindow->Initialize();
  // In low memory mode, previews are only loaded when the player taps this button.
  SetVisible(*_previewButton, LocalPreferences::LowMemoryMode.Get());
  _previewButton->Disable();
}

void DressupView::ShowList(bool isFace) {
  const bool isLow = LocalPreferences::LowMemoryMode.Get();
  SetVisible(*_list, !isFace);
  SetVisible(*_createList, isFace);
  isFace ? _dressupButton->Unselect() : _dressupButton->Select();
  isFace ? _avatarMakeButton->Select() : _avatarMakeButton->Unselect();
  SetVisible(*_removeAllButton, !isFace && !isLow);
  SetVisible(*_changeClothesButton, isFace && !isLow);
  for (BaseUIComponent* const part :
       std::initializer_list<BaseUIComponent*>{_positionText.Get(), _positionLine.Get(), _positionUpButton.Get(),
                                               _positionResetButton.Get(), _positionDownButton.Get()}) {
    SetVisible(*part, isFace);
  }
}

void DressupView::SetLimitAlert(Outfit::Limit limit) {
  constexpr const char* TEXTS[]{
      "", "あたま系のアイテムは2つまで\n身につけることができます", "特殊アイテムは1つまで\n身につけることができます",
      "そのほかのアイテムは6つまで\n身につけることができます", "ポーズアイテムは1つまで\n身につけることができます"};
  _alertWindow->UpdateDescription(TEXTS[size_t(limit)]);
}

void DressupView::UpdateChangeClothesButton(bool isNaked) {
  isNaked ? _changeClothesButton->Select() : _changeClothesButton->Unselect();
  _changeClothesButton->SetText(isNaked ? "見る" : "かくす");
}

void DressupView::SelectPositionButton(const int32_t* value) {
  const std::pair<YRSelectThickButton*, int32_t> buttons[]{
      {_positionUpButton.Get(), -1}, {_positionResetButton.Get(), 0}, {_positionDownButton.Get(), 1}};
  for (const auto& [button, side] : buttons) {
    button->Unselect();
    value ? button->Enable() : button->Disable();
    if (!value) button->SetTextColor(0xA8A8A8);
    if (value && (*value > 0) - (*value < 0) == side) button->Select();
  }
}

REGISTER_COMPONENT(DressupView);

}  // namespace Halvo
