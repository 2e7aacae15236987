#include "game/features/stylebook/StyleBookItemListView.h"

#include "engine/base/Strings.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void StyleBookItemThumbnail::UpdateData(const BaseItemData& item) {
  constexpr size_t MAX_LENGTH = 17;
  _itemThumbnail->Initialize();
  _itemThumbnail->LoadItem(item, _textureLoader);
  _nameText->SetText(Utf16::Length(item.Name) > MAX_LENGTH ? std::string(Utf16::Cut(item.Name, MAX_LENGTH)) + "…"
                                                           : item.Name);
}

void StyleBookItemListView::Initialize(WeakRef<ITextureLoader> loader) {
  using View = ViewConfiguration;
  constexpr float TOP = -114;
  _textureLoader = std::move(loader);
  _title->SetPosition(_title->X() + View::SafeAreaLeft(), _title->Y());
  _layout->SetPosition(_layout->X() + View::SafeAreaLeft(), TOP - View::SafeAreaBottom());
  const auto style = std::make_shared<GridLayoutStyle>();
  style->MaxColumn = 6;
  style->GridItemWidth = 88;
  style->GridItemHeight = 96;
  _layout->Initialize(style);
  _layout->SetPadding({.Left = 10, .Right = 10, .Top = 6, .Bottom = 6});
  _layout->SetItemPadding({.Left = 4, .Top = 4});
  _closeButton->OnClick([this] { Hide(); });
  Lower(false);
}

void StyleBookItemListView::UpdateData(const CoordinateItemData& slot) {
  _layout->ResetAll();
  if (!slot.Body) return;
  for (const Item& item : slot.Body->Item) CreateItem(item);
  if (const auto& face = slot.Body->Faceparts) {
    for (const Item& item : {face->Eye, face->Mouth}) {
      if (item) CreateItem(item);
    }
  }
  _layout->Refresh();
}

void StyleBookItemListView::CreateItem(const Item& item) {
  auto& cell = Clone(*_styleBookThumbnailTemplate);
  cell.Initialize(_textureLoader);
  cell.UpdateData(*item);
  cell.Button().OnClick([this, item] { OnTappedItem(item); });
  cell.Show();
  _layout->Add(cell);
}

REGISTER_COMPONENT(StyleBookItemThumbnail);
REGISTER_COMPONENT(StyleBookItemListView);

}  // namespace Halvo
