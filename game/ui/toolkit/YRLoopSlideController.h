#pragma once
#include "engine/motion/Easing.h"
#include "game/ui/toolkit/InteractiveUIComponent.h"
#include "game/ui/toolkit/YRLayouts.h"

namespace Halvo {

/// Items side by side; a swipe moves to the next one.
class YRLoopSlideController final : public InteractiveUIComponent {
 public:
  Callback<void()> OnCompleteTransition;
  float Duration = 0.8f;
  Engine::Easing Easing = Ease::OutQuad;
  bool IsImmediateTransition = false;
  bool IsAllReaded = false;  // whether the last item has been reached

  void SetItemList(ElementList list) { _list = std::move(list); }
  void Initialize(float width, float height, float itemSize);
  void Prev();
  void Next();
  void Transition(float x, float y);

  unsigned HandledEvents() const override { return Tap | Drag; }
  void OnDrag(const Pointer& pointer) override;
  void OnEndDrag(const Pointer& pointer) override;
  void Describe(auto& field) {
    InteractiveUIComponent::Describe(field);
    FIELDS(field, _container, _contentContainer);
  }

 private:
  void GoTo(int index);

  WeakRef<BaseUIComponent> _container;
  WeakRef<YRHorizontalLayout> _contentContainer;
  ElementList _list;
  float _itemSize = 200;
  int _currentIndex = 0;
  bool _isTransition = false;
};

}  // namespace Halvo
