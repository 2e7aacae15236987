#include "game/features/garden/EditModeView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

static constexpr Vec2 MARGIN{24, 18};
static constexpr float TOP = -18;

static void Slide(BaseUIComponent& element, float y, bool in, Callback<void()> arrived = {}) {
  const auto& motion = MotionParameter::Instance();
  Motion::Cancel(element.Host(), Channel::Y);
  Motion::MoveY(element.Host(), y, in ? motion.UIShowDuration : motion.UIHideDuration)
      .With(in ? motion.UIShowGapEase : motion.UIHideEase)
      .OnEnd(std::move(arrived));
}

float EditModeView::LeftEdge() {
  return MARGIN.x + ViewConfiguration::SafeAreaLeft() - ViewConfiguration::SafeAreaFeelingLeft();
}

void EditModeView::Initialize(WeakRef<ITextureLoader> loader) {
  const Callback<void()> takeTouches{*this, [this] { BlocksRaycasts(true); }};
  HideDescription(true);
  _positionController->Initialize();
  _positionController->SetOnPointUp(takeTouches);
  _actionController->Initialize();
  _actionController->SetOnPointUp(takeTouches);
  _actionController->OpenModeSelector = [this] {
    _bulkRemoveModeView->HideUIMotion(true);
    _positionController->HideUIMotion(true);
    _actionController->HideUIHandButtons(true);
  };
  _selectedItemBalloon->Initialize(loader);
  _furnitureListButton->OnClick([this] { ShowItemList(); });
  _furnitureListButton->OnUp(takeTouches);
  _itemList->Initialize(loader);
  _itemList->OnPointUp = takeTouches;
  _bulkRemoveModeView->Initialize();
  _bulkRemoveModeView->SetOnPointUp(takeTouches);
  _bulkRemoveModeView->Show();  // the view itself stays active; only its buttons are hidden
  _selectedItemBalloon->AddTo(*_furnitureListButton);
  SetMode(EditModeType::FreeMove());
  HideUIMotion(false);
}

// ---- Showing and hiding

void EditModeView::ShowUIMotion(bool hasNotification, bool firstAutoFaq) {
  if (_hiding.Active()) OnHide();
  Show();
  _showing = StartRoutine(*this, SlideIn(hasNotification, firstAutoFaq));
}

Task<> EditModeView::SlideIn(bool hasNotification, bool firstAutoFaq) {
  co_await Seconds(0.14);
  Slide(*_submitButton, TOP, true);
  Slide(*_countTextContainer, -62, true);
  Slide(*_modeHintButton, -38, true, {*this, [this, firstAutoFaq] {
                                        if (!firstAutoFaq) return;
                                        const float scale = ViewConfiguration::EffectCanvasScale * 0.6f;
                                        YREffectManager::Instance().Play(
                                            EffectType::CommonGlittersmallyw, SortingLayerDefine::FrontUI,
                                            SceneCanvasManager::Instance().GetSortingOrder("AreaUI", 0),
                                            &_modeHintButton->Host(), {-7, 10, 0}, Vec2{scale, scale});
                                      }});
  Slide(*_trunkRoomButton, 2, true);
  _actionController->ShowUIModeButton();
  BlocksRaycasts(true);
  if (hasNotification) {
    ShowItemList();
  } else {
    ShowItemListButton();
    ShowDescription("家具をタップして動かそう！");
  }
}

void EditModeView::Reset(bool doMotion) {
  _showing.Cancel();
  _type = nullptr;
  HideDescription(false);
  HideItemListButton(doMotion);
  _actionController->HideUIModeButton(doMotion);
  _actionController->HideUIHandButtons(doMotion);
  _bulkRemoveModeView->HideUIMotion(doMotion);
  _positionController->HideUIMotion(doMotion);
  _itemList->HideUIMotion(doMotion);
}

void EditModeView::HideUIMotion(bool doMotion) {
  constexpr float COUNT = 48, HINT = 3, TRUNK_ROOM = 55, HIDE_SECONDS = 0.34f;
  if (doMotion) {
    if (!IsActive()) return;
    Reset(true);
    Slide(*_submitButton, 78, false);
    Slide(*_countTextContainer, COUNT, false);
    Slide(*_modeHintButton, HINT, false);
    Slide(*_trunkRoomButton, TRUNK_ROOM, false);
    _hiding = After(*this, HIDE_SECONDS, [this] { OnHide(); });
    return;
  }
  const float notch = ViewConfiguration::IsNotch() ? 8 : 0;
  Reset(false);
  _modeHintButton->SetPosition(-22 - notch, HINT);
  _trunkRoomButton->SetPosition(-43 - notch, TRUNK_ROOM);
  _submitButton->SetPosition(LeftEdge(), _submitButton->Height() + COUNT);
  _countTextContainer->SetPosition(LeftEdge(), COUNT);
  OnHide();
}

void EditModeView::OnHide() {
  _hiding.Cancel();
  Hide();
  SetMode(EditModeType::FreeMove());
  HideDescription(false);
  _actionController->HideUIHandButtons(false);
  _bulkRemoveModeView->HideUIMotion(false);
  HideItemListButton(false);
  _positionController->HideUIMotion(false);
}

// ---- Editing modes

static const char* DescriptionOf(const EditModeType& type) {
  if (type == EditModeType::Place()) return "ふきだしから家具を出してみよう！";
  if (type == EditModeType::ContinuousPut()) return "選択家具を矢印キーで複製できます";
  if (type == EditModeType::BulkRemove()) return "選択家具をまとめて片付ける事ができます";
  if (type == EditModeType::HorizontalMove()) return "選択家具を水平方向に移動できます";
  if (type == EditModeType::VerticalMove()) return "選択家具を垂直方向に移動できます";
  if (type == EditModeType::FreeMove()) return "家具を配置可能な場所へ移動できます";
  return nullptr;
}

void EditModeView::SetMode(const EditModeType& type) {
  if (_type == &type && !_actionController->IsOpen()) return;
  _type = &type;
  if (type == EditModeType::Init()) {
    _itemList->Lower(false, false);
    HideDescription(true);
    _actionController->SetMode(EditModeType::FreeMove());
  } else if (const char* const description = DescriptionOf(type)) {
    ShowDescription(description);
    if (type == EditModeType::Place()) _type = &EditModeType::FreeMove();
    _actionController->SetMode(*_type);
  }
  if (!_hasManipulation) OnFinishManipulation();
  ShowModeUI();
}

void EditModeView::ShowModeUI() {
  if (!_type) return;
  if (*_type == EditModeType::Init()) {
    _actionController->HideUIHandButtons(false);
    _bulkRemoveModeView->HideUIMotion(false);
    _positionController->HideUIMotion(false);
    return HideItemListButton(false);
  }
  ShowItemListButton();
  if (*_type == EditModeType::BulkRemove()) {
    _bulkRemoveModeView->ShowUIMotion();
    _actionController->HideUIHandButtons(true);
    _positionController->HideUIMotion(true);
  } else if (_hasManipulation) {
    _bulkRemoveModeView->HideUIMotion(true);
    _actionController->ShowUIHandButtons();
    if (*_type == EditModeType::VerticalMove()) _positionController->ShowVerticalController();
    else _positionController->ShowHorizontalController();
    if (*_type == EditModeType::ContinuousPut()) _positionController->SetContinuousPutMode();
    else _positionController->SetMoveMode();
  } else {
    _bulkRemoveModeView->HideUIMotion(true);
  }
}

void EditModeView::OnStartManipulation() {
  _hasManipulation = true;
  _actionController->CloseUIModePulldown();
  ShowModeUI();
}

void EditModeView::OnFinishManipulation() {
  _hasManipulation = false;
  _actionController->HideUIHandButtons(true);
  _positionController->HideUIMotion(true);
}

void EditModeView::ApplyEditMovementRestriction(const AreaEditOperationRestriction& restriction) {
  _actionController->ApplyEditMovementRestriction(restriction.Rotation, restriction.Remove);
  _positionController->ApplyEditMovementRestriction(restriction);
}

// ---- The list

void EditModeView::ShowItemList() {
  OnShowItemList();
  _actionController->CloseUIModePulldown();
  _bulkRemoveModeView->HideUIMotion(true);
  _itemList->Upper(true);
  HideItemListButton(true);
  ShowDescription("家具をえらぼう！");
}

void EditModeView::OnCompleteCloseFurnitureList() {
  ShowItemListButton();
  if (_type && *_type == EditModeType::BulkRemove()) _bulkRemoveModeView->ShowUIMotion();
}

void EditModeView::ShowItemListButton() {
  Slide(*_furnitureListButton, MARGIN.y + ViewConfiguration::SafeAreaBottom() * 0.7f, true);
}

void EditModeView::HideItemListButton(bool doMotion) {
  const float below = -_furnitureListButton->Height();
  if (doMotion) {
    Slide(*_furnitureListButton, below, false);
  } else {
    Motion::Cancel(_furnitureListButton->Host(), Channel::XY);
    _furnitureListButton->SetPosition(LeftEdge(), below);
  }
  HideSelectedItemBalloon(doMotion);
}

// ---- The selected piece

void EditModeView::UpdateSelectedItem(const std::shared_ptr<FurnitureData>& data, int usableQuantity,
                                      int enableQuantity, float showDelay) {
  if (_selectedItemBalloon->SetItemData(data, usableQuantity, enableQuantity)) ShowSelectedItemBalloon(showDelay);
}

void EditModeView::ShowSelectedItemBalloon(float delay) {
  Node& node = _selectedItemBalloon->Host();
  Motion::Cancel(node);
  _selectedItemBalloon->SetPosition(28, 45);
  node.SetScale({0.8f, 0.8f});
  const auto show = [this] { _selectedItemBalloon->Show(); };
  if (delay == 0) show();
  Motion::Scale(node, {1, 1}, MotionParameter::Instance().UIShowDuration)
      .With(Ease::OutBack)
      .Delay(delay)
      .OnStart(show);
}

void EditModeView::HideSelectedItemBalloon(bool doMotion) {
  Node& node = _selectedItemBalloon->Host();
  Motion::Cancel(node);
  _selectedItemBalloon->Reset();
  const auto hide = [this] { _selectedItemBalloon->Hide(); };
  if (doMotion) {
    Motion::MoveY(node, 29, 0.12f).With(MotionParameter::Instance().UIHideEase).OnEnd(hide);
  } else {
    hide();
    _selectedItemBalloon->SetPosition(28, 33);
  }
}

// ---- Texts

void EditModeView::ShowDescription(const std::string& description) {
  constexpr float WIDTH = 280, LINE = 24;
  YRText& label = _descriptionLabelImage->SetLabelText(description).LabelText();
  const float needed = label.TextPreferredWidth();
  _descriptionContainer->SetSize(needed + 20 > WIDTH ? needed + 24 : WIDTH, LINE);
  const float height = label.TextPreferredHeight() > LINE ? 2 * LINE : LINE;
  _descriptionContainer->SetSize(_descriptionContainer->Width(), height);
  _descriptionContainer->SetPosition(_descriptionContainer->X(), height);
  _descriptionContainer->Show();
  _isHideMotionDescription = false;
  Slide(*_descriptionContainer, TOP, true);
}

void EditModeView::HideDescription(bool hide) {
  if (!_descriptionContainer->IsActive() || _isHideMotionDescription) return;
  _isHideMotionDescription = hide;
  Slide(*_descriptionContainer, 46, false, {*this, [this, hide] {
                                              if (!hide) return;
                                              _isHideMotionDescription = false;
                                              _descriptionContainer->Hide();
                                            }});
}

void EditModeView::SetPutCountText(YRText& maxText, YRText& countText, int count, int max) {
  constexpr int FEW = 10;
  maxText.SetText("/" + std::to_string(max));
  countText.SetText(std::to_string(max - count));
  countText.SetYRColor(count > FEW ? YRColor::Brown99784C : YRColor::PinkFF7C79);
}

REGISTER_COMPONENT(EditModeView);

}  // namespace Halvo
