#include "game/area/objects/GridLineRendererBehaviour.h"

#include "game/area/model/AreaConstant.h"
#include "game/core/names/Constant.h"

namespace Halvo {
namespace {

constexpr Colour GREY{0.9f, 0.9f, 0.9f, 1};
constexpr Colour GREEN = Colour::Rgb(0x3DB404);
constexpr float WIDTH = AreaConstant::MaxAreaWidthF, DEPTH = AreaConstant::MaxAreaDepthF;

}  // namespace

GridLineRendererBehaviour& GridLineRendererBehaviour::Create() {
  return Node::Create("grid_lines").Add<GridLineRendererBehaviour>();
}

void GridLineRendererBehaviour::AddLine(const char* name, std::vector<Vec3> points, float width, Colour colour,
                                        int sortingOrder) {
  Node& node = Node::Create(name, &Host());
  node.SetPosition({0, 0, 1});
  auto& line = node.Add<LineRenderer>();
  line.Points = std::move(points);
  line.From = line.To = colour;
  line.FromWidth = line.ToWidth = width;
  line.SortingLayer = SortingLayerDefine::Floor;
  line.Order = sortingOrder;
}

void GridLineRendererBehaviour::Draw(const Isometric::World& world) {
  Clean();
  // Each strip is a single zigzag line that follows the border from one grid line to the next.
  const auto strip = [&](float count, auto from, auto to) {
    std::vector<Vec3> points;
    for (int i = 0; i <= int(count); ++i) {
      const Vec3 ends[]{world.Grid().CoordToPositionOfTopVertex(from(float(i))),
                        world.Grid().CoordToPositionOfTopVertex(to(float(i)))};
      points.push_back(ends[i % 2]);
      points.push_back(ends[1 - i % 2]);
    }
    return points;
  };
  const auto across = strip(
      DEPTH, [](float i) { return Vec3(0, i); }, [](float i) { return Vec3(WIDTH, i); });
  const auto along = strip(
      WIDTH, [](float i) { return Vec3(i, 0); }, [](float i) { return Vec3(i, DEPTH); });
  for (const auto& points : {across, along}) {
    AddLine("grid_lines_edge", points, 6, GREEN, 0);
    AddLine("grid_lines_edge", points, 2, GREY, 1);
  }
}

void GridLineRendererBehaviour::DrawFrame(const Isometric::World& world) {
  Clean();
  std::vector<Vec3> points;
  for (const Vec3 corner : {Vec3(0, 0), Vec3(WIDTH, 0), Vec3(WIDTH, DEPTH), Vec3(0, DEPTH), Vec3(0, 0)}) {
    points.push_back(world.Grid().CoordToPositionOfTopVertex(corner));
  }
  AddLine("grid_lines_frame", points, 6, GREEN, 0);
  AddLine("grid_lines_frame", points, 3, GREY, 1);
}

void GridLineRendererBehaviour::Clean() {
  for (Node* const line : Host().Children()) line->Destroy();
}

}  // namespace Halvo
