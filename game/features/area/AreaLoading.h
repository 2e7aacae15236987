#pragma once
#include "game/core/services/StartUp.h"
#include "game/features/area/AreaTopic.h"
#include "game/protocol/commands/Designs.h"

namespace Halvo {

/// Builds an area behind the loading screen, step by step.
class AreaLoading final : public AreaTopic {
 public:
  struct Wish {
    std::shared_ptr<AreaEnterAreaData> Area;
    std::shared_ptr<PcFarmAnimalData> Animal;
    std::string Skin;  // of the owner's frame
    Callback<void()> End;
    bool IsEnter = false;  // else the area where the player is gets built anew
    bool IsReplaceAreaDesign = false, IsSaveAndReplaceAreaDesign = false;
    DataList<AreaAvatarData> Users;
  };

  using AreaTopic::AreaTopic;
  void Publish(Calls& calls);
  void UpdateArea(Wish wish);
  void Stop() { _run.End(); }

  bool CanUpdatePlantObject() const { return _canUpdatePlantObject; }
  bool IsLoadedAbundance() const { return _isLoadedAbundance; }

 private:
  struct Site;  // what one run knows

  Task<> Run(Wish wish);
  Task<> Build(Wish wish);
  Task<> Prepare(Site& site);
  /// False if the player doesn't want to download what is missing.
  Task<bool> Download(Site& site);
  Task<> PutGround(Site& site);
  Task<> PutOwnAvatar(Site& site);
  Task<> PutPlots(const Site& site);
  Task<> PutFurniture(const Site& site);
  Task<> PutTownspeople(const Site& site);
  void PlaceOthers(const Site& site);
  Task<> ShowWhatWaits(Site& site);
  Task<> ShowSpotShop(Site& site);

  void Show(const char* text, StartUpProgress progress) const;
  /// Who isn't there, and doesn't come, holds nobody up.
  bool Answers(const ProjectScene& scene, MethodName method, bool wanted) const;
  /// Once a frame, until the other scene answers so.
  Task<> Answered(const ProjectScene& scene, MethodName method, bool wanted);
  /// For what the server has to say. If it doesn't for long, the player gets into the garden without it.
  Task<> Told(Callback<bool()> isTold);

  Slot _run;
  bool _canUpdatePlantObject = false;
  // What other scenes have reported
  bool _isLoadedInformationAndQuest = false, _isLoadedAbundance = false, _isLoadedFrontSetting = false;
  bool _isFirstAccessOnTheDay = true;
};

}  // namespace Halvo
