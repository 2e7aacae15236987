#include "game/ui/windows/ProfileBlockConfirmView.h"

#include "engine/scene/Kinds.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void ProfileBlockConfirmView::UpdateData(const std::string& code, const std::string& name) {
  const auto place = [this] { _thumbnail->SetPosition(0, 4); };
  Pictures::ShowFace(*_thumbnail, code, _textureLoader, {.EmptySize = 68, .Scale = 0.3f, .Shown = {*this, place}});
  _nameText->SetText(Text::Escape(name));
}

LAYOUT_KIND(ProfileBlockConfirmView);

}  // namespace Halvo
