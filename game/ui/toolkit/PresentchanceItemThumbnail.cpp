#include "game/ui/toolkit/PresentchanceItemThumbnail.h"

#include "engine/scene/Kinds.h"
#include "game/core/services/ResourceLoader.h"

namespace Halvo {

void PresentchanceItemThumbnail::Initialize() {
  _emptyImage->SetImage(ResourceLoader::LoadSprite("EmptyIcon"));
  _itemImage->SetImage(_circleTemplate).SetColor(0xFFFFFF, 0);
  if (_limitedRibbon) _limitedRibbon->Hide();
  _button->OnClick([this] { OnClick(); });
}

LAYOUT_KIND(PresentchanceItemThumbnail);

}  // namespace Halvo
