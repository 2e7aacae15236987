#include "game/ui/windows/YRConfirmWindow.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void YRConfirmWindow::Initialize() {
  if (_executeButton) _executeButton->OnTappedHandler = [this] { OnExcute(); };
  if (_cancelButton) _cancelButton->OnTappedHandler = [this] { OnCancel(); };
}

REGISTER_COMPONENT(YRConfirmWindow);

}  // namespace Halvo
