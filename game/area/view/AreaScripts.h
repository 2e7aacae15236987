#pragma once
#include "game/area/view/AreaJobs.h"

namespace Halvo {

/// Turns the steps of films and of life in the area into jobs, and finds ways to where something is to be done.
class AreaScripts {
 public:
  explicit AreaScripts(AreaBehaviour& area) : _area(area) {}

  /// Null for a movement of the camera that nobody knows.
  JobRef RegistAreaJob(ScenarioStep& step);

  /// The places beside a cell where somebody can work on it.
  std::vector<Vec3> FindCellsToTakeAction(Vec3 cell) const;
  std::optional<AvatarDirector::Path> FindPathToTakeAction(Vec3 from, Vec3 to) const;
  /// Where farm animals come in: beside the portal, if they get away from there.
  Vec3 FindFarmAnimalPortal() const;

 private:
  AreaBehaviour& _area;
};

}  // namespace Halvo
