#pragma once
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Grid that extends to the right and is filled from top to bottom. Requests another page of data as soon as the player
/// has scrolled to the last requested one.
class YRScrollPageViewController final : public BaseUIComponent {
 public:
  int LoadedPage = 0;        // number of pages with at least one item
  bool DisableDrag = false;  // while true, no pages are requested

  YRScroll& Scroll() const { return *_scroll; }
  /// Requests page 1 immediately.
  YRScrollPageViewController& Initialize(float width, float height, int column, int row, Vec2 itemSize, Margins padding,
                                         Vec2 spacing, Callback<void(int page)> preparePage);
  /// Sets the layout for items that are added later.
  void UpdateLayout(int column, int row, Vec2 itemSize);
  void AddItem(BaseUIComponent& item);
  void AddToContent(BaseUIComponent& item) { item.AddTo(*_scrollContent); }
  /// Call this after adding items, to adapt the size of the content.
  void Refresh(bool isPositionReset = false);
  void UpdateMaxPage(int maxPage, std::string emptyMessage = {}, uint32_t emptyMessageColor = 0x99784C);
  /// Call this if a requested page can't be loaded. The next movement requests it again.
  void ForgetRequest() { _requestedDataPage = std::max(1, LoadedPage); }
  /// Destroys all items. The owner then requests page 1 itself.
  void Reset();
  /// Makes content outside the grid visible.
  void DisableScrollMask();
  YRScrollPageViewController& SetSize(float width, float height) override;

 private:
  void OnScroll();

  WeakRef<YRImage> _mainContainer;
  WeakRef<YRText> _emptyMessageText;
  WeakRef<YRScroll> _scroll;
  WeakRef<BaseUIComponent> _scrollContent;
  Callback<void(int page)> _preparePage;
  int _pageColumn = 1, _pageRow = 1, _requestedDataPage = 1, _maxPage = 0, _itemNum = 0;
  Vec2 _itemSize, _spacing;
  Margins _padding;
};

}  // namespace Halvo
