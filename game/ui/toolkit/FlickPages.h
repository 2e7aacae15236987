#pragma once
// Base class and page dots of the views in which players turn pages.
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// Dots below pages. Up to five pages have one dot each. For more pages there are three large dots in the middle, and
/// smaller ones beside them stand for the other pages.
class PageDots final : public BaseUIComponent {
 public:
  uint32_t UnselectedCellColor = 0xCFC4A9, SelectedCellColor = 0x78DBAD;
  float LargeCellSize = 6, MediumCellSize = 4, SmallCellSize = 2;
  float NudgeNext = -1.5f, NudgePrev = 3;  // horizontal movement of the row while the page turns forwards or backwards
  bool VisibleOnlyWhileTurning = false;    // whether the dots are hidden while no page turns

  /// Sets the number of pages and selects the first.
  void SetPages(int count);
  /// `direction`: 1 for the next page, -1 for the previous one. `page`: number of the new page.
  void Turn(int direction, int page, float seconds);
  /// Centres the dots below the pages.
  void AdjustPosition(bool animation);

 private:
  static constexpr int SLOTS = 7;
  static constexpr float SLOT = 8, STEP = 12;

  bool IsAllLarge() const { return _largeCellNum == _maxPage; }
  void Make();
  void AdjustCellColor(bool animation);
  void Paint(int cell, uint32_t color, float alpha, float seconds = 0);

  std::array<WeakRef<YRImage>, SLOTS> _cellAry;
  int _maxPage = 0, _nowPageCell = 0, _largeCellNum = 0;
  int _coloredCellIndex = 1;                                // index among the large dots, from 1
  int _leftMultipleCellNum = 0, _rightMultipleCellNum = 0;  // number of visible small dots on each side
  ScopedSubscription _afterTurn;
};

/// Three pages side by side, of which the middle one is visible. They follow the finger; a flick turns the page.
class FlickPages : public InteractiveUIComponent {
 public:
  enum Page { Current, Prev, Next, Max };
  Callback<void()> OnNextPage, OnPrevPage;

  int CurrentPage() const { return _currentPage; }  // number of the page, from 1
  void ShowNextPage(bool animation = true, float duration = 0.1f) { Turn(1, animation ? duration : 0); }
  void ShowPrevPage(bool animation = true) { Turn(-1, animation ? 0.1f : 0); }
  /// Returns the pages to their positions at rest.
  virtual void SetContentToDefalutPosition();

  unsigned HandledEvents() const override { return Tap | Drag; }
  void OnDrag(const Pointer& pointer) override;
  void OnEndDrag(const Pointer& pointer) override;
  void OnWake() override;

 protected:
  virtual BaseUIComponent& PageContent(Page page) const = 0;  // component that slides
  virtual void OnPageTurned(int direction) = 0;               // called when a slide has ended
  /// Creates the mask that clips the pages, and the text for an empty list.
  void CreateMask(YRImage& window, float width, float height);
  /// Goes to the first page, or shows the message if there are no pages.
  void ResetPages(int pages, std::string emptyMessage, uint32_t emptyMessageColor);

  WeakRef<YRImage> _mainContainer;
  WeakRef<YRText> _emptyMessageText;
  WeakRef<PageDots> _pager;
  bool _showPager = true;
  int _currentPage = 1, _maxPage = 0;
  float _flickThresholdDistance = 40;  // drag distance that turns the page, in screen pixels
  // Position to which the previous page moves as the next one comes, in page widths.
  float _prevPageEnd = -1;

 private:
  void Turn(int direction, float seconds);
  void FinishTurn();
  int _turning = 0;
};

}  // namespace Halvo
