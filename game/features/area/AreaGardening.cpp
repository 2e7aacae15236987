#include "game/features/area/AreaGardening.h"

#include "game/content/ContentLoader.h"
#include "game/core/services/VeskClock.h"
#include "game/features/area/AreaPresenter.h"
#include "game/platform/LocalNotificationManager.h"

namespace Halvo {
namespace {

constexpr double BETWEEN_RINGS_MS = 60;
constexpr double MAX_WAIT = 1;  // seconds for a picture, without which sowing or using an item goes on

/// Changes one cell. If its queue is cancelled, for example because the player leaves, the change is applied
/// immediately, since the server has already done so.
class CellJob final : public VeskJob {
 public:
  explicit CellJob(std::function<void()> change) : _change(std::move(change)) {}
  void Execute() override {
    Change();
    Complete();
  }
  void Cancel() override { Change(); }

 private:
  void Change() {
    if (const auto change = std::exchange(_change, nullptr)) change();
  }
  std::function<void()> _change;
};

Vec3 GetPlantCeiling(Coordinate coord) { return coord.ToVector3() + Vec3(0, 0, AreaConstant::PlantHeight); }

/// Returns the element for this cell.
template <class T> const T& At(const DataList<T>& plants, Coordinate coord) {
  return **std::ranges::find_if(plants, [&](auto& one) { return Coordinate(one->X, one->Y, one->Z) == coord; });
}

}  // namespace

// ---- Job queues

std::shared_ptr<VeskJobQueue> AreaGardening::GetAreaJob() {
  return _areaJobsList.emplace_back(std::make_shared<VeskJobQueue>());
}

void AreaGardening::RemoveAreaJob(const VeskJobQueue& areaJobs) {
  std::erase_if(_areaJobsList, [&](auto& jobs) { return jobs.get() == &areaJobs; });
}

void AreaGardening::RemoveAllAreaJob() {
  const auto cancelled = std::exchange(_areaJobsList, {});
  for (auto& jobs : cancelled) jobs->CancelAll();
  const bool isHome = View().AreaId == "land-" + _area.UserAvatarId();
  if (isHome && !cancelled.empty()) Model().UpdatePlantGrewupNotification();  // as at the end of an action
}

// ---- Walking to the plants

Coordinate AreaGardening::GetCenterItem(const Cells& cells) {
  if (cells.empty()) return {};
  const Coordinate middle = AreaUtility::GetCenterOfBounding(std::span(cells));
  return *std::ranges::min_element(cells, {},
                                   [&](Coordinate cell) { return AreaUtility::ManhattanDistance(cell, middle); });
}

void AreaGardening::StartJob(Job job) {
  const bool isItem = job.Mode == SelectMode::Item;
  if (!isItem) _area.SelectForceMode.Set(job.Mode);
  _area.SelectMode.Set(SelectMode::Normal);
  const bool isWalking = Self() && Self()->Moving().IsMoving();
  if ((job.Mode == SelectMode::Water || job.Mode == SelectMode::Help) && !isWalking) _area.Own.PlayIdle();

  std::vector<GridData> grids;
  Cells candidates;
  for (const Vec3 cell : View().MultiSelect.Cells.GetSelected()) {
    const Coordinate coord = Coordinate::From(cell);
    grids.emplace_back(coord.X, coord.Y, coord.Z);
    if (!job.OnlyPlants || View().Garden().GetObjectByCoord<PlantBehaviour>(cell)) candidates.push_back(coord);
  }
  const Coordinate center = GetCenterItem(candidates);
  const auto arrive = [this, job = std::move(job), grids = std::move(grids), center, isItem] {
    if (const auto self = Self()) {
      if (job.Turns) self->ChangeDirection(AreaUtility::DirectionToward(Coordinate::From(self->Coord()), center));
      _area.Visitors.RequestAreaUserMoveEnd(self->Coord(), self->Direction());
    }
    job.Send(grids);
    if (!isItem) _area.SelectForceMode.Set(SelectMode::Normal);
  };
  TakeActionForSpecifiedCoord(GetPlantCeiling(center), arrive, [this] {
    ShowErrorToast("畑にたどりつけませんでした");
    OnWalkFailed();
  });
}

void AreaGardening::OnWalkFailed() {
  _area.SelectForceMode.Set(SelectMode::Normal);
  _area.Own.PlayIdle();
  _area.Selection.ResetFromError();
}

void AreaGardening::TakeActionForSpecifiedCoord(Vec3 target, Callback<void()> arrive, Callback<void()> onError) {
  auto& log = Logger::GetLogger(LoggerType::AreaAreaPresenter);
  const auto self = Self();
  const Vec3 from = Director().GetSelfAvatarCoords();
  const auto places = View().Scripts.FindCellsToTakeAction(target);
  const bool isThere = std::ranges::find(places, from) != places.end();
  // Prefers cells without other users, and among these cells without plants or future plants. In the middle of a field
  // there are none, and the avatar stands beside the field: behind it, if that is as close.
  const auto isTaken = [&](Vec3 cell) { return Sync().IsTaken(cell, ToUserKey(_area.UserAvatarId())); };
  auto free = places;
  std::erase_if(free, isTaken);
  auto plots = View().MultiSelect.Cells.GetSelected();
  std::ranges::sort(
      plots, {}, [&](Vec3 plot) { return std::tuple(AreaUtility::ManhattanDistance(plot, target), plot.y, plot.x); });
  std::vector<Vec3> bare;
  for (size_t i = 0; bare.empty() && i < plots.size(); ++i) {
    bare = View().Scripts.FindCellsToTakeAction(GetPlantCeiling(Coordinate::From(plots[i])));
    std::erase_if(bare, [&](Vec3 cell) {
      const auto isBelow = [&](Vec3 one) { return one.x == cell.x && one.y == cell.y; };
      const auto place = [](auto& plant) { return plant.first.ToVector3(); };
      return isTaken(cell) || std::ranges::any_of(Model().Plants(), isBelow, place) ||
             std::ranges::any_of(plots, isBelow);
    });
  }
  const bool isWellPlaced = self && !self->Moving().IsMoving() && std::ranges::find(bare, from) != bare.end();
  if (isWellPlaced) {
    self->ChangeDirection(AreaUtility::DirectionToward(from, target));
    return arrive();
  }
  auto path = self ? View().Garden().FindReachablePath(from, bare) : std::nullopt;
  if (!path && self) path = View().Garden().FindReachablePath(from, free);
  if (!path && self && !isThere) path = View().Scripts.FindPathToTakeAction(from, target);
  if (!path) {
    if (self && isThere) {
      self->ChangeDirection(AreaUtility::DirectionToward(from, target));
      return arrive();
    }
    log.Debug("No path found to take Action for: ", Coordinate::From(target).ToString());
    return onError();
  }
  const Vec3 destination = path->front();
  log.Debug("Path found.  Destination: ", Coordinate::From(destination).ToString());
  const auto jobs = GetAreaJob();
  const std::string& id = _area.UserAvatarId();
  jobs->Register(AreaAvatarMoveJob(Director(), id, *path, 0, true));
  const Direction facing = AreaUtility::DirectionToward(destination, target);
  jobs->Register(AreaAvatarChangeDirectionJob(Director(), id, facing, 0));
  const auto arrival = std::make_shared<EmptyJob>(
      [this, arrive, queue = jobs.get()](EmptyJob&) {
        arrive();
        RemoveAreaJob(*queue);
      },
      true);
  jobs->Register(arrival);
  _arrival = arrival;
  jobs->Execute();
}

void AreaGardening::SendConfirmedWork() {
  const auto arrival = _arrival.lock();
  if (!arrival) return;
  _area.Own.StopAndPlayIdle();
  arrival->Execute();
}

void AreaGardening::DecidePlant() {
  const auto seed = _area.Selection.TakeSeed();
  if (!seed) return OnWalkFailed();
  StartJob({.Mode = SelectMode::Plant, .Send = [this, code = seed->Code](std::vector<GridData> grids) {
              Request(SoilPlantCommand{.Code = code, .Grids = std::move(grids)}, &AreaGardening::OnSoilPlant);
            }});
  AreaSelection::AddPlantHistory(seed->Code);
}

void AreaGardening::DecideWater() {
  StartJob({.Mode = SelectMode::Water, .OnlyPlants = true, .Send = [this](std::vector<GridData> grids) {
              Request(GridsWaterCommand{.Grids = std::move(grids)}, &AreaGardening::OnGridsWater);
            }});
}

void AreaGardening::DecideHelp() {
  StartJob({.Mode = SelectMode::Help, .OnlyPlants = true, .Turns = true, .Send = [this](std::vector<GridData> grids) {
              Request(GridsHelpCommand{.Grids = std::move(grids)}, &AreaGardening::OnGridsHelp);
            }});
}

void AreaGardening::DecideHarvest() {
  StartJob(
      {.Mode = SelectMode::Harvest, .OnlyPlants = true, .Turns = true, .Send = [this](std::vector<GridData> grids) {
         Request(GridsHarvestCommand{.Grids = std::move(grids)}, &AreaGardening::OnGridsHarvest);
       }});
}

void AreaGardening::DecideItem(std::shared_ptr<UserItemData> itemData) {
  StartJob(
      {.Mode = SelectMode::Item, .Turns = true, .Send = [this, itemData](std::vector<GridData> grids) {
         if (!itemData || itemData->Quantity < int(grids.size())) {
           ShowErrorToast("アイテムが足りません");
           return OnWalkFailed();
         }
         const Coordinate self = Coordinate::From(Director().GetSelfAvatarCoords());
         Request(
             GridsItemUseCommand{
                 .Code = itemData->Code, .Grids = std::move(grids), .UserX = self.X, .UserY = self.Y, .UserZ = self.Z},
             &AreaGardening::OnGridsItemUse);
       }});
}

// ---- Requests

/// Sends the command and passes its reply to `handle`, unless the player has entered another area meanwhile. The view
/// ignores taps until the reply was applied.
template <class T, class F> void AreaGardening::Request(T command, F handle) {
  const auto done = [this, handle, place = View().AreaId](const std::shared_ptr<typename T::ReplyData>& reply) {
    reply->Code = Main().GetSelfAvatarData()->Code;
    if (place == View().AreaId) (this->*handle)(reply);
    else View().Gestures.WaitingMotionUnLockScreen(0);  // the player has entered another area
    ForwardReply(reply);
  };
  const auto fail = [this](const VeskClientException& error) { OnRequestFailed(error); };
  Send(std::move(command), {_area, done}, {_area, fail});
}

void AreaGardening::OnRequestFailed(const VeskClientException& error) {
  RequestError(error, Main()).Report();
  _area.Own.PlayIdle();
  _area.Selection.ResetFromError();
}

void AreaGardening::ResetMultiSelectorFromError() {
  _area.Selection.ResetFromError();
  if (Self()) Self()->Avatar().PlayAction("commu_shake", false);
}

// ---- Forwarding replies to other scenes

void AreaGardening::ForwardReply(const std::shared_ptr<GridsWaterData>& reply) {
  Pipe(ProjectScene::GlobalUI(), "OnGridsWater", reply);
}

void AreaGardening::ForwardReply(const std::shared_ptr<GridsHarvestData>& reply) {
  Pipe(ProjectScene::GlobalUI(), "OnGridsHarvest", reply);
  if (!reply->Abundance) return;
  const auto& gauge = *reply->Abundance;
  const auto data = std::make_shared<AbundanceData>();
  data->IsAvailable = true;
  data->IsEventApplied = gauge.IsEventApplied;
  data->Current = gauge.Current;
  data->Max = gauge.Max;
  data->Expire = gauge.Expire;
  data->IsActive = gauge.IsActive;
  data->IsEvent = gauge.IsEvent;
  Pipe(ProjectScene::Abundance(), "OnGridsHarvest", data);
}

void AreaGardening::ForwardReply(const std::shared_ptr<GridsHelpData>& reply) {
  Pipe(ProjectScene::GlobalUI(), "OnGridsHelp", reply);
  if (!reply->Left) return;
  const auto isHelped = [&](Coordinate cell) {
    return std::ranges::any_of(reply->Plants, [&](auto& one) { return Coordinate(one->X, one->Y, one->Z) == cell; });
  };
  const auto isThirsty = [&](auto& plant) {
    return plant.second->IsHelpable(reply->Code) && !isHelped(plant.first);  // the plants don't include the reply yet
  };
  const int thirsty = int(std::ranges::count_if(Model().Plants(), isThirsty));
  Pipe(ProjectScene::Friends(), "UpdateHelpFriend", OwnerUserCode(),
       std::min({reply->Left->Today, reply->Left->Area, thirsty}));
}

/// Returns the owner's code without prefix.
std::string AreaGardening::OwnerUserCode() const {
  return Model().OwnerData ? ToUserCode(Model().OwnerData->Code) : std::string();
}

// ---- Applying results of any user

bool AreaGardening::IsOwn(const std::string& userCode) const { return userCode == Main().GetSelfAvatarData()->Code; }

std::vector<AreaGardening::Cells> AreaGardening::DistanceFromCenterItemGroupProvider(const Cells& cells) {
  const Coordinate center = GetCenterItem(cells);
  std::map<int, Cells> rings;
  for (const Coordinate cell : cells) rings[AreaUtility::ManhattanDistance(cell, center)].push_back(cell);
  std::vector<Cells> groups;
  for (auto& [distance, ring] : rings) groups.push_back(std::move(ring));
  return groups;
}

/// Returns the cells of these plants, ignoring cells without soil.
template <class List> AreaGardening::Cells AreaGardening::CellsWithSoil(const List& plants) const {
  Cells plots;
  for (auto& plant : plants) {
    const Coordinate cell(plant->X, plant->Y, plant->Z);
    if (Model().Soils().Has(cell)) plots.push_back(cell);
  }
  return plots;
}

void AreaGardening::Change(std::function<void()> change) {
  if (_areChangesDeferred) _deferredChanges.push_back(std::move(change));
  else change();
}

void AreaGardening::ApplyChanges(Coordinate cell, uint64_t lastNumber) {
  auto& changes = _pendingChanges[cell];
  while (!changes.empty() && changes.front().Number <= lastNumber) {
    const auto change = std::move(changes.front().Apply);
    changes.pop_front();
    Change(change);
  }
  if (changes.empty()) _pendingChanges.erase(cell);
}

void AreaGardening::DeferChanges() {
  for (auto& [cell, changes] : std::exchange(_pendingChanges, {})) {
    for (auto& change : changes) Change(change.Apply);
  }
  _areChangesDeferred = true;
}

void AreaGardening::ApplyDeferredChanges() {
  _areChangesDeferred = false;
  const auto changes = std::exchange(_deferredChanges, {});
  for (auto& change : changes) change();
  if (!changes.empty()) Model().UpdatePlantGrewupNotification();
}

void AreaGardening::Play(PlantAction action) {
  const std::string key = ToUserKey(action.UserCode);
  const bool isOwn = IsOwn(action.UserCode);
  if (isOwn && _areChangesDeferred) {  // edit mode was opened before this answer came
    for (const Coordinate cell : action.TargetCells) {
      const uint64_t id = (*Model().Soils().Find(cell))->Id;
      const bool isInHand = View().SelectionGarden().GetObjectById(id);
      if (isInHand && action.ActionCode == "sow") View().Manipulator.FinishManipulation();  // it would look bare
      const bool isThere = View().Garden().GetObjectById(id);
      isThere ? action.Apply(cell) : Change([apply = action.Apply, cell] { apply(cell); });
    }
    return action.OnOwnEnd();
  }
  const SyncAreaAvatarData* const record = Sync().GetSyncData(key);
  const WeakRef<AreaAvatarView> avatar = record ? record->AvatarView : WeakRef<AreaAvatarView>();
  // Keeps a selection that the player has started in the meantime.
  if (isOwn && !IsGardenJob(_area.SelectMode.Get())) View().MultiSelect.ResetMultiSelector();
  else if (!isOwn && avatar) Sync().UpdateSyncWarp(key);

  const auto jobs = GetAreaJob();
  if (action.Picture && !action.TargetCells.empty()) {
    jobs->Register(std::make_shared<TaskJob>([this, picture = *action.Picture]() -> Task<> {
      const GrowthContentSpecifier wanted{picture.first, picture.second};
      co_await Try(WithTimeout(MAX_WAIT, _area.ContentLoader()->LoadPlantContent(wanted)));
    }));
  }
  if (avatar && !action.TargetCells.empty()) {
    std::function<Task<TextureRef>()> loadItem;
    if (!action.Item.empty())
      loadItem = [this, item = action.Item] {
        return WithTimeout(MAX_WAIT, _area.ContentLoader()->LoadItemContent(item));
      };
    jobs->Register(AreaAvatarActionJob(Director(), avatar->Code(), action.ActionCode, 0, loadItem, isOwn));
    ApplyCoordsEffect(action);
  }
  const uint64_t number = ++_lastChangeNumber;
  for (const Cells& ring : DistanceFromCenterItemGroupProvider(action.TargetCells)) {
    VeskBatch batch;
    for (const Coordinate cell : ring) {
      _pendingChanges[cell].push_back({number, [apply = action.Apply, cell] { apply(cell); }});
      batch.push_back(std::make_shared<CellJob>([this, cell, number] { ApplyChanges(cell, number); }));
    }
    jobs->Register(std::move(batch));
    jobs->Register(std::make_shared<WaitJob>(BETWEEN_RINGS_MS));
  }
  const auto end = [this, isOwn, avatar, onOwnEnd = action.OnOwnEnd, queue = jobs.get()](EmptyJob&) {
    if (avatar) Director().PlayIdle(*avatar);
    if (isOwn) {
      View().Gestures.WaitingMotionUnLockScreen(0);
      onOwnEnd();
      _area.Visitors.LeaveSharedCell();
    }
    RemoveAreaJob(*queue);
  };
  jobs->Register(std::make_shared<EmptyJob>(end, true));
  jobs->Execute();
}

void AreaGardening::ApplyCoordsEffect(const PlantAction& action) {
  for (const Coordinate cell : action.TargetCells) {
    auto* const plant = View().Garden().GetObjectByCoord<PlantBehaviour>(cell.ToVector3());
    auto* const soil = View().Garden().GetObjectByCoord<SoilBehaviour>(cell.ToVector3());
    if (action.ActionCode == "instant_shizukusan") {
      if (plant && !(action.IsUnused && action.IsUnused(cell))) plant->ApplyItemShizukusanEffect();
    } else if (action.ActionCode == "instant_luck") {
      if (plant) plant->ApplyItemLuckEffect();
    } else if (soil) {
      if (action.ActionCode == "sow") soil->ApplyPlantEffect();
      else if (action.ActionCode == "water" || action.ActionCode == "instant_booster") soil->ApplyWaterEffect();
      else if (action.ActionCode == "harvest") soil->ApplyHarvestEffect();
    }
  }
}

static void Fill(PlantModel& plant, const AreaResponse::PlantData& data, bool shows) {
  plant.Code = data.Code;
  plant.Name = data.Name;
  plant.Help = data.Help;
  plant.SetTime(data.Time);
  if (data.Water) {
    plant.UpdateWaterInfo(*data.Water, data.LastWaterTime, shows && plant.WaterLevel() != *data.Water);
    if (!data.Help.empty()) plant.UpdateHelp(*data.Water, data.Help, false);
  }
  if (data.Precious) plant.UpdatePrecious(*data.Precious, shows && plant.PreciousLevel() != *data.Precious);
  plant.UpdateLuck(data.Luck, shows && plant.IsLuck() != data.Luck);
}

std::shared_ptr<PlantModel> AreaGardening::CreatePlant(const AreaResponse::PlantData& data) {
  auto plant = std::make_shared<PlantModel>(UniqueId::Next());
  Fill(*plant, data, false);
  return plant;
}

void AreaGardening::SyncPlants(const AreaEnterAreaData& area) {
  _pendingChanges.clear();  // `area` contains the pending changes
  const AreaResponse there(area);
  const bool shows = _area.Loading.CanUpdatePlantObject();
  Cells changed;
  for (auto& [cell, plant] : Model().Plants()) {
    const auto* const soil = there.Soils.Find(cell);
    const auto& time = plant->Time();
    const bool isSame =
        soil && soil->Plant && soil->Plant->Code == plant->Code && time && soil->Plant->Time.Start() == time->Start();
    if (isSame) Fill(*plant, *soil->Plant, shows);
    else changed.push_back(cell);
  }
  for (const Coordinate cell : changed) {
    Model().RemovePlant(cell);
    _area.Selection.HideStatusOf(cell);
  }
  for (auto& [cell, soil] : there.Soils) {
    if (!soil.Plant || Model().PlantAt(cell) || !Model().Soils().Has(cell)) continue;
    Model().PutPlant(cell, CreatePlant(*soil.Plant), shows, shows);
    changed.push_back(cell);
  }
  if (!IsGardenJob(_area.SelectMode.Get())) return;
  for (const Coordinate cell : changed) View().MultiSelect.RemoveSelectTarget(cell.ToVector3());
}

void AreaGardening::OnSoilPlant(const std::shared_ptr<SoilPlantData>& data) {
  std::erase_if(data->Plants, [](auto& one) { return !one->Plant || !one->Plant->Time; });
  PlantAction action{.UserCode = data->Code, .TargetCells = CellsWithSoil(data->Plants), .ActionCode = "sow"};
  if (!data->Plants.empty()) action.Picture = {data->Plants.front()->Plant->Code, 1};
  action.Apply = [this, data](Coordinate cell) {
    const bool shows = _area.Loading.CanUpdatePlantObject();
    const auto plant = CreatePlant(AreaResponse::ReadPlant(*At(data->Plants, cell).Plant));
    Model().PutPlant(cell, plant, shows, shows);
  };
  action.OnOwnEnd = [this] { Model().UpdatePlantGrewupNotification(); };
  Play(std::move(action));
}

void AreaGardening::OnGridsWater(const std::shared_ptr<GridsWaterData>& data) {
  PlantAction action{.UserCode = data->Code, .TargetCells = CellsWithSoil(data->Plants), .ActionCode = "water"};
  action.Apply = [this, data](Coordinate cell) {
    PlantModel* const plant = Model().PlantAt(cell);
    const GridsWaterPlantData& watered = At(data->Plants, cell);
    if (!plant || !watered.Time || !watered.Time->Water) return;
    if (watered.Time->Grow > 0) plant->SetTime(GrowthTimestamps(*watered.Time));  // watering shortens the growing time
    plant->UpdateWaterInfo(watered.Water, watered.Time->Water, _area.Loading.CanUpdatePlantObject());
  };
  action.OnOwnEnd = [this] { Model().UpdatePlantGrewupNotification(); };
  Play(std::move(action));
}

void AreaGardening::OnGridsHelp(const std::shared_ptr<GridsHelpData>& data) {
  PlantAction action{.UserCode = data->Code, .TargetCells = CellsWithSoil(data->Plants), .ActionCode = "water"};
  action.Apply = [this, data](Coordinate cell) {
    const GridsHelpPlantData& helped = At(data->Plants, cell);
    if (PlantModel* const plant = Model().PlantAt(cell)) {
      plant->UpdateHelp(helped.Water, helped.Help, _area.Loading.CanUpdatePlantObject());
    }
  };
  action.OnOwnEnd = [this] {
    const auto& owner = Model().OwnerData;
    const auto thanks = owner && owner->Reaction ? owner->Reaction->Thanks : nullptr;
    if (thanks && !thanks->Message.empty()) {
      Pipe(ProjectScene::GlobalUI(), "ShowGardenMemoView", thanks->Message, 0.f);
    }
  };
  Play(std::move(action));
}

void AreaGardening::OnGridsHarvest(const std::shared_ptr<GridsHarvestData>& data) {
  const bool isOwn = IsOwn(data->Code);
  PlantAction action{.UserCode = data->Code, .TargetCells = CellsWithSoil(data->Plants), .ActionCode = "harvest"};
  action.Apply = [this, isOwn](Coordinate cell) {
    PlantModel* const plant = Model().PlantAt(cell);
    if (plant && _area.Loading.CanUpdatePlantObject()) plant->ApplyMotionHarvest();
    Model().RemovePlant(cell);
    _area.Selection.MarkIfSelectable(cell);
    if (!isOwn) _area.Selection.CheckWaterableAndDeselect(cell.ToVector3());
    _area.Selection.HideStatusOf(cell);
  };
  action.OnOwnEnd = [this] { Model().UpdatePlantGrewupNotification(); };
  Play(std::move(action));
}

void AreaGardening::OnGridsItemUse(const std::shared_ptr<GridsItemUseData>& data) {
  PlantAction action{.UserCode = data->Code,
                     .TargetCells = CellsWithSoil(data->Plants),
                     .ActionCode = data->Motion,
                     .Item = data->Item};
  action.IsUnused = [data](Coordinate cell) { return At(data->Plants, cell).IsUnused; };
  action.Apply = [this, data](Coordinate cell) { ApplySoilItem(At(data->Plants, cell)); };
  action.OnOwnEnd = [this] { Model().UpdatePlantGrewupNotification(); };
  if (IsOwn(data->Code)) ShowUnusedItems(*data);
  Play(std::move(action));
}

void AreaGardening::ApplySoilItem(const SoilItemPlantData& data) {
  PlantModel* const plant = Model().PlantAt({data.X, data.Y, data.Z});
  if (!plant || !data.Time) return;
  const bool shows = _area.Loading.CanUpdatePlantObject();
  plant->SetTime(GrowthTimestamps(*data.Time));
  if (data.Time->Water) plant->UpdateWaterInfo(data.Water.value_or(plant->WaterLevel()), data.Time->Water, shows);
  else if (data.Water) plant->UpdateWaterInfo(*data.Water, {}, shows && !data.IsUnused);
  if (data.Precious) plant->UpdatePrecious(*data.Precious, shows);
  plant->UpdateLuck(data.IsLuck(), shows);
}

void AreaGardening::ShowUnusedItems(const GridsItemUseData& data) {
  const int unused = int(data.Plants.size()) - data.UsedAmount;
  if (unused <= 0) return;
  _unusedItems = After(_area, 3, [this, unused] {
    Pipe(ProjectScene::CommonUI(), "ShowToast",
         "満水の植物があったため、" + std::to_string(unused) + "個のアイテムは消費されませんでした");
  });
}

// ---- Plants and soils

bool AreaGardening::PutSoil(const SoilModel& soil, Coordinate coord, bool doMotion) {
  return View().Placement.PutSoil(soil.Id, coord.ToVector3(), soil.Code, doMotion);
}

Task<> AreaGardening::PutPlant(std::shared_ptr<PlantModel> plant, Coordinate coord, bool doMotion) {
  if (Model().PlantAt(coord) != plant.get()) co_return;  // the plant was harvested meanwhile
  const auto* const soil = Model().Soils().Find(coord);
  const auto* const plot = soil ? View().Garden().GetObjectById((*soil)->Id) : nullptr;  // may be moved in edit mode
  const Vec3 place = plot ? plot->LogicalCoord : coord.ToVector3();
  auto loading = View().Placement.PutPlant(plant->Id, place, plant->Code, plant->GrowthDisplayLevel.Get(), doMotion);
  co_await Try(std::move(loading));  // the plant may be harvested while its picture is loading
}

void AreaGardening::ObservePlant(const std::shared_ptr<PlantModel>& plant, Coordinate coord) {
  const Vec3 cell = coord.ToVector3();
  const uint64_t id = plant->Id;
  _area.Selection.MarkIfSelectable(coord);
  // The plant may have reached another level meanwhile.
  View().Placement.ChangePlantLevel(id, plant->GrowthDisplayLevel.Get(), false);
  plant->GrowthDisplayLevel.SubscribeToChanges(_area, [this, cell, id](int level) {
    _area.Selection.CheckWaterableAndDeselectGrowthPlant(cell, level);
    View().Placement.ChangePlantLevel(id, level, _area.IsEndAreaEnterProcess());
  });
  plant->OnWaterLevelUpdated.Subscribe(_area, [this, cell, id] {
    _area.Selection.CheckWaterableAndDeselect(cell);
    View().Placement.ApplyPlantWaterEffect(id);
  });
  plant->OnLuckUpdated.Subscribe(_area, [this, id](bool) { View().Placement.ApplyPlantBoundEffect(id); });
}

void AreaGardening::UpdatePlantGrowthTimer() {
  for (auto& [coord, plant] : Model().Plants()) {
    if (const auto time = plant->Time()) plant->SetTime(*time);
  }
}

void AreaGardening::UpdatePlantGrewupNotification() {
  LocalNotificationManager::CancelPlantsGrewup();
  const auto at = Model().PlantGrewupNotificationTime;
  if (at && *at > VeskClock::UtcNow()) LocalNotificationManager::SetPlantsGrewup(*at);
}

void AreaGardening::Publish(MethodTable& methods) {
  methods.Add("DecidePlant", *this, &AreaGardening::DecidePlant);
  methods.Add("DecideWater", *this, &AreaGardening::DecideWater);
  methods.Add("DecideHelp", *this, &AreaGardening::DecideHelp);
  methods.Add("DecideHarvest", *this, &AreaGardening::DecideHarvest);
  methods.Add("DecideItem", *this, &AreaGardening::DecideItem);
  methods.Add("OnBroadcastSoilPlant", *this, &AreaGardening::OnSoilPlant);
  methods.Add("OnBroadcastGridsWater", *this, &AreaGardening::OnGridsWater);
  methods.Add("OnBroadcastGridsHelp", *this, &AreaGardening::OnGridsHelp);
  methods.Add("OnBroadcastGridsHarvest", *this, &AreaGardening::OnGridsHarvest);
  methods.Add("OnBroadcastGridsItemUse", *this, &AreaGardening::OnGridsItemUse);
  methods.Add("OnErrorPointNoStamina", [this](VeskClientException) {
    _area.SelectMode.Set(SelectMode::Normal);
    View().MultiSelect.ResetMultiSelector();
  });
  methods.Add("ResetMultiSelectorFromError", *this, &AreaGardening::ResetMultiSelectorFromError);
  methods.Add("ForgetConfirmedWork", [this] { _arrival.reset(); });
  methods.Add("UpdatePlantGrowthTimer", *this, &AreaGardening::UpdatePlantGrowthTimer);
  methods.Add("UpdatePlantGrewupNotification", *this, &AreaGardening::UpdatePlantGrewupNotification);
}

}  // namespace Halvo
