#include "game/features/sample/AlmanacView.h"

#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void AlmanacItemView::UpdateData(const UserItemData& thing, const WeakRef<ITextureLoader>& loader) {
  _item->LoadItem(thing, loader);
  _nameText->SetText(thing.Name);
}

void AlmanacView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _window->Initialize();
  _things->Initialize(_things->Width(), _things->Height());
  _list.Initialize(*_things, "sample/AlmanacItem", {.Rows = 2, .Gap = {8, 8}, .Left = 8, .Right = 8, .Top = 4});
  _list.Fill = [this](AlmanacItemView& cell, const auto& thing) { cell.UpdateData(*thing, UITextureLoader()); };
}

REGISTER_COMPONENT(AlmanacItemView);
REGISTER_COMPONENT(AlmanacView);

}  // namespace Halvo
