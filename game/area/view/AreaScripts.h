#pragma once
#include "game/area/view/AreaJobs.h"

namespace Halvo {

/// Creates jobs from the steps of scripts, and finds the cells where avatars can act.
class AreaScripts {
 public:
  explicit AreaScripts(AreaBehaviour& area) : _area(area) {}

  /// Returns null if a camera step has an unknown type.
  JobRef RegistAreaJob(ScenarioStep& step);

  /// Returns the cells beside `cell` on which an avatar can stand.
  std::vector<Vec3> FindCellsToTakeAction(Vec3 cell) const;
  std::optional<AvatarDirector::Path> FindPathToTakeAction(Vec3 from, Vec3 to) const;
  /// Returns a cell beside the entrance from which the rest of the area can be reached.
  Vec3 FindFarmAnimalPortal() const;

 private:
  AreaBehaviour& _area;
};

}  // namespace Halvo
