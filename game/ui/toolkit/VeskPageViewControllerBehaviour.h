#pragma once
#include "game/ui/toolkit/FlickPages.h"

namespace Halvo {

/// Turns pages that are the owner's own. After each turn the owner puts in the new ones.
class VeskPageViewControllerBehaviour : public FlickPages {
 public:
  /// Without a size the mask has that of the view.
  VeskPageViewControllerBehaviour& Initialize(float width, float height, Callback<void()> onNextPage,
                                              Callback<void()> onPrevPage, float flickThresholdDistance = 100,
                                              float maskWidth = 0, float maskHeight = 0, float maskX = 0,
                                              float maskY = 0);
  VeskPageViewControllerBehaviour& SetMaxPage(int maxPageNum, std::string emptyMessage = {},
                                              uint32_t emptyMessageColor = 0x99784C);
  /// The first and the last page have none before or behind them.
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
  void OnPageTurned(int way) override { (way > 0 ? OnNextPage : OnPrevPage)(); }

  WeakRef<YRImage> _container;
  std::array<WeakRef<BaseUIComponent>, Max> _containers;
};

}  // namespace Halvo
