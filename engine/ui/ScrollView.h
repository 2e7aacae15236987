#pragma once
#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"

namespace Engine {

/// Moves its content behind the rectangle in which that lies: the content's parent, which often has a mask.
/// Content that is smaller than the view lies at its top left.
class ScrollView final : public Component, public PointerListener {
 public:
  bool Horizontal = true, Vertical = true;
  bool Inertia = true;
  float Spring = 0.1f;  // seconds in which it comes back over an edge; 0: it does not go beyond
  float WheelStep = 40;
  WeakRef<Node> Content;
  WeakRef<ScrollBar> HorizontalBar, VerticalBar;
  Event<Vec2> Changed;  // the position, on every movement, also one from code

  /// From 0 to 1: to the right, and upwards. Beyond an edge a little less or more.
  Vec2 Position() const;
  void SetPosition(Vec2 position);
  void StopInertia() { _speed = {}; }

  // Also for drags that others hand over.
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

  /// View and content in the plane of the view.
  struct Boxes {
    Box View, Content;
    bool operator==(const Boxes&) const = default;
    Vec2 Hidden() const;
    Vec2 Beyond() const;  // how far the content has to move to be back inside the edges
  };
  Boxes Measure() const;
  Vec2 Allowed(Vec2 way) const { return {Horizontal ? way.x : 0, Vertical ? way.y : 0}; }
  void MoveBy(Vec2 way);
  void Tell();
  void ShowBars();
  void Glide(float dt);

  Boxes _told;
  Vec2 _speed;  // units a second
  int _finger = NOBODY;
  Vec2 _pressed, _start, _before;  // the finger's place, and the content's then and in the last frame
};

}  // namespace Engine
