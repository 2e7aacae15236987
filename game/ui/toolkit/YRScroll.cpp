#include "game/ui/toolkit/YRScroll.h"

#include "engine/motion/Motion.h"
#include "engine/scene/ComponentRegistry.h"

namespace Halvo {

void YRScroll::OnWake() {
  InteractiveUIComponent::OnWake();
  _scrollRect->Changed.Subscribe(*this, [this](Vec2 position) {
    if (!_isLock) OnValueChangedHandler(position);
  });
  SetDirection(_direction);
}

// ---- content

YRScroll& YRScroll::SetSize(float width, float height, float scrollSize) {
  SetSize(width, height);
  _horizontalScrollBar->Host().Rectangle().SetSize({width, scrollSize});
  _verticalScrollBar->Host().Rectangle().SetSize({scrollSize, height});
  return *this;
}

YRScroll& YRScroll::SetViewportSize(float width, float height, bool isPositionReset) {
  _viewportSize = {width, height};
  _contentComponent->Rectangle().SetSize(_viewportSize);
  if (isPositionReset) {
    StopGlide();
    _scrollRect->StopInertia();
    SetContentLocalPosition(0, 0);
  }
  return *this;
}

void YRScroll::SetContent(BaseUIComponent& content) {
  _container = content;
  content.Host().SetParent(_contentComponent.Get());
}

YRScroll& YRScroll::SetMaskImage(SpriteRef sprite) {
  _viewportComponent->Picture = std::move(sprite);
  return *this;
}

YRScroll& YRScroll::SetMaskImageType(Fill::Kind type) {
  _viewportComponent->Draw.Mode = type;
  return *this;
}

YRScroll& YRScroll::ClipContent(bool on) {
  _viewportMask->SetEnabled(on);
  _viewportComponent->SetEnabled(on);
  return *this;
}

void YRScroll::SetVerticalScrollBarColor(uint32_t color, float alpha) {
  _handleVerticalComponent->Tint = Colour::Rgb(color, alpha);
}

void YRScroll::SetHorizontalScrollBarColor(uint32_t color, float alpha) {
  _handleHorizontalComponent->Tint = Colour::Rgb(color, alpha);
}

// ---- locking

void YRScroll::ShowBars(bool horizontal, bool vertical) {
  _scrollRect->Horizontal = horizontal;
  _scrollRect->Vertical = vertical;
  _horizontalScrollBar->Host().SetActive(horizontal);
  _verticalScrollBar->Host().SetActive(vertical);
}

void YRScroll::SetDirection(std::string direction) {
  if (!_scrollRect || !_horizontalScrollBar || !_handleHorizontalComponent) return;
  _direction = std::move(direction);
  const bool both = _direction != "horizontal" && _direction != "vertical" && _direction != "none";
  ShowBars(both || _direction == "horizontal", both || _direction == "vertical");
}

void YRScroll::Lock(bool isOld) {
  _isLock = true;
  if (isOld) return;
  StopGlide();
  _scrollRect->StopInertia();
  ShowBars(false, false);
}

void YRScroll::UnLock(bool isOld) {
  _isLock = false;
  if (!isOld) SetDirection(_direction);
}

// ---- position

void YRScroll::StopGlide() {
  Motion::Cancel(*_scrollRect);
  ScrollingByScript = false;
}

void YRScroll::Glide(Callback<float()> from, float to, float seconds, const Easing& ease, Callback<void(float)> set) {
  ScrollingByScript = true;
  Motion::Number(*_scrollRect, std::move(from), to, seconds, std::move(set)).With(ease).BindTo(*this).OnEnd([this] {
    ScrollingByScript = false;
  });
}

void YRScroll::SetScrollPosition(Vec2 pos, bool isAnimation, float duration, Easing ease) {
  StopGlide();
  if (!isAnimation) return _scrollRect->SetPosition(pos);
  const Vec2 start = GetScrollPosition();
  Glide([] { return 0.f; }, 1, duration, ease,
        [this, start, pos](float part) { _scrollRect->SetPosition(start + (pos - start) * part); });
}

void YRScroll::SetVerticalScrollPosition(float pos, bool isAnimation, float duration, Easing ease) {
  StopGlide();
  const auto set = [this](float y) { _scrollRect->SetPosition({GetScrollPosition().x, y}); };
  if (isAnimation) Glide([this] { return GetScrollPosition().y; }, pos, duration, ease, set);
  else set(pos);
}

void YRScroll::SetHorizontalScrollPosition(float pos, bool isAnimation, float duration, Easing ease) {
  StopGlide();
  Glide([this] { return GetScrollPosition().x; }, pos, isAnimation ? duration : 0, ease,
        [this](float x) {
          _scrollRect->SetPosition({x, GetScrollPosition().y});
        });
}

void YRScroll::SetHorizontalScrollPositionByItemIndex(int index, bool isAnimation, float, Easing ease) {
  const auto items = _container ? _container->Host().Children() : std::vector<Node*>();
  if (index < 0 || size_t(index) >= items.size()) throw std::out_of_range("the list has no item with this index");
  const float content = ViewportWidth(), range = content - Width();
  if (range <= 0) return SetHorizontalScrollPosition(0);

  float target = items[size_t(index)]->Rectangle().Position().x / content;
  if (target > 0.9f) target = 1;
  else if (target < 0.1f) target = 0;
  const float now = GetHorizontalScrollPosition(), window = Width() / content, left = range * now / content;
  const bool seen = left <= target - 0.04f * window && target + 0.23f * window <= std::clamp(left + window, 0.f, 1.f);
  float to = now;
  if (now != target && !seen) to = (target + window * (now < target ? -0.2f : -0.7f)) * content / range;
  to = std::clamp(to, 0.f, 1.f);
  SetHorizontalScrollPosition(to, isAnimation, 0.2f + std::min(std::abs(to - now), 1.f), ease);
}

float YRScroll::ContentHorizontalMoveRate() const { return std::clamp(GetScrollPosition().x, 0.f, 1.f); }
float YRScroll::ContentVerticalMoveRate() const { return 1 - std::clamp(GetScrollPosition().y, 0.f, 1.f); }

// ---- touches

void YRScroll::OnClick(const Pointer& pointer) {
  constexpr float STILL = 1;  // maximum movement of a tap in pixels
  const Vec2 distance = pointer.Position - pointer.PressPosition;
  if (!_isLock && Enabled() && std::hypot(distance.x, distance.y) <= STILL) OnTappedHandler(pointer);
}

void YRScroll::OnBeginDrag(const Pointer& pointer) {
  if (_isLock) return;
  ScrollingByInput = true;
  OnBeginDragHandler(pointer);
}

void YRScroll::OnDrag(const Pointer& pointer) {
  if (!_isLock) OnDragHandler(pointer);
}

void YRScroll::OnEndDrag(const Pointer& pointer) {
  if (_isLock) return;
  ScrollingByInput = false;
  OnEndDragHandler(pointer);
}

REGISTER_COMPONENT(YRScroll);

}  // namespace Halvo
