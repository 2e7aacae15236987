#include "game/area/view/AreaScripts.h"

#include "game/area/view/AreaBehaviour.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/core/services/Logger.h"
#include "game/protocol/FilmCalls.h"

namespace Halvo {

JobRef AreaScripts::RegistAreaJob(ScenarioStep& step) {
  AvatarDirector& director = _area.GardenAvatarDirector;
  const auto is = [&](FilmBehavior behavior) { return step.Behavior == behavior.Name; };
  if (is("talk")) return AreaAvatarTalkJob(director, step);
  if (is("move") || is("walk")) {
    if (!step.IsRandomWalk) return AreaAvatarMoveJob(director, step);
    const auto& animals = AvatarConfiguration::FarmAnimalConfigurationList;
    const bool isAnimal = animals && animals->Has(step.Code);
    return isAnimal ? AreaPommeRandomMoveJob(director, step) : AreaAvatarRandomMoveJob(director, step);
  }
  if (is("leave")) return AreaAvatarLeaveJob(director, step);
  if (is("pause") || is("stop")) return AreaAvatarStopJob(director, step);
  if (is("wait")) return std::make_shared<WaitJob>(step.Duration);
  if (is("warp")) return AreaAvatarWarpJob(director, step);
  if (is("camera")) {
    if (step.Type == "move") return AreaCameraMoveJob(_area, step);
    if (step.Type == "zoom") return AreaCameraZoomJob(_area, step);
    if (step.Type == "fixedZoom") return AreaCameraFixedZoomJob(_area, step);
    return nullptr;
  }
  if (is("changeFace")) return AreaAvatarChangeFaceJob(director, step);
  if (is("expression")) return AreaAvatarExpressionJob(director, step);
  if (is("action")) return AreaAvatarActionJob(director, step);
  if (is("join")) return AreaAvatarJoinJob(director, step);
  if (is("direction")) return AreaAvatarChangeDirectionJob(director, step);
  if (is("event")) return EventJob(_area, step);
  Logger::GetLogger(LoggerType::AreaAreaBehaviour).Debug("not yet definition job");
  return std::make_shared<EmptyJob>(nullptr, true);
}

std::vector<Vec3> AreaScripts::FindCellsToTakeAction(Vec3 cell) const {
  return _area.World().FindNeighborSquareCeilingCoords(cell);
}

std::optional<AvatarDirector::Path> AreaScripts::FindPathToTakeAction(Vec3 from, Vec3 to) const {
  return _area.Garden().FindReachablePath(from, FindCellsToTakeAction(to));
}

Vec3 AreaScripts::FindFarmAnimalPortal() const {
  const Vec3 portal = _area.Portal.ToVector3();
  std::optional<Vec3> taken;
  for (const Vec2 aside : {Vec2{0, 1}, Vec2{1, 0}, Vec2{0, -1}, Vec2{-1, 0}}) {
    const auto cell = _area.World().FindZNearestWalkableCoord(portal + aside);
    const auto path = cell ? _area.Garden().FindAvaterMovablePath(portal, *cell) : std::nullopt;
    if (!path || path->empty()) continue;
    if (!_area.Garden().IsSomebodyAt(*cell)) return *cell;
    if (!taken) taken = cell;
  }
  return taken.value_or(portal);
}

}  // namespace Halvo
