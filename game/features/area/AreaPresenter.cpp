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

/// Updates panels, tools, menus, gestures and music when SelectMode changes. Code that opens or closes one of them only
/// changes SelectMode.
void AreaPresenter::FollowModes() {
  ModeUtility::CurrentAreaMode = Halvo::SelectMode::Normal;  // this variable keeps its value when the game restarts
  SelectMode.Subscribe(*this, [this](Halvo::SelectMode next) {
    Modes.WillChangeSelectMode(next);
    const auto before = std::exchange(ModeUtility::CurrentAreaMode, next);
    _view->Gestures.ChangeSelectMode();
    Own.ChackSelfAreaAvatarStatus();
    Modes.ShowTools(before);
    // The page may have had music of its own. The gacha stays open while the owner's changes come.
    if (before == Halvo::SelectMode::HideUI && !Ask(ProjectScene::Gacha(), "IsOpen", false)) Entry.PlayAreaBgm({});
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
  Production.Publish(methods);
  Hooks.Publish(methods);
}

REGISTER_COMPONENT(AreaPresenter);

}  // namespace Halvo
