#pragma once
#include <deque>

#include "engine/render/Renderer.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricWorld.h"

namespace Halvo {

/// Debugging: draws the latest paths of avatars.
class PathLineRenderer {
 public:
  static constexpr size_t HistorySize = 3;

  PathLineRenderer(const Isometric::Grid& grid, Node& parent) : _grid(grid), _parent(parent) {}
  ~PathLineRenderer() { ClearHistory(); }
  void Render(const Isometric::World::Path& path);
  void ClearHistory();

 private:
  const Isometric::Grid& _grid;
  Node& _parent;
  std::deque<WeakRef<LineRenderer>> _pathHistory;
};

}  // namespace Halvo
