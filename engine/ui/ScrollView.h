#pragma once
#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"

namespace Engine {

/// Scrolls its content within the rectangle of the content's parent, which usually has a Mask. Content that is smaller
/// than this rectangle lies at its top left.
class ScrollView final : public Component, public PointerListener {
 public:
  bool Horizontal = true, Vertical = true;
  bool Inertia = true;
  // Seconds in which content comes back that was dragged beyond an edge; 0: it can't be dragged beyond.
  float Spring = 0.1f;
  float WheelStep = 40;
  WeakRef<Node> Content;
  WeakRef<ScrollBar> HorizontalBar, VerticalBar;
  Event<Vec2> Changed;  // notified with Position() on each movement, including those by code

  /// Returns the position: 0 to 1, to the right and upwards; slightly outside while the content is beyond an edge.
  Vec2 Position() const;
  void SetPosition(Vec2 position);
  /// Scrolls as far as necessary to make the node visible, which lies in the content.
  void ShowNode(const Node& node);
  void StopInertia() { _speed = {}; }

  // Public so that other components can pass on drags that begin on them.
  void BeginDrag(const Pointer& pointer);
  void Drag(const Pointer& pointer);
  void EndDrag(const Pointer& pointer);

  void Describe(auto& field) {
    Component::Describe(field);
    field("horizontal", Horizontal);
    field("vertical", Vertical);
    field("inertia", Inertia);
    field("spring", Spring);
    field("wheelStep", WheelStep);
    field("content", Content);
    field("horizontalBar", HorizontalBar, Optional);
    field("verticalBar", VerticalBar, Optional);
  }
  void OnStart() override;
  void OnDisable() override;
  void OnLateUpdate(float dt) override;

  unsigned HandledEvents() const override { return PointerListener::Drag | Wheel; }
  bool OnPotentialDrag(const Pointer&) override;
  void OnBeginDrag(const Pointer& pointer) override { BeginDrag(pointer); }
  void OnDrag(const Pointer& pointer) override { Drag(pointer); }
  void OnEndDrag(const Pointer& pointer) override { EndDrag(pointer); }
  void OnWheel(const Pointer& pointer, float notches) override;

 private:
  static constexpr int NOBODY = -1;

  /// Rectangles in the plane of the content's parent.
  struct Boxes {
    Box View, Content;
    bool operator==(const Boxes&) const = default;
    Vec2 Hidden() const;
    Vec2 Beyond() const;  // movement that brings the content back inside the edges
  };
  Boxes Measure() const;
  Vec2 Allowed(Vec2 way) const { return {Horizontal ? way.x : 0, Vertical ? way.y : 0}; }
  void MoveBy(Vec2 way);
  void NotifyIfMoved();
  void ShowBars();
  void Glide(float dt);

  Boxes _lastBoxes;
  Vec2 _speed;  // in units per second
  int _finger = NOBODY;
  // Position of the finger when the drag began; positions of the content then and in the last frame.
  Vec2 _pressed, _start, _before;
};

}  // namespace Engine
