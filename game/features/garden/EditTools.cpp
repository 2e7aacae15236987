#include "game/features/garden/EditTools.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Canvas.h"
#include "game/core/names/AreaAvatarStatus.h"
#include "game/core/names/FirstSteps.h"
#include "game/core/names/TipsType.h"
#include "game/core/services/ModeUtility.h"
#include "game/features/garden/AreaUIPresenter.h"
#include "game/features/garden/FurnitureCategories.h"
#include "game/framework/Refetch.h"
#include "game/framework/SceneCanvasManager.h"

namespace Halvo {

using Canvases = SceneCanvas::AreaUI;

static const auto& AREA = ProjectScene::Area();

static void Lock(Canvases canvas) { SceneCanvasManager::Instance().LockScreen("AreaUI", int(canvas)); }
static void Unlock(Canvases canvas) { SceneCanvasManager::Instance().UnlockScreen("AreaUI", int(canvas)); }

void EditTools::Initialize(AreaUIPresenter& tools, IMainPresenter& main, WeakRef<ITextureLoader> loader) {
  AreaUISubPresenter::Initialize(tools, main, loader);
  _editModeView->Initialize(loader);
  _actionContinueConfirm->Initialize();
  _showSceneConfirmView->Initialize();
  BindMenu();
  BindView();
  BindList();
  BindButtons();
  BindQuestions();
  Refetch.Subscribe(*this, [this] {
    if (_editModeView->IsActive() && !_stock.SoilCapacity) RequestSoilCapacity();
  });
}

void EditTools::Publish(MethodTable& methods) {
  methods.Add("SetEditMode", *this, &EditTools::SetEditMode);
  methods.Add("ContinueEdit", [this] { OpenEditor(false); });
  methods.Add("OnClickAreaDesignButton", *this, &EditTools::OnClickAreaDesignButton);
  methods.Add("EndAreaDesign", [this](bool) { CallArea("EndAreaDesign"); });
  methods.Add("UnlockEditButton", *this, &EditTools::UnlockEditButton);
  methods.Add("BackFromStorageScene", *this, &EditTools::UnlockTrunkRoom);
  methods.Add("ShowFurnitureList", [this] { _editModeView->ShowItemList(); });
  methods.Add("OnEndEditMode", *this, &EditTools::OnClickSubmitButton);
  methods.Add("OnEndShowFurnitureList", [this] {
    CallArea("LeaveLandscape");
    _editModeView->HideDescription(true);
    _editModeView->ItemList().Lower(true, true);
  });

  // Sent by the Area scene about the held piece.
  const auto addMode = [&](const char* name, const EditModeType& type) {
    methods.Add(name, [this, &type] {
      _editModeView->ItemList().HideUIMotion(true);
      SetType(type);
    });
  };
  addMode("SetEditModeFreeMove", EditModeType::FreeMove());
  addMode("SetEditModeHorizontalMove", EditModeType::HorizontalMove());
  addMode("SetEditModeVerticalMove", EditModeType::VerticalMove());
  methods.Add("OnStartManipulation", [this] { _editModeView->OnStartManipulation(); });
  methods.Add("OnFinishManipulation", [this] { _editModeView->OnFinishManipulation(); });
  methods.Add("OnEditViewRaycast", [this](bool val) { _editModeView->BlocksRaycasts(val); });
  methods.Add("OnHideEditDescription", [this] { _editModeView->HideDescription(true); });
  methods.Add("ApplyEditMovementRestriction", [this](AreaEditOperationRestriction restriction) {
    _editModeView->ApplyEditMovementRestriction(restriction);
  });
  methods.Add("EnableBulkRemoveDecideButton", [this] { _editModeView->BulkRemoveModeView().SetDecideEnabled(true); });
  methods.Add("DisableBulkRemoveDecideButton", [this] { _editModeView->BulkRemoveModeView().SetDecideEnabled(false); });

  methods.Add("OnSelectFurinuteCategoryTab", *this, &EditTools::OnSelectFurinuteCategoryTab);
  methods.Add("SelectAreaFurniture", *this, &EditTools::SelectAreaFurniture);
  methods.Add("OnEditFurniturePut", *this, &EditTools::OnEditFurniturePut);
  methods.Add("OnEditFurnitureRemoved", *this, &EditTools::OnEditFurnitureRemoved);
}

void EditTools::BindMenu() {
  auto& menu = View().GardeningMenu();
  menu.EditButton().OnClick([this] { OnClickEditButton(); });
  menu.GardenDesignButton().OnClick([this] { OnClickAreaDesignButton(); });
  menu.FarmAnimalButton().OnClick([this] { OnClickFarmAnimalButton(); });
}

void EditTools::BindView() {
  auto& view = *_editModeView;
  const Action takeTouches{*this, [this] { _editModeView->BlocksRaycasts(true); }};
  view.SubmitButton().OnClick([this] { OnClickSubmitButton(); });
  view.SubmitButton().OnUp(takeTouches);
  view.ModeHintButton().OnUp(
      [this] { OpenManual(_editModeView->ModeHintButton().Host(), "furniture1", HintSortingOrder()); });
  view.TrunkRoomButton().OnClick([this] { OnClickTrunkRoomButton(); });
  view.OnShowItemList = [this] { CallArea("StartSelectFurnitureList"); };

  auto& balloon = view.SelectedItemBalloon();
  balloon.OnEnterSelectedFurniture = [this] { CallArea("EditStartPullOutFurniture"); };
  balloon.OnExitSelectedFurniture = [this](Vec2 screen) { PullOutFurniture(screen); };
  balloon.OnPointerUpBalloon = [this] {
    _isDraggedOut = false;
    CallArea("OnPointerUpBalloon");
  };
}

void EditTools::BindList() {
  auto& list = _editModeView->ItemList();
  list.RequestSearchFurniture = [this](const std::string& word) { SearchFurnitureList(word); };
  list.PreparePage = [this] { _furniture.More(); };
  _furniture.OnPage = [this](const auto& reply) { OnFurniturePage(*reply); };
  _furniture.OnFailed = [this] { _editModeView->ItemList().ForgetRequest(); };
  list.OnSelectFurnitureCategoryTab = [this](const std::string& category, const std::string& subCategory) {
    OnSelectFurinuteCategoryTab(category, subCategory, false);
  };
  list.OnCompleteLower = [this] { OnCompleteLowerFurnitureList(); };
  list.OnSelectFurniture = [this](const Item& item) { SelectFurniture(item); };
  list.OnRefuseFurniture = [this](const Item& item) {
    if (FurnitureCategories::FitsGarden(*item)) CanPut(item->Code);
    else ShowErrorToast("このお庭には置けません");
  };
  list.OnPullOutFurniture = [this](const Item& item, Vec2 screen) { PullOutFurnitureFromItemList(item, screen); };
  list.OnFavoriteFurniture = [this](const Item& item) { FavoriteFurniture(item); };
}

void EditTools::BindButtons() {
  auto& view = *_editModeView;
  auto& bar = view.ActionController();
  bar.OnSelectHorizontalMoveButton = [this] { SetMoveMode(EditModeType::HorizontalMove(), "EditChangeMoveModeXY"); };
  bar.OnSelectVerticalMoveButton = [this] { SetMoveMode(EditModeType::VerticalMove(), "EditChangeMoveModeZ"); };
  bar.OnSelectFreeMoveButton = [this] { SetMoveMode(EditModeType::FreeMove(), "EditChangeMoveModeFree"); };
  bar.OnSelectContinuousPutButton = [this] { SetContinuousPutMode(); };
  bar.OnSelectBulkRmoveButton = [this] { SetBulkRmoveMode(); };
  bar.OnSelectRotateButton = [this] {
    _editModeView->HideDescription(true);
    CallArea("EditRotateFurniture");
  };
  bar.OnSelectRemoveButton = [this] { ConfirmRemoveFurniture([this] { CallArea("EditRemoveFurniture"); }, false); };

  auto& bulk = view.BulkRemoveModeView();
  bulk.OnClickedAllSelectButton = [this] { CallArea("AllSelectRemovableAreaObject"); };
  bulk.OnClickedBackButton = [this] { CallArea("CancelBulkRemove"); };
  const Action clear{*this, [this] {
                       CallArea("DecideBulkRemove");
                       _editModeView->BulkRemoveModeView().SetDecideEnabled(false);
                     }};
  bulk.OnClickedDecideButton = [this, clear] { ConfirmRemoveFurniture(clear, true); };

  view.PositionController().RequestMoveFurniture = [this](int x, int y, int z) {
    _editModeView->HideDescription(true);
    Pipe(AREA, "EditMoveFurniture", x, y, z);
  };
  view.PositionController().RequestContinuousPutFurniture = [this](int x, int y) {
    RequestContinuousPutFurniture(x, y);
  };
}

void EditTools::BindQuestions() {
  _actionContinueConfirm->OnSelectedAction = [this](const Action& action) {
    action();
    HideEditConfirm();
  };
  _actionContinueConfirm->CloseButton().OnClick([this] { HideEditConfirm(); });
  _actionContinueConfirm->CloseButton().OnUp([this] { _editModeView->BlocksRaycasts(true); });
  _showSceneConfirmView->OnExcute = [this] { SaveAndOpenTrunkRoom(); };
  _showSceneConfirmView->OnCancel = [this] {
    Unlock(Canvases::Middle);
    _showSceneConfirmView->Hide();
  };
}

// ---- Starting

void EditTools::OnClickEditButton() {
  Presenter().HideAllLockBalloon(true);
  if (!Main().IsTutorial()) SetEditMode();
  else if (_editLockInfoBalloon) _editLockInfoBalloon->ShowUIMotion(true, 0);
}

void EditTools::SetEditMode() {
  const auto quest = Reciprocate(ProjectScene::Quest(), "GetBaseQuestId").Or(std::string());
  const bool firstAutoFaq = !_showedTutorialEditFaq && (quest == "story01_04" || quest == "story01_04_v2");
  if (firstAutoFaq) {
    _showedTutorialEditFaq = true;
    PipeWakeIfNotRunning(ProjectScene::Faq(), "OpenManualPage", "furniture1", 0.24f);
  }

  _stock.StartEditing(AskArea("GetPutFurnitureQuantity", 0), AskArea("IsEnabledOtherPortal", false));
  OpenEditor(firstAutoFaq);
}

void EditTools::OpenEditor(bool firstAutoFaq) {
  ShowCapacity(false);
  RequestSoilCapacity();

  _editModeView->ItemList().ResetCurrentTab();
  _editModeView->ItemList().ResetScrollPageView();
  CallArea("StartEdit");
  const auto& badges = Model().NotificationGardenMenuData;
  _editModeView->ShowUIMotion(badges && std::exchange(badges->Furniture, false), firstAutoFaq);
  View().GardeningMenu().HideNotification("gardenmenu_edit");
  _actionContinueConfirm->UncheckedAlertPlantRemove();
}

void EditTools::RequestSoilCapacity() {
  Send(AreaSoilMixCheckCommand(), {*this, [this](const std::shared_ptr<AreaSoilMixCheckData>& reply) {
                                     _stock.SetSoilCapacity(reply);
                                     ShowCapacity(true);
                                   }});
}

// ---- Ending

void EditTools::OnClickSubmitButton() {
  const auto cancel = [this] { EndEdit("CancelEdit"); };
  if (!AskArea("AnyChangeEdit", false)) return cancel();  // the Area scene puts down the held piece
  ShowEditConfirm(cancel, [this] { EndEdit("SaveEdit"); },
                  {.Message = "もようがえを終了します。\nお庭を保存して終わりますか？",
                   .CancelText = "保存しないで終わる",
                   .DecideText = "保存する",
                   .Alert = "※保存をしないともようがえ前のお庭に戻ってしまいます。",
                   .CanClose = true});
}

void EditTools::EndEdit(MethodName how, Action saved) {
  const bool saves = how == "SaveEdit";
  CallArea("EndEdit");
  _editModeView->HideUIMotion(true);
  if (saves) Pipe(AREA, std::move(how), saved);
  else CallArea(std::move(how));
}

// ---- Trunk room

void EditTools::OnClickTrunkRoomButton() {
  if (AskArea("AnyChangeEdit", false)) {
    Lock(Canvases::Middle);
    return _showSceneConfirmView->Show();
  }
  OpenTrunkRoom();
}

void EditTools::SaveAndOpenTrunkRoom() {
  Unlock(Canvases::Middle);
  _showSceneConfirmView->Hide();
  LockTrunkRoom();
  EndEdit("SaveEdit", {*this, [this] {
                         SetEditMode();
                         OpenTrunkRoom();
                       }});
}

void EditTools::OpenTrunkRoom() {
  LockTrunkRoom();
  OpenBehindLoading({ProjectScene::Storage(), "Open", {std::string("trunkroom")}}, TipsType::Trunkroom,
                    {*this, [this] { UnlockTrunkRoom(); }});
}

// ---- Copies of gardens, and animals

void EditTools::OnClickAreaDesignButton() {
  Pipe(AREA, "SetForceSelfAreaAvatarStatus", AreaAvatarStatus::EditArea);
  CallArea("StartAreaDesign");
  OpenBehindLoading({ProjectScene::AreaDesign(), "OpenAreaDesign"}, TipsType::AreaDesign,
                    {*this, [this] { CallArea("EndAreaDesign"); }});
  View().GardeningMenu().HideNotification("gardenmenu_oniwa");
  if (const auto& badges = Model().NotificationGardenMenuData) badges->Gardenbook = false;
}

void EditTools::OnClickFarmAnimalButton() {
  Presenter().CloseGardeningMenu(0.3f);
  PipeWakeIfNotRunning(ProjectScene::FarmAnimal(), "OpenFarmAnimal");
  View().GardeningMenu().HideNotification("gardenmenu_animal");
  if (const auto& badges = Model().NotificationGardenMenuData) badges->Animal = false;
}

// ---- Locks

void EditTools::LockTrunkRoom() {
  if (!std::exchange(_isTrunkRoomLocked, true)) Lock(Canvases::Front);
}

void EditTools::UnlockTrunkRoom() {
  if (std::exchange(_isTrunkRoomLocked, false)) Unlock(Canvases::Front);
}

void EditTools::DidEnterArea() {
  UnlockTrunkRoom();  // the lock is still there if saving the garden has failed
  if (Main().IsTutorial()) LockEditButton();
}

void EditTools::HideLockBalloon() {
  if (_editLockInfoBalloon) _editLockInfoBalloon->HideUIMotion(false);
}

void EditTools::LockEditButton() {
  auto& button = View().GardeningMenu().EditButton();
  button.PlayAnimation("lockMode", false);
  button.SetCancelPlayMotionMode(true);
  if (_editLockInfoBalloon) return;
  _editLockInfoBalloon = YRBalloon::AttachTo(button, "up", true);
  _editLockInfoBalloon->SetPosition(0, 28);
  _editLockInfoBalloon->SetText(LOCKED_DURING_TUTORIAL);
}

void EditTools::UnlockEditButton() {
  auto& button = View().GardeningMenu().EditButton();
  button.PlayAnimation("unlockMode", false);
  button.SetCancelPlayMotionMode(false);
  if (_editLockInfoBalloon) _editLockInfoBalloon->SetUseable(false);
}

// ---- Editing modes

/// Also cancels the selection of pieces to remove, even if the mode stays the same.
void EditTools::SetType(const EditModeType& type) {
  if (IsType(EditModeType::BulkRemove())) CallArea("CancelBulkRemove");
  _editModeView->SetMode(type);
}

void EditTools::SetMoveMode(const EditModeType& type, MethodName areaMode) {
  SetType(type);
  CallArea(std::move(areaMode));
}

void EditTools::SetContinuousPutMode() {
  SetType(EditModeType::ContinuousPut());
  CallArea("SetContinuousPutMode");  // the answer also enables the arrows towards which there is space
  DisablePortalContinuousPut(HeldCode());
}

void EditTools::DisablePortalContinuousPut(const std::string& code) {
  if (!IsType(EditModeType::ContinuousPut())) return;
  if (FurnitureCategories::IsPortal(code) || FurnitureCategories::IsOtherPortal(code)) {
    _editModeView->PositionController().DisableContinuousPut();
  }
}

void EditTools::SetBulkRmoveMode() {
  _editModeView->ItemList().HideUIMotion(true);
  SetType(EditModeType::BulkRemove());
  _editModeView->BulkRemoveModeView().SetDecideEnabled(false);
  CallArea("StartBulkRemove");
}

void EditTools::OnCompleteLowerFurnitureList() {
  _editModeView->OnCompleteCloseFurnitureList();
  const SelectMode mode = IsType(EditModeType::HorizontalMove()) || IsType(EditModeType::ContinuousPut())
                              ? SelectMode::EditMoveXY
                          : IsType(EditModeType::VerticalMove()) ? SelectMode::EditMoveZ
                          : IsType(EditModeType::BulkRemove())   ? SelectMode::EditBulkRemove
                                                                 : SelectMode::EditMoveFree;
  Pipe(AREA, "EndSelectFurnitureList", mode);
}

// ---- The held piece

void EditTools::RequestContinuousPutFurniture(int diffX, int diffY) {
  const std::string code = HeldCode();
  if (code.empty()) return;  // the last copy couldn't be placed, but the arrow is still pressed
  _editModeView->HideDescription(true);
  if (!_stock.Find(code)) {
    if (!_copying.Active()) _copying = Start(*this, CopyOnceKnown(code, diffX, diffY));
  } else if (CanPut(code)) {
    Pipe(AREA, "ContinuousPutFurniture", diffX, diffY);
  } else {
    CallArea("CancelEditPreparingFurniture");
  }
}

/// Loads the record of a piece that was selected only now, then places the copy.
Task<> EditTools::CopyOnceKnown(std::string code, int diffX, int diffY) {
  const EditModeType* const mode = _editModeView->Type();
  const auto reply = co_await Send(RequestFor(code));
  if (reply->List.empty()) co_return;
  RecieveSelectAreaFurniture(reply->List.front(), true);
  if (IsHeld(code) && IsType(*mode)) RequestContinuousPutFurniture(diffX, diffY);
}

void EditTools::ConfirmRemoveFurniture(Action remove, bool bulkMode) {
  const bool asks =
      !_actionContinueConfirm->CheckedAlertPlantRemove() && Reciprocate(AREA, "AnyRemovePlant", bulkMode).Or(false);
  if (!asks) return remove();
  ShowEditConfirm({}, std::move(remove),
                  {.Message = "植物が植えられている畑を選択中です。\n片付けてもよろしいですか？",
                   .CancelText = "もどる",
                   .DecideText = "はい",
                   .IsPlantRemoval = true});
}

void EditTools::ShowEditConfirm(Action onCancel, Action onContinue, const Question& question) {
  Lock(Canvases::BaseSkel);
  _actionContinueConfirm->UpdateData(std::move(onCancel), std::move(onContinue), question);
  _actionContinueConfirm->Show();
}

void EditTools::HideEditConfirm() {
  _actionContinueConfirm->Hide();
  Unlock(Canvases::BaseSkel);
}

REGISTER_COMPONENT(EditTools);

}  // namespace Halvo
