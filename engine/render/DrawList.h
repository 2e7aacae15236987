#pragma once
#include "engine/render/Camera.h"

namespace Engine {

/// All visuals and sorting groups, in the order in which they are drawn.
class DrawList {
 public:
  /// Draws what the camera sees. If `only` is given, draws just this node and its descendants.
  static void Paint(const Camera& camera, const Node* only, Vec2 size, Painter& painter);

  static void Add(Visual& visual);
  static void Remove(Visual& visual);
  static void Add(SortingGroup& group);
  static void Remove(SortingGroup& group);

 private:
  static void KeepOrder();
};

}  // namespace Engine
