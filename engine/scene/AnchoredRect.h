#pragma once
#include "engine/base/Geometry.h"

namespace Engine {

class Node;

/// Rectangle of a node, relative to its parent's rectangle, with which it moves and grows.
///
/// Stores the anchors (fractions of the parent's size), the pivot (a fraction of its own size), the pivot's position
/// relative to the anchors, and `sizeDelta`, which is added to the distance of the anchors. Everything else, such as
/// the node's position, is calculated from these.
class AnchoredRect {
 public:
  Vec2 AnchorMin() const { return _values.anchorMin; }
  Vec2 AnchorMax() const { return _values.anchorMax; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchor(Vec2 point) { SetAnchors(point, point); }
  Vec2 Pivot() const { return _values.pivot; }
  void SetPivot(Vec2 pivot);
  void SetSizeDelta(Vec2 delta);

  Vec2 Position() const { return _values.position; }
  void SetPosition(Vec2 position);
  void SetX(float x) { SetPosition({x, _values.position.y}); }
  void SetY(float y) { SetPosition({_values.position.x, y}); }

  /// Distances of the lower left corner from the lower left anchor, and of the upper right corner from the upper right
  /// anchor.
  Vec2 OffsetMin() const { return _values.position - _values.sizeDelta * _values.pivot; }
  Vec2 OffsetMax() const { return _values.position + _values.sizeDelta * (Vec2{1, 1} - _values.pivot); }
  void SetOffsets(Vec2 min, Vec2 max);

  Vec2 Size() const;
  void SetSize(Vec2 size) { SetSizeDelta(_values.sizeDelta + size - Size()); }
  void SetWidth(float width) { SetSize({width, Size().y}); }
  void SetHeight(float height) { SetSize({Size().x, height}); }
  /// Returns the rectangle relative to its pivot, which is the node's origin.
  Box Area() const;

 private:
  friend class CloneMap;
  friend class Node;
  explicit AnchoredRect(Node& node) : _node(node) {}
  void Set(Vec2& field, Vec2 value);
  /// Returns the pivot relative to the parent's pivot if Position() is 0.
  Vec2 AnchorPoint(Box parent) const;

  Node& _node;
  struct Values {
    Vec2 anchorMin{0, 1}, anchorMax{0, 1}, pivot{0, 1}, position, sizeDelta{100, 100};
  } _values;
};

}  // namespace Engine
