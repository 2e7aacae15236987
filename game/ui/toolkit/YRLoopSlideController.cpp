#include "game/ui/toolkit/YRLoopSlideController.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void YRLoopSlideController::Initialize(float, float height, float itemSize) {
  _itemSize = itemSize;
  auto style = std::make_shared<HorizontalLayoutStyle>();
  style->Align = YRAlignment::Top;
  _contentContainer->Initialize(std::move(style));
  _contentContainer->SetPadding({.Paddings = {15}});
  for (auto& item : _list) _contentContainer->AddTop(*item);
  _contentContainer->Refresh();
  _container->SetSize(_contentContainer->Width(), height);
}

void YRLoopSlideController::OnDrag(const Pointer& pointer) {
  if (_isTransition) return;
  _container->SetPosition(
      ViewConfiguration::ToCanvas(pointer.Position.x - pointer.PressPosition.x) - float(_currentIndex) * _itemSize, 0);
}

void YRLoopSlideController::OnEndDrag(const Pointer& pointer) {
  constexpr float SWIPE = 20;
  if (_isTransition) return;
  const float distance = ViewConfiguration::ToCanvas(pointer.Position.x - pointer.PressPosition.x);
  if (distance > SWIPE) Prev();
  else if (distance < -SWIPE) Next();
  else GoTo(_currentIndex);
}

void YRLoopSlideController::Prev() { GoTo(_currentIndex - 1); }
void YRLoopSlideController::Next() { GoTo(_currentIndex + 1); }

void YRLoopSlideController::GoTo(int index) {
  const int last = int(_list.size()) - 1;
  _currentIndex = std::clamp(index, 0, std::max(0, last));
  if (_currentIndex == last) IsAllReaded = true;
  Transition(-float(_currentIndex) * _itemSize, 0);
}

void YRLoopSlideController::Transition(float x, float y) {
  Motion::Cancel(_container->Host());
  _isTransition = !IsImmediateTransition;
  if (IsImmediateTransition) {
    _container->SetPosition(x, y);
    return;
  }
  Motion::Move(_container->Host(), {x, y}, Duration).With(Easing).BindTo(*this).OnEnd([this] {
    _isTransition = false;
    OnCompleteTransition();
  });
}

REGISTER_COMPONENT(YRLoopSlideController);

}  // namespace Halvo
