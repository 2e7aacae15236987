#pragma once
#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Items.h"

namespace Halvo {

/// What is done to plants: the own avatar walks there, the server is asked, and whoever did it, the cells change in
/// rings around their middle.
class AreaGardening final : public AreaSubPresenter {
 public:
  using Cells = std::vector<Coordinate>;

  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  // ---- the player has decided
  void DecidePlant();
  void DecideWater();
  void DecideHelp();
  void DecideHarvest();
  void DecideItem(std::shared_ptr<UserItemData> itemData);

  // ---- plants and plots that stand there
  /// The task ends when its picture is shown.
  Task<> PutPlant(std::shared_ptr<PlantModel> plant, Coordinate coord, bool doMotion);
  bool PutSoil(const SoilModel& soil, Coordinate coord, bool doMotion);
  /// Its picture changes as it grows, and it leaves the choice when nothing more can be done for it.
  void ObservePlant(const std::shared_ptr<PlantModel>& plant, Coordinate coord);
  void UpdatePlantGrowthTimer();
  void UpdatePlantGrewupNotification();
  static std::shared_ptr<PlantModel> CreatePlant(const AreaResponse::PlantData& data);

  /// While the player furnishes, a plant may be in hand, or its plot somewhere else: what is done to it shows
  /// afterwards.
  void DeferChanges() { _isHeld = true; }
  bool AreChangesDeferred() const { return _isHeld; }
  void ApplyDeferredChanges();

  /// What grows there is as the server has it. An answer that told of a deed may have got lost.
  void SyncPlants(const AreaEnterAreaData& area);

  // ---- queues of jobs that run side by side
  std::shared_ptr<VeskJobQueue> GetAreaJob();
  void RemoveAreaJob(const VeskJobQueue& areaJobs);
  void RemoveAllAreaJob();

  /// The first of those that are nearest to the middle of all.
  static Coordinate GetCenterItem(const Cells& cells);
  static std::vector<Cells> DistanceFromCenterItemGroupProvider(const Cells& cells);

 private:
  struct Work {
    SelectMode Mode;
    bool OnlyPlants = false;  // the middle is that of the cells where something grows
    bool Turns = false;
    std::function<void(std::vector<GridData>)> Send;
  };
  void Decide(Work work);
  /// Walks beside the target and turns to it. Then, and only then, it arrives.
  void TakeActionForSpecifiedCoord(Vec3 target, Callback<void()> arrive, Callback<void()> onError);
  void FailWalk();

  template <class T, class F> void Request(T command, F handle);
  void HandOn(const std::shared_ptr<ResponseData>&) {}  // nobody else needs to know
  void HandOn(const std::shared_ptr<GridsWaterData>& reply);
  void HandOn(const std::shared_ptr<GridsHarvestData>& reply);
  void HandOn(const std::shared_ptr<GridsHelpData>& reply);
  void OnRequestFailed(const VeskClientException& error);
  void ResetMultiSelectorFromError();

  struct Deed {
    std::string UserCode;  // as the server names who did it
    Cells Where;
    std::string Word;  // the avatar's action, and what the cells show
    std::string Item;
    std::optional<std::pair<std::string, int>> Picture;  // of which plant, and how large
    std::function<bool(Coordinate)> IsUnused;
    std::function<void(Coordinate)> Apply;
    Callback<void()> OnOwnEnd;
  };
  void Play(Deed deed);
  void Change(std::function<void()> change);
  template <class List> Cells PlotsOf(const List& plants) const;
  void ApplyCoordsEffect(const Deed& deed);
  bool IsOwn(const std::string& userCode) const;
  void OnSoilPlant(const std::shared_ptr<SoilPlantData>& data);
  void OnGridsWater(const std::shared_ptr<GridsWaterData>& data);
  void OnGridsHelp(const std::shared_ptr<GridsHelpData>& data);
  void OnGridsHarvest(const std::shared_ptr<GridsHarvestData>& data);
  void OnGridsItemUse(const std::shared_ptr<GridsItemUseData>& data);
  void ApplySoilItem(const SoilItemPlantData& data);
  void ShowUnusedItems(const GridsItemUseData& data);
  std::string OwnerUserCode() const;

  std::vector<std::shared_ptr<VeskJobQueue>> _areaJobsList;
  std::vector<std::function<void()>> _held;
  bool _isHeld = false;
  ScopedSubscription _unusedItems;
};

}  // namespace Halvo
