#include "game/ui/toolkit/YRWindow.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void YRWindow::Initialize() {
  if (_enableBackButton) BackButton->OnTappedHandler = [this] { OnBackAction(); };
  if (_enableCloseButton) ShowCloseButton();
  else HideCloseButton();
  if (_dotLine) _enableDotLine ? _dotLine->Show() : _dotLine->Hide();
}

void YRWindow::ShowCloseButton() {
  _enableCloseButton = true;
  CloseButton->OnTappedHandler = [this] { OnCloseAction(); };
  CloseButton->Show();
}

void YRWindow::HideCloseButton() {
  _enableCloseButton = false;
  CloseButton->Hide();
}

void YRWindow::ShowBackButton() {
  if (BackButton->IsActive()) return;
  if (!BackButton->OnTappedHandler) BackButton->OnTappedHandler = [this] { OnBackAction(); };
  _titleText->SetPosition(56, _titleText->Y());
  BackButton->Show();
}

void YRWindow::HideBackButton() {
  if (!BackButton->IsActive()) return;
  _titleText->SetPosition(24, _titleText->Y());
  BackButton->Hide();
}

REGISTER_COMPONENT(YRWindow);

}  // namespace Halvo
