#pragma once
#include "game/protocol/commands/Furniture.h"
#include "game/protocol/commands/Quests.h"
#include "game/ui/toolkit/ItemThumbnail.h"
#include "game/ui/toolkit/SearchDrawer.h"
#include "game/ui/toolkit/YRArrow.h"
#include "game/ui/toolkit/YRFixedItemHScrollView.h"
#include "game/ui/toolkit/YRTabs.h"

namespace Halvo {

/// Cell of the furniture list. Cells are reused for other pieces while the list scrolls.
class FurnitureItemView final : public BaseUIComponent, public IYRFixedContentScrollItem {
 public:
  using Data = std::shared_ptr<FurnitureData>;
  Callback<void(const Data&)> OnDownHandler, OnUpHandler;

  void Initialize(WeakRef<ITextureLoader> loader);
  const Data& Furniture() const { return _data; }
  /// Shows changed counts and the favourite mark of the same piece.
  void UpdateValues();
  /// Points an arrow at the piece, since a quest needs it.
  void SetupArrow();
  void HideArrow();

  BaseUIComponent& Element() override { return *this; }
  void UpdateData(const DataRef& data) override;
  std::string Code() const override { return _data ? _data->Code : ""; }
  bool IsUpdated() const override { return _data != nullptr; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _button, _thumb, _animationLabel, _productionLabel);
  }

 private:
  WeakRef<YRBaseButton> _button;
  WeakRef<ItemThumbnail> _thumb;
  WeakRef<YRImage> _animationLabel, _productionLabel;
  WeakRef<YRArrow> _arrow;
  WeakRef<ITextureLoader> _textureLoader;
  Data _data;
};

/// Balloon with the name of the pressed piece.
class FurnitureItemListBalloon final : public BaseUIComponent {
 public:
  Halvo::FurnitureItemView::Data FurnitureData;  // piece whose name is shown; null while fading out

  void SetItemData(Halvo::FurnitureItemView::Data furniture);
  /// Places the balloon over `cell`, moved sideways if needed to stay within the screen. `fromLeft`: distance of the
  /// cell from the left edge; `width`: of the screen.
  void PointAt(const BaseUIComponent& cell, float fromLeft, float width);
  void Show() override;
  void FadeOut(Callback<void()> done);

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _background, _nameText, _tip);
  }

 private:
  WeakRef<YRElasticImage> _background;
  WeakRef<YRElasticText> _nameText;
  WeakRef<Image> _tip;
};

/// Furniture that the player owns, as a row at the lower edge with tabs for its categories. A tap selects a piece, a
/// double tap marks it as favourite, and dragging it upwards places it in the garden.
class FurnitureItemListView final : public BaseUIComponent {
 public:
  using Data = FurnitureItemView::Data;

  Callback<void(const std::string& category, const std::string& subCategory)> OnSelectFurnitureCategoryTab;
  Callback<void(const std::string& word)> RequestSearchFurniture;
  Callback<void(const std::string& tab, int page)> PreparePage;
  Callback<void()> OnCompleteLower, OnPointUp;
  Callback<void(const Data&)> OnSelectFurniture, OnFavoriteFurniture;
  Callback<void(const Data&)> OnRefuseFurniture;  // called when a piece is tapped that can't be placed
  Callback<void(const Data&, Vec2 screen)> OnPullOutFurniture;

  void Initialize(WeakRef<ITextureLoader> loader);
  void HideUIMotion(bool doMotion);
  bool IsUp() const { return _container->IsActive(); }
  void Upper(bool animate);
  void Lower(bool useCompletion, bool animate);
  void SetCategory(const std::string& category, const std::string& subCategory);
  /// Appends one page. Pieces that `tasks` ask for get an arrow.
  void SetFurniture(const DataList<FurnitureData>& list, const UserFurnitureTargetListData& reply,
                    const DataList<EventTaskData>& tasks);
  /// Call this after a page has failed to load, so that scrolling requests it again.
  void ForgetRequest() { _scrollController->ForgetRequest(); }
  /// Shows changed counts and the favourite mark of `item`, if it is listed.
  void UpdateFurniture(const FurnitureData& item);
  void ResetScrollPageView();
  void ResetCurrentTab();

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _container, _tabsView, _searchBackground, _scrollController, _emptyText, _furnitureItemListBalloon,
           _furnitureItemViewTemplate);
  }

 private:
  void MoveTo(float y, bool animate, float seconds, Ease ease, Callback<void()> done);
  void ShowFirstPage(const DataList<FurnitureData>& list, const UserFurnitureTargetListData& reply,
                     const DataList<EventTaskData>& tasks);
  FurnitureItemView* CellOf(const FurnitureData& item) const;
  void OnDownItem(FurnitureItemView& cell, const Data& item);
  void OnUpItem(const Data& item);
  void Select(const Data& item);
  void OnDragRow(const Pointer& pointer);
  void OnScrollDrag();
  void AttachBalloon(FurnitureItemView& cell);
  void HideBalloon();
  void DetachBalloon();

  WeakRef<BaseUIComponent> _container;
  WeakRef<YRTabsViewController> _tabsView;
  WeakRef<SearchDrawer> _searchBackground;
  WeakRef<YRFixedItemHScrollView> _scrollController;
  WeakRef<YRText> _emptyText;
  WeakRef<FurnitureItemListBalloon> _furnitureItemListBalloon;
  WeakRef<FurnitureItemView> _furnitureItemViewTemplate;
  WeakRef<ITextureLoader> _textureLoader;
  Data _pulloutFurnitureData;  // pressed piece, which is placed if it is dragged upwards
  ScopedSubscription _singleTap;
};

}  // namespace Halvo
