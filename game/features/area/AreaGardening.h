#pragma once
#include <deque>

#include "game/features/area/AreaSubPresenter.h"
#include "game/protocol/commands/Gardening.h"
#include "game/protocol/commands/Items.h"

namespace Halvo {

/// Planting, watering, helping, harvesting and using items on plants. The own avatar walks to the plants before the
/// request is sent. Results are animated in rings around the central plant, for the player and for other users alike.
class AreaGardening final : public AreaSubPresenter {
 public:
  using Cells = std::vector<Coordinate>;

  using AreaSubPresenter::AreaSubPresenter;
  void Publish(MethodTable& methods);

  // ---- The player has confirmed the selection
  void DecidePlant();
  void DecideWater();
  void DecideHelp();
  void DecideHarvest();
  void DecideItem(std::shared_ptr<UserItemData> itemData);

  // ---- Plants and soils in the area
  /// Adds a plant. Ends when its picture is shown.
  Task<> PutPlant(std::shared_ptr<PlantModel> plant, Coordinate coord, bool doMotion);
  bool PutSoil(const SoilModel& soil, Coordinate coord, bool doMotion);
  /// Updates the picture as the plant grows, and deselects the plant when the current job no longer applies to it.
  void ObservePlant(const std::shared_ptr<PlantModel>& plant, Coordinate coord);
  void UpdatePlantGrowthTimer();
  void UpdatePlantGrewupNotification();
  static std::shared_ptr<PlantModel> CreatePlant(const AreaResponse::PlantData& data);

  /// Sends the work to which the own avatar is still walking, before the player leaves or the garden is edited.
  void SendConfirmedWork();
  /// In edit mode plants may be dragged around. Changes by other users are therefore deferred, and changes whose
  /// animation is still running are applied at once.
  void DeferChanges();
  bool AreChangesDeferred() const { return _areChangesDeferred; }
  void ApplyDeferredChanges();

  /// Makes all plants equal to those of the server, for example after replies were lost.
  void SyncPlants(const AreaEnterAreaData& area);

  // ---- Job queues. Each action has a queue of its own, and the queues run in parallel.
  std::shared_ptr<VeskJobQueue> GetAreaJob();
  void RemoveAreaJob(const VeskJobQueue& areaJobs);
  void RemoveAllAreaJob();

  /// Returns the cell closest to the centre of `cells`; of several, the first.
  static Coordinate GetCenterItem(const Cells& cells);
  static std::vector<Cells> DistanceFromCenterItemGroupProvider(const Cells& cells);

 private:
  struct Job {
    SelectMode Mode;
    bool OnlyPlants = false;  // whether only cells with a plant count for the centre
    bool Turns = false;
    std::function<void(std::vector<GridData>)> Send;
  };
  void StartJob(Job job);
  /// Lets the own avatar walk beside `target` and turn to it. Then calls `arrive`, or `onError` if there is no path.
  void TakeActionForSpecifiedCoord(Vec3 target, Callback<void()> arrive, Callback<void()> onError);
  void OnWalkFailed();

  template <class T, class F> void Request(T command, F handle);
  void ForwardReply(const std::shared_ptr<ResponseData>&) {}  // other replies are not forwarded
  void ForwardReply(const std::shared_ptr<GridsWaterData>& reply);
  void ForwardReply(const std::shared_ptr<GridsHarvestData>& reply);
  void ForwardReply(const std::shared_ptr<GridsHelpData>& reply);
  void OnRequestFailed(const VeskClientException& error);
  void ResetMultiSelectorFromError();

  struct PlantAction {
    std::string UserCode;  // code without prefix, as sent by the server
    Cells TargetCells;
    std::string ActionCode;  // action code of the avatar, which also decides the effect on the plants
    std::string Item;
    std::optional<std::pair<std::string, int>>
        Picture;  // picture to load before the animation: plant code and growth level
    std::function<bool(Coordinate)> IsUnused;
    std::function<void(Coordinate)> Apply;
    Callback<void()> OnOwnEnd;
  };
  void Play(PlantAction action);
  /// Applies all pending changes of a cell up to this one, in the order in which the server sent them.
  void ApplyChanges(Coordinate cell, uint64_t lastNumber);
  void Change(std::function<void()> change);
  template <class List> Cells CellsWithSoil(const List& plants) const;
  void ApplyCoordsEffect(const PlantAction& action);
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
  std::weak_ptr<IVeskJob> _arrival;  // sends the confirmed work when the own avatar has reached the plants
  struct PendingChange {
    uint64_t Number;
    std::function<void()> Apply;
  };
  // Changes whose animation is still running. An older change's animation may end after that of a newer one.
  std::unordered_map<Coordinate, std::deque<PendingChange>> _pendingChanges;
  uint64_t _lastChangeNumber = 0;
  std::vector<std::function<void()>> _deferredChanges;
  bool _areChangesDeferred = false;
  ScopedSubscription _unusedItems;
};

}  // namespace Halvo
