#pragma once
#include "engine/render/Camera.h"
#include "engine/ui/InstanceList.h"

namespace Engine {

/// Shows the graphics below its node. A root canvas keeps its reference size and grows along one axis to fill the
/// screen.
///
/// A canvas below another one isn't scaled. It only gives the graphics below it their own place in the drawing order.
class Canvas final : public Visual, public InstanceList<Canvas> {
 public:
  // Camera that shows the canvas; null: the front-most one that renders the node's layer.
  WeakRef<Camera> SourceCamera;

  Vec2 Reference() const { return _reference; }
  void SetReference(Vec2 size);
  /// Returns whether no canvas lies above it in the tree.
  bool IsRoot() const;
  /// Gives a nested canvas the sorting layer and order of the canvas above it. If the nested canvas lies nearer to the
  /// camera, it then covers all graphics of that canvas.
  void InheritSorting();
  /// Returns the camera that shows this canvas, or null.
  const Camera* FindCamera() const;
  /// Returns whether the canvas's camera is active and renders the node's layer. True if there is no camera at all, as
  /// in tests.
  bool IsRendered() const;
  /// Call it when a window opens on this canvas, or shows another question. Fingers that are already down click nothing
  /// there, nor do new presses for PointerDispatcher::DOUBLE_CLICK seconds, since the player hasn't read it yet.
  void BlockInputBriefly();
  /// Returns whether clicks on this canvas, or on one above it in the tree, were blocked at `time`, by the game's
  /// clock.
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
  bool _awake = false;      // false for templates, which keep the size of their layout
  double _settled = -1e30;  // time at which clicks are possible again
};

}  // namespace Engine
