#pragma once
#include "engine/motion/Easing.h"
#include "engine/ui/Pointer.h"
#include "game/framework/BaseUIComponent.h"

namespace Halvo {

/// Pages side by side, of which one is visible. They follow the finger; a longer drag turns the page.
class YRHSwipeView final : public BaseUIComponent, public PointerListener {
 public:
  std::vector<WeakRef<BaseUIComponent>> PageList;  // set by the owner; ShowPage() positions them
  Callback<void(int page)> OnStartNextPage, OnStartPrevPage, OnNextPage, OnPrevPage;

  int CurrentPage() const { return _currentPage; }
  void ShowPage(int page);
  void ShowNextPage(bool animation = true, float dulation = 0.14f, Easing ease = Ease::OutCubic);
  void ShowPrevPage(bool animation = true);
  void Reset();
  /// Destroys the pages.
  void Clean();
  void Lock() { _isLock = true; }
  void UnLock() { _isLock = false; }
  YRHSwipeView& SetSize(float width, float height) override;

  unsigned HandledEvents() const override { return Drag; }
  void OnDrag(const Pointer& pointer) override;
  void OnEndDrag(const Pointer& pointer) override;
  void OnStart() override;
  void Describe(auto& field) {
    BaseUIComponent::Describe(field);
    FIELDS(field, _shelterContainer, _container);
    field("flickThresholdDistance", _flickThresholdDistance);
  }

 private:
  void Turn(int direction, bool animation, float seconds, const Easing& ease);
  void PlaceParts();

  WeakRef<BaseUIComponent> _shelterContainer;  // holds the pages that aren't near the current one
  WeakRef<BaseUIComponent> _container;         // container that is three pages wide
  float _flickThresholdDistance = 40;          // drag distance that turns the page, in screen pixels
  int _currentPage = 0;
  bool _isMoving = false, _isLock = false;
};

}  // namespace Halvo
