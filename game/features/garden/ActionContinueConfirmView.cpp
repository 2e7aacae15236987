#include "game/features/garden/ActionContinueConfirmView.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void ActionContinueConfirmView::Initialize() {
  _cancelButton->OnClick([this] { OnSelectedAction(_onCancel); });
  _continueButton->OnClick([this] { OnSelectedAction(_onContinue); });
}

void ActionContinueConfirmView::UpdateData(Action onCancel, Action onContinue, const Question& question) {
  const auto show = [](BaseUIComponent& part, bool on) { on ? part.Show() : part.Hide(); };
  _onCancel = std::move(onCancel);
  _onContinue = std::move(onContinue);
  _descriptionText->SetText(question.Message);
  _alertText->SetText(question.Alert);
  _cancelButton->SetText(question.CancelText);
  _continueButton->SetText(question.DecideText);
  show(*_closeButton, question.CanClose);
  show(*_checkboxAlertPlantRemove, question.IsPlantRemoval);
}

REGISTER_COMPONENT(ActionContinueConfirmView);

}  // namespace Halvo
