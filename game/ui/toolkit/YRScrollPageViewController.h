#pragma once
#include "game/ui/toolkit/YRScroll.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// A grid that goes on to the right, filled from top to bottom. It asks for another page of data as soon as the player
/// has scrolled into the last one asked for.
class YRScrollPageViewController final : public BaseUIComponent {
 public:
  int LoadedPage = 0;        // pages with at least one item
  bool DisableDrag = false;  // then it asks for no pages

  YRScroll& Scroll() const { return *_scroll; }
  /// Asks for page 1 at once.
  YRScrollPageViewController& Initialize(float width, float height, int column, int row, Vec2 itemSize, Margins padding,
                                         Vec2 spacing, Callback<void(int page)> preparePage);
  /// For the items to come.
  void UpdateLayout(int column, int row, Vec2 itemSize);
  void AddItem(BaseUIComponent& item);
  void AddToContent(BaseUIComponent& item) { item.AddTo(*_scrollContent); }
  /// When items have come: makes room for them.
  void Refresh(bool isPositionReset = false);
  void UpdateMaxPage(int maxPage, std::string emptyMessage = {}, uint32_t emptyMessageColor = 0x99784C);
  /// The page that was asked for doesn't come. The next movement asks again.
  void ForgetRequest() { _requestedDataPage = std::max(1, LoadedPage); }
  /// Destroys all items. The owner asks for page 1 itself.
  void Reset();
  /// What stands out of the grid is seen.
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
