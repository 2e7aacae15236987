#include "game/features/hud/StaminaViews.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {

// ---- Suggestion

void StaminaRecoveryView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _itemThumbnail->Initialize();
  _useButton->OnClick([this] {
    OnClickUseButton(_recommendItemData);
    HideForFixedTime();
  });
  _pocketButton->OnClick([this] {
    OnClickPocketButton();
    HideForFixedTime();
  });
  _shopButton->OnClick([this] {
    OnClickShopButton();
    HideForFixedTime();
  });
  _closeButton->OnClick([this] { HideForFixedTime(); });
}

void StaminaRecoveryView::SetItemData(const std::vector<Item>& items) {
  _recommendItemData = items.empty() ? nullptr : items.front();
  const bool has = _recommendItemData != nullptr;
  has ? _itemThumbnail->LoadItem(*_recommendItemData, _textureLoader)
      : _itemThumbnail->LoadItem("instant_heal_10", _textureLoader);
  _itemThumbnail->SetValueText(has ? _recommendItemData->Quantity : 0, TextAnchor::LowerRight, {}, false,
                               UIConstant::FontNameHiragino);
  has ? _itemThumbnail->SetEnableColor() : _itemThumbnail->SetDisableColor();
  _itemName->SetText(has ? _recommendItemData->Name : "スタミナウォーターで回復しよう！");
  for (auto& button : {_useButton, _pocketButton}) has ? button->Enable() : button->Disable();
}

void StaminaRecoveryView::Show() {
  constexpr double LATE = 3;
  if (!IsAllowShow || IsRecoveryLock) return;
  IsAllowShow = false;
  _delay = After(*this, LATE, [this] { IsRecoveryLock ? void(IsAllowShow = true) : BaseUIComponent::Show(); });
}

/// Also cancels a suggestion that would have appeared soon.
void StaminaRecoveryView::Hide() {
  if (_delay.Active()) IsAllowShow = true;
  _delay.Cancel();
  BaseUIComponent::Hide();
}

void StaminaRecoveryView::Reset() {
  _timer.Cancel();
  IsAllowShow = true;
}

void StaminaRecoveryView::HideForFixedTime() {
  constexpr double PAUSE = 3 * 60;
  Hide();
  IsAllowShow = false;
  _timer = Every(*this, PAUSE, [this] { IsAllowShow = true; });
}

// ---- Unlimited stamina

void UnlimitedStaminaPopup::UpdateData(const UnlimitedStaminaData& data) {
  constexpr int64_t MINUTE = 60'000;
  const int64_t left = data.LeftMilliSec();
  _isEnd = left < 1;
  if (_isEnd) return ShowWords("終了しました");
  if (left < MINUTE) return ShowWords("もうすぐ終了");
  ShowLeftTime(DateUtility::formatForUnlimitedStamina(int(left / 1000), ""));
}

void UnlimitedStaminaPopup::ShowWords(std::string text) {
  _leftTimeLabel->Hide();
  _leftTimeText->Hide();
  _lessTimeText->SetText(std::move(text)).Show();
}

/// Centres label and time together.
void UnlimitedStaminaPopup::ShowLeftTime(std::string text) {
  constexpr float FIELD = 198, LABEL = 24;
  _lessTimeText->Hide();
  _leftTimeText->SetText(std::move(text)).Show();
  _leftTimeLabel->Show();
  const float x = (FIELD - (_leftTimeText->TextPreferredWidth() + LABEL)) / 2;
  _leftTimeLabel->SetPosition(x, _leftTimeLabel->Y());
  _leftTimeText->SetPosition(x + LABEL, _leftTimeText->Y());
}

void UnlimitedStaminaPopup::Show() {
  Motion::Cancel(Host());
  Host().SetScale({0.7f, 0.7f});
  Motion::Scale(Host(), {1, 1}, 0.26f).With(Ease::OutBack).OnStart([this] { BaseUIComponent::Show(); });
}

void UnlimitedStaminaPopup::Hide() {
  Motion::Cancel(Host());
  BaseUIComponent::Hide();
}

REGISTER_COMPONENT(StaminaRecoveryView);
REGISTER_COMPONENT(UnlimitedStaminaPopup);

}  // namespace Halvo
