#include "game/area/objects/PathLineRenderer.h"

#include "engine/motion/Motion.h"
#include "game/core/names/Constant.h"

namespace Halvo {

void PathLineRenderer::Render(const Isometric::World::Path& path) {
  Node& node = Node::Create("grid_line", &_parent);
  node.SetPosition({0, 0, 1});
  auto& line = node.Add<LineRenderer>();
  line.From = Colour{1, 0, 1, 1};
  line.To = line.From.WithAlpha(0);
  line.FromWidth = line.ToWidth = 3;
  line.SortingLayer = SortingLayerDefine::Info;
  for (const Vec3 cell : path) line.Points.push_back(_grid.CoordToPosition(cell));
  _pathHistory.push_back(line);
  if (_pathHistory.size() <= HistorySize) return;
  if (const WeakRef<LineRenderer> oldest = _pathHistory.front()) {
    Motion::Number(*oldest, 1, 0, 0.3f, [oldest](float alpha) { oldest->From.a = alpha; }).OnEnd([oldest] {
      oldest->Host().Destroy();
    });
  }
  _pathHistory.pop_front();
}

void PathLineRenderer::ClearHistory() {
  for (auto& line : _pathHistory) {
    if (line) line->Host().Destroy();
  }
  _pathHistory.clear();
}

}  // namespace Halvo
