#include "game/ui/toolkit/YRPopupWindow.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void YRPopupWindow::OnStart() {
  if (!_descriptionText) return;
  _descriptionText->SetFontFamily(UIConstant::FontNameHiragino).SetColor(ToUInt(YRColor::Brown99784C)).SetFontSize(16);
}

REGISTER_COMPONENT(YRPopupWindow);
REGISTER_COMPONENT(YRScreen);

}  // namespace Halvo
