#include "game/area/objects/LightWallBehaviour.h"

#include <map>

namespace Halvo {

LightWallBehaviour& LightWallBehaviour::Create(const std::string& name, const Isometric::Grid& grid,
                                               const LayerName& sortingLayerName, int sortingOrder) {
  Node& node = Node::Create(name);
  auto& wall = node.Add<LightWallBehaviour>();
  wall._grid = &grid;
  wall._renderer = &node.Add<MeshRenderer>();
  wall._renderer->SortingLayer = sortingLayerName;
  wall._renderer->Order = sortingOrder;
  return wall;
}

std::vector<Vec3> LightWallBehaviour::FrontEdge(std::span<const Vec3> footprint, const Isometric::Grid& grid) {
  const Vec3 half = grid.HalfCellSize();
  std::map<float, float> lowest;
  const auto add = [&](Vec3 corner) {
    const auto [column, isNew] = lowest.try_emplace(corner.x, corner.y);
    column->second = std::min(column->second, corner.y);
  };
  for (const Vec3 cell : footprint) {
    const Vec3 middle = grid.CoordToPosition(cell.x, cell.y);
    for (const Vec3 corner : {Vec3(-half.x, 0), Vec3(0, -half.y), Vec3(half.x, 0)}) add(middle + corner);
  }
  std::vector<Vec3> edge;
  for (const auto& [x, y] : lowest) edge.emplace_back(x, y);
  return edge;
}

void LightWallBehaviour::UpdateMesh(std::span<const Vec3> footprint, float bottom) {
  const Vec3 first = footprint.empty() ? Vec3() : footprint.front();
  Host().SetPosition(_grid->CoordToPosition(first.x, first.y) - _grid->CoordToPosition(0, 0) + Vec3(0, bottom));
  // The mesh is relative to the first cell, so moving the same footprint needs no new mesh.
  const auto isSame = [&](Vec3 a, Vec3 b) { return a == (b - first).Flat(); };
  const bool hasChanged = std::exchange(_hasChanged, false);
  if (!hasChanged && std::ranges::equal(_footprint, footprint, isSame)) return;
  _footprint.clear();
  for (const Vec3 cell : footprint) _footprint.push_back((cell - first).Flat());
  BuildMesh();
}

void LightWallBehaviour::BuildMesh() {
  constexpr float SHADE = 0.7f;  // opacity at the right end of each face, so that edges between faces are visible
  Mesh mesh;
  const std::vector<Vec3> edge = FrontEdge(_footprint, *_grid);
  if (edge.empty()) return _renderer->Set({});
  const auto [low, high] = std::ranges::minmax(edge, {}, &Vec3::y);
  const float bottom = low.y, reach = high.y + float(_height) - bottom;
  const auto add = [&](Vec3 point, float alpha) {
    const float part = (point.y - bottom) / reach;
    const auto mix = [&](float top, float below) { return below + (top - below) * part; };
    const auto& [top, below] = _colors;
    mesh.Points.push_back(point);
    mesh.Colours.push_back(
        {mix(top.r, below.r), mix(top.g, below.g), mix(top.b, below.b), mix(top.a, below.a) * alpha});
  };
  size_t begin = 0;
  for (size_t i = 1; i < edge.size(); ++i) {
    const auto slope = [&](size_t at) { return (edge[at].y - edge[at - 1].y) / (edge[at].x - edge[at - 1].x); };
    if (i + 1 < edge.size() && slope(i + 1) == slope(i)) continue;
    const int first = int(mesh.Points.size());
    const Vec3 up(0, float(_height));
    add(edge[begin], 1);
    add(edge[i], SHADE);
    add(edge[i] + up, SHADE);
    add(edge[begin] + up, 1);
    for (const int corner : {0, 1, 2, 2, 3, 0}) mesh.Triangles.push_back(first + corner);
    begin = i;
  }
  _renderer->Set(std::move(mesh));
}

}  // namespace Halvo
