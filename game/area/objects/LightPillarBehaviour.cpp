#include "game/area/objects/LightPillarBehaviour.h"

#include "game/area/objects/LightWallBehaviour.h"

namespace Halvo {

LightPillarBehaviour& LightPillarBehaviour::Create(std::span<const Vec3> footprint, int height,
                                                   const Isometric::Grid& grid, const LayerName& sortingLayerName) {
  constexpr Colour TOP{0.757f, 1, 0, 0}, BOTTOM{1, 1, 0, 0.36f};
  Node& node = Node::Create("lightPillar");
  auto& pillar = node.Add<LightPillarBehaviour>();
  pillar._renderer = &node.Add<MeshRenderer>();
  pillar._renderer->SortingLayer = sortingLayerName;

  const std::vector<Vec3> edge = LightWallBehaviour::FrontEdge(footprint, grid);
  const auto [low, high] = std::ranges::minmax(edge, {}, &Vec3::y);
  const float bottom = low.y, reach = std::max(float(height), high.y - low.y);
  Mesh mesh;
  for (const Vec3 point : edge) {
    const float part = (point.y - bottom) / reach;
    const int next = int(mesh.Points.size());
    mesh.Points.push_back(point);
    mesh.Colours.push_back({BOTTOM.r + (TOP.r - BOTTOM.r) * part, 1, 0, BOTTOM.a * (1 - part)});
    mesh.Points.emplace_back(point.x, bottom + reach);
    mesh.Colours.push_back(TOP);
    if (next == 0) continue;
    for (const int corner : {-2, 0, 1, 1, -1, -2}) mesh.Triangles.push_back(next + corner);
  }
  pillar._renderer->Set(std::move(mesh));
  return pillar;
}

}  // namespace Halvo
