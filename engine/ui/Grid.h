#pragma once
#include "engine/scene/Node.h"
#include "engine/ui/InstanceList.h"

namespace Engine {

/// Layout that puts the active children of its node into cells, row by row from the top left.
class Grid final : public Component, InstanceList<Grid> {
 public:
  Vec2 CellSize{100, 100}, Spacing;
  Margins Padding;
  int Columns = 0;  // 0: as many as fit into the width

  /// Places the children. Runs by itself at the end of each frame in which something has changed; call it to read the
  /// new positions earlier.
  void Arrange();

  void Describe(auto& field) {
    Component::Describe(field);
    field("cellSize", CellSize);
    field("spacing", Spacing);
    field("padding", Padding);
    field("columns", Columns);
  }
  void OnWake() override;

 private:
  friend class InstanceList<Grid>;
  static void ArrangeAll();
};

}  // namespace Engine
