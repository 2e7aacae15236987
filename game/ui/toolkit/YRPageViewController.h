#pragma once
#include "game/ui/toolkit/FlickPages.h"
#include "game/ui/toolkit/LayoutContainers.h"

namespace Halvo {

/// Long list of equal cells, one page at a time. Reuses three pages: after a turn the owner fills the new next or
/// previous page.
class YRPageViewController final : public FlickPages {
 public:
  struct ContainerData {
    WeakRef<VeskAutoLayoutContainerBehaviour> CellParent;  // grid that slides when the page turns
    WeakRef<BaseUIComponent> BaseUI;                       // parent of the cells
    std::vector<WeakRef<BaseUIComponent>> CellList;
  };

  int CellMax() const { return _nowCellMax; }
  const ContainerData& GetContainer(Page page) const { return _containerAry[page]; }
  YRPageViewController& Initialize(float width, float height, Callback<void()> onNextPage, Callback<void()> onPrevPage,
                                   bool showPager = true, float flickThresholdDistance = 40);
  /// `cellMaxCount`: columns and rows. `cellAct` is called for each cell to add it to the grid.
  YRPageViewController& InitCell(Callback<void(VeskAutoLayoutContainerBehaviour&)> cellAct, Vec2 cellMaxCount,
                                 Vec2 cellSize, Vec2 spacing, int paddingTop = 0, int paddingBottom = 0);
  void PageUpdate(int maxPage, std::string emptyMessage = {}, uint32_t emptyMessageColor = 0x99784C);
  void ViewSetup(int viewItemCount, Page page);
  void Refresh();
  void SetContent(Page content, Page prevContent, Page nextContent);

 private:
  BaseUIComponent& PageContent(Page page) const override { return *_containerAry[page].CellParent; }
  void OnPageTurned(int direction) override;

  std::array<ContainerData, Max> _containerAry;
  int _nowCellMax = 0;
};

}  // namespace Halvo
