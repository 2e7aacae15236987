#include "game/ui/toolkit/YRFixedItemHScrollView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

YRFixedItemHScrollView& YRFixedItemHScrollView::Initialize(float width, float height) {
  SetSize(width, height);
  _scroll->SetSize(width, height);
  if (_scrollContent) {  // the list is already initialised and only changes its size
    Reset();
    _scrollContent->Host().Destroy();
  }
  _scrollContent = UIComponentFactory::Instance().CreateBaseComponent(width, height);
  _scroll->SetContent(*_scrollContent);
  _scroll->OnValueChangedHandler = {*this, [this](Vec2 position) { OnScroll(position); }};
  Refresh();
  _emptyContainer->SetSize(Width(), height);
  HideEmpty();
  return *this;
}

YRFixedItemHScrollView& YRFixedItemHScrollView::InitializeEnlarged(Vec2 room, float height) {
  const float scale = room.y / height;
  Host().SetScale({scale, scale});
  return Initialize(room.x / scale, height);
}

void YRFixedItemHScrollView::Refresh() {
  _scroll->SetViewportSize(_scrollContent->Width(), _scrollContent->Height(), true);
}

void YRFixedItemHScrollView::Reset() {
  List.clear();
  PosList.clear();
  DataList.clear();
  _scrollContent->RemoveAllChildren();
  _scrollContent->SetSize(Width(), Height());
  Refresh();
}

void YRFixedItemHScrollView::SetContent(std::vector<Item> itemList, float padding, int totalItemCount, int maxPageSize,
                                        Data firstDataList, float leftMargin, float rightMargin, float topMargin) {
  List = std::move(itemList);
  DataList = std::move(firstDataList);
  PosList.clear();
  _waitRequest = false;
  _loadedPageCount = 1;
  _currentIndex = 0;
  _maxPageSize = maxPageSize;
  if (List.empty() || totalItemCount < 1) return;

  const float width = List.front()->Element().Width();
  _itemThreshold = width + padding;
  for (int place = 0; place < totalItemCount; ++place) {
    PosList.emplace_back(_itemThreshold * float(place) + leftMargin, topMargin);
    if (place < int(List.size())) List[size_t(place)]->Element().SetPosition(PosList.back());
  }
  _scrollContent->SetSize(width + PosList.back().x + rightMargin, Height());
  Refresh();
  _scroll->SetScrollPosition({0, 1});  // reports the start: a return to the former place would be no change otherwise
}

void YRFixedItemHScrollView::Resize(std::vector<Item> more, int totalItemCount) {
  const Vec2 first = PosList.front();
  const float rest = _scrollContent->Width() - PosList.back().x;  // width of the last entry and the margin
  PosList.resize(size_t(totalItemCount));
  for (size_t place = 0; place < PosList.size(); ++place) {
    PosList[place] = first + Vec2{_itemThreshold * float(place), 0};
  }
  for (Item& item : more) {
    item->Element().SetPosition(PosList[size_t(item->Index)]);
    List.push_back(std::move(item));
  }
  _scrollContent->SetSize(PosList.back().x + rest, Height());
  _scroll->SetViewportSize(_scrollContent->Width(), Height());
}

void YRFixedItemHScrollView::OnScroll(Vec2 position) {
  if (!_enableDrag || List.empty() || PosList.empty() || _itemThreshold <= 0) return;
  const float passed = _scroll->ContentHorizontalMoveDistance() - PosList.front().x;
  const int index = std::max(0, int(passed / _itemThreshold));
  if (index == _currentIndex) return;
  const int old = _currentIndex, views = int(List.size());
  _currentIndex = std::clamp(index, 0, std::max(0, int(PosList.size()) - views));
  AskForNextPage();

  // Moves the views that left the visible range to the other end.
  const int shift = _currentIndex - old, moved = std::min(std::abs(shift), views);
  const auto middle = shift > 0 ? List.begin() + moved : List.end() - moved;
  std::rotate(List.begin(), middle, List.end());
  for (int i = 0; i < moved; ++i) {
    const int view = shift > 0 ? views - moved + i : i;
    Put(*List[size_t(view)], _currentIndex + view);
  }
  if (moved > 0) RetryUpdateData();
  OnDragHandler(position);
}

void YRFixedItemHScrollView::Put(IYRFixedContentScrollItem& item, int place) {
  static const IYRFixedContentScrollItem::DataRef NONE;
  item.Element().SetPosition(PosList[size_t(place)]);
  item.Index = place;
  item.UpdateData(size_t(place) < DataList.size() ? DataList[size_t(place)] : NONE);
}

/// Requests a page as soon as a view has no entry to show. After scrolling far, several pages may be needed one after
/// the other.
void YRFixedItemHScrollView::AskForNextPage() {
  if (_waitRequest || _loadedPageCount >= _maxPageSize || !RequestNextPageHandler) return;
  if (_currentIndex + int(List.size()) <= int(DataList.size())) return;
  _waitRequest = true;
  RequestNextPageHandler(_loadedPageCount + 1);
}

void YRFixedItemHScrollView::UpdateDataList(const Data& list) {
  DataList.insert(DataList.end(), list.begin(), list.end());
  _waitRequest = false;
  ++_loadedPageCount;
  AskForNextPage();
}

void YRFixedItemHScrollView::RetryUpdateData() {
  for (auto& item : List) {
    if (!item->IsUpdated() && size_t(item->Index) < DataList.size()) item->UpdateData(DataList[size_t(item->Index)]);
  }
}

std::vector<std::string> YRFixedItemHScrollView::GetCodeList() const {
  std::vector<std::string> codes;
  for (auto& item : List) codes.push_back(item->Code());
  return codes;
}

std::map<std::string, YRFixedItemHScrollView::Item> YRFixedItemHScrollView::GetItemDictionary() const {
  std::map<std::string, Item> items;
  for (auto& item : List) items.emplace(item->Code(), item);
  return items;
}

REGISTER_COMPONENT(YRFixedItemHScrollView);

}  // namespace Halvo
