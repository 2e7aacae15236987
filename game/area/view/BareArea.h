#pragma once
// Opens an area scene without the rest of the game, for tests and benchmarks.
#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/data/Resources.h"
#include "engine/scene/Scenes.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/names/ProjectScene.h"

namespace Halvo {

/// Requires registered rendering, motion and UI types. Writes the layout to `folder`.
inline AreaBehaviour& OpenBareArea(const std::string& folder, WeakRef<ContentLoader> loader) {
  Files::Write(folder + "/layouts/BareArea.xml", R"(<scene name="BareArea">
  <node id="view"><AreaBehaviour canvases="#base" mainCamera="#eye" background="#background" soilLayer="#soil"
      objectsLayer="#objects" outerAreaLayer="#outside" outerAreaObject="#behind" foregroundObject="#before"/>
    <node id="eye"><Camera halfHeight="383" near="0" far="3000" mask="1"/></node>
    <node id="outside"><node id="behind"><OuterAreaBehaviour/></node><node id="before"><ForegroundBehaviour/></node></node>
    <node id="background"/> <node id="soil"/> <node id="objects"/>
  </node>
  <canvas id="base"><YRCanvas canvas="#base" safeArea="#safe"/>
    <node id="safe" anchor="0,0,1,1" offsets="0,0,0,0"><BaseUIComponent/></node>
  </canvas>
</scene>)");
  Resources::AddFolder(folder);
  WeakRef<Scene> scene;
  Start(World::GlobalOwner(), [&]() -> Task<> { scene = co_await Scenes::Load("BareArea"); });
  while (!scene) World::Step(0.03);
  auto& area = *scene->Roots().front()->Get<AreaBehaviour>();
  area.Initialize(ProjectScene::Area().ToString(), std::move(loader));
  area.Prepare();
  area.ConnectWorld();
  area.CameraWork.DefaultCameraPosition();
  return area;
}

/// Returns all cells on which the world and the objects disagree. Empty if all is well.
inline std::string CellMismatches(const AreaGardenView& garden) {
  std::set<std::string> filled, found;
  const auto name = [](Vec3 cell) { return Coordinate::From(cell).ToString(); };
  for (auto& [coord, object] : garden.All()) {
    if (coord != object->LogicalCoord) return object->Code() + " is not where it seems to be";
    if (object->Kind() == CellType::Plant) continue;  // avatars walk on the cell of the plant's soil
    for (auto& cell : object->Cells()) filled.insert(name(coord + cell->Coord));
  }
  for (auto& [coord, cell] : garden.World().Cells()) found.insert(name(coord));
  std::vector<std::string> ghosts;
  std::ranges::set_symmetric_difference(filled, found, std::back_inserter(ghosts));
  return Strings::Join(ghosts, " ");
}

}  // namespace Halvo
