#include "game/features/garden/FurnitureItemListView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/features/garden/FurnitureCategories.h"
#include "game/framework/SetVisible.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"
#include "game/ui/toolkit/UIUtility.h"

namespace Halvo {

// ---- Cells

void FurnitureItemView::Initialize(WeakRef<ITextureLoader> loader) {
  _textureLoader = std::move(loader);
  _thumb->Initialize();
  _button->TakesDoubleClicks = true;
  _button->OnDownHandler = [this] {
    if (_data) OnDownHandler(_data);
  };
  _button->OnUpHandler = [this](const Pointer& pointer) {
    if (_data && !pointer.Dragging) OnUpHandler(_data);
  };
}

void FurnitureItemView::UpdateData(const DataRef& data) {
  _data = std::dynamic_pointer_cast<FurnitureData>(data);
  HideArrow();
  if (!_data) {
    _thumb->Reset();
    _animationLabel->Hide();
    _productionLabel->Hide();
    return;
  }
  const auto has = [this](std::string_view flag) {
    return std::ranges::find(_data->Flags, flag) != _data->Flags.end();
  };
  Host().Name = _data->Code;
  _thumb->LoadItem(*_data, _textureLoader);
  _button->TapSound = FurnitureCategories::FitsGarden(*_data) ? "" : "DisableTap";
  SetVisible(*_animationLabel, has("animation"));
  SetVisible(*_productionLabel, has("production"));
  UpdateValues();
}

void FurnitureItemView::UpdateValues() {
  const bool usable = _data->Unique || _data->UsableQuantity > 0;
  _thumb->SetValueText(StringUtility::join(_data->UsableQuantity, "/", _data->Quantity()), TextAnchor::LowerRight,
                       UIConstant::FontNameHiragino);
  usable ? _thumb->SetEnableValueTextColor() : _thumb->SetDisableValueTextColor();
  usable&& FurnitureCategories::FitsGarden(*_data) ? _thumb->SetEnableColor() : _thumb->SetDisableColor();
  _data->Unique ? _thumb->HideValue() : _thumb->ShowValue();
  _data->Unique && _data->IsUse ? _thumb->Select() : _thumb->Unselect();
  _thumb->SetFavorite(_data->Favorite());
}

void FurnitureItemView::SetupArrow() {
  if (!_arrow) {
    _arrow = UIComponentFactory::Instance().CreateArrow();
    _arrow->Initialize("down");
    _arrow->AddTo(*this);
    _arrow->SetPosition(Width() / 2, 20);
  }
  _arrow->ShowUIMotion();
}

void FurnitureItemView::HideArrow() {
  if (!_arrow) return;
  _arrow->HideUIMotion();
  _arrow->SetUseable(false);
}

// ---- Name balloon

void FurnitureItemListBalloon::SetItemData(Halvo::FurnitureItemView::Data furniture) {
  FurnitureData = std::move(furniture);
  std::string text = FurnitureData->Name;
  if (!text.empty() && !FurnitureData->Copyright.empty()) text += "\n";
  _nameText->SetText(text + FurnitureData->Copyright);
}

void FurnitureItemListBalloon::PointAt(const BaseUIComponent& cell, float fromLeft, float width) {
  constexpr float EDGE = 4, MAX = 56;  // MAX: how far the balloon's pointer can move from the middle
  const float middle = cell.Width() / 2, half = Width() / 2 + EDGE;
  const float aside = std::clamp(fromLeft + middle, half, std::max(half, width - half)) - fromLeft - middle;
  SetPosition(middle + aside, Y());
  _tip->Host().Rectangle().SetX(std::clamp(-aside, -MAX, MAX));
}

void FurnitureItemListBalloon::Show() {
  BaseUIComponent::Show();
  _background->ShowGradually(1);
  _nameText->ShowGradually(1);
}

void FurnitureItemListBalloon::FadeOut(Callback<void()> done) {
  FurnitureData = nullptr;
  _background->HideGradually(std::move(done));
  _nameText->HideGradually();
}

// ---- The list

void FurnitureItemListView::Initialize(WeakRef<ITextureLoader> loader) {
  static const OrderedMap<std::string> TABS{
      {"history", "りれき"},  {"favorite", "お気に入り"}, {"all", "すべて"},
      {"soil", "畑"},         {"furniture", "家具"},      {"production", "機能付き家具"},
      {"goods", "雑貨"},      {"other", "タイル/柵系"},   {"tree", "木"},
      {"house", "家"},        {"foundation", "土台"},     {"landsky", "空"},
      {"foreground", "前景"}, {"background", "背景"},     {"search", "検索"}};
  _textureLoader = std::move(loader);
  _scrollController->Initialize(Width(), Height());
  _scrollController->DisableScrollMask();
  _scrollController->OnDragHandler = [this] { OnScrollDrag(); };
  _scrollController->RequestNextPageHandler = [this](int page) { PreparePage(_tabsView->CurrentParentTabKey, page); };
  _scrollController->Scroll().OnDragHandler = [this](const Pointer& pointer) { OnDragRow(pointer); };
  _scrollController->Scroll().OnEndDragHandler = [this] {
    OnPointUp();
    HideBalloon();
  };
  _tabsView->Initialize().SetTabList(TABS);
  _tabsView->OnSelectTab = [this](const std::string& category, const std::string& subCategory) {
    OnSelectFurnitureCategoryTab(category, subCategory);
  };
  _searchBackground->Initialize();
  _searchBackground->OnSearch = [this](const std::string& word) { RequestSearchFurniture(word); };
  _searchBackground->Hide();
  DetachBalloon();
}

void FurnitureItemListView::ResetCurrentTab() {
  _tabsView->ResetCurrentTabKey();
  _searchBackground->Hide();
}

void FurnitureItemListView::SetCategory(const std::string& category, const std::string& subCategory) {
  _tabsView->UpdateSelectTab(category, subCategory);
  SetVisible(*_searchBackground, category == "search");
}

// ---- Sliding up and down

void FurnitureItemListView::MoveTo(float y, bool animate, float seconds, Ease ease, Callback<void()> done) {
  Motion::Cancel(_container->Host());
  if (animate) {
    Motion::Move(_container->Host(), {0, y}, seconds).With(ease).BindTo(*this).OnEnd(std::move(done));
  } else {
    _container->SetPosition(0, y);
    done();
  }
}

void FurnitureItemListView::Upper(bool animate) {
  _container->Show();
  const float y = _container->Height() + ViewConfiguration::SafeAreaBottom() / 2;
  MoveTo(y, animate, 0.3f, Ease::OutCubic, [this] {
    _scrollController->EnableDrag();
    if (_tabsView->CurrentParentTabKey.empty()) OnSelectFurnitureCategoryTab("all", "");
  });
}

void FurnitureItemListView::Lower(bool useCompletion, bool animate) {
  YRScroll& scroll = _scrollController->Scroll();
  scroll.SetScrollPosition(scroll.GetScrollPosition());  // stops the scrolling, or cells would be missing afterwards
  _scrollController->DisableDrag();
  HideBalloon();
  MoveTo(0, animate, 0.26f, Ease::InCubic, [this, useCompletion] {
    if (!useCompletion) return;
    _container->Hide();
    OnCompleteLower();
  });
}

void FurnitureItemListView::HideUIMotion(bool doMotion) {
  if (!doMotion || IsActive()) Lower(false, doMotion);
}

// ---- Content

void FurnitureItemListView::ResetScrollPageView() {
  DetachBalloon();  // it may be a child of a cell that is destroyed now
  _pulloutFurnitureData = nullptr;
  _scrollController->Reset();
}

void FurnitureItemListView::SetFurniture(const DataList<FurnitureData>& list, const UserFurnitureTargetListData& reply,
                                         const DataList<EventTaskData>& tasks) {
  if (list.empty() && _scrollController->List.empty()) {
    const std::string& tab = _tabsView->CurrentParentTabKey;
    _emptyText->SetText(tab == "favorite" ? "サムネイルをダブルタップするとお気に入りに登録/解除されます"
                        : tab == "search" ? "<color=#FF7C79>該当する家具は見つかりませんでした</color>"
                                          : "アイテムがありません");
    return _scrollController->ShowEmpty();
  }
  _scrollController->HideEmpty();
  if (_scrollController->List.empty()) return ShowFirstPage(list, reply, tasks);
  _scrollController->UpdateDataList({list.begin(), list.end()});
  _scrollController->RetryUpdateData();
}

void FurnitureItemListView::ShowFirstPage(const DataList<FurnitureData>& list, const UserFurnitureTargetListData& reply,
                                          const DataList<EventTaskData>& tasks) {
  constexpr size_t MAX_CELLS = 15;
  constexpr float GAP = 5, EDGE = 6;
  std::vector<YRFixedItemHScrollView::Item> cells;
  for (const Data& item : std::views::take(list, MAX_CELLS)) {
    auto& cell = Clone(*_furnitureItemViewTemplate);
    cell.AddTo(_scrollController->ScrollContainer());
    cell.Initialize(_textureLoader);
    cell.OnDownHandler = [this, &cell](const Data& pressed) { OnDownItem(cell, pressed); };
    cell.OnUpHandler = [this](const Data& released) { OnUpItem(released); };
    cell.UpdateData(item);
    cell.Show();
    const auto task = std::ranges::find_if(
        tasks, [&](auto& task) { return UIUtility::IsTargetWithAsterisk(task->Code, item->Code); });
    if (task != tasks.end() && (*task)->Quantity > (*task)->Progress) cell.SetupArrow();
    cells.push_back(WeakRef<IYRFixedContentScrollItem>(cell));
  }
  _scrollController->SetContent(std::move(cells), GAP, reply.Total, reply.Maxpage, {list.begin(), list.end()},
                                ViewConfiguration::SafeAreaLeft() + EDGE, ViewConfiguration::SafeAreaRight() + EDGE);
}

FurnitureItemView* FurnitureItemListView::CellOf(const FurnitureData& item) const {
  for (auto& cell : _scrollController->List) {
    if (cell->Code() == item.Code) return static_cast<FurnitureItemView*>(&cell->Element());
  }
  return nullptr;
}

void FurnitureItemListView::UpdateFurniture(const FurnitureData& item) {
  if (FurnitureItemView* const cell = CellOf(item)) cell->UpdateValues();
}

// ---- Pressing and dragging

void FurnitureItemListView::OnDownItem(FurnitureItemView& cell, const Data& item) {
  const bool canPull =
      FurnitureCategories::FitsGarden(*item) && (FurnitureCategories::IsScenery(*item) || item->UsableQuantity >= 0);
  _pulloutFurnitureData = canPull ? item : nullptr;
  _furnitureItemListBalloon->SetItemData(item);
  AttachBalloon(cell);
  _furnitureItemListBalloon->Show();
  cell.HideArrow();
}

void FurnitureItemListView::OnUpItem(const Data& item) {
  constexpr double DOUBLE_TAP = 0.2;
  if (_singleTap.Active()) {
    _singleTap.Cancel();
    OnFavoriteFurniture(item);
  } else {
    _singleTap = After(*this, DOUBLE_TAP, [this, item] { Select(item); });
  }
  _pulloutFurnitureData = nullptr;
  HideBalloon();
}

void FurnitureItemListView::Select(const Data& item) {
  const bool isThere = FurnitureCategories::IsScenery(*item) || item->UsableQuantity > 0;
  isThere&& FurnitureCategories::FitsGarden(*item) ? OnSelectFurniture(item) : OnRefuseFurniture(item);
}

void FurnitureItemListView::OnDragRow(const Pointer& pointer) {
  constexpr float ABOVE_EDGE = 80;
  if (!_pulloutFurnitureData) return;
  const float height = pointer.Position.y / ViewConfiguration::ScreenHeight() * ViewConfiguration::CanvasHeight();
  const Vec2 offset = pointer.Position - pointer.PressPosition;
  // Other drags that start on the upper part of a cell scroll the row.
  const bool isUpwards = offset.y > std::abs(offset.x);
  if (!isUpwards || height < ViewConfiguration::SafeAreaBottom() + ABOVE_EDGE) return;
  OnPullOutFurniture(std::exchange(_pulloutFurnitureData, nullptr), pointer.Position);
}

// ---- Name balloon, which moves with its cell

void FurnitureItemListView::AttachBalloon(FurnitureItemView& cell) {
  auto& balloon = *_furnitureItemListBalloon;
  if (balloon.Host().Parent() != &cell.Host()) balloon.AddTo(cell);
  balloon.PointAt(cell, cell.X() - _scrollController->Scroll().ContentHorizontalMoveDistance(), Width());
}

void FurnitureItemListView::OnScrollDrag() {
  auto& balloon = *_furnitureItemListBalloon;
  if (!balloon.IsActive() || !balloon.FurnitureData) return;
  FurnitureItemView* const cell = CellOf(*balloon.FurnitureData);
  cell ? AttachBalloon(*cell) : DetachBalloon();
}

void FurnitureItemListView::HideBalloon() {
  if (_furnitureItemListBalloon->IsActive()) _furnitureItemListBalloon->FadeOut({*this, [this] { DetachBalloon(); }});
}

void FurnitureItemListView::DetachBalloon() {
  _furnitureItemListBalloon->FurnitureData = nullptr;
  _furnitureItemListBalloon->Hide();
  _furnitureItemListBalloon->AddTo(*this);
}

REGISTER_COMPONENT(FurnitureItemView);
REGISTER_COMPONENT(FurnitureItemListBalloon);
REGISTER_COMPONENT(FurnitureItemListView);

}  // namespace Halvo
