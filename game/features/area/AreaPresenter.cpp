#include "game/features/area/AreaPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/content/ContentLoader.h"
#include "game/core/services/ModeUtility.h"

namespace Halvo {

AreaBehaviour& AreaSubPresenter::View() const { return _area.View(); }
AreaModel& AreaSubPresenter::Model() const { return _area.Model; }
IMainPresenter& AreaSubPresenter::Main() const { return _area.Main(); }

void AreaPresenter::OnInitialize() {
  _view->Initialize(SceneName(), ContentLoader());
  Model.OnSoilAdded.Subscribe(*this, [this](const std::shared_ptr<SoilModel>& soil, Coordinate coord, bool doMotion) {
    Gardening.PutSoil(*soil, coord, doMotion);
  });
  Model.OnPlantAdded.Subscribe(*this,
                               [this](Coordinate coord, const std::shared_ptr<PlantModel>& plant, bool doMotion) {
                                 Start(*this, Gardening.PutPlant(plant, coord, doMotion));
                                 Gardening.ObservePlant(plant, coord);
                               });
  Model.OnPlantRemoved.Subscribe(*this, [this](uint64_t id) { _view->Placement.Remove(id); });
  Scenery.Initialize();
  FollowModes();
  Modes.DefineViewHandling();
}

void AreaPresenter::FollowModes() {
  const auto isDrawer = [](Halvo::SelectMode mode) {
    return IsPullUp(mode) || mode == Halvo::SelectMode::ShowFriendsList;
  };
  SelectMode.Subscribe(*this, [this, isDrawer](Halvo::SelectMode next) {
    Modes.WillChangeSelectMode(next);
    // Panels at the bottom cover half of the information icons and the counters, so these are hidden.
    const bool isOpen = isDrawer(next), wasOpen = isDrawer(ModeUtility::CurrentAreaMode);
    const bool isBack = next == Halvo::SelectMode::Normal || next == Halvo::SelectMode::Information;
    if (IsPullUp(next)) Pipe(ProjectScene::GlobalUI(), "SetMode", next);
    else if (IsPullUp(ModeUtility::CurrentAreaMode) && isBack)
      Pipe(ProjectScene::GlobalUI(), "SetMode", Halvo::SelectMode::Normal);
    if (isOpen && !wasOpen) Pipe(ProjectScene::InformationUI(), "HideUIMotion");
    if (wasOpen && isBack) Pipe(ProjectScene::InformationUI(), "ShowUIMotion");
    ModeUtility::BeforeAreaMode = std::exchange(ModeUtility::CurrentAreaMode, next);
    _view->Gestures.ChangeSelectMode();
    Own.ChackSelfAreaAvatarStatus();
    if (next == Halvo::SelectMode::Normal) Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
  });
  SelectForceMode.Subscribe(*this, [this](Halvo::SelectMode mode) {
    ModeUtility::ForceAreaMotionMode = mode;
    Own.ChackSelfAreaAvatarStatus();
  });
  SelectAbundanceMode.Subscribe(*this, [this](bool isAbundance) {
    ModeUtility::IsAbundance = isAbundance;
    Own.ChackSelfAreaAvatarStatus();
  });
}

void AreaPresenter::Close() {
  Own.Unbind();
  Loading.Stop();
  Arrival.CancelOwnerMemo();
  Scenery.CancelLoads();
  Entry.HideDownloadState();
  Visitors.StopPutting();
  Edit.CancelAllAvatarMove(false);
  Films.StopFilm();
  Residents.Stop();
  _view->GardenSyncAreaAvatarManager.ResetAllSyncData();
  _view->Close();
}

void AreaPresenter::SetAreaEnterProcess() {
  _isStartAreaEnterProcess = true;
  _view->GardenSyncAreaAvatarManager.SetStopSyncUpdateMove(true);
}

void AreaPresenter::EndAreaEnterProcess() {
  _isStartAreaEnterProcess = false;
  Visitors.ResumeMoves();
  Own.ApplyPendingLook();
}

void AreaPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("SetUserId", [this](std::string code) { _userAvatarId = std::move(code); });
  methods.Add("GetAreaId", [this] { return _view->AreaId; });
  methods.Add("IsEndAreaEnterProcess", *this, &AreaPresenter::IsEndAreaEnterProcess);
  methods.Add("SetAreaEnterProcess", *this, &AreaPresenter::SetAreaEnterProcess);
  methods.Add("EndAreaEnterProcess", *this, &AreaPresenter::EndAreaEnterProcess);
  methods.Add("SetAbundance", [this](bool isAbundance) { SelectAbundanceMode.Set(isAbundance); });
  const auto showGrid = [this](bool on) {
    return [this, on] {
      _view->Marks.IsGridLinesActive(on);
      _view->IsAvatarRouteLinesActive(on);
    };
  };
  methods.Add("EnableDebugGridRendering", showGrid(true));
  methods.Add("DisableDebugGridRendering", showGrid(false));
  methods.Add("EnableDebugCellPositionRendering", [this] { _view->IsCellPositionIndicatorActive(true); });
  methods.Add("DisableDebugCellPositionRendering", [this] { _view->IsCellPositionIndicatorActive(false); });
  Entry.Publish(methods);
  Loading.Publish(methods);
  News.Publish(methods);
  Modes.Publish(methods);
  Selection.Publish(methods);
  Gardening.Publish(methods);
  Edit.Publish(methods);
  Save.Publish(methods);
  Residents.Publish(methods);
  Films.Publish(methods);
  Visitors.Publish(methods);
  Own.Publish(methods);
  Hooks.Publish(methods);
}

REGISTER_COMPONENT(AreaPresenter);

}  // namespace Halvo
