#include "engine/scene/AnchoredRect.h"

#include "engine/scene/Node.h"

namespace Engine {

void AnchoredRect::Set(Vec2& field, Vec2 value) {
  if (field == value) return;
  field = value;
  _node.InvalidateTransform();
}

void AnchoredRect::SetAnchors(Vec2 min, Vec2 max) {
  Set(_values.anchorMin, min);
  Set(_values.anchorMax, max);
}

void AnchoredRect::SetPivot(Vec2 pivot) { Set(_values.pivot, pivot); }
void AnchoredRect::SetSizeDelta(Vec2 delta) { Set(_values.sizeDelta, delta); }
void AnchoredRect::SetPosition(Vec2 position) { Set(_values.position, position); }

void AnchoredRect::SetOffsets(Vec2 min, Vec2 max) {
  SetSizeDelta(max - min);
  SetPosition(min + _values.sizeDelta * _values.pivot);
}

Vec2 AnchoredRect::Size() const { return _node.GetWorldTransform().Size; }

Box AnchoredRect::Area() const {
  const Vec2 size = Size(), min = -(size * _values.pivot);
  return {min.x, min.y, size.x, size.y};
}

Vec2 AnchoredRect::AnchorPoint(Box parent) const {
  return parent.Min() + parent.Size() * (_values.anchorMin + (_values.anchorMax - _values.anchorMin) * _values.pivot);
}

}  // namespace Engine
