#include "game/features/profile/HonorView.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Layout.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void HonorView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  _listView->Initialize(UITextureLoader());
  _listView->Hide();
}

void HonorListView::Initialize(WeakRef<ITextureLoader> loader) {
  constexpr int COLUMNS = 2;
  constexpr float WIDTH = 192, HEIGHT = 42;
  _textureLoader = std::move(loader);
  _scrollContainer = UIComponentFactory::Instance().CreateGridLayout(COLUMNS, WIDTH, HEIGHT);
  _scrollContainer->SetPadding({.Left = 2, .Top = 10, .Bottom = 10});  // room for the frame of a chosen title
  _scrollContainer->SetItemPadding({.Right = 5, .Bottom = 5});
  _scroll->SetContent(*_scrollContainer);
  _currentHonorItemView->Initialize(_textureLoader);
  _currentHonorItemView->Disable();
}

void HonorListView::UpdateData(const UserTrophyListData& titles) {
  _scrollContainer->ResetAll();
  _items.clear();
  const auto none = HonorItemView::EmptyTitle();
  none->IsSetting = true;
  HonorItemView& noTitle = Add(none);
  Preview(none);
  for (auto& title : titles.List) {
    Add(title);
    if (!title->IsSetting) continue;
    noTitle.Unselect();
    Preview(title);
    _description->SetText(title->Description);
  }
  _scrollContainer->Refresh();
  _scroll->SetViewportSize(_scrollContainer->Width(), _scrollContainer->Height(), true);
}

HonorItemView& HonorListView::Add(Title title) {
  auto& item = *Template::Load("profile/Honor")->Clone().Get<HonorItemView>();
  item.Initialize(_textureLoader);
  item.UpdateData(std::move(title));
  item.OnClick([this, &item] { OnClickItem(item); });
  _scrollContainer->Add(item);
  _items.emplace_back(item);
  return item;
}

void HonorListView::OnClickItem(HonorItemView& item) {
  for (auto& other : _items) other->Unselect();
  item.Select();
  _description->SetText(item.Data()->Description);
  Preview(item.Data());
  OnClickItemHandler(item.Data());
}

void HonorListView::Preview(const Title& title) {
  _currentHonorItemView->UpdateData(title);
  _currentHonorItemView->Unselect();
}

REGISTER_COMPONENT(HonorListView);
REGISTER_COMPONENT(HonorView);

}  // namespace Halvo
