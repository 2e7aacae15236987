#include "game/features/garden/AreaUIPresenter.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/GardenPanels.h"
#include "game/framework/ViewConfiguration.h"
#include "game/protocol/commands/Quests.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

void AreaUIPresenter::OnInitialize() {
  _view->Initialize(SceneName());
  BindMenus();
  for (auto* part : SubPresenters()) part->Initialize(*this, Main(), _view->UITextureLoader());
  _view->HideAll();
}

void AreaUIPresenter::BindMenus() {
  auto& menu = _view->GardeningMenu();
  menu.GardeningMenuButton().OnClick([this] { OnMenuToggle(); });
  menu.OnOpen = [this] {
    for (auto* part : SubPresenters()) part->OnOpenGardeningMenu();
    _closeMenuTimer.Cancel();
  };
  menu.OnClose = [this] {
    for (auto* part : SubPresenters()) part->OnCloseGardeningMenu();
    _closeMenuTimer.Cancel();
  };
  _view->OtherAreaMenu().BackHomeButton().OnClick([this] { GoBackHome(); });
}

void AreaUIPresenter::Publish(MethodTable& methods) {
  BasePresenter::Publish(methods);
  methods.Add("WillEnterArea", *this, &AreaUIPresenter::WillEnterArea);
  methods.Add("DidEnterArea", *this, &AreaUIPresenter::DidEnterArea);
  methods.Add("Show", [this] { _view->Show(); });
  methods.Add("HideAll", [this] { _view->HideAll(); });

  methods.Add("ShowTools", *this, &AreaUIPresenter::ShowTools);
  // These ask the Area scene to change its mode.
  const auto ask = [&](const char* name, const char* change) {
    methods.Add(name, [this, change] { Pipe(ProjectScene::Area(), std::string(change)); });
  };
  methods.Add("SetHideUIMode", [this](bool) { Pipe(ProjectScene::Area(), "SetHideUIMode"); });
  for (auto name : {"SetShowUIMode", "EndAreaShopMode", "EndAreaList"}) ask(name, "EndHideUIMode");
  ask("EndFarmAnimal", "EndPullUpUI");
  ask("CancelHelpFromOtherUserAreaSave", "CancelHelp");
  ask("SetFriendListMode", "StartShowFriendsList");
  methods.Add("OnEndFriendListMode", [this](bool doResetSelfMode) {
    if (doResetSelfMode) Pipe(ProjectScene::Area(), "EndShowFriendsList");
  });

  methods.Add("StartCinemaMode", [this] { _view->ShowScreenUIMotion(); });
  methods.Add("EndCinemaMode", [this](bool doMotion) {
    _view->HideScreenUIMotion(doMotion);
    Pipe(ProjectScene::Area(), "EndHideUIMode");
  });
  methods.Add("HideCinemaMskUIMotion", [this](bool doMotion) { _view->HideScreenUIMotion(doMotion); });

  methods.Add("CloseGardeningMenu", *this, &AreaUIPresenter::CloseGardeningMenu);
  methods.Add("HideAllLockBalloon", *this, &AreaUIPresenter::HideAllLockBalloon);
  methods.Add("ShowBasketIcon", [this] { _view->GardeningMenu().ShowBasketIcon(); });
  methods.Add("UpdateItemFromDrop",
              [this](int val, bool isLast) { _view->GardeningMenu().UpdateItemFromDrop(val, isLast); });
  methods.Add("GoBackHome", *this, &AreaUIPresenter::GoBackHome);
  methods.Add("GoBack", *this, &AreaUIPresenter::GoBack);
  methods.Add("ShowPocket", [this] { PipeWakeIfNotRunning(ProjectScene::Pocket(), "OpenPocket", "heal", ""); });
  methods.Add("OnTappedDestination", *this, &AreaUIPresenter::OnTappedDestination);
  for (auto* part : SubPresenters()) part->Publish(methods);
}

void AreaUIPresenter::Close() {
  BasePresenter::Close();
  _view->GardeningMenu().HideUIMotion();
  _closeMenuTimer.Cancel();
}

// ---- Modes

void AreaUIPresenter::SetMode(SelectMode mode, Item useItemData) {
  Pipe(ProjectScene::Area(), "ClearSingleSelect");
  Pipe(ProjectScene::GlobalUI(), "SetMode", mode);
  constexpr std::pair<SelectMode, std::string_view> QUESTS[]{{SelectMode::Plant, "plant"},
                                                             {SelectMode::Water, "water"},
                                                             {SelectMode::Harvest, "harvest"},
                                                             {SelectMode::Item, "use"},
                                                             {SelectMode::Help, "help"}};
  DataList<EventTaskData> tasks;
  for (auto& [job, key] : QUESTS) {
    if (job != mode) continue;
    tasks = Main().ReciprocateScene({ProjectScene::Quest(), "GetQuestProceedTaskData", {std::string(key)}}).Or(tasks);
  }
  auto& balloon = _view->SelectedPlantInfoBalloon();
  balloon.SetQuestTaskData(std::move(tasks));
  balloon.SetUserItemData(useItemData);
  balloon.SetMode(mode);
  balloon.Hide();
  _view->GardeningUI().SelectedItemCount().Hide();
  _view->WillPlantBalloon().Hide();
  if (mode != SelectMode::ShowPlantList) _view->PlantList().HideUIMotion(true);
  _view->SetMode(mode, std::move(useItemData));
  if (mode == SelectMode::Normal) Pipe(ProjectScene::Quest(), "OnCheckArchiveTimeUp");
}

/// `mode`: normal, a gardening job, playing mode, or HideUI while something covers the garden or has tools of its own.
void AreaUIPresenter::ShowTools(SelectMode mode) {
  if (mode == SelectMode::Normal) return SetNormalMode(false);
  const bool isPlaying = mode == SelectMode::Playing;
  SetExclusiveMode(isPlaying ? SelectMode::HideUI : mode, mode == SelectMode::HideUI);
  if (isPlaying) Pipe(ProjectScene::GlobalUI(), "ShowTRMenuMotion");
  if (!HasTools(mode)) _view->GardeningUI().HideUIMotion(true);
}

void AreaUIPresenter::SetExclusiveMode(SelectMode mode, bool isHideTRMenuUI) {
  Pipe(ProjectScene::InformationUI(), "HideUIMotion");
  Pipe(ProjectScene::GlobalUI(), "HideUIMotion", isHideTRMenuUI);
  SetMode(mode, mode == SelectMode::Item ? _model.ItemInUse : nullptr);
  _view->GardeningMenu().HideUIMotion();
  _view->OtherAreaMenu().HideUIMotion(true);
  _view->HideMultipleTimeView(true);
}

void AreaUIPresenter::SetNormalMode(bool isEnter) {
  if (!isEnter) {
    Pipe(ProjectScene::InformationUI(), "ShowUIMotion");
    Pipe(ProjectScene::GlobalUI(), "ShowUIMotion");
  }
  SetMode(SelectMode::Normal);
  _view->GardeningMenu().CloseMenu(false);
  _view->GardeningUI().HideUIMotion(true);
  if (Main().IsSelfArea()) {
    _view->OtherAreaMenu().HideUIMotion(false);  // a screen that closed during the way home may have shown this menu
    _view->GardeningMenu().ShowUIMotion(isEnter);
  } else {
    _view->OtherAreaMenu().ShowUIMotion(isEnter, Main().IsUserArea());
  }
  ShowMultipleTimeView(isEnter, true);
}

void AreaUIPresenter::ShowMultipleTimeView(bool isAreaEnter, bool animation) {
  const bool isAlert = Main().ReciprocateScene({ProjectScene::CommonUI(), "IsShowingHeaderAlert"}).Or(false);
  _view->ShowMultipleTimeView(isAreaEnter, isAlert, animation);
}

// ---- Changing areas

void AreaUIPresenter::WillEnterArea() {
  _view->SelectedPlantInfoBalloon().Hide();
  _view->GardeningUI().SelectedItemCount().Hide();
  _view->WillPlantBalloon().Hide();
  CloseGardeningMenu(0);
  _view->GardeningMenu().HideUIMotion();
  _view->OtherAreaMenu().HideUIMotion(true);
  _view->HideMultipleTimeView(true);
  for (auto* part : SubPresenters()) part->WillEnterArea();
  _view->MultipleTimeView().CheckEndShowMultipleTimeView();
}

void AreaUIPresenter::DidEnterArea() {
  _view->Show();
  SetNormalMode(true);
  for (auto* part : SubPresenters()) part->DidEnterArea();
}

void AreaUIPresenter::GoBackHome() {
  ClosePanels();
  Main().RequestAreaEnter(Main().GetSelfAvatarData()->Code, true);
}

// ---- The menu

bool AreaUIPresenter::GoBack() {
  if (_view->GardeningUI().GardeningMode() == SelectMode::ShowPlantList) {
    Call("OnEndShowPlantList", {});
    return true;
  }
  const SelectMode mode = ModeUtility::CurrentAreaMode;
  if (mode == SelectMode::SelectFurniture) {
    Call("OnEndShowFurnitureList", {});
    return true;
  }
  if (IsEditOrRemoval(mode)) {
    Call("OnEndEditMode", {});
    return true;
  }
  if (mode == SelectMode::ShowFriendsList) {
    Pipe(ProjectScene::Friends(), "OnEndShowFriendsList", false);
    return true;
  }
  const bool isOpen = _view->GardeningMenu().IsMenuOpen();
  if (isOpen) CloseGardeningMenu(0);
  return isOpen;
}

void AreaUIPresenter::OnMenuToggle() {
  if (_view->GardeningMenu().OnToggleButton()) Pipe(ProjectScene::GlobalUI(), "CloseMenu", 0.0f);
  ClosePanels();
}

void AreaUIPresenter::ClosePanels() { CloseGardenPanels(Main(), true, true); }

void AreaUIPresenter::CloseGardeningMenu(float delay) {
  const auto close = [this] { _view->GardeningMenu().CloseMenu(true); };
  _closeMenuTimer.Cancel();
  if (delay <= 0) close();
  else _closeMenuTimer = After(*this, delay, close);
}

void AreaUIPresenter::HideAllLockBalloon(bool isSelf) {
  _view->GardeningMenu().FishingInformationButton().HideLockInfoBalloon();
  for (auto* part : SubPresenters()) part->HideLockBalloon();
  if (!isSelf) return;
  Pipe(ProjectScene::InformationUI(), "HideAllLockBalloon", false);
  Pipe(ProjectScene::GlobalUI(), "HideLockInfoBalloon", false);
}

/// `pos`: pixels from the upper left corner of the screen.
void AreaUIPresenter::OnTappedDestination(Vec2 pos, float cameraZoomRate) {
  auto& effect = _view->DestinationEffect();
  const Vec2 size = Vec2{56, 32} * cameraZoomRate;
  effect.SetSize(size.x, size.y);
  effect.SetPosition(ViewConfiguration::ToCanvas(pos.x) - size.x / 2, size.y / 2 - ViewConfiguration::ToCanvas(pos.y));
  effect.Show();
}

REGISTER_COMPONENT(AreaUIPresenter);

}  // namespace Halvo
