#include "game/ui/windows/ProfileBlockConfirmView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void ProfileBlockConfirmView::UpdateData(const std::string& code, const std::string& name) {
  constexpr float SCALE = 0.3f;
  const auto place = [this] {
    const Vec2 pixels = _thumbnail->ImageComponent().Picture->Pixels.Size();
    _thumbnail->SetSize(pixels.x * SCALE, pixels.y * SCALE).SetPosition(0, 4);
  };
  Pictures::Show(*_thumbnail, {URLConfiguration::GetUserThumbnailURL(code, "left")}, _textureLoader, {*this, place});
  _nameText->SetText(Text::Escape(name));
}

REGISTER_COMPONENT(ProfileBlockConfirmView);

}  // namespace Halvo
