#pragma once
#include "game/features/area/AreaProgress.h"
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
    bool IsEnter = false;  // false: rebuilds the current area
    bool IsReplaceAreaDesign = false, IsSaveAndReplaceAreaDesign = false;
    DataList<AreaAvatarData> Users;
  };

  using AreaProgress::AreaProgress;
  void Publish(MethodTable& methods);
  void UpdateArea(LoadRequest wish);
  void Stop() { _run.Cancel(); }

  bool CanUpdatePlantObject() const { return _canUpdatePlantObject; }

 private:
  struct Site;  // state of one run

  Task<> Run(LoadRequest wish);
  Task<> Build(LoadRequest wish);
  Task<> Prepare(const Site& site);
  void ReadPortals(const AreaResponse& area);
  void ReadPlots(const AreaResponse& area);
  Task<> AwaitFrontSetting();
  void Clear(const Site& site);
  void TakeOver(Site& site);
  /// Returns false if the player declines the download.
  Task<bool> Download(const Site& site);
  void GoHome();
  void GoElsewhere(const Site& site);
  Task<> PutGround(Site& site);
  Task<> PutOwnAvatar(Site& site);
  Task<> PutPlots(const Site& site);
  Task<> PutFurniture(const Site& site);
  Task<> PutTownspeople(const Site& site);
  void PlaceOthers(const Site& site);
  Task<> PutAnimal(const Site& site);

  ScopedSubscription _run;
  bool _canUpdatePlantObject = false, _isLoadedFrontSetting = false;
};

}  // namespace Halvo
