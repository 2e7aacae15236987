#pragma once
#include "game/features/area/AreaProgress.h"
#include "game/framework/RetryTimer.h"
#include "game/protocol/commands/Designs.h"

namespace Halvo {

/// Builds an area behind the loading screen.
class AreaLoading final : public AreaProgress {
 public:
  struct LoadRequest {
    std::shared_ptr<AreaEnterAreaData> Area;
    std::shared_ptr<PcFarmAnimalData> Animal;
    std::string Skin;  // skin of the owner's profile frame
    Callback<void()> End;
    bool IsEnter = false;  // whether the player enters the area; otherwise the current one is rebuilt
    bool IsReplaceAreaDesign = false, IsSaveAndReplaceAreaDesign = false;
    DataList<AreaAvatarData> Users;
  };

  using AreaProgress::AreaProgress;
  void Publish(MethodTable& methods);
  void UpdateArea(LoadRequest request);
  void Stop() { _run.Cancel(); }

  bool CanUpdatePlantObject() const { return _canUpdatePlantObject; }

 private:
  struct BuildState;  // state while one area is being built

  Task<> Run(LoadRequest request);
  Task<> Build(LoadRequest request);
  Task<> LetLeave(Task<> loading) const;
  Task<> Prepare(const BuildState& state);
  void ReadPortals(const AreaResponse& area);
  void ReadPlots(const AreaResponse& area);
  Task<> WaitForFrontSetting();
  void Clear(const BuildState& state);
  void SetCurrentArea(BuildState& state);
  /// Asks before a large download. Returns false if the player declines.
  Task<bool> Download(const BuildState& state);
  void GoHome();
  void LeaveArea(const BuildState& state);
  Task<> PutThings(BuildState& state);
  void PutGround(BuildState& state);
  Task<> PutOwnAvatar(BuildState& state);
  Task<> PutPlots(const BuildState& state);
  Task<> PutFurniture(const BuildState& state);
  /// Adds furniture whose description couldn't be loaded as soon as that succeeds, unless it was taken away meanwhile.
  void PutMissingFurniture(std::vector<AreaObjectPlacement::Furniture> all);
  Task<> PutTownspeople(const BuildState& state);
  void PlaceOthers(const BuildState& state);
  Task<> PutAnimal(const BuildState& state);

  ScopedSubscription _run, _lateFurniture;
  RetryTimer _missingFurniture;
  bool _canUpdatePlantObject = false, _isLoadedFrontSetting = false;
};

}  // namespace Halvo
