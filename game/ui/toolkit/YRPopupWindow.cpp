#include "game/ui/toolkit/YRPopupWindow.h"

#include "engine/scene/Kinds.h"

namespace Halvo {

void YRPopupWindow::OnStart() {
  if (!_descriptionText) return;
  _descriptionText->SetFontFamily(UIConstant::FontNameHiragino).SetColor(ToUInt(YRColor::Brown99784C)).SetFontSize(16);
}

LAYOUT_KIND(YRPopupWindow);
LAYOUT_KIND(YRScreen);

}  // namespace Halvo
