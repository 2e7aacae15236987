#pragma once
#include "game/ui/toolkit/YRFixedItemHScrollView.h"
#include "game/ui/toolkit/YRHSwipeView.h"
#include "game/ui/toolkit/YRPageViewController.h"
#include "game/ui/toolkit/YRSlideController.h"

namespace Gallery {

using namespace Halvo;

/// Plant in a long row.
class Sprout final : public BaseUIComponent, public IYRFixedContentScrollItem {
 public:
  struct Plant final : Record {
    std::string Name;
    SpriteRef Picture;
  };

  BaseUIComponent& Element() override { return *this; }
  void UpdateData(const DataRef& data) override;
  std::string Code() const override { return _plant ? _plant->Name : ""; }
  bool IsUpdated() const override { return _plant != nullptr; }

  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _picture, _number);
  }

 private:
  std::shared_ptr<const Plant> _plant;
  WeakRef<YRImage> _picture;
  WeakRef<YRText> _number;
};

/// Gallery page with all paged controls: pages of cells, swiped pages, slides and an endless row.
class PageShow final : public BaseUIComponent {
 public:
  void OnStart() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _swipe, _pageTemplate, _slides, _slideTemplate, _row, _sprout);
  }

 private:
  void ShowCells();
  void FillCells(FlickPages::Page page, int number);
  void ShowSwipe();
  void ShowSlides();
  void ShowRow();

  WeakRef<YRPageViewController> _cells;
  WeakRef<YRHSwipeView> _swipe;
  WeakRef<Node> _pageTemplate;
  WeakRef<YRSlideController> _slides;
  WeakRef<YRSlideItem> _slideTemplate;
  WeakRef<YRFixedItemHScrollView> _row;
  WeakRef<Sprout> _sprout;
};

}  // namespace Gallery
