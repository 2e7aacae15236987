#include "game/features/fishing/dialogs/FishingAlertViews.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/SetVisible.h"

namespace Halvo {

#define IN_USE "<color=#FF7C79>まきえ使用中</color>"

void FishingAlertView::Show(std::string text, std::string warning, float width, float buttonX) {
  constexpr float HEIGHT = 161, BUTTON_Y = 20, ABOVE_BUTTONS = 58, ABOVE_WARNING = 94;
  SetSize(width, HEIGHT);
  _descriptionText->SetText(std::move(text));
  _descriptionText->SetOffsetMin(16, warning.empty() ? ABOVE_BUTTONS : ABOVE_WARNING);
  SetVisible(*_warnText, !warning.empty());
  _warnText->SetText(std::move(warning));
  _warnText->SetPosition(0, -67);
  _cancelButton->SetPosition(buttonX, BUTTON_Y);
  _submitButton->SetPosition(-buttonX, BUTTON_Y);
  BaseUIComponent::Show();
}

void FishingAlertView::ShowQuestion(std::string text, std::string warning) {
  _submitButton->Show();
  Show(std::move(text), std::move(warning), 277, 56);
}

void FishingAlertView::ShowNotice(std::string text) {
  _submitButton->Hide();
  Show(std::move(text), {}, 314, 120);
}

void FishingChumAlertView::ShowAreaEnter(const std::string& areaName) {
  ShowQuestion("現在" IN_USE "ですが\n" + areaName + "から移動してもいいですか？",
               "<color=#C49E6B><size=10>※まきえは複数のエリアで使用できません。\n"
               "※効果時間が終了すると他エリアで使用できます。</size></color>");
}

void FishingChumAlertView::ShowUseChum() { ShowNotice("現在" IN_USE "です。\n\n効果が終了すると再度使用可能です。"); }

void FishingChumAlertView::ShowUseChumOtherArea(const std::string& areaName) {
  ShowNotice("現在" + areaName +
             "で" IN_USE "です。\n\nまきえは複数のエリアで使用できません。\n効果が終了すると他エリアで使用できます。");
}

void FishingShellAlertView::ShowUseShell() {
  ShowQuestion(
      "\n<size=10>ホラガイで出現したお魚を釣っていませんが使用しますか？\n\n"
      "※使用可能ですが、その場合出現中のお魚と入れ替わります。</size>");
}

REGISTER_COMPONENT(FishingChumAlertView);
REGISTER_COMPONENT(FishingShellAlertView);

}  // namespace Halvo
