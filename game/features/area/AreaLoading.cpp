#include "game/features/area/AreaLoading.h"

#include "game/area/model/FrameBudget.h"
#include "game/avatar/animals/AnimalAvatarCreator.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaPresenter.h"
#include "game/framework/WayOut.h"
#include "game/ui/drops/DropItemManager.h"

namespace Halvo {

static std::string CodeOf(const std::shared_ptr<SceneryData>& scenery) {
  return scenery ? scenery->Code : std::string();
}

struct AreaLoading::BuildState : LoadRequest {
  BuildState(LoadRequest request, bool isOwn) : LoadRequest(std::move(request)), Response(*Area), IsOwn(isOwn) {}

  AreaResponse Response;
  std::shared_ptr<AvatarData> Self;
  std::vector<std::pair<std::shared_ptr<FurnitureModel>, Coordinate>> Furnitures;
  bool IsOwn = false;
  TaskHandle AnimalLoad;

  /// Starts a task that loads beside the others. It is cancelled if the area is given up or the calling task ends.
  TaskHandle Begin(Task<> task) { return TaskHandle(Flow::Begin(_loads, std::move(task), Flow::Current())); }

 private:
  Owner _loads;  // must be the last member: the tasks use the others
};

void AreaLoading::UpdateArea(LoadRequest request) {
  _run.Cancel();
  _lateFurniture.Cancel();
  _missingFurniture.Reset();
  _area.Films.StopFilm();
  _area.Gardening.RemoveAllAreaJob();  // pending changes belong to the old garden
  _area.Gardening.ApplyDeferredChanges();
  _run = Start(_area, Run(std::move(request)));
}

/// Closes the loading screen even if building the area fails.
Task<> AreaLoading::Run(LoadRequest request) {
  const bool isOwn = Main().IsSelfArea();
  const auto built = co_await Try(Build(std::move(request)));
  if (!built.Error) co_return;
  const bool isLeft = PlayerLeft::Is(built.Error);
  if (!isLeft) AppLogger::Instance().Exception(built.Error);
  _area.Entry.HideDownloadState();
  Pipe(ProjectScene::Main(), "EndCreateAvatar");
  HideLoading();
  if (!isLeft) ShowErrorToast("サーバーエラー");
  View().AreaId.clear();
  _area.EndAreaEnterProcess();
  if (isOwn) PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowReloadView", false);
  else GoHome();
}

/// Clears the shortcut of a quest, which would lead the player back here immediately.
void AreaLoading::GoHome() {
  Main().ClearSuperShortcut();
  Main().RequestSelfAreaEnter();
}

Task<> AreaLoading::Build(LoadRequest request) {
  if (!request.Area) throw std::invalid_argument("the reply has no area");
  BuildState state(std::move(request), Main().IsSelfArea());
  co_await LetLeave(Prepare(state));
  SetCurrentArea(state);
  const bool isComplete = co_await Download(state);
  if (!isComplete) co_return LeaveArea(state);
  PutGround(state);
  state.AnimalLoad = state.Begin(_area.Residents.AddAnimal(state.Animal));
  co_await LetLeave(PutThings(state));
  PlaceOthers(state);
  co_await _area.News.Show(state);
  co_await LetLeave(PutAnimal(state));
  co_await _area.News.OpenArea(state, state.IsOwn);
  _area.Arrival.Arrive(state, state.IsOwn);
}

/// Lets the player leave while files are loading. Nobody can leave the own garden, nor the place where new players
/// watch the opening film.
Task<> AreaLoading::LetLeave(Task<> loading) const {
  if (Main().IsSelfArea() || Main().IsNew()) return loading;
  return WithWayOut(Main(), std::move(loading));
}

Task<> AreaLoading::PutThings(BuildState& state) {
  const int failed = FailedDownloadCount();
  // Everything loads at the same time, and the loading screen names what is still missing.
  const TaskHandle avatar = state.Begin(PutOwnAvatar(state)), plots = state.Begin(PutPlots(state)),
                   furniture = state.Begin(PutFurniture(state));
  co_await Until([this] { return _area.Scenery.IsFoundationReady(); });
  Report("家具情報準備中", StartUpProgress::PrepareFurnitureData);
  Report("自分のトブ準備中", StartUpProgress::PutSelfAvatar);
  co_await avatar;
  Report("畑の準備中", StartUpProgress::PutSoil);
  co_await plots;
  Report("家具の準備中", StartUpProgress::PutFurniture);
  co_await furniture;
  Log::Debug("World Connected");
  View().ConnectWorld();
  _area.Entry.ApplyAreaEffect();
  Report("エリア準備完了", StartUpProgress::CompleteAreaCreation);
  co_await NextFrame();
  // Single missing pieces are acceptable. Many failed downloads mean that the network is down.
  constexpr int MAX_FAILED_DOWNLOADS = 5;
  if (FailedDownloadCount() - failed >= MAX_FAILED_DOWNLOADS)
    throw std::runtime_error("the network was lost while the area came");
  co_await PutTownspeople(state);
}

// ---- Preparation

Task<> AreaLoading::Prepare(const BuildState& state) {
  Report("準備開始", StartUpProgress::StartPrepare);
  _canUpdatePlantObject = false;
  ReadPortals(state.Response);
  ReadPlots(state.Response);
  if (state.IsEnter && state.IsOwn) co_await WaitForFrontSetting();
  auto& drops = DropItemManager::Instance();
  drops.Initialize();
  if (!drops.IsLoaded()) co_await drops.Load();
  _area.News.Request(state);
  _area.Visitors.StopPutting();  // the clothes of a visitor of the old garden may take minutes
  Clear(state);

  Report("メモリ解放中", StartUpProgress::PurgeMemCache);
  co_await _area.ContentLoader()->MemCachePurge();
  Report("リソース確認中", StartUpProgress::CheckResource);
  const auto checked = co_await Try(_area.ContentLoader()->ResourceCheck());
  if (checked.Error) AppLogger::Instance().Exception(checked.Error);  // continues with the existing files
}

void AreaLoading::ReadPortals(const AreaResponse& area) {
  View().Portal = area.Portal;
  View().OtherPortal.reset();
  for (auto& [coord, furniture] : area.Furnitures) {
    if (!furniture.Code.starts_with(OTHER_PORTAL)) continue;
    View().OtherPortal = Portal{coord.X, coord.Y, coord.Z, furniture.Direction};
    break;
  }
}

void AreaLoading::ReadPlots(const AreaResponse& area) {
  Model().ResetSoilsAndPlants();
  for (auto& [coord, soil] : area.Soils) {
    Model().PutSoil(coord, std::make_shared<SoilModel>(UniqueId::Next(), soil.Code), false, false);
    if (soil.Plant) Model().PutPlant(coord, AreaGardening::CreatePlant(*soil.Plant), false, false);
  }
}

Task<> AreaLoading::WaitForFrontSetting() {
  _isLoadedFrontSetting = false;
  Main().RequestFrontSetting({"android_review", "communication"});
  Report("機能情報取得中", StartUpProgress::GetFrontSetting);
  auto waiting = WaitWithTimeout([this] { return _isLoadedFrontSetting; });
  co_await std::move(waiting);
}

void AreaLoading::Clear(const BuildState& state) {
  Model().ResetFurnitures();
  _area.SelectMode.Set(SelectMode::Normal);
  _area.SelectForceMode.Set(SelectMode::Normal);
  if (state.IsEnter) _area.Own.CancelDressing();
  View().ResetArea(state.IsEnter);
  _area.Scenery.CancelLoads();
  View().ReplaceFurnitureReset();
  if (state.IsEnter || state.IsReplaceAreaDesign) View().CameraWork.InitCameraPosition();
}

void AreaLoading::SetCurrentArea(BuildState& state) {
  if (state.Area->AreaId.empty()) state.Area->AreaId = View().AreaId;
  View().AreaId = state.Area->AreaId;
  View().OwnerUserCode = Model().OwnerCode;
  state.Self = Main().GetSelfAvatarData();
}

// ---- Downloads

Task<bool> AreaLoading::Download(const BuildState& state) {
  Report("エリアデータ確認中", StartUpProgress::CheckAreaData);
  co_return co_await _area.Entry.MayDownload(_area.Entry.MissingBytes(*state.Area, state.Response));
}

void AreaLoading::LeaveArea(const BuildState& state) {
  View().AreaId.clear();  // no area is shown any more
  if (state.IsOwn) {
    Pipe(ProjectScene::CommonUI(), "SetLoadingText", "");
    Pipe(ProjectScene::Main(), "Restart", false);
  } else {
    Pipe(ProjectScene::CommonUI(), "SetLoadingText", "データ取得中");
    _area.EndAreaEnterProcess();
    GoHome();
  }
}

// ---- Building

void AreaLoading::PutGround(BuildState& state) {
  const AreaResponse& area = state.Response;
  Report("エリア準備開始", StartUpProgress::StartAreaCreation);
  View().Prepare();
  View().BridgeDic = state.Area->Bridge;
  Model().PutSky(CodeOf(area.Sky));
  Report("土台の準備中", StartUpProgress::PutFoundation);
  Model().PutFoundation(CodeOf(area.Foundation));
  Model().PutBackground(CodeOf(area.Background));
  Model().PutForeground(CodeOf(area.Foreground));
  for (auto& [coord, furniture] : area.Furnitures) {
    if (furniture.Code.starts_with(AreaResidents::NPC_PORTAL)) continue;
    const auto model = std::make_shared<FurnitureModel>(UniqueId::Next(), furniture.Code);
    model->Sequence = furniture.Sequence;
    model->Direction.Set(furniture.Direction);
    state.Furnitures.emplace_back(model, coord);
  }
}

Task<> AreaLoading::PutOwnAvatar(BuildState& state) {
  const std::string key = ToUserKey(_area.UserAvatarId());
  const Portal portal = state.IsOwn || !View().OtherPortal ? View().Portal : *View().OtherPortal;
  const Direction direction = portal.Direction;
  state.Self->Direction = direction;
  state.Self->IsSelf = true;
  if (state.IsEnter) {
    Pipe(ProjectScene::Main(), "StartCreateAvatar");
    auto coming = Director().AddAvatar(state.Self, portal.ToVector3(), false, false);
    const auto avatar = co_await Try(std::move(coming));
    Pipe(ProjectScene::Main(), "EndCreateAvatar");
    if (avatar.Error) AppLogger::Instance().Exception(avatar.Error);
    if (avatar) {
      (*avatar.Value)->ChangeDirection(direction);
      Sync().SetAreaAvataView(key, *avatar.Value);
    }
    _area.Own.ChackSelfAreaAvatarStatus();
    _area.Visitors.RequestAreaUserState(Director().GetAreaAvatarStatus(_area.UserAvatarId()));
  } else if (SyncAreaAvatarData* const record = Sync().GetSyncData(key)) {
    record->Position = portal.ToVector3();  // the position is applied when movements are resumed
    record->Direction = direction;
    if (record->AvatarView) record->AvatarView->Avatar().Show();
  }
  // When entering, AreaArrival sends the position, once other users are known.
  if (!state.IsEnter) _area.Visitors.RequestAreaUserMoveEnd(portal.ToVector3(), direction);
}

Task<> AreaLoading::PutPlots(const BuildState& state) {
  std::vector<Task<>> plots;
  for (auto& [coord, soil] : Model().Soils()) {
    plots.push_back(View().Placement.LoadSoil(soil->Id, coord.ToVector3(), soil->Code, false));
  }
  const auto plants = Model().Plants();  // a copy, since new plants are observed separately
  for (auto& [coord, plant] : plants) {
    plots.push_back(_area.Gardening.PutPlant(plant, coord, false));
  }
  if (state.IsOwn) Model().UpdatePlantGrewupNotification();
  _canUpdatePlantObject = true;
  co_await FrameBudget::Run(std::move(plots));
  for (auto& [coord, plant] : plants) _area.Gardening.ObservePlant(plant, coord);
}

Task<> AreaLoading::PutFurniture(const BuildState& state) {
  Model().PutFurnituresData(state.Furnitures);
  std::vector<AreaObjectPlacement::Furniture> views;
  for (auto& [model, coord] : state.Furnitures) {
    views.push_back({model->Id, coord.ToVector3(), model->Code, model->Direction.Get()});
  }
  // This function is copied into each piece of furniture, since pictures can load after PutFurniture() has returned.
  const auto counts = [this, count = 0, all = std::to_string(views.size())]() mutable {
    const std::string text = "家具の準備中 [" + std::to_string(++count) + " / " + all + "]";
    if (LocalPreferences::CurrentStartUpProgress.Get() == StartUpProgress::PutFurniture)
      Pipe(ProjectScene::CommonUI(), "SetLoadingTextNonLog", text);
  };
  const Callback<void()> onSetup = counts;
  auto placing = View().Placement.PutFurnitures(views, onSetup, true);
  const auto placed = co_await Try(std::move(placing));
  if (placed.Error) AppLogger::Instance().Exception(placed.Error);
  PutMissingFurniture(std::move(views));
}

void AreaLoading::PutMissingFurniture(std::vector<AreaObjectPlacement::Furniture> all) {
  std::erase_if(all, [this](auto& one) {
    const auto* const model = Model().Furnitures().Find(Coordinate::From(one.Coord));
    return !model || (*model)->Id != one.Id || View().Garden().GetObjectById(one.Id);
  });
  if (all.empty()) return;
  const auto put = [this, all]() -> Task<> {
    if (!IsFurnishing(_area.SelectMode.Get())) {
      co_await View().Placement.PutFurnitures(all, {}, false);
      View().ConnectWorld();
    }
    PutMissingFurniture(all);
  };
  _missingFurniture.Schedule(_area, [this, put] { _lateFurniture = Start(_area, put); });
}

Task<> AreaLoading::PutTownspeople(const BuildState& state) {
  if (state.Area->Bridge.empty()) co_return;
  Report("キャラクター準備中", StartUpProgress::PutNpc);
  co_await _area.Residents.PutTownspeople(*state.Area, state.Response);
}

// ---- Users and animals

void AreaLoading::PlaceOthers(const BuildState& state) {
  Report("移動先のトブ準備中", StartUpProgress::PutOwnerAvatar);
  const auto& owner = Model().OwnerData;
  Pipe(ProjectScene::GlobalUI(), "ChangeChatUI", owner && owner->Setting ? owner->Setting->Chat : Audience::Everyone);
  Sync().SetStopSyncUpdateMove(false);
  if (!state.IsEnter) return _area.Visitors.OnAreaSaveUserPositionUpdate();
  for (auto& user : state.Users) {
    SyncAreaAvatarData* const record = user->IsSelf ? nullptr : Sync().GetSyncData(user->Code);
    if (!record) continue;
    const Portal portal = _area.Visitors.PortalFor(user->Code);
    const auto place = AreaVisitors::CoordOf(*user);
    if (!record->Position)
      record->Position = place ? *place : _area.Visitors.FreeCellNear(portal.ToVector3(), user->Code);
    if (!record->Direction) record->Direction = place ? user->Direction : portal.Direction;
    if (!record->Status) record->Status = AreaVisitors::StatusOf(user->State);
    if (record->Status != AreaAvatarStatus::Kick) continue;
    Sync().RemoveSyncData(std::string(user->Code));
    _area.Visitors.PublishUserCount();
  }
}

Task<> AreaLoading::PutAnimal(const BuildState& state) {
  if (!AvatarConfiguration::FarmAnimalConfigurationList) {
    Report("どうぶつ情報確認中", StartUpProgress::LoadAminalActionConfigJson);
    const auto known = co_await Try(AnimalAvatarCreator::LoadActionConfigJson());
    if (known.Error) AppLogger::Instance().Exception(known.Error);
  }
  if (!_area.Residents.IsVisible(state.Animal)) co_return;
  Report("どうぶつ準備中", StartUpProgress::PutAnimal);
  co_await state.AnimalLoad;
  _area.Residents.LetAnimalWalk(state.Animal);
}

void AreaLoading::Publish(MethodTable& methods) {
  methods.Add("LoadedFrontSetting", [this] { _isLoadedFrontSetting = true; });
}

}  // namespace Halvo
