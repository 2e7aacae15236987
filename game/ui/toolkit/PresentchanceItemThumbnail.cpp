#include "game/ui/toolkit/PresentchanceItemThumbnail.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ResourceLoader.h"

namespace Halvo {

void PresentchanceItemThumbnail::Initialize() {
  _emptyImage->SetImage(ResourceLoader::LoadSprite("EmptyIcon"));
  _itemImage->SetImage(_circleTemplate).SetColor(0xFFFFFF, 0);
  if (_limitedRibbon) _limitedRibbon->Hide();
  _button->OnClick([this] { OnClick(); });
}

REGISTER_COMPONENT(PresentchanceItemThumbnail);

}  // namespace Halvo
