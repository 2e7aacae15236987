#pragma once
#include "engine/render/Camera.h"

namespace Engine {

/// Asks all that is visible to paint, in the drawing order.
class DrawList {
 public:
  /// What the camera sees; given a node, all below it instead.
  static void Paint(const Camera& camera, const Node* only, Vec2 size, Painter& painter);

  static void Add(Visual& visual);
  static void Remove(Visual& visual);
  static void Add(SortingGroup& group);
  static void Remove(SortingGroup& group);

 private:
  static void KeepOrder();
};

}  // namespace Engine
