#include "engine/ui/Slider.h"

#include "engine/ui/Image.h"
#include "engine/ui/Ui.h"

namespace Engine {

void Slider::SetValue(float value) {
  _value = std::clamp(value, std::min(Min, Max), std::max(Min, Max));
  Place();
}

float Slider::Start() const { return Max == Min ? 0 : (_value - Min) / (Max - Min) * (1 - _length); }

void Slider::Place() {
  const float start = Start();
  const auto stretch = [&](const WeakRef<Node>& node, float from, float to) {
    if (!node) return;
    AnchoredRect& rect = node->Rectangle();
    Vec2 min = rect.AnchorMin(), max = rect.AnchorMax();
    (Vertical ? min.y : min.x) = from;
    (Vertical ? max.y : max.x) = to;
    rect.SetAnchors(min, max);
  };
  stretch(Handle, start, start + _length);
  stretch(Fill, 0, start + _length / 2);
}

float Slider::Along(const Pointer& pointer) const {
  const Box area = Host().Rectangle().Area();
  const Vec2 place = Ui::FromScreen(Host(), pointer.Position) - area.Min();
  const float length = Vertical ? area.h : area.w;
  return length > 0 ? (Vertical ? place.y : place.x) / length : 0;
}

void Slider::OnDown(const Pointer& pointer) {
  _grip = Along(pointer) - Start();
  if (_grip >= 0 && _grip <= _length) return;  // the finger is on the handle
  _grip = _length / 2;
  OnDrag(pointer);
}

void Slider::OnDrag(const Pointer& pointer) {
  if (_length >= 1) return;
  const float before = _value;
  SetValue(Min + (Along(pointer) - _grip) / (1 - _length) * (Max - Min));
  if (_value != before) Changed(_value);
}

void ScrollBar::SetLength(float part) {
  const Vec2 size = Host().Rectangle().Size();
  const float along = Vertical ? size.y : size.x, across = Vertical ? size.x : size.y;
  // Keeps the handle long enough to be seen and held.
  const float least = along > 0 ? std::min(2 * across / along, 0.5f) : 0;
  const float length = std::clamp(part, least, 1.f);
  if (length == _length) return;
  _length = length;
  Place();
  for (auto* const image : Host().FindAllInSubtree<Image>())
    image->SetEnabled(length < 1);  // hidden while there is nothing to scroll
}

}  // namespace Engine
