#include "game/features/area/AreaEntry.h"

#include <set>

#include "engine/base/Format.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/SoundManager.h"
#include "game/features/area/AreaPresenter.h"
#include "game/framework/GardenSight.h"
#include "game/protocol/commands/Designs.h"

namespace Halvo {
namespace {

struct Mood {
  std::string_view AreaId;
  const char* Music;
  EffectType Effect;
};
using enum EffectType;
constexpr Mood STORIES[]{{"grandpaforest", SoundBgmConstant::SoundSorceBgmForest, AreaParticle},
                         {"pinotown", SoundBgmConstant::SoundSorceBgmTown, AreaParticlepinotown},
                         {"uyulake", SoundBgmConstant::SoundSorceBgmLake, AreaParticleuyulake},
                         {"uniobservatory", SoundBgmConstant::SoundSorceBgmObservatory, CommonEmpty},
                         {"emilygarden", SoundBgmConstant::SoundSorceBgmGarden, AreaParticle},
                         {"banquetisland", SoundBgmConstant::SoundSorceBgmBanquetIsland, AreaParticlecloud},
                         {"baocity", SoundBgmConstant::SoundSorceBgmWorld, AreaParticle},
                         {"106plaza", SoundBgmConstant::SoundSorceBgmHome106, AreaParticlecloud},
                         {"nanascafe", SoundBgmConstant::SoundSorceBgmNanasCafe, AreaParticle}};

const Mood* StoryOf(std::string_view areaId) {
  const auto* const found = std::ranges::find(STORIES, areaId, &Mood::AreaId);
  return found == std::end(STORIES) ? nullptr : found;
}

constexpr const char *URANDY = "furniture_portal_npc_urandy", *MINIZOU = "furniture_portal_npc_minizou";

/// Returns the name of the bundle with this furniture.
std::string BundleOf(std::string_view code, const char* ending = ".ab") {
  constexpr std::string_view FURNITURE = "furniture_";
  return code.size() < FURNITURE.size() ? std::string() : std::string(code.substr(FURNITURE.size())) + ending;
}

}  // namespace

// ---- Leaving

void AreaEntry::WillEnterArea() {
  _area.Gardening.SendConfirmedWork();
  Pipe(ProjectScene::Setting(), "HideUIMotion", true);
  _area.Modes.CloseAll();
  _area.Arrival.CancelOwnerMemo();
  _area.Own.SetForceSelfAreaAvatarStatus(AreaAvatarStatus::Normal);
  Pipe(ProjectScene::GlobalUI(), "CollectAllDrops");
  View().PauseAreaEffect();
  View().PauseOuterAreaSkel();
  _area.Scenery.CancelLoads();
  _area.Edit.CancelAllAvatarMove(false);
}

void AreaEntry::CancelLeaving() {
  View().ResumeAreaEffect();
  View().ResumeOuterAreaSkel();
  _area.EndAreaEnterProcess();
  Pipe(ProjectScene::AreaUI(), "DidEnterArea");
  Pipe(ProjectScene::GlobalUI(), "RecoveryEnterArea");
  Pipe(ProjectScene::InformationUI(), "DidEnterArea");
}

void AreaEntry::OnRequestAreaEnter(bool isSuccess) {
  if (isSuccess) return _area.Visitors.ClearKickOut();
  View().Gestures.WaitingMotionUnLockScreen(0);
  View().ResumeAreaEffect();
  View().ResumeOuterAreaSkel();
  _area.Visitors.ResumeMoves();
  _area.Own.SendMoveEnd();  // tells the others where the avatar is: it may have stopped on its way
  _area.Visitors.ApplyPendingChanges();
}

void AreaEntry::ResetGardenArea() {
  _area.Gardening.RemoveAllAreaJob();
  _area.Films.StopFilm();
  _area.Residents.Stop();
  View().Marks.IsGridLinesActive(false);
  View().IsAvatarRouteLinesActive(false);
  View().IsCellPositionIndicatorActive(LocalDebugPreferences::RenderCellPosition.Get());
  Model().ResetSoilsAndPlants();
  Model().ResetFurnitures();
  _area.SelectMode.Set(SelectMode::Normal);
  View().ResetArea(true);
  View().ReplaceFurnitureReset();
  View().AreaId.clear();
}

// ---- Entering

void AreaEntry::OnAreaEnter(std::shared_ptr<AreaEnterData> entered) {
  if (!entered || !entered->Area)
    return _area.Loading.UpdateArea({.IsEnter = true});  // reports the error and takes the player home
  View().Marks.IsGridLinesActive(false);
  View().IsAvatarRouteLinesActive(false);
  Sync().ResetAllSyncData();
  _area.Films.StopFilm();
  _area.Residents.Stop();
  View().IsCellPositionIndicatorActive(LocalDebugPreferences::RenderCellPosition.Get());
  RegisterUsers(entered->Users);
  SetOwner(*entered);
  RemoveInactiveNpcs(*entered->Area);

  AreaLoading::LoadRequest request{
      .Area = entered->Area, .Animal = entered->PcFarmAnimal, .IsEnter = true, .Users = entered->Users};
  if (entered->Owner) request.Skin = entered->Owner->SkinSet;
  request.End = [this] {
    PipeWakeIfNotRunning(ProjectScene::GlobalUI(), "StartReservationDropItem", 1.f);
    PipeWakeIfNotRunning(ProjectScene::Quest(), "CheckAndStartReserveSpotQuestComplete");
  };
  _area.Loading.UpdateArea(std::move(request));
}

void AreaEntry::RegisterUsers(const DataList<AreaAvatarData>& users) {
  Pipe(ProjectScene::GlobalUI(), "SetAreaUserCount", int(users.size()));
  for (auto& user : users) {
    if (user->Code == _area.UserAvatarId()) {
      user->IsSelf = true;
      if (Main().GetSelfAvatarData()->Code.empty()) Main().SetSelfAvatarData(user, false);
      Sync().AddSyncData(ToUserKey(user->Code), user);
    } else {
      user->Code = ToUserKey(user->Code);
      Sync().AddSyncData(user->Code, user);
    }
  }
}

void AreaEntry::SetOwner(const AreaEnterData& entered) {
  const std::string& code = entered.Area->UserCode;
  const std::string self = Main().GetSelfAvatarData()->Code;
  Model().OwnerData = entered.Owner;
  Model().OwnerCode.clear();
  if (!code.empty() && code == self) {
    Model().OwnerCode = self;
  } else if (entered.Owner) {
    entered.Owner->Code = code.starts_with("npc_") ? code : ToUserKey(code);
    Model().OwnerCode = entered.Owner->Code;
  }
}

void AreaEntry::RemoveInactiveNpcs(AreaEnterAreaData& area) const {
  if (LocalDebugPreferences::AlwaysRenderAreaNpc.Get()) return;
  const std::string& id = area.AreaId;
  const auto quest = [this](MethodName method) { return Ask(ProjectScene::Quest(), method, std::string()); };
  const bool isForest = id.find("grandpaforest") != id.npos;
  if (isForest && _area.Hooks.IsEventLock()) RemoveFurniture(URANDY, area);
  if (StoryOf(id)) {
    const std::string story = quest("BaseQuestAreaCode");
    if (story != id && !(id == "grandpaforest" && story.empty())) RemoveFurniture(MINIZOU, area);
  } else if (id.find("land-") == id.npos) {
    const bool isActive = id == quest("EventQuestAreaCode") || id == quest("ArchiveQuestAreaCode");
    if (!isActive || _area.Hooks.IsEventLock()) RemoveFurniture(MINIZOU, area);
  }
}

void AreaEntry::RemoveFurniture(std::string_view code, AreaEnterAreaData& area) {
  for (auto& [key, furniture] : area.Furnitures) {
    if (furniture && furniture->Code == code) {
      area.Furnitures.Remove(std::string(key));
      return;
    }
  }
}

// ---- Downloads

int64_t AreaEntry::MissingBytes(const AreaEnterAreaData& area, const AreaResponse& response) const {
  Halvo::ContentLoader& loader = *_area.ContentLoader();
  std::set<std::string> codes, npcs;
  for (auto& [coord, furniture] : response.Furnitures) {
    if (!loader.StartedFurnitureDownLoad(furniture.Code)) codes.insert(BundleOf(furniture.Code));
  }
  codes.erase("");
  int64_t size = loader.GetFurnitureDownLoadSize({codes.begin(), codes.end()});

  const auto& foundation = response.Foundation;
  std::string ground = foundation ? foundation->Code : std::string();
  if (ground.empty()) ground = FoundationBehaviour::DEFAULT_CODE;
  if (!loader.StartedOuterFurnitureDownLoad(ground)) size += loader.GetOuterFurnitureDownLoadSize(BundleOf(ground));
  if (!loader.StartedOuterFurnitureDownLoad(ground + "_front")) {
    size += loader.GetOuterFurnitureDownLoadSize(BundleOf(ground, "_front.ab"));
  }
  for (auto& [code, bridge] : area.Bridge) {
    const bool isPortal =
        code.starts_with(AreaResidents::NPC_PORTAL) && bridge && bridge->Npc && bridge->Npc->Type == "spine";
    const auto stands = [&](auto& entry) { return entry.second.Code == code; };
    if (!isPortal || std::ranges::none_of(response.Furnitures, stands)) continue;
    if (npcs.insert(bridge->Npc->Resource).second) size += loader.GetSkelNpcDownLoadSize(bridge->Npc->Resource + ".ab");
  }
  return size;
}

void AreaEntry::AskForDownload(const std::shared_ptr<DesignPreviewData>& design, Callback<void()> agreed) {
  AreaEnterAreaData area;
  if (design->Area) area.Size = design->Area->Size, area.Foundation = design->Area->Foundation;
  area.Portal = design->Portal;
  area.Furnitures = design->Furnitures;
  Start(_area, [this, bytes = MissingBytes(area, AreaResponse(area)), agreed]() -> Task<> {
    const bool agrees = co_await Agrees(bytes);
    _hasAgreed = agrees && PlaceDownload::IsMuch(bytes);
    if (agrees) agreed();
  });
}

Task<bool> AreaEntry::Agrees(int64_t bytes) {
  // New players have agreed to the download on the title screen.
  const bool hasJustAgreed = std::exchange(_hasAgreed, false) || Main().IsNew();
  if (!PlaceDownload::IsMuch(bytes) || hasJustAgreed) co_return true;
  const std::string size = Format::N2(float(double(bytes) / PlaceDownload::MEGABYTE)) + "MB";
  co_return co_await _download.Ask(Main(), size, "AreaEnter");
}

Task<bool> AreaEntry::MayDownload(int64_t bytes) {
  const bool agrees = co_await Agrees(bytes);
  if (agrees && bytes > 0) _download.Show(Main(), bytes);
  co_return agrees;
}

// ---- Music and effects

void AreaEntry::PlayAreaBgm(std::string areaId) {
  if (areaId.empty()) areaId = View().AreaId;
  if (areaId.empty()) return;  // the player is fishing
  const bool isOwn = areaId.starts_with("land-" + _area.UserAvatarId()) || areaId.starts_with("mock");
  const char* music = SoundBgmConstant::SoundSorceBgmUser;
  if (const Mood* const story = StoryOf(areaId)) music = story->Music;
  else if (areaId.starts_with("fishing_")) music = SoundBgmConstant::SoundSorceBgmFishing;
  else if (areaId.starts_with("event_")) music = SoundBgmConstant::SoundSorceBgmEvent;
  else if (isOwn && ModeUtility::IsAbundance) music = SoundBgmConstant::SoundSorceBgmAbundance;
  SoundManager::Instance().ChangeAndPlayBgm(music, true);
}

void AreaEntry::ApplyAreaEffect() {
  const std::string& id = View().AreaId;
  const Mood* const story = StoryOf(id);
  const EffectType effect = story ? story->Effect : id.starts_with("event_") ? AreaParticle : AreaParticlecloud;
  effect == CommonEmpty ? View().KillAreaEffect() : View().ApplyAreaEffect(effect);
}

void AreaEntry::ApplyShortcut() {
  _shortcutLock.Release();  // a former call may have left it, and it would cover the garden
  _shortcut = Start(_area, FollowShortcut());
}

/// Follows the shortcut after the celebrations and films that are due on arrival.
Task<> AreaEntry::FollowShortcut() {
  const auto isIdle = [this] { return GardenSight::IsIdle(Main()); };
  co_await Until(isIdle);
  View().Gestures.WaitingMotionLockScreen(-1);
  _shortcutLock = ScreenLock(SceneCanvas::Quest::Base);
  co_await Seconds(1.5);
  View().Gestures.WaitingMotionUnLockScreen(0);
  _shortcutLock.Release();
  Main().SuperShortcut();
}

void AreaEntry::Publish(MethodTable& methods) {
  methods.Add("WillEnterArea", *this, &AreaEntry::WillEnterArea);
  methods.Add("OnAreaEnter", *this, &AreaEntry::OnAreaEnter);
  methods.Add("OnRequestAreaEnter", *this, &AreaEntry::OnRequestAreaEnter);
  methods.Add("ResetGardenArea", *this, &AreaEntry::ResetGardenArea);
  methods.Add("AskForDownload", *this, &AreaEntry::AskForDownload);
  methods.Add("ExcuteDownloadFurniture", [this] { _download.Answer(true); });
  methods.Add("CancelDownloadFurniture", [this] {
    _download.Answer(false);
    HideLoading();
  });
  methods.Add("PlayAreaBgm", *this, &AreaEntry::PlayAreaBgm);
  methods.Add("ApplyAreaEffect", [this](const std::string&) { ApplyAreaEffect(); });
  methods.Add("KillAreaEffect", [this] { View().KillAreaEffect(); });
  methods.Add("UpdateSkyTimeSlot", [this](TimeSlot slot) { View().SkyView().UpdateTimeSlot(slot); });
  methods.Add("ApplyShortcut", *this, &AreaEntry::ApplyShortcut);
}

}  // namespace Halvo
