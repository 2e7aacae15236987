#include "engine/ui/ScrollView.h"

#include "engine/ui/Input.h"
#include "engine/ui/Ui.h"

namespace Engine {

namespace {

constexpr float TINY = 1e-3f;
constexpr float KEPT_SPEED = 0.135f;  // fraction of the speed that is left after one second
constexpr float SLOWEST = 1;          // units per second; slower content stops
constexpr float STRETCH = 0.55f;

/// Returns how far content moves when it is pulled beyond an edge by `pull`: ever less, and never as far as the view is
/// long.
float Stretched(float pull, float length) {
  if (pull == 0 || length <= 0) return 0;
  return std::copysign((1 - 1 / (std::abs(pull) * STRETCH / length + 1)) * length, pull);
}

/// Moves one axis of a critically damped spring: `way` is the remaining distance, `speed` the present speed.
void PullBack(float& way, float& speed, float seconds, float dt) {
  const float stiffness = 4 / seconds, fade = std::exp(-stiffness * dt);
  const float x = -way, push = speed + stiffness * x;
  way = -(x + push * dt) * fade;
  speed = (speed - stiffness * push * dt) * fade;
  if (std::abs(way) < 0.05f && std::abs(speed) < SLOWEST) way = speed = 0;
}

}  // namespace

Vec2 ScrollView::Boxes::Hidden() const {
  const Vec2 more = Content.Size() - View.Size();
  return {more.x > TINY ? more.x : 0, more.y > TINY ? more.y : 0};
}

Vec2 ScrollView::Boxes::Beyond() const {
  const Vec2 hidden = Hidden(), left{View.x, View.Max().y}, now{Content.x, Content.Max().y};
  const auto way = [](float at, float least, float most) {
    const float way = std::clamp(at, least, most) - at;
    return std::abs(way) > TINY ? way : 0;
  };
  return {way(now.x, left.x - hidden.x, left.x), way(now.y, left.y, left.y + hidden.y)};
}

ScrollView::Boxes ScrollView::Measure() const {
  const Node* const content = Content.Get();
  const Node* const view = content ? content->Parent() : nullptr;
  if (!view || !view->RectangleOrNull() || !content->RectangleOrNull()) return {};
  const Box area = content->RectangleOrNull()->Area();
  const Vec2 at = content->Position().Flat(), scale = content->Scale(), a = at + area.Min() * scale,
             b = at + area.Max() * scale, min{std::min(a.x, b.x), std::min(a.y, b.y)};
  return {view->RectangleOrNull()->Area(), {min.x, min.y, std::abs(b.x - a.x), std::abs(b.y - a.y)}};
}

Vec2 ScrollView::Position() const {
  const Boxes boxes = Measure();
  const Vec2 hidden = boxes.Hidden(), way = boxes.View.Min() - boxes.Content.Min();
  return {hidden.x > 0 ? way.x / hidden.x : 0, hidden.y > 0 ? way.y / hidden.y : 1};
}

void ScrollView::SetPosition(Vec2 position) {
  StopInertia();
  const Boxes boxes = Measure();
  MoveBy((boxes.View.Min() - boxes.Hidden() * position - boxes.Content.Min()) *
         Vec2{boxes.Hidden().x > 0 ? 1.f : 0.f, boxes.Hidden().y > 0 ? 1.f : 0.f});
  NotifyIfMoved();
}

void ScrollView::ShowNode(const Node& node) {
  if (!Content || !Content->Parent() || !node.RectangleOrNull()) return;
  StopInertia();
  const auto place = [&](Vec2 corner) { return Ui::FromScreen(*Content->Parent(), Ui::ToScreen(node, corner)); };
  const Box area = node.RectangleOrNull()->Area(), view = Measure().View;
  const Vec2 min = place(area.Min()), max = place(area.Max());
  const auto way = [](float low, float high, float from, float to) {
    return low < from ? from - low : std::min(to - high, 0.f);
  };
  MoveBy(Allowed({way(min.x, max.x, view.x, view.Max().x), way(min.y, max.y, view.y, view.Max().y)}));
  MoveBy(Allowed(Measure().Beyond()));
  NotifyIfMoved();
}

void ScrollView::MoveBy(Vec2 way) {
  if (Content && way != Vec2{}) Content->SetPosition(Content->Position() + way);
}

/// Notifies the listeners if view or content has moved.
void ScrollView::NotifyIfMoved() {
  const Boxes now = Measure();
  if (now == _lastBoxes) return;
  _lastBoxes = now;
  ShowBars();
  Changed(Position());
}

void ScrollView::ShowBars() {
  const Vec2 position = Position();
  const auto show = [](const WeakRef<ScrollBar>& bar, float seen, float all, float value) {
    if (!bar) return;
    bar->SetLength(all > seen ? seen / all : 1);
    bar->SetValue(value);
  };
  show(HorizontalBar, _lastBoxes.View.w, _lastBoxes.Content.w, position.x);
  show(VerticalBar, _lastBoxes.View.h, _lastBoxes.Content.h, position.y);
}

void ScrollView::OnStart() {
  if (HorizontalBar) {
    HorizontalBar->Changed.Subscribe(*this, [this](float x) { SetPosition({x, Position().y}); });
  }
  if (VerticalBar) {
    VerticalBar->Changed.Subscribe(*this, [this](float y) { SetPosition({Position().x, y}); });
  }
  _lastBoxes = Measure();
  ShowBars();
}

void ScrollView::OnDisable() {
  _finger = NOBODY;
  StopInertia();
}

// ---- drags

/// A press on fast-scrolling content only stops it and clicks nothing.
bool ScrollView::OnPotentialDrag(const Pointer&) {
  constexpr float FAST = 100;
  return std::exchange(_speed, {}).Length() > FAST;
}

void ScrollView::BeginDrag(const Pointer& pointer) {
  if (_finger != NOBODY || !Content || !Content->Parent()) return;
  _finger = pointer.Finger;
  _pressed = Ui::FromScreen(*Content->Parent(), pointer.Position);
  _start = _before = Content->Position().Flat();
  StopInertia();
}

void ScrollView::Drag(const Pointer& pointer) {
  if (pointer.Finger != _finger || !Content || !Content->Parent()) return;
  const Vec2 way = Ui::FromScreen(*Content->Parent(), pointer.Position) - _pressed;
  MoveBy(Allowed(_start + way - Content->Position().Flat()));
  const Boxes boxes = Measure();
  const Vec2 beyond = Allowed(boxes.Beyond());
  MoveBy(beyond);
  if (Spring > 0) MoveBy({-Stretched(beyond.x, boxes.View.w), -Stretched(beyond.y, boxes.View.h)});
  NotifyIfMoved();
}

void ScrollView::EndDrag(const Pointer& pointer) {
  if (pointer.Finger == _finger) _finger = NOBODY;
}

void ScrollView::OnWheel(const Pointer&, float notches) {
  StopInertia();
  const Vec2 way = Vertical ? Vec2{0, -notches * WheelStep} : Vec2{notches * WheelStep, 0};
  MoveBy(Allowed(way));
  MoveBy(Allowed(Measure().Beyond()));
  NotifyIfMoved();
}

void ScrollView::OnLateUpdate(float dt) {
  if (!Content || dt <= 0) return;
  const bool isThere = std::ranges::find(Input::Touches(), _finger, &Touch::Finger) != Input::Touches().end();
  if (!isThere) _finger = NOBODY;  // the component that has passed on the drag may have been disabled before its end
  if (_finger != NOBODY) {
    const Vec2 now = Content->Position().Flat(), speed = (now - _before) / dt;
    // Smooths the speed, so that the content doesn't glide on if the finger rests before it is lifted.
    _speed += (speed - _speed) * std::min(1.f, dt * 10);
    _before = now;
  } else {
    Glide(dt);
  }
  NotifyIfMoved();
}

void ScrollView::Glide(float dt) {
  if (!Inertia) StopInertia();
  const Vec2 beyond = Allowed(Measure().Beyond());
  const auto glide = [&](float way, float& speed) {
    if (way != 0 && Spring > 0) {
      const float before = way;
      PullBack(way, speed, Spring, dt);
      return before - way;
    }
    speed *= std::pow(KEPT_SPEED, dt);
    if (std::abs(speed) < SLOWEST) speed = 0;
    return speed * dt;
  };
  const float x = glide(beyond.x, _speed.x), y = glide(beyond.y, _speed.y);
  MoveBy({x, y});
  if (Spring <= 0) MoveBy(Allowed(Measure().Beyond()));
}

}  // namespace Engine
