#include "game/ui/toolkit/YRSlideController.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static void HangTopLeft(BaseUIComponent& element) {
  element.SetAnchor({0, 1}, {0, 1});
  element.SetPivot({0, 1});
}

void YRSlideItem::OnStart() { HangTopLeft(*this); }
void YRSlideItemContainer::OnStart() { HangTopLeft(*this); }

void YRSlideController::Initialize(float width, float height, bool withSetup) {
  SetSize(width, height);
  if (withSetup) Setup();
}

void YRSlideController::Setup() { Setup(_slideItemContainer->Width(), _slideItemContainer->Height()); }

void YRSlideController::Setup(float itemWidth, float itemHeight, float padding, float marginTop) {
  _itemSize = {itemWidth, itemHeight};
  _slideItemContainer->SetSize(itemWidth, itemHeight);
  _padding = padding;
  _margin = (Width() - itemWidth) / 2;
  _marginTop = marginTop;
  Reset();
  for (auto& holder : _itemList) holder->Host().Destroy();
  _itemList.clear();
  for (int i = 0; i < _templateCount; ++i) {
    auto& holder = Clone(*_slideItemContainer, &_container->Host());
    holder.Show();
    _itemList.push_back(holder);
  }
}

void YRSlideController::Reset() {
  _wait.Cancel();
  Motion::Cancel(_container->Host());
  if (!_list.empty()) _depotContainer->RemoveAllChildren();
  _currentIndex = 0;
  _container->SetPosition(0, _marginTop);
}

Vec2 YRSlideController::PlaceOf(int index) const { return {_margin + (_itemSize.x + _padding) * float(index), 0}; }

void YRSlideController::SetData(std::vector<WeakRef<YRSlideItem>> list) {
  _list = std::move(list);
  if (_list.empty()) return;
  for (int i = 0; i < int(_list.size()); ++i) {
    if (i >= int(_itemList.size())) {
      Park(i);
      continue;
    }
    std::rotate(_itemList.begin(), _itemList.begin() + 1, _itemList.end());
    Put(i, *_itemList.back());
  }
  _container->SetSize(PlaceOf(int(_list.size()) - 1).x + _itemSize.x + _margin, _itemSize.y);
}

void YRSlideController::Put(int index, YRSlideItemContainer& holder) {
  YRSlideItem& item = *_list[size_t(index)];
  item.AddTo(holder);
  item.SetPosition(0, 0);
  item.Show();
  holder.SetPosition(PlaceOf(index));
  holder.UpdateData(item);
  OnUpdateItemHandler(index, holder);
}

void YRSlideController::Park(int index) {
  if (_list[size_t(index)]) _list[size_t(index)]->AddTo(*_depotContainer);
}

/// Reuses the container that is farthest behind for the slide that comes into view.
void YRSlideController::Next(bool isAuto) {
  const int count = int(_list.size()), holders = int(_itemList.size());
  if (count == 0) return;
  const int before = std::exchange(_currentIndex, std::min(_currentIndex + 1, count - 1));
  const int coming = _currentIndex + holders - 2;
  if (_currentIndex != before && _currentIndex >= 2 && coming < count) {
    std::rotate(_itemList.begin(), _itemList.begin() + 1, _itemList.end());
    Park(_currentIndex - 2);
    Put(coming, *_itemList.back());
  }
  if (_currentIndex == count - 1) IsAllReaded = true;
  if (_currentIndex != before) OnTurn(1);
  Center(_currentIndex, isAuto);
}

void YRSlideController::Prev() {
  const int count = int(_list.size()), holders = int(_itemList.size());
  if (count == 0) return;
  const int before = std::exchange(_currentIndex, std::max(_currentIndex - 1, 0));
  const int coming = _currentIndex - 1;
  if (_currentIndex != before && _currentIndex < count - holders + 1 && coming >= 0) {
    std::rotate(_itemList.begin(), _itemList.end() - 1, _itemList.end());
    Park(_currentIndex + holders - 1);
    Put(coming, *_itemList.front());
  }
  if (_currentIndex != before) OnTurn(-1);
  Center(_currentIndex, false);
}

void YRSlideController::Center(int index, bool isAuto) {
  Transition({_margin - PlaceOf(index).x, _container->Y()}, isAuto);
}

void YRSlideController::Transition(Vec2 to, bool isAuto) {
  Motion::Cancel(_container->Host());
  if (IsImmediateTransition) {
    _container->SetPosition(to);
    return;
  }
  Motion::Move(_container->Host(), to, isAuto ? AutoDuration : Duration)
      .With(isAuto ? AutoEasing : Easing)
      .BindTo(*this)
      .OnEnd([this] {
        OnCompleteTransition();
        if (_currentIndex == int(_list.size()) - 1) {
          if (OnComplete) _wait = After(*this, WaitTime, [this] { OnComplete(); });
        } else if (IsAutoSlide) {
          _wait = After(*this, WaitTime, [this] { Next(true); });
        }
      });
}

/// Ignores the click at the end of a swipe, which has already turned the page.
void YRSlideController::OnClick(const Pointer& pointer) {
  if (!pointer.Dragging) InteractiveUIComponent::OnClick(pointer);
}

void YRSlideController::OnBeginDrag(const Pointer&) {
  _wait.Cancel();
  Motion::Cancel(_container->Host());
  _startPosX = _container->X();
}

void YRSlideController::OnDrag(const Pointer& pointer) {
  _container->SetPosition(_startPosX + ViewConfiguration::ToCanvas(pointer.Position.x - pointer.PressPosition.x),
                          _marginTop);
}

void YRSlideController::OnEndDrag(const Pointer& pointer) {
  const float distance = pointer.Position.x - pointer.PressPosition.x;
  if (distance < 0) Next();
  else if (distance > 0) Prev();
  else if (!_list.empty()) Center(_currentIndex, false);  // the drag may have interrupted a transition
}

REGISTER_COMPONENT(YRSlideItem);
REGISTER_COMPONENT(YRSlideItemContainer);
REGISTER_COMPONENT(YRSlideController);

}  // namespace Halvo
