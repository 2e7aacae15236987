#pragma once
// What the views that turn pages share.
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

/// The dots below pages. Up to five pages have one each. Of more, three stand in the middle, and smaller ones beside
/// them tell that there are others.
class PageDots final : public BaseUIComponent {
 public:
  uint32_t UnselectedCellColor = 0xCFC4A9, SelectedCellColor = 0x78DBAD;
  float LargeCellSize = 6, MediumCellSize = 4, SmallCellSize = 2;
  float NudgeNext = -1.5f, NudgePrev = 3;  // of the row, while it moves on or back
  bool VisibleOnlyWhileTurning = false;    // else they can always be seen

  /// On the first page again.
  void SetPages(int count);
  /// On to the next page, 1, or back to the one before, -1. The page is the new one.
  void Turn(int way, int page, float seconds);
  /// In the middle below the pages.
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
  int _coloredCellIndex = 1;                                // among the large ones, from 1
  int _leftMultipleCellNum = 0, _rightMultipleCellNum = 0;  // smaller ones that are seen
  ScopedSubscription _afterTurn;
};

/// Three pages side by side, of which the middle one is seen. They follow the finger, and a flick turns them.
class FlickPages : public InteractiveUIComponent {
 public:
  enum Page { Current, Prev, Next, Max };
  Callback<void()> OnNextPage, OnPrevPage;

  int CurrentPage() const { return _currentPage; }  // from 1
  void ShowNextPage(bool animation = true, float duration = 0.1f) { Turn(1, animation ? duration : 0); }
  void ShowPrevPage(bool animation = true) { Turn(-1, animation ? 0.1f : 0); }
  /// The pages at rest.
  virtual void SetContentToDefalutPosition();

  unsigned HandledEvents() const override { return Tap | Drag; }
  void OnDrag(const Pointer& pointer) override;
  void OnEndDrag(const Pointer& pointer) override;
  void OnWake() override;

 protected:
  virtual BaseUIComponent& PageContent(Page page) const = 0;  // what slides
  virtual void OnPageTurned(int way) = 0;                     // a slide has ended
  /// What clips the pages, with the message for none.
  void CreateMask(YRImage& window, float width, float height);
  /// On the first page, or with the message.
  void ResetPages(int pages, std::string emptyMessage, uint32_t emptyMessageColor);

  WeakRef<YRImage> _mainContainer;
  WeakRef<YRText> _emptyMessageText;
  WeakRef<PageDots> _pager;
  bool _showPager = true;
  int _currentPage = 1, _maxPage = 0;
  float _flickThresholdDistance = 40;  // screen pixels
  float _prevPageEnd = -1;             // where the page before goes as the next one comes, in widths

 private:
  void Turn(int way, float seconds);
  void FinishTurn();
  int _turning = 0;
};

}  // namespace Halvo
