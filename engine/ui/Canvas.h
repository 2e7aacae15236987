#pragma once
#include "engine/render/Camera.h"
#include "engine/ui/InstanceList.h"

namespace Engine {

/// Shows the graphics below it. It has its reference size and grows on one axis to fill the screen.
///
/// One below another is not scaled: it only gives what lies below it an own place in the drawing order.
class Canvas final : public Visual, public InstanceList<Canvas> {
 public:
  WeakRef<Camera> SourceCamera;  // none: the front one that sees the node's layer

  Vec2 Reference() const { return _reference; }
  void SetReference(Vec2 size);
  /// Whether it lies below no other.
  bool IsRoot() const;
  /// For one below another: takes that one's place in the drawing order. Nearer to the eye it lies over all else there.
  void InheritSorting();
  /// The camera that shows it, or null if there is none.
  const Camera* FindCamera() const;
  /// Whether that camera is on and sees the node's layer. Without any camera, as in tests, it counts as seen.
  bool IsRendered() const;
  /// Call it when a window opens on this canvas, or shows another question. Fingers that are already down click nothing
  /// there, nor do new presses for PointerDispatcher::DOUBLE_CLICK seconds, since the player hasn't read it yet.
  void BlockInputBriefly();
  /// Returns whether that holds for this canvas or one above it at a time of the game's clock.
  bool IsInputBlocked(double time) const;
  Vec2 ToWorld(Vec2 screen) const;
  Vec2 ToScreen(Vec2 world) const;

  void Describe(auto& field) {
    Component::Describe(field);
    field("size", _reference);
    field("sortingLayer", SortingLayer);
    field("sortingOrder", Order);
    field("camera", SourceCamera, Optional);
  }
  void OnWake() override;

  void Paint(Painter& painter) override;
  bool DrawsDescendants() const override { return true; }

 private:
  static void FitAll();
  void Fit();

  Vec2 _reference{568, 320};
  bool _awake = false;      // those of templates stay as they are
  double _settled = -1e30;  // from when on it can be pressed
};

}  // namespace Engine
