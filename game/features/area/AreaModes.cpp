#include "game/features/area/AreaModes.h"

#include "game/core/services/ModeUtility.h"
#include "game/core/services/SoundManager.h"
#include "game/features/area/AreaPresenter.h"
#include "game/framework/GardenPanels.h"
#include "game/platform/NativePlatformManager.h"

namespace Halvo {
namespace {

ILogger& AreaLog() { return Logger::GetLogger(LoggerType::AreaAreaPresenter); }
std::string At(Vec3 cell) { return Coordinate::From(cell).ToString(); }

/// Returns the scene of the panel that is open in this mode.
const ProjectScene* OpenPanel(SelectMode mode) {
  switch (mode) {
    case SelectMode::Pocket: return &ProjectScene::Pocket();
    case SelectMode::FarmAnimal: return &ProjectScene::FarmAnimal();
    case SelectMode::Skinset: return &ProjectScene::Skinset();
    default: return nullptr;
  }
}

/// Returns the mode whose tools are shown in the current one: panels and drawers keep the tools of the mode below. The
/// editor and photo mode have tools of their own.
SelectMode ToolsToShow() {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  const SelectMode shown = mode == SelectMode::Information || HasDrawer(mode) ? ModeUtility::BeforeAreaMode : mode;
  return IsFurnishing(shown) || shown == SelectMode::Camera ? SelectMode::HideUI : shown;
}

}  // namespace

void AreaModes::Set(SelectMode mode) {
  _area.SelectMode.Set(mode);
  View().MultiSelect.ResetMultiSelector();
}

void AreaModes::End(std::initializer_list<SelectMode> modes) {
  if (std::ranges::find(modes, _area.SelectMode.Get()) != modes.end()) Set(ModeUtility::BeforeAreaMode);
}

void AreaModes::WillChangeSelectMode(SelectMode next) {
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  _area.Selection.ClearSingleSelect();
  if (IsGardenJob(mode) && next != SelectMode::Normal && !HasTools(next)) {
    View().MultiSelect.ResetMultiSelector();
    if (Self()) Self()->Avatar().PlayAction("joy", false);
  } else if (mode == SelectMode::ShowFriendsList) {
    Pipe(ProjectScene::Friends(), "HideUIMotion", true, false, false);
  } else if (const auto* const scene = OpenPanel(mode)) {
    Pipe(*scene, "HideUIMotion", true, false, true);
  } else if (mode == SelectMode::Information) {
    CloseGardenPanels(Main(), true, false);
  }

  const bool isReturning = !_covered.empty() && next == _covered.back();
  if (isReturning) _covered.pop_back();
  else if (next == SelectMode::Normal || next == SelectMode::Playing || HasTools(next)) _covered.clear();
  else if (IsPerforming(mode)) _covered.push_back(mode);
  ModeUtility::BeforeAreaMode = _covered.empty() ? SelectMode::Normal : _covered.back();
}

void AreaModes::CloseAll() {
  CloseAllPanels(Main());
  Set(SelectMode::Normal);
}

void AreaModes::ShowTools(SelectMode before) {
  const SelectMode mode = ModeUtility::CurrentAreaMode, tools = ToolsToShow();
  if (IsPerforming(before) || IsPerforming(mode)) Pipe(ProjectScene::GlobalUI(), "FollowMode");
  if (std::exchange(_shownTools, tools) != tools) Pipe(ProjectScene::AreaUI(), "ShowTools", tools);
  // Drawers cover half of the information icons and the counters, so these are hidden.
  const bool isOpen = HasDrawer(mode), wasOpen = HasDrawer(before);
  if (isOpen) Pipe(ProjectScene::GlobalUI(), "SetMode", mode);
  else if (wasOpen && tools == SelectMode::Normal) Pipe(ProjectScene::GlobalUI(), "SetMode", tools);
  if (isOpen && !wasOpen) Pipe(ProjectScene::InformationUI(), "HideUIMotion");
  if (wasOpen && !isOpen && tools == SelectMode::Normal) Pipe(ProjectScene::InformationUI(), "ShowUIMotion");
}

// ---- Opening other scenes

/// Restores camera and mode if the other scene could not be opened.
void AreaModes::RestoreUI() {
  _area.Hooks.SymblZoomOutMotion({}, 0);
  if (_area.SelectMode.Get() == SelectMode::Information)
    _area.Own.SetForceSelfAreaAvatarStatus(AreaAvatarStatus::Normal);
  End({SelectMode::HideUI, SelectMode::Information});
}

void AreaModes::OpenCommand(PipeCommand command) {
  OpenBehindLoading(std::move(command), TipsType::None, {_area, [this] { RestoreUI(); }});
}

void AreaModes::OpenProduction(Vec3 cell, const ProductionType& type) {
  const bool isCooking = &type == &ProductionType::Cooking();
  const auto& book = isCooking ? ProjectScene::CookingBook() : ProjectScene::CraftBook();
  const auto* const furniture = View().Garden().GetObjectByCoord<FurnitureBehaviour>(cell);
  if (!furniture || (!isCooking && &type != &ProductionType::Craft())) return;
  AreaLog().Debug("ProductionFurniture selected. Coord: ", At(cell));
  const IdeaBookOpenData data{
      .Id = furniture->Id(), .FurnitureCode = furniture->Code(), .FurnitureCoord = cell, .Type = "production"};
  Open(book, "OpenIdeaBook", data);
}

void AreaModes::OpenBbs() {
  constexpr std::string_view LAND = "land-";
  if (!View().AreaId.starts_with(LAND)) return;
  _area.Own.SetForceSelfAreaAvatarStatus(AreaAvatarStatus::OtherUI);
  Set(SelectMode::Information);
  const auto owner = Main().IsSelfArea() ? Main().GetSelfAvatarData() : Model().OwnerData;
  Open(ProjectScene::Bbs(), "OpenBbs", View().AreaId.substr(LAND.size()), owner ? owner->Name : std::string(), "self");
}

void AreaModes::OpenShop(const std::string& code, const WeakRef<AreaAvatarView>& npc) {
  OpenShopBehindLoading(
      ProjectScene::DivurShop(),
      [=] { return PipeCommand(ProjectScene::DivurShop(), "OpenShop", PipeCommand::List(code, npc, "", "", "area")); },
      {_area, [this] { RestoreUI(); }});
}

// ---- Events of the view

void AreaModes::DefineViewHandling() {
  DefineTaps();
  DefineNpcs();
  DefineGardening();
  DefineEditing();
  DefineAvatars();
}

void AreaModes::DefineTaps() {
  AreaBehaviour& view = View();
  view.OnSoilSelected.Subscribe(_area, [this](Vec3 cell) {
    if (!Main().IsSelfArea()) return;
    AreaLog().Debug("Soil selected. Coord: ", At(cell));
    Pipe(ProjectScene::AreaUI(), "OnClickPlantModeButton");
    SoundManager::Instance().PlaySe(SoundConstant::SoundSorceTapObject);
  });
  view.OnPlantTapped.Subscribe(_area, [this](Vec3 cell, const std::string& code) {
    AreaLog().Debug("Plant tapped. Coord: ", At(cell), ", Code: ", code);
    _area.Selection.SetAreaUISelectMode(cell);
  });
  view.OnClearSingleSelect.Subscribe(_area, [this] { _area.Selection.ClearSingleSelect(); });
  view.OnProductionFurnitureSelected.Subscribe(_area, [this](Vec3 cell, const ProductionType* type) {
    const auto front = _area.Production.GetReachableProductionFurnitureFrontCoord(Coordinate::From(cell));
    if (!front) return ShowErrorToast("家具の前に立てるようにしてください");
    View().Windows.OpenProductionWindow(cell, *type, *front);
    SoundManager::Instance().PlaySe(SoundConstant::SoundSorceTapObject);
    if (Main().IsTutorial()) Model().IsShowedCookingTutorial = true;
  });
  view.OnOpenProductionWindow.Subscribe(_area,
                                        [this](Vec3 cell, const ProductionType* type) { OpenProduction(cell, *type); });
  view.OnBbsFurnitureSelected.Subscribe(_area, [this] { OpenBbs(); });
  view.OnGachaFurnitureSelected.Subscribe(
      _area, [this](const std::string& code) { Pipe(ProjectScene::GlobalUI(), "OnClickGachaButton", code, ""); });
  view.OnOpenFishing.Subscribe(_area, [this] {
    if (Main().IsSelfArea()) Open(ProjectScene::FishingInformationUI(), "OpenScene", "", "", false);
  });
  view.OnCloseMenuUI.Subscribe(_area, [this] {
    Pipe(ProjectScene::GlobalUI(), "CloseMenu", 0.f);
    Pipe(ProjectScene::AreaUI(), "CloseGardeningMenu", 0.f);
  });
  view.OnCloseInfoUI.Subscribe(_area, [this] { End({SelectMode::Information}); });
  view.OnEndPullUpUI.Subscribe(_area, [this] {
    if (const auto* const scene = OpenPanel(_area.SelectMode.Get())) Pipe(*scene, "HideUIMotion", true, true, true);
  });
  view.OnEndShowFriendsList.Subscribe(_area, [this] { Pipe(ProjectScene::Friends(), "OnEndShowFriendsList", false); });
}

void AreaModes::DefineNpcs() {
  AreaBehaviour& view = View();
  view.OnHideAreaUI.Subscribe(_area, [this] { Set(SelectMode::HideUI); });
  view.OnSelectExchangeNpc.Subscribe(_area, [this](const std::string& code, const WeakRef<AreaAvatarView>& npc) {
    Open(ProjectScene::Exchange(), "OpenExchange", code, npc);
  });
  view.OnSelectShopNpc.Subscribe(
      _area, [this](const std::string& code, const WeakRef<AreaAvatarView>& npc) { OpenShop(code, npc); });
  for (auto* const event : {&view.OnSelectGiveNpc, &view.OnSelectSellNpc}) {
    event->Subscribe(_area, [this](const std::string& code, const WeakRef<AreaAvatarView>& npc) {
      Open(ProjectScene::Delivery(), "Open", code, npc);
    });
  }
}

void AreaModes::DefineGardening() {
  AreaBehaviour& view = View();
  view.MultiSelect.Cells.ObserveSelectingCountChanged.Subscribe(_area, [this](int count) {
    Pipe(ProjectScene::AreaUI(), std::string(count < 1 ? "DisableDecideButton" : "EnableDecideButton"));
  });
  view.OnWorkedPlantTapped.Subscribe(_area, [this](Vec3 cell) { ExplainRefusal(cell); });
  view.OnUpdateSelectedPlantInfoBalloon.Subscribe(_area, [this](Vec3 cell) {
    if (!Ask(ProjectScene::AreaUI(), "IsShowPlantStatus", false)) _area.Selection.ShowPlantStatusByCoord(cell);
  });
  view.OnHideSelectedPlantInfoBalloon.Subscribe(_area, [this] {
    Pipe(ProjectScene::AreaUI(), "OnHideSelectedPlantInfoBalloon");
    if (View().MultiSelect.Cells.GetSelectedCount() == 0) {
      Pipe(ProjectScene::AreaUI(), "ShowGardeninguUIDiscriprion");
    }
  });
}

/// Explains why the tapped plant can't be selected.
void AreaModes::ExplainRefusal(Vec3 cell) {
  AreaSelection& selection = _area.Selection;
  const PlantModel* const plant = Model().PlantAt(Coordinate::From(cell));
  if (!plant) return;
  const auto say = [&](const char* text, std::optional<double> wait = {}) {
    selection.CheckAndShowPlantErrorStatusByCoord(cell, text, wait);
  };
  switch (_area.SelectMode.Get()) {
    case SelectMode::Plant: return say("ここには植えられません");
    case SelectMode::Harvest: return plant->IsHarvestable() ? void() : say("まだ収穫できません");
    case SelectMode::Help:
      if (selection.IsCoordHelpable(cell)) return;
      return say(plant->IsFullWater() ? "お水が満タンです" : "お手伝い済みです");
    case SelectMode::Water: {
      if (selection.IsCoordWaterable(cell)) return;
      const double wait = plant->GetNextWaterableTime();
      if (plant->IsHarvestable()) say("すでに育っています");
      else if (plant->IsFullWater()) say("お水が満タンです");
      else if (wait > 0) say("", std::ceil(wait * 0.001));
      else say("お水があげられません");
      return;
    }
    case SelectMode::Item: {
      const auto& item = selection.SelectedItem();
      if (!item || Model().IsItemUsable(Coordinate::From(cell), item->Category)) return;
      if (item->Category == "boost") say("すでに育っています");
      else if (item->Category == "luck") say("すでに使用済みです");
      else if (item->Category == "shizukusan") say("すでに満水です");
      return;
    }
    default: return;
  }
}

void AreaModes::DefineEditing() {
  const auto& ui = ProjectScene::AreaUI();
  AreaBehaviour& view = View();
  const auto tell = [&](const Event<>& event, const char* name) {
    event.Subscribe(_area, [this, &ui, name] { Pipe(ui, std::string(name)); });
  };
  auto& manipulator = view.Manipulator;
  tell(manipulator.OnStartManipulation, "OnStartManipulation");
  tell(manipulator.OnFinishManipulation, "OnFinishManipulation");
  tell(view.OnEndShowPlantList, "OnEndShowPlantList");
  tell(view.OnEndShowFurnitureList, "OnEndShowFurnitureList");
  tell(view.OnHideEditDescription, "OnHideEditDescription");

  using SelectType = AreaObjectManipulator::SelectType;
  manipulator.OnEditFurnitureSelected.Subscribe(_area, [this](SelectType type, const WeakRef<IFurniture>& furniture) {
    _area.Edit.SelectFurniture(type, furniture);
  });
  manipulator.Restriction.SubscribeToChanges(_area, [this, &ui](const AreaEditOperationRestriction& restriction) {
    Pipe(ui, "ApplyEditMovementRestriction", restriction);
  });
  const auto removed = [this, &ui](const std::string& code) {
    Pipe(ui, "OnEditFurnitureRemoved", OrderedMap<int>{{code, 1}});
  };
  manipulator.OnEditFurnitureRemoved.Subscribe(_area, removed);
  manipulator.OnEditFurnitureRollbackRemove.Subscribe(_area, [this, removed](const std::string& code) {
    ShowErrorToast("設置できない場所にあった家具を\n倉庫に戻しました");
    removed(code);
  });
  manipulator.OnEditFurnitureRollbackMove.Subscribe(
      _area, [this] { ShowErrorToast("設置できない場所にあった家具を\n元あった場所へ戻しました"); });
  view.OnEditFurniturePut.Subscribe(_area,
                                    [this, &ui](const std::string& code) { Pipe(ui, "OnEditFurniturePut", code); });
  view.OnEditViewRaycast.Subscribe(_area, [this, &ui](bool on) { Pipe(ui, "OnEditViewRaycast", on); });
}

void AreaModes::DefineAvatars() {
  AreaBehaviour& view = View();
  view.Taps.OnTappedAvatar = [this](const std::string& code) {
    Pipe(ProjectScene::GlobalUI(), "ShowUserMiniProfile", code);
  };
  // Called in every frame while the camera moves, so the commands are reused.
  view.OnMoveCamera.Subscribe(
      _area, [this, toUI = PipeCommand(ProjectScene::AreaUI(), "OnMoveCamera"),
              toHud = PipeCommand(ProjectScene::GlobalUI(), "OnMoveCamera")](const CameraMove& move) mutable {
        for (PipeCommand* const command : {&toUI, &toHud}) {
          command->Args.resize(4);
          command->Args[0] = move.CenterPosition;
          command->Args[1] = move.Position;
          command->Args[2] = move.OrthographicSize;
          command->Args[3] = move.LimitDiff;
          Main().ReciprocateScene(*command);
        }
        Director().OnMoveCamera();
      });

  auto& director = Director();
  director.StartMoveAvatar.Subscribe(_area, [this](const std::string& code, Vec3 to) {
    if (code != _area.UserAvatarId()) return;
    _area.Visitors.RequestAreaUserMove(to, {});
    if (_area.SelectMode.Get() == SelectMode::Plant) Pipe(ProjectScene::AreaUI(), "HideWillPlantBalloon");
  });
  director.StopMoveAvatar.Subscribe(_area, [this](const std::string& code, Vec3 cell, Direction direction) {
    if (code != _area.UserAvatarId()) return Sync().UpdateSyncDirection(code);
    _area.Visitors.RequestAreaUserMoveEnd(cell, direction);
    if (_area.SelectMode.Get() == SelectMode::Plant) Pipe(ProjectScene::AreaUI(), "ShowWillPlantBalloon");
  });
  view.RequestAvatarAction.Subscribe(_area, [this](const std::string& code) { _area.Own.RequestAreaUserAction(code); });
}

// ---- Functions for other scenes

void AreaModes::Publish(MethodTable& methods) {
  const auto mode = [this](SelectMode mode) { return [this, mode] { Set(mode); }; };
  // Called when a screen closes. Another mode that has started meanwhile continues.
  methods.Add("SetNormalMode", [this] { End({SelectMode::Information, SelectMode::Camera, SelectMode::Playing}); });
  methods.Add("SetCameraMode", mode(SelectMode::Camera));
  methods.Add("SetPlayingMode", mode(SelectMode::Playing));
  methods.Add("SetInformationMode", mode(SelectMode::Information));
  methods.Add("SetHideUIMode", mode(SelectMode::HideUI));  // a page covers the garden
  methods.Add("EndHideUIMode", [this] { End({SelectMode::HideUI}); });
  methods.Add("StartPullUpUI", [this](SelectMode mode) { _area.SelectMode.Set(mode); });
  methods.Add("EndPullUpUI", [this] { End({SelectMode::Pocket, SelectMode::FarmAnimal, SelectMode::Skinset}); });
  methods.Add("StartShowFriendsList", mode(SelectMode::ShowFriendsList));
  methods.Add("EndShowFriendsList", [this] { End({SelectMode::ShowFriendsList}); });
  methods.Add("GetCurrentCameraZoomRatio", [this] { return View().CameraWork.CurrentCameraZoomRatio(); });
  methods.Add("CoordToUIPosition", [this](Vec2 cell, const std::string&) {
    return View().CameraWork.CoordToUIPosition({cell.x, cell.y});
  });
  methods.Add("CoordToUIPositionWithHeight",
              [this](Vec3 cell, const std::string&) { return View().CameraWork.CoordToUIPosition(cell); });
  methods.Add("ZoomCameraMin", [this] { View().CameraWork.ShowLandscape(); });
  methods.Add("LeaveLandscape", [this] { View().CameraWork.LeaveLandscape(); });
}

}  // namespace Halvo
