#pragma once
// The scene of an area without the game around it, for tests and measures.
#include "engine/base/Files.h"
#include "engine/data/Resources.h"
#include "engine/scene/Scenes.h"
#include "game/area/view/AreaBehaviour.h"
#include "game/core/names/ProjectScene.h"

namespace Halvo {

/// Needs the kinds of rendering, motion and UI, and a folder for its layout.
inline AreaBehaviour& OpenBareArea(const std::string& folder, Ref<ContentLoader> loader) {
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
  Ref<Scene> scene;
  Start(World::Root(), [&]() -> Task<> { scene = co_await Scenes::Load("BareArea"); });
  while (!scene) World::Step(0.03);
  auto& area = *scene->Roots().front()->Get<AreaBehaviour>();
  area.Initialize(ProjectScene::Area().ToString(), std::move(loader));
  area.Prepare();
  area.ConnectWorld();
  area.CameraWork.DefaultCameraPosition();
  return area;
}

/// What the world has too much or too little of beside the things that stand in it.
inline std::string Ghosts(const AreaGardenView& garden) {
  std::map<std::string, int> cells;
  const auto count = [&](Vec3 at, int by) {
    const std::string place = Coordinate::From(at).ToString();
    if ((cells[place] += by) == 0) cells.erase(place);
  };
  for (auto& [coord, object] : garden.All()) {
    if (coord != object->LogicalCoord) return object->Code() + " is not where it seems to be";
    if (object->Kind() == CellType::Plant) continue;  // avatars meet its plot
    for (auto& cell : object->Cells()) count(coord + cell->Coord, 1);
  }
  for (auto& [coord, cell] : garden.World().Cells()) count(coord, -1);
  std::string ghosts;
  for (auto& [place, number] : cells) ghosts += place + (number > 0 ? " lacks its cell. " : " holds nothing. ");
  return ghosts;
}

}  // namespace Halvo
