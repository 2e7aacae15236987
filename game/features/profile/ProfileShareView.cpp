#include "game/features/profile/ProfileShareView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/URLConfiguration.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

static constexpr const char* NO_BACKGROUND = "none";

void ProfileShareView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _backgroundPullDown->SetContents({{NO_BACKGROUND, "なし"}});
  _backgroundPullDown->SelectChild = [this](const std::string& key) { LoadShareImage(key); };
  LoadShareImage(NO_BACKGROUND);
}

void ProfileShareView::LoadShareImage(const std::string& key) {
  if (key != NO_BACKGROUND) {
    return Pictures::Replace(*_backgroundImage, {URLConfiguration::GetProfileImageURL(key, "share")}, _textureLoader);
  }
  Pictures::Cancel(*_backgroundImage);
  _backgroundImage->UnsetImage().SetColor(0xFFFFFF, 0);
}

/// Opens the card. It can be saved once the player's picture has loaded.
void ProfileShareView::Show(const std::string& code) {
  _saveButton->Disable();
  _shareButton->Disable();
  Pictures::Show(*_avatarContainer, {URLConfiguration::GetUserThumbnailURL(code, "left")}, _textureLoader, [this] {
    _saveButton->Enable();
    _shareButton->Enable();
  });
  Show();
}

void ProfileShareView::UpdateBackgroundList(const ShareGetData& data) {
  if (data.Background.empty()) return;
  _backgroundPullDown->SetContents(data.Background);
  LoadShareImage(_backgroundPullDown->SelectedKay());
}

void ProfileShareView::OnSaveUserImage() {
  const auto putBack = [this](BaseUIComponent& part, Vec2 corner, Vec2 position) {
    part.AddTo(*this);
    part.SetAnchor(corner, corner);
    part.SetPivot(corner);
    part.SetPosition(position);
    part.Host().SetScale({1, 1});
  };
  putBack(*_backgroundImage, {0.5f, 1}, {0, -57});
  putBack(*_backgroundPullDown, {1, 1}, {-33, -19});  // last, so that its list opens over the picture
}

REGISTER_COMPONENT(ProfileShareView);

}  // namespace Halvo
