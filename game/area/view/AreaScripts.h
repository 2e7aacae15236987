#pragma once
#include "game/area/view/AreaJobs.h"

namespace Halvo {

/// Turns the steps of films and of life in the area into jobs, and finds ways to where something is to be done.
class AreaScripts {
 public:
  explicit AreaScripts(AreaBehaviour& area) : _area(area) {}

  /// Null for a movement of the camera that nobody knows.
  JobRef RegistAreaJob(ScenarioStep& step);
  /// The queue of what townspeople and animals do now. Null before the first.
  const std::shared_ptr<VeskJobQueue>& NpcJobs() const { return _npcJobs; }
  void SetNpcJobs(std::shared_ptr<VeskJobQueue> jobs) { _npcJobs = std::move(jobs); }
  void ExecuteAreaJob();

  /// The places beside a cell where somebody can work on it.
  std::vector<Vec3> FindCellsToTakeAction(Vec3 cell) const;
  std::optional<AvatarDirector::Path> FindPathToTakeAction(Vec3 from, Vec3 to) const;
  /// Where farm animals come in: beside the portal, if they get away from there.
  Vec3 FindFarmAnimalPortal() const;

 private:
  AreaBehaviour& _area;
  std::shared_ptr<VeskJobQueue> _npcJobs;
};

}  // namespace Halvo
