#pragma once
#include "engine/base/Geometry.h"

namespace Engine {

class Node;

/// The rectangle of a node: where it lies in the one of its parent, and how it grows with it.
///
/// It keeps anchors (fractions of the parent), pivot (a fraction of itself), the pivot's place from the anchors and the
/// size beyond the stretched part. All else, the node's own position too, is another view of these.
class AnchoredRect {
 public:
  Vec2 AnchorMin() const { return _kept.anchorMin; }
  Vec2 AnchorMax() const { return _kept.anchorMax; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchor(Vec2 point) { SetAnchors(point, point); }
  Vec2 Pivot() const { return _kept.pivot; }
  void SetPivot(Vec2 pivot);
  void SetSizeDelta(Vec2 delta);

  Vec2 Position() const { return _kept.position; }
  void SetPosition(Vec2 position);
  void SetX(float x) { SetPosition({x, _kept.position.y}); }
  void SetY(float y) { SetPosition({_kept.position.x, y}); }

  /// The lower left corner from the lower left anchor, and the upper right one from the upper right anchor.
  Vec2 OffsetMin() const { return _kept.position - _kept.sizeDelta * _kept.pivot; }
  Vec2 OffsetMax() const { return _kept.position + _kept.sizeDelta * (Vec2{1, 1} - _kept.pivot); }
  void SetOffsets(Vec2 min, Vec2 max);

  Vec2 Size() const;
  void SetSize(Vec2 size) { SetSizeDelta(_kept.sizeDelta + size - Size()); }
  void SetWidth(float width) { SetSize({width, Size().y}); }
  void SetHeight(float height) { SetSize({Size().x, height}); }
  /// Around the node's own origin, which is the pivot.
  Box Area() const;

 private:
  friend class Copies;
  friend class Node;
  explicit AnchoredRect(Node& node) : _node(node) {}
  void Set(Vec2& field, Vec2 value);
  /// Where the origin lies from the parent's origin if the position is 0.
  Vec2 Start(Box parent) const;

  Node& _node;
  struct Kept {
    Vec2 anchorMin{0, 1}, anchorMax{0, 1}, pivot{0, 1}, position, sizeDelta{100, 100};
  } _kept;
};

}  // namespace Engine
