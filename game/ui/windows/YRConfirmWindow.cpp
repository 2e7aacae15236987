#include "game/ui/windows/YRConfirmWindow.h"

#include "engine/scene/Kinds.h"

namespace Halvo {

void YRConfirmWindow::Initialize() {
  if (_executeButton) _executeButton->OnTappedHandler = [this] { OnExcute(); };
  if (_cancelButton) _cancelButton->OnTappedHandler = [this] { OnCancel(); };
}

LAYOUT_KIND(YRConfirmWindow);

}  // namespace Halvo
