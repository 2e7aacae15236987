#include "game/features/skinset/SkinsetItemView.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/Pictures.h"

namespace Halvo {

void SkinsetItemView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _button->OnDown([this] {
    Host().ToFront();
    _nameBalloon->Show();
  });
  _button->OnExit([this] { _nameBalloon->Hide(); });
  _button->OnUp([this] { _nameBalloon->Hide(); });
}

void SkinsetItemView::UpdateData(const UserSkinsetData& data) {
  _nameText->SetText(data.Copyright.empty() ? data.Name : data.Name + "\n" + data.Copyright);
  if (data.Code == PLAIN)
    _thumbnail->SetImage(Resources::Get<Sprite>("social/frame-default"));  // the plain frame ships with the client
  else Pictures::ShowItem(*_thumbnail, data, _textureLoader);
  data.IsSetting ? Select() : Unselect();
  data.IsNew ? _newIcon->Show() : _newIcon->Hide();
}

void SkinsetItemView::Select() {
  _selectedIconText->Show();
  _selectedBlur->Show();
}

void SkinsetItemView::Unselect() {
  _selectedIconText->Hide();
  _selectedBlur->Hide();
}

REGISTER_COMPONENT(SkinsetItemView);

}  // namespace Halvo
