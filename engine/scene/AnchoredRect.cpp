#include "engine/scene/AnchoredRect.h"

#include "engine/scene/Node.h"

namespace Engine {

void AnchoredRect::Set(Vec2& field, Vec2 value) {
  if (field == value) return;
  field = value;
  _node.Touch();
}

void AnchoredRect::SetAnchors(Vec2 min, Vec2 max) {
  Set(_kept.anchorMin, min);
  Set(_kept.anchorMax, max);
}

void AnchoredRect::SetPivot(Vec2 pivot) { Set(_kept.pivot, pivot); }
void AnchoredRect::SetSizeDelta(Vec2 delta) { Set(_kept.sizeDelta, delta); }
void AnchoredRect::SetPosition(Vec2 position) { Set(_kept.position, position); }

void AnchoredRect::SetOffsets(Vec2 min, Vec2 max) {
  SetSizeDelta(max - min);
  SetPosition(min + _kept.sizeDelta * _kept.pivot);
}

Vec2 AnchoredRect::Size() const { return _node.GetWorldTransform().Size; }

Box AnchoredRect::Area() const {
  const Vec2 size = Size(), min = -(size * _kept.pivot);
  return {min.x, min.y, size.x, size.y};
}

Vec2 AnchoredRect::Start(Box parent) const {
  return parent.Min() + parent.Size() * (_kept.anchorMin + (_kept.anchorMax - _kept.anchorMin) * _kept.pivot);
}

}  // namespace Engine
