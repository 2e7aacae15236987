#pragma once
#include "engine/motion/Easing.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"

namespace Halvo {

/// Slide of a YRSlideController.
class YRSlideItem : public BaseUIComponent {
 public:
  void OnStart() override;
};

/// Container that holds a slide while it is near the visible one. There are only a few containers.
class YRSlideItemContainer : public BaseUIComponent {
 public:
  virtual void UpdateData(YRSlideItem&) {}
  void OnStart() override;
};

/// Slides side by side, with the current one in the middle. Moves on with a swipe, and by time if IsAutoSlide is set.
class YRSlideController final : public InteractiveUIComponent {
 public:
  Callback<void(int direction)> OnTurn;  // called when the slides begin to move; 1 for forwards, -1 for backwards
  Callback<void()> OnCompleteTransition;
  Callback<void()> OnComplete;  // called a while after the last slide was reached
  Callback<void(int index, YRSlideItemContainer& holder)> OnUpdateItemHandler;
  float Duration = 1.2f, WaitTime = 5, AutoDuration = 1.2f;
  Engine::Easing Easing = Ease::OutQuad, AutoEasing = Ease::OutQuad;
  bool IsImmediateTransition = false, IsAutoSlide = false;
  bool IsAllReaded = false;  // whether the last slide has been reached

  int CurrentIndex() const { return _currentIndex; }
  void Initialize(float width, float height, bool withSetup = true);
  void Setup();
  void Setup(float itemWidth, float itemHeight, float padding = 0, float marginTop = 0);
  /// Returns to the first slide.
  void Reset();
  void SetData(std::vector<WeakRef<YRSlideItem>> list);
  void Next(bool isAuto = false);
  void Prev();
  void Transition(Vec2 to, bool isAuto);

  unsigned HandledEvents() const override { return Tap | Drag; }
  void OnClick(const Pointer& pointer) override;
  void OnBeginDrag(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnEndDrag(const Pointer& pointer) override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _container, _slideItemContainer, _depotContainer, _templateCount);
    field("duration", Duration);
    field("waitTime", WaitTime);
    field("autoDuration", AutoDuration);
    field("immediate", IsImmediateTransition);
    field("auto", IsAutoSlide);
  }

 private:
  Vec2 PlaceOf(int index) const;
  void Put(int index, YRSlideItemContainer& holder);
  void Park(int index);
  void Center(int index, bool isAuto);

  WeakRef<BaseUIComponent> _container, _depotContainer;
  WeakRef<YRSlideItemContainer> _slideItemContainer;
  int _templateCount = 5;
  std::vector<WeakRef<YRSlideItem>> _list;
  std::vector<WeakRef<YRSlideItemContainer>> _itemList;  // containers; the first one is reused next
  Vec2 _itemSize;
  float _padding = 0, _margin = 0, _marginTop = 0, _startPosX = 0;
  int _currentIndex = 0;
  ScopedSubscription _wait;
};

}  // namespace Halvo
