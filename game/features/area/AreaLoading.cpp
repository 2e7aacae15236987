#include "game/features/area/AreaLoading.h"

#include <set>

#include "engine/async/Background.h"
#include "engine/data/Assets.h"
#include "game/area/model/Pace.h"
#include "game/avatar/animals/AnimalAvatarCreator.h"
#include "game/avatar/compose/AvatarConfiguration.h"
#include "game/avatar/npc/NPCView.h"
#include "game/avatar/npc/SkelNPCView.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/features/area/AreaPresenter.h"
#include "game/platform/AnalyticsManager.h"
#include "game/platform/ReviewManager.h"
#include "game/protocol/commands/Notices.h"
#include "game/ui/drops/DropItemManager.h"

namespace Halvo {
namespace {

constexpr std::string_view FURNITURE = "furniture_", NPC_PORTAL = "furniture_portal_npc_";

std::string CodeOf(const std::shared_ptr<SceneryData>& scenery) { return scenery ? scenery->Code : std::string(); }

/// The name of its bundle.
std::string BundleOf(std::string_view code, const char* ending = ".ab") {
  return code.size() < FURNITURE.size() ? std::string() : std::string(code.substr(FURNITURE.size())) + ending;
}

}  // namespace

struct AreaLoading::Site : Wish {
  explicit Site(Wish wish) : Wish(std::move(wish)), Response(*Area) {}

  AreaResponse Response;
  std::shared_ptr<AvatarData> Self;
  bool IsOwn = false, HasAnimal = false, HasShownPanel = false;
  std::string SpotShopCode;
};

void AreaLoading::UpdateArea(Wish wish) {
  _run.End();
  _area.Deeds.RemoveAllAreaJob();  // what was done in the old garden must not happen in the new one
  _run = Start(_area, Run(std::move(wish)));
}

void AreaLoading::Stop() {
  _run.End();
  _ownerWaitingMemo.End();
}

/// Whatever fails, the player doesn't stay behind the loading screen.
Task<> AreaLoading::Run(Wish wish) {
  const bool isOwn = Main().IsSelfArea();
  Assets::HighPriority(true);
  const auto built = co_await Try(Build(std::move(wish)));
  Assets::HighPriority(false);
  if (!built.Error) co_return;
  AppLogger::Instance().Exception(built.Error);
  _area.Entry.HideDownloadState();
  Pipe(ProjectScene::Main(), "EndCreateAvatar");
  Pipe(ProjectScene::CommonUI(), "HideLoading", true);
  ShowErrorToast("サーバーエラー");
  View().AreaId.clear();
  _area.EndAreaEnterProcess();
  if (isOwn) PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowReloadView", false);
  else Main().RequestSelfAreaEnter();
}

Task<> AreaLoading::Build(Wish wish) {
  if (!wish.Area) throw std::invalid_argument("the reply has no area");
  Site site(std::move(wish));
  site.IsOwn = Main().IsSelfArea();
  co_await Prepare(site);
  const bool goesOn = co_await Download(site);
  if (!goesOn) co_return;
  co_await PutEverything(site);
  co_await ShowWhatWaits(site);
  Finish(site);
}

void AreaLoading::Show(const char* text, StartUpProgress progress) const {
  Pipe(ProjectScene::CommonUI(), "SetLoadingText", text);
  LocalPreferences::CurrentStartUpProgress.Set(progress);
}

Task<> AreaLoading::Answered(const ProjectScene& scene, MethodName method, bool wanted) {
  const auto over = [&] {
    const Argument answer = Ask(scene, method);
    return answer.None() ? Main().IsLoadedScene(scene) || !Main().IsAwaitedScene(scene) : answer.Or(!wanted) == wanted;
  };
  co_await Until(over);
}

// ---- before anything is built

Task<> AreaLoading::Prepare(Site& site) {
  Show("準備開始", StartUpProgress::StartPrepare);
  _canUpdatePlantObject = false;
  View().Portal = site.Response.Portal;
  View().OtherPortal.reset();
  for (auto& [coord, furniture] : site.Response.Furnitures) {
    if (!furniture.Code.starts_with("furniture_otherportal_garden")) continue;
    View().OtherPortal = Portal{coord.X, coord.Y, coord.Z, furniture.Direction};
    break;
  }
  Model().ResetSoilsAndPlants();
  for (auto& [coord, soil] : site.Response.Soils) {
    Model().PutSoil(coord, std::make_shared<SoilModel>(UniqueId::Next(), soil.Code), false, false);
    if (soil.Plant) Model().PutPlant(coord, AreaDeeds::CreatePlant(*soil.Plant), false, false);
  }

  const bool isHome = site.IsEnter && site.IsOwn;
  if (isHome) {
    _isLoadedFrontSetting = false;
    Main().RequestFrontSetting({"android_review", "communication"});
    Show("機能情報取得中", StartUpProgress::GetFrontSetting);
    const auto loaded = [this] { return _isLoadedFrontSetting; };
    co_await Until(loaded);
  }
  auto& drops = DropItemManager::Instance();
  drops.Initialize();
  if (!drops.IsLoaded()) co_await drops.Load();
  if (site.IsEnter) {
    if (!Main().IsTutorial()) {
      PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestDedazavCheck");
      PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "RequestTargetGachaCheck");
    }
    PipeWakeIfNotRunning(ProjectScene::Abundance(), "RequestAbundanceDetail");
  }
  if (!_isLoadedInformationAndQuest) PipeWakeIfNotRunning(ProjectScene::InformationUI(), "RequestInformationGet");
  if (_area.Visitors.IsWaitPutAvatar()) {
    Show("庭移動待機中", StartUpProgress::WaitPutAvatar);
    const auto put = [this] { return !_area.Visitors.IsWaitPutAvatar(); };
    co_await Until(put);
  }

  Model().ResetFurnitures();
  _area.SelectMode.Set(SelectMode::Normal);
  _area.SelectForceMode.Set(SelectMode::Normal);
  if (site.IsEnter) _area.Own.StopDressing();
  View().ResetArea(site.IsEnter);
  _area.Scenery.EndLoads();
  View().ReplaceFurnitureReset();
  if (site.IsEnter || site.IsReplaceAreaDesign) View().CameraWork.InitCameraPosition();

  Show("メモリ解放中", StartUpProgress::PurgeMemCache);
  co_await _area.ContentLoader()->MemCachePurge();
  Show("リソース確認中", StartUpProgress::CheckResource);
  const auto checked = co_await Try(_area.ContentLoader()->ResourceCheck());
  if (checked.Error) AppLogger::Instance().Exception(checked.Error);  // then with what is there
}

// ---- what is missing on the device

int64_t AreaLoading::MissingBytes(const Site& site) const {
  Halvo::ContentLoader& loader = *_area.ContentLoader();
  std::set<std::string> codes, npcs;
  for (auto& [coord, furniture] : site.Response.Furnitures) {
    if (!loader.StartedFurnitureDownLoad(furniture.Code)) codes.insert(BundleOf(furniture.Code));
  }
  codes.erase("");
  int64_t size = loader.GetFurnitureDownLoadSize({codes.begin(), codes.end()});

  std::string ground = CodeOf(site.Response.Foundation);
  if (ground.empty()) ground = FoundationBehaviour::DEFAULT_CODE;
  if (!loader.StartedOuterFurnitureDownLoad(ground)) size += loader.GetOuterFurnitureDownLoadSize(BundleOf(ground));
  if (!loader.StartedOuterFurnitureDownLoad(ground + "_front")) {
    size += loader.GetOuterFurnitureDownLoadSize(BundleOf(ground, "_front.ab"));
  }
  for (auto& [code, bridge] : site.Area->Bridge) {
    const bool isPortal = code.starts_with(NPC_PORTAL) && bridge && bridge->Npc && bridge->Npc->Type == "spine";
    const auto stands = [&](auto& entry) { return entry.second.Code == code; };
    if (!isPortal || std::ranges::none_of(site.Response.Furnitures, stands)) continue;
    if (npcs.insert(bridge->Npc->Resource).second) size += loader.GetSkelNpcDownLoadSize(bridge->Npc->Resource + ".ab");
  }
  return size;
}

Task<bool> AreaLoading::Download(Site& site) {
  if (site.Area->AreaId.empty()) site.Area->AreaId = View().AreaId;
  View().AreaId = site.Area->AreaId;
  View().OwnerUserCode = Model().OwnerCode;
  site.Self = Main().GetSelfAvatarData();
  Show("エリアデータ確認中", StartUpProgress::CheckAreaData);
  const int64_t size = MissingBytes(site);
  const bool isShown = site.IsOwn || !LocalPreferences::HideOtherAnimal.Get();
  site.HasAnimal = site.Animal && !site.Animal->AnimalCode.empty() && isShown;
  if (size < 1) co_return true;

  _area.Entry.AskForDownload(size);
  const auto answered = [this] { return _area.Entry.AgreeDownloadFurniture().has_value(); };
  co_await Until(answered);
  if (*_area.Entry.AgreeDownloadFurniture()) {
    _area.Entry.SetupDownloadState(size);
    co_return true;
  }
  View().AreaId.clear();  // nothing stands there
  if (site.IsOwn) {
    Pipe(ProjectScene::CommonUI(), "SetLoadingText", "");
    Pipe(ProjectScene::Main(), "Restart", false);
  } else {
    Pipe(ProjectScene::CommonUI(), "SetLoadingText", "データ取得中");
    _area.EndAreaEnterProcess();
    Main().RequestSelfAreaEnter();
  }
  co_return false;
}

// ---- building

Task<> AreaLoading::PutEverything(Site& site) {
  AreaResponse& area = site.Response;
  Show("エリア準備開始", StartUpProgress::StartAreaCreation);
  View().Prepare();
  View().BridgeDic = site.Area->Bridge;
  Model().PutSky(CodeOf(area.Sky));
  Show("土台の準備中", StartUpProgress::PutFoundation);
  Model().PutFoundation(CodeOf(area.Foundation));
  const auto hasGround = [this] { return _area.Scenery.IsFoundationReady(); };
  co_await Until(hasGround);
  Model().PutBackground(CodeOf(area.Background));
  Model().PutForeground(CodeOf(area.Foreground));

  Show("家具情報準備中", StartUpProgress::PrepareFurnitureData);
  std::vector<std::pair<std::shared_ptr<FurnitureModel>, Coordinate>> furnitures;
  std::vector<AreaObjectPlacement::Furniture> views;
  for (auto& [coord, furniture] : area.Furnitures) {
    if (furniture.Code.starts_with(NPC_PORTAL)) continue;
    const auto model = std::make_shared<FurnitureModel>(UniqueId::Next(), furniture.Code);
    model->Sequence = furniture.Sequence;
    model->Direction.Set(furniture.Direction);
    furnitures.emplace_back(model, coord);
    views.push_back({model->Id, coord.ToVector3(), furniture.Code, furniture.Direction});
  }
  co_await NextFrame();
  co_await PutOwnAvatar(site);

  Show("畑の準備中", StartUpProgress::PutSoil);
  std::vector<Task<>> plots;
  for (auto& [coord, soil] : Model().Soils()) {
    plots.push_back(View().Placement.LoadSoil(soil->Id, coord.ToVector3(), soil->Code, false));
  }
  const auto plants = Model().Plants();  // those to come are followed from the start
  for (auto& [coord, plant] : plants) {
    plots.push_back(_area.Deeds.PutPlant(plant, coord, false));
  }
  if (site.IsOwn) Model().UpdatePlantGrewupNotification();
  _canUpdatePlantObject = true;
  co_await Pace::Run(std::move(plots));
  for (auto& [coord, plant] : plants) _area.Deeds.Follow(plant, coord);

  Show("家具の準備中", StartUpProgress::PutFurniture);
  Model().PutFurnituresData(furnitures);
  int count = 0;
  const auto counts = [this, &count, all = std::to_string(views.size())] {
    const std::string text = "家具の準備中 [" + std::to_string(++count) + " / " + all + "]";
    Pipe(ProjectScene::CommonUI(), "SetLoadingTextNonLog", text);
  };
  const Callback<void()> onSetup = counts;
  auto placing = View().Placement.PutFurnitures(std::move(views), onSetup, true);
  const auto placed = co_await Try(std::move(placing));
  if (placed.Error) AppLogger::Instance().Exception(placed.Error);
  Log::Debug("World Connected");
  View().ConnectWorld();
  _area.Entry.ApplyAreaEffect();
  Show("エリア準備完了", StartUpProgress::CompleteAreaCreation);
  co_await NextFrame();

  co_await PutTownspeople(site);
  Show("移動先のトブ準備中", StartUpProgress::PutOwnerAvatar);
  PlaceOthers(site);
  const auto& owner = Model().OwnerData;
  Pipe(ProjectScene::GlobalUI(), "ChangeChatUI", owner && owner->Setting ? owner->Setting->Chat : 0);
}

Task<> AreaLoading::PutOwnAvatar(Site& site) {
  Show("自分のトブ準備中", StartUpProgress::PutSelfAvatar);
  const std::string key = AreaTopic::KeyOf(_area.UserAvatarId());
  const Portal portal = site.IsOwn || !View().OtherPortal ? View().Portal : *View().OtherPortal;
  const int direction = int(portal.Direction);
  site.Self->Direction = direction;
  site.Self->IsSelf = true;
  if (site.IsEnter) {
    Pipe(ProjectScene::Main(), "StartCreateAvatar");
    auto coming = Director().AddAvatar(site.Self, portal.ToVector3(), false, false);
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
    record->Position = portal.ToVector3();  // where it goes as soon as moves count again
    record->Direction = direction;
    if (record->AvatarView) record->AvatarView->Avatar().Show();
  }
  _area.Visitors.RequestAreaUserMoveEnd(portal.ToVector3(), direction);
  co_await NextFrame();
}

// ---- who is there

std::shared_ptr<ScenarioGambitData> AreaLoading::TownspeopleScript(const Site& site) const {
  auto script = std::make_shared<ScenarioGambitData>();
  script->Type = "area";
  script->AreaCode = View().AreaId;
  for (auto& [coord, furniture] : site.Response.Furnitures) {
    const auto* const bridge = site.Area->Bridge.Find(furniture.Code);
    if (!furniture.Code.starts_with(NPC_PORTAL) || !bridge || !(*bridge)->Npc) continue;
    const NpcBridgeData& npc = *(*bridge)->Npc;
    const auto step = std::make_shared<ScenarioGambitSceneData>();
    step->SceneId = 1;
    step->Behavior = "join";
    step->Type = "npc";
    step->Code = npc.Resource;
    step->Skin = npc.Skin;
    step->Items = npc.Items;
    std::tie(step->X, step->Y, step->Z) = std::tie(coord.X, coord.Y, coord.Z);
    step->Direction = int(furniture.Direction);
    if (furniture.Code == "furniture_portal_npc_minizou") {
      const auto isTold = [&](MethodName method) {
        return Ask(ProjectScene::Quest(), method).Or(std::string()) == View().AreaId;
      };
      step->Skin = isTold("EventQuestAreaCode") ? "rovuvuu" : isTold("ArchiveQuestAreaCode") ? "kirazou" : "minizou";
    }
    script->Scenes.push_back({step});
  }
  return script;
}

Task<> AreaLoading::PutTownspeople(Site& site) {
  if (site.Area->Bridge.empty()) co_return;
  Show("キャラクター準備中", StartUpProgress::PutNpc);
  const auto script = TownspeopleScript(site);
  if (script->Scenes.empty()) co_return;
  const auto jobs = _area.Films.SetAreaJobQueue(*script);
  View().Scripts.ExecuteAreaJob();
  const auto done = [this, jobs] { return jobs->IsComplete() || View().Scripts.NpcJobs() != jobs; };
  const Callback<bool()> over = done;
  co_await Until(over);
}

void AreaLoading::PlaceOthers(const Site& site) {
  Sync().SetStopSyncUpdateMove(false);
  if (!site.IsEnter) return _area.Visitors.OnAreaSaveUserPositionUpdate();
  for (auto& user : site.Users) {
    SyncAreaAvatarData* const record = user->IsSelf ? nullptr : Sync().GetSyncData(user->Code);
    if (!record) continue;
    const Portal portal = _area.Visitors.PortalFor(user->Code);
    const Vec3 place =
        user->X ? Vec3(float(*user->X), float(user->Y.value_or(0)), float(user->Z.value_or(0))) : portal.ToVector3();
    if (!record->Position) record->Position = place;
    if (!record->Direction) record->Direction = user->X ? user->Direction : int(portal.Direction);
    if (!record->Status) record->Status = AreaVisitors::StatusOf(user->State);
    if (record->Status != AreaAvatarStatus::Kick) continue;
    Sync().RemoveSyncData(std::string(user->Code));
    _area.Visitors.TellCount();
  }
}

// ---- what the player must see first

Task<> AreaLoading::ShowWhatWaits(Site& site) {
  const auto &hud = ProjectScene::GlobalUI(), &common = ProjectScene::CommonUI(), &news = ProjectScene::InformationUI();
  Show("ほうさく情報確認中", StartUpProgress::CheckAbundance);
  const auto hasAbundance = [this] { return _isLoadedAbundance || !Main().IsAwaitedScene(ProjectScene::Abundance()); };
  co_await Until(hasAbundance);
  if (site.IsEnter) {
    Show("Myフレーム準備中", StartUpProgress::SetMyFrame);
    Pipe(hud, "LoadUserThumbnailAndSkin", site.Area, site.Skin);
    co_await Answered(hud, "IsLoadedThumbnailAndSkin", true);
  }
  if (_isFirstAccessOnTheDay && !Main().IsTutorial()) {
    Show("更新情報確認中", StartUpProgress::GetFirstAccessPanelData);
    co_await Answered(news, "HasNewsData", true);
    _isFirstAccessOnTheDay = Ask(news, "IsFirstAccess").Or(false);
    if (_isFirstAccessOnTheDay) {
      site.HasShownPanel = true;
      Show("ポスト確認中", StartUpProgress::ShowFirstAccessPanel);
      PipeWakeIfNotRunning(ProjectScene::Apprise(), "ShowFirstAccessPanel");
      const auto closed = [this] { return !_isFirstAccessOnTheDay || !Main().IsAwaitedScene(ProjectScene::Apprise()); };
      co_await Until(closed);
    }
  }
  if (!site.HasShownPanel && site.IsEnter && !Main().IsTutorial()) {
    Pipe(hud, "RequestNotificationCheck", false, nullptr);
    co_await Answered(hud, "IsCheckedNotification", true);
  }
  if (Ask(ProjectScene::Gacha(), "HasWaitRequest").Or(false)) {
    Show("ガチャ確認中", StartUpProgress::CheckGacha);
    PipeWakeIfNotRunning(ProjectScene::Gacha(), "WaitToRequest");
    co_await Answered(ProjectScene::Gacha(), "HasWaitRequest", false);
  }
  if (Ask(common, "CheckHasPcTransferData").Or(false)) {
    Show("引き継ぎアイテム確認中", StartUpProgress::ShowPcTransferView);
    Pipe(common, "HideLoading", true);
    Pipe(common, "ShowPcTransferView");
    co_await Answered(common, "CheckHasPcTransferData", false);
  }
  if (!AvatarConfiguration::FarmAnimalConfigurationList) {
    Show("どうぶつ情報確認中", StartUpProgress::LoadAminalActionConfigJson);
    const auto known = co_await Try(AnimalAvatarCreator::LoadActionConfigJson());
    if (known.Error) AppLogger::Instance().Exception(known.Error);
  }
  if (site.HasAnimal) {
    Show("どうぶつ準備中", StartUpProgress::PutAnimal);
    const Load<> joined;
    const auto animal = site.Animal;
    _area.Films.AddNpcToArea(animal, [this, animal, joined] {
      _area.Films.StartAnimalRandomWalk(animal);
      joined.TrySet();
    });
    const auto done = [this, joined, jobs = View().Scripts.NpcJobs()] {
      return joined.Ready() || View().Scripts.NpcJobs() != jobs;  // another script has taken its place
    };
    const Callback<bool()> over = done;
    co_await Until(over);
  }
  co_await ShowSpotShop(site);
}

Task<> AreaLoading::ShowSpotShop(Site& site) {
  const auto &hud = ProjectScene::GlobalUI(), &common = ProjectScene::CommonUI();
  if (site.IsEnter && !Main().IsTutorial()) {
    Show("お店情報確認中", StartUpProgress::CheckSpotShop);
    Pipe(hud, "SetRecoveryLock", true);
    Pipe(hud, "RequestSpotShopCheck");
    const auto checked = [this, &hud] {
      return !Ask(hud, "GetFirstSpotShopCode").None() || !Main().IsAwaitedScene(hud);
    };
    co_await Until(checked);
    site.SpotShopCode = Ask(hud, "GetFirstSpotShopCode").Or(std::string());
    if (site.SpotShopCode.empty()) Pipe(hud, "SetRecoveryLock", false);
  }
  const auto hasNews = [this] {
    return _isLoadedInformationAndQuest || !Main().IsAwaitedScene(ProjectScene::InformationUI()) ||
           !Main().IsAwaitedScene(ProjectScene::Quest());
  };
  if (!hasNews()) {
    Show("クエスト情報準備中", StartUpProgress::LoadInformationAndQuest);
    co_await Until(hasNews);
  }
  if (site.IsOwn && _area.Hooks.IsEventLock() && !Main().IsShowedInformationArrow()) {
    Main().SetShowedInformationArrow(true);
    Pipe(ProjectScene::InformationUI(), "SetupBaseIconArrow");
  }
  if (!site.SpotShopCode.empty()) {
    Show("お店準備中", StartUpProgress::PrepareSpotShop);
    Pipe(ProjectScene::StartUI(), "HideTitleView");
    _area.Entry.HideDownloadState();
    Pipe(hud, "ShowSpotShop", site.SpotShopCode);
    co_await Answered(hud, "IsClosedFirstSpotShop", true);
    Pipe(hud, "ResetFirstSpotShopCode");
    Show("準備完了！", StartUpProgress::Complete);
  } else {
    Pipe(hud, "SetClosedFirstSpotShop");
    Show("準備完了！", StartUpProgress::Complete);
    Pipe(ProjectScene::StartUI(), "HideTitleView");
    _area.Entry.HideDownloadState();
    Pipe(common, "HideLoading", true);
  }
}

// ---- the player may begin

void AreaLoading::Finish(Site& site) {
  const auto& hud = ProjectScene::GlobalUI();
  const bool isFirstTrip =
      Main().IsTutorial() && !site.IsOwn && Main().IsNew() && !Main().IsShowedInformationTutorial();
  if (site.IsEnter || site.IsReplaceAreaDesign) {
    Pipe(ProjectScene::AreaUI(), "DidEnterArea");
    Pipe(hud, "DidEnterArea", site.Area, site.Skin);
    Pipe(ProjectScene::InformationUI(), "DidEnterArea");
    Pipe(ProjectScene::CommonUI(), "ShowAM5CountDown");
    if (!isFirstTrip) {
      View().CameraWork.InitCameraPosition();
      View().CameraWork.ZoomInToInitialZoom(!site.IsOwn);
    }
  }
  if (!site.IsEnter && Self()) Self()->Avatar().PlayAction("joy", false);
  else if (site.IsEnter && site.IsOwn) ReviewManager::Instance().ShowReview(3);
  _area.EndAreaEnterProcess();

  if (const int others = Sync().UserCount() - 1; others > 0) {
    Pipe(hud, "ShowAreaEnterText", std::to_string(others) + "人 入室中です");
  }
  Pipe(hud, "ShowChatUIBalloon", 2.f);
  if (_area.Visitors.CheckSelfKickOut()) {
    _area.Visitors.ResetOtherUserAraSaveData();
  } else {
    if (_area.Visitors.HasAreaReloadData()) _area.Visitors.ReplayAreaSave();
    _area.Visitors.StartOtherUserPutAvatar();
  }
  ShowNews(site);
  GuideFirstSteps(site);
  Start(_area, LoadNameLabels());
  if (Main().HasQuestTaskShortcut() || (Main().HasShortcut() && Main().IsLoadedScene(ProjectScene::Quest()))) {
    _area.Entry.ApplyShortcut();
  }
  _area.Own.Bind();
  site.End();
  Track(site);
}

void AreaLoading::ShowNews(const Site&) {
  const auto& owner = Model().OwnerData;
  if (!owner || !owner->Reaction) return;
  const auto message = [](const std::shared_ptr<UserReactionData>& memo) {
    return memo ? memo->Message : std::string();
  };
  const auto show = [this](const std::string& memo) {
    if (!memo.empty()) Pipe(ProjectScene::GlobalUI(), "ShowGardenMemoView", memo, 1.6f);
  };
  show(message(owner->Reaction->Welcome));
  _ownerWaitingMemo = After(_area, 30, [show, memo = message(owner->Reaction->Waiting)] { show(memo); });
}

void AreaLoading::GuideFirstSteps(const Site& site) {
  if (!Main().IsTutorial() || Main().IsShowedInformationTutorial()) return;
  if (!site.IsOwn) {
    if (!Main().IsNew()) return;
    Main().SetNewFlag(false);
    _area.Films.StartCinema(AreaFilms::OPENING_CINEMA_CODE, {});
    return;
  }
  PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenManualPage", "quest", 1.8f);
  Main().SetShowedInformationTutorial(true);
  if (!LocalPreferences::SavedInitialGarden.Get()) SaveFirstGarden();
}

/// So that players can always get back to it.
void AreaLoading::SaveFirstGarden() {
  const auto save = [this](std::string png) {
    DesignSaveCommand command{.StorageCode = "design:1", .Title = "はじまりのお庭", .Image = ImageText{std::move(png)}};
    const auto saved = [](const std::shared_ptr<DesignSaveData>& reply) {
      if (reply->Success) LocalPreferences::SavedInitialGarden.Set(true);
    };
    Main().ExecuteCommand(Request(std::move(command), saved, [](const VeskClientException&) {}));
  };
  const auto listed = [this, save](const std::shared_ptr<DesignListData>& reply) {
    if (!std::ranges::all_of(reply->List, &AreaDesignData::IsClear)) return;
    Start(_area, [this, save]() -> Task<> {
      auto packing =
          Background([pixels = AreaUtility::CaptureAreaDesign(View().Eye())->Read()] { return pixels.ToPng(); });
      save(co_await packing);
    });
  };
  Main().ExecuteCommand(Request(DesignListCommand{.Type = "user"}, {_area, listed}, [](const VeskClientException&) {}));
}

Task<> AreaLoading::LoadNameLabels() {
  const auto bridges = View().BridgeDic;
  for (auto& [code, bridge] : bridges) {
    const std::string npc = bridge ? AreaWindows::GetNpcCodeByBridge(*bridge) : std::string();
    if (npc.empty() || bridge->Type == "display" || !Director().GetAvatar(npc)) continue;
    const auto label = co_await Try(_area.ContentLoader()->LoadNpcNameLabel(npc));
    AreaAvatarView* const avatar = Director().GetAvatar(npc);
    if (!label || !avatar) continue;
    const auto set = [&](auto* view) {
      if (!view) return;
      view->SetNameLabel(*label.Value);
      if (!_area.Films.IsPlaying()) view->ShowNameLabel();
    };
    set(avatar->Host().Get<SkelNPCView>());
    set(avatar->Host().Get<NPCView>());
  }
}

void AreaLoading::Track(const Site& site) const {
  auto& analytics = AnalyticsManager::Instance();
  if (!site.Area->Name.empty()) {
    analytics.TrackWithProperties(AnalyticsManager::Event_Area_Enter, {{"エリア名", site.Area->Name}});
  }
  if (!site.IsEnter && site.IsOwn) {
    const char* const way = site.IsReplaceAreaDesign ? "お庭帳" : "もようがえ";
    analytics.TrackWithProperties(AnalyticsManager::Event_AreaEdit_Save, {{"方法", way}});
  }
  if (site.IsSaveAndReplaceAreaDesign) analytics.Track(AnalyticsManager::Event_AreaDesign_Save);
  if (!site.IsOwn) return;
  const auto flag = [](bool on) { return std::string(on ? "1" : "0"); };
  const auto news = Ask(ProjectScene::InformationUI(), "GetInformationNews").Or(std::shared_ptr<InformationNewsData>());
  const bool hasGift = (news && news->Gift && !news->Gift->List.empty()) || Main().GiftCount() > 0;
  const bool isFull = Ask(ProjectScene::Abundance(), "IsFullAbundanceCount").Or(false);
  analytics.TrackWithProperties(AnalyticsManager::Event_Home,
                                {{"未読のギフト有無", flag(hasGift)}, {"ほうさくタイムの満タン度", flag(isFull)}});
}

void AreaLoading::Publish(Calls& calls) {
  calls.Add("LoadedQuest", [this] { _isLoadedInformationAndQuest = true; });
  calls.Add("LoadedAbundance", [this] { _isLoadedAbundance = true; });
  calls.Add("IsLoadedAbundance", [this] { return _isLoadedAbundance; });
  calls.Add("LoadedFrontSetting", [this] { _isLoadedFrontSetting = true; });
  calls.Add("FirstAccessOnTheDay", [this] { _isFirstAccessOnTheDay = false; });
}

}  // namespace Halvo
