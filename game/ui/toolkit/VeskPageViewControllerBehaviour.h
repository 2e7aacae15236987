#pragma once
#include "game/ui/toolkit/FlickPages.h"

namespace Halvo {

/// Turns pages that the owner provides. After each turn the owner sets the new neighbours.
class VeskPageViewControllerBehaviour : public FlickPages {
 public:
  /// The mask has the size of the view if its own size is 0.
  VeskPageViewControllerBehaviour& Initialize(float width, float height, Callback<void()> onNextPage,
                                              Callback<void()> onPrevPage, float flickThresholdDistance = 100,
                                              float maskWidth = 0, float maskHeight = 0, float maskX = 0,
                                              float maskY = 0);
  VeskPageViewControllerBehaviour& SetMaxPage(int maxPageNum, std::string emptyMessage = {},
                                              uint32_t emptyMessageColor = 0x99784C);
  /// `prevContent` is null on the first page, `nextContent` on the last one.
  VeskPageViewControllerBehaviour& SetContent(BaseUIComponent* content, BaseUIComponent* prevContent,
                                              BaseUIComponent* nextContent);

  void Describe(auto& field) {
    FlickPages::Describe(field);
    field("container", _container, Optional);
    field("contentContainer", _containers[Current], Optional);
    field("prevContentContainer", _containers[Prev], Optional);
    field("nextContentContainer", _containers[Next], Optional);
  }

 protected:
  BaseUIComponent& PageContent(Page page) const override { return *_containers[page]; }

 private:
  void OnPageTurned(int direction) override { (direction > 0 ? OnNextPage : OnPrevPage)(); }

  WeakRef<YRImage> _container;
  std::array<WeakRef<BaseUIComponent>, Max> _containers;
};

}  // namespace Halvo
