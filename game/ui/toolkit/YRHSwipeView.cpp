#include "game/ui/toolkit/YRHSwipeView.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

void YRHSwipeView::OnStart() {
  PlaceParts();
  ShowPage(_currentPage);
}

YRHSwipeView& YRHSwipeView::SetSize(float width, float height) {
  BaseUIComponent::SetSize(width, height);
  PlaceParts();
  return *this;
}

void YRHSwipeView::PlaceParts() {
  _container->SetSize(3 * Width(), Height()).SetPosition(-Width(), 0);
  _shelterContainer->SetPosition(Width(), 0);
}

void YRHSwipeView::Reset() {
  _container->SetPosition(-Width(), _container->Y());
  for (auto& page : PageList) {
    if (page) page->AddTo(*_shelterContainer);
  }
}

void YRHSwipeView::Clean() {
  Motion::Cancel(_container->Host());  // otherwise the running turn would end on one of the next pages
  _isMoving = false;
  Reset();
  PageList.clear();
  _container->RemoveAllChildren();
  _shelterContainer->RemoveAllChildren();
}

void YRHSwipeView::ShowPage(int page) {
  Reset();
  const int count = int(PageList.size());
  if (page < 0 || page >= count) return;
  _currentPage = page;
  for (int place = 0; place < 3; ++place) {
    const int near = page - 1 + place;
    if (near < 0 || near >= count || !PageList[size_t(near)]) continue;
    PageList[size_t(near)]->AddTo(*_container);
    PageList[size_t(near)]->SetPosition(float(place) * Width(), 0);
  }
}

void YRHSwipeView::ShowNextPage(bool animation, float dulation, Easing ease) { Turn(1, animation, dulation, ease); }
void YRHSwipeView::ShowPrevPage(bool animation) { Turn(-1, animation, 0.14f, Ease::OutCubic); }

void YRHSwipeView::Turn(int direction, bool animation, float seconds, const Easing& ease) {
  Motion::Complete(_container->Host());  // ends the previous turn
  const int page = _currentPage + direction;
  if (page < 0 || page >= int(PageList.size())) return;
  _currentPage = page;
  SoundManager::Instance().PlaySe("Paging");
  const auto start = direction > 0 ? OnStartNextPage : OnStartPrevPage;
  if (!animation) {
    start(page);
    return ShowPage(page);
  }
  _isMoving = true;
  Motion::MoveX(_container->Host(), direction > 0 ? -2 * Width() : 0, seconds)
      .With(ease)
      .BindTo(*this)
      .OnStart([start, page] { start(page); })
      .OnEnd([this, direction, page] {
        _isMoving = false;
        ShowPage(page);
        (direction > 0 ? OnNextPage : OnPrevPage)(page);
      });
}

void YRHSwipeView::OnDrag(const Pointer& pointer) {
  if (_isMoving || _isLock) return;
  const float distance = ViewConfiguration::ToCanvas(pointer.Position.x - pointer.PressPosition.x);
  if ((distance > 0 && _currentPage == 0) || (distance < 0 && _currentPage >= int(PageList.size()) - 1)) return;
  _container->SetPosition(distance - Width(), _container->Y());
}

void YRHSwipeView::OnEndDrag(const Pointer& pointer) {
  if (_isMoving || _isLock) return;
  const float distance = pointer.Position.x - pointer.PressPosition.x;
  const int page = _currentPage + (distance > 0 ? -1 : 1);
  const bool turns = std::abs(distance) >= _flickThresholdDistance && page >= 0 && page < int(PageList.size());
  if (!turns) _container->SetPosition(-Width(), _container->Y());
  else distance > 0 ? ShowPrevPage() : ShowNextPage();
}

REGISTER_COMPONENT(YRHSwipeView);

}  // namespace Halvo
