#include "game/features/garden/EditButtons.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"
#include "game/framework/ViewConfiguration.h"

namespace Halvo {

static void ScaleTo(BaseUIComponent& element, float to, float seconds) {
  Motion::Cancel(element.Host(), Channel::Scale);
  Motion::Scale(element.Host(), {to, to}, seconds).With(Ease::OutBack);
}
static void ScaleTo(BaseUIComponent& element, float from, float to, float seconds) {
  element.Host().SetScale({from, from});
  ScaleTo(element, to, seconds);
}

// ---- Round buttons

void EditModeButton::OnWake() {
  YRBaseButton::OnWake();
  _enableIconImage = _iconImage->ImageComponent().Picture;
  _enableIconImageRotate = _iconImage->ImageComponent().Rotation;
  ApplyStatus();
}

void EditModeButton::ApplyStatus() {
  const bool on = Enabled();
  BaseImage->SetImage(on ? _normalBackgroundImage : _disableBackgroundImage);
  _iconImage->SetImage(on ? _enableIconImage : _disableIconImage);
  _iconImage->ImageComponent().Rotation = on ? _enableIconImageRotate : 0;
}

void EditModeButton::Enable() {
  YRBaseButton::Enable();
  ApplyStatus();
}

void EditModeButton::Disable() {
  YRBaseButton::Disable();
  ApplyStatus();
}

void EditModeButton::FadeIn() {
  constexpr float FADE = 0.14f;
  _isHiding = false;
  Motion::Cancel(CanvasGroup());
  Motion::Fade(CanvasGroup(), 1, FADE);
}

void EditModeButton::ShowUIMotion() {
  constexpr float POP = 0.34f;
  if (IsActive() && !_isHiding) return;
  const bool isNew = !IsActive();
  if (isNew) {
    ApplyStatus();  // if the button was hidden while pressed, OnUp wasn't called
    CanvasGroup().Alpha = 0;
    Show();
  }
  FadeIn();
  isNew ? ScaleTo(*this, 1.2f, 1, POP) : ScaleTo(*this, 1, POP);
}

void EditModeButton::HideUIMotion(bool doMotion) {
  constexpr float FADE = 0.14f;
  Motion::Cancel(CanvasGroup());
  _isHiding = doMotion;
  const auto hide = [this] {
    _isHiding = false;
    Hide();
  };
  if (doMotion) {
    Motion::Fade(CanvasGroup(), 0, FADE).OnEnd(hide);
  } else {
    CanvasGroup().Alpha = 0;
    hide();
  }
}

void EditModeButton::OnDown(const Pointer& pointer) {
  if (!Enabled()) return;
  BaseImage->SetImage(_tappedBackgroundImage);
  ScaleTo(*this, 1, 1.2f, 0.16f);
  YRBaseButton::OnDown(pointer);
}

void EditModeButton::OnUp(const Pointer& pointer) {
  ApplyStatus();
  ScaleTo(*this, 1.2f, 1, 0.34f);
  YRBaseButton::OnUp(pointer);
}

// ---- Menu of editing modes

void EditModePullDownItem::OnWake() {
  YRBaseButton::OnWake();
  _enableIconImage = _iconImage->ImageComponent().Picture;
  ApplyStatus();
}

void EditModePullDownItem::ApplyStatus() {
  const auto& background = IsSelected() ? _selectedBackgroundImage : _selectableBackgroundImage;
  _openImage->SetImage(Enabled() ? background : _disableBackgroundImage);
  _iconImage->SetImage(Enabled() ? _enableIconImage : _disableIconImage);
}

void EditModePullDownItem::Enable() {
  YRBaseButton::Enable();
  ApplyStatus();
}

void EditModePullDownItem::Disable() {
  YRBaseButton::Disable();
  ApplyStatus();
}

void EditModePullDownItem::Select() {
  YRBaseButton::Select();
  _openImage->SetImage(_selectedBackgroundImage);
}

void EditModePullDownItem::Unselect() {
  YRBaseButton::Unselect();
  ApplyStatus();
}

void EditModePullDownItem::Open() {
  _openImage->SetColor(0xFFFFFF, 0);
  _openImage->ShowGradually(1, {}, 0.12f);
}

void EditModePullDownItem::ShowSelected(bool useHilight) {
  _openImage->ResetGradually();
  Select();
  _openImage->SetColor(0xFFFFFF, useHilight ? 1 : 0);
}

void EditModePullDownItem::HideSelectedLight() { _openImage->HideGradually({}, 0.6f, Ease::Linear, 0.4f); }

void EditModePullDownItem::OnDown(const Pointer& pointer) {
  if (!Enabled()) return;
  _openImage->SetImage(_selectedBackgroundImage);
  OnDownArrow(IsSelected());
  ScaleTo(*this, 1, 1.1f, 0.1f);
  YRBaseButton::OnDown(pointer);
}

void EditModePullDownItem::OnUp(const Pointer& pointer) {
  ApplyStatus();
  YRBaseButton::OnUp(pointer);
  OnUpArrow(IsSelected());
  ScaleTo(*this, 1.1f, 1, 0.26f);
  _onPointUp();
}

static constexpr float FOLDED_Y = -22;

void EditModePullDown::OnWake() {
  BaseUIComponent::OnWake();
  _marginY = _buttons.front()->Height() + 6;
  for (auto& item : _buttons) {
    item->OnDownArrow = [this](bool isSelected) {
      if (isSelected) ScaleTo(*_arrow, 1, 1.1f, 0.1f);
    };
    item->OnUpArrow = [this](bool isSelected) {
      if (isSelected) ScaleTo(*_arrow, 1.1f, 1, 0.26f);
    };
  }
  SelectedButton(*_buttons.front(), true);
}

void EditModePullDown::ShowOpened(bool opened) {
  _opened = opened;
  _arrow->SetImage(opened ? _downImage : _upImage);
}

void EditModePullDown::MoveTo(EditModePullDownItem& item, float y, Callback<void()> arrived) {
  Motion::Cancel(item.Host(), Channel::XY);
  Motion::MoveY(item.Host(), y, 0.16f).With(Ease::InOutQuad).OnEnd(std::move(arrived));
}

void EditModePullDown::SelectedButton(EditModePullDownItem& selected, bool useSelectedHilight) {
  _selectedButton = selected;
  selected.Host().ToFront();
  _arrow->Host().ToFront();
  ShowOpened(false);
  for (auto& item : _buttons) {
    if (item == _selectedButton) {
      item->ShowSelected(useSelectedHilight);
      item->Show();
      if (useSelectedHilight) item->HideSelectedLight();
    } else {
      item->Unselect();
    }
    MoveTo(*item, FOLDED_Y, {*this, [this, item] {
                               if (item != _selectedButton) item->Hide();
                             }});
  }
}

void EditModePullDown::Open() {
  ShowOpened(true);
  ScaleTo(*_arrow, 1.2f, 1, 0.34f);
  float y = FOLDED_Y;
  for (auto& item : _buttons) {
    item->Show();
    if (item == _selectedButton) {
      item->ShowSelected(true);
      MoveTo(*item, FOLDED_Y);
    } else {
      item->Open();
      MoveTo(*item, y += _marginY);
    }
  }
}

std::array<ActionControllerView::Entry, 5> ActionControllerView::Entries() const {
  using View = ActionControllerView;
  return {{{_freeMoveButton, EditModeType::FreeMove(), &View::OnSelectFreeMoveButton},
           {_horizontalMoveButton, EditModeType::HorizontalMove(), &View::OnSelectHorizontalMoveButton},
           {_verticalMoveButton, EditModeType::VerticalMove(), &View::OnSelectVerticalMoveButton},
           {_continuousPutButton, EditModeType::ContinuousPut(), &View::OnSelectContinuousPutButton},
           {_bulkRemoveButton, EditModeType::BulkRemove(), &View::OnSelectBulkRmoveButton}}};
}

void ActionControllerView::Initialize() {
  for (auto& entry : Entries()) {
    entry.Button->OnClick([this, event = entry.Event] {
      if (_modePulldown->Opened()) return (this->*event)();
      _modePulldown->Open();
      OpenModeSelector();
    });
  }
  _rotateButton->TakesDoubleClicks = true;
  _rotateButton->OnClick([this] { OnSelectRotateButton(); });
  _removeButton->OnClick([this] { OnSelectRemoveButton(); });
  if (ViewConfiguration::IsNotch()) SetPosition(-32, 30);
}

void ActionControllerView::SetOnPointUp(const Callback<void()>& onUp) {
  for (auto& entry : Entries()) entry.Button->SetOnPointUp(onUp);
  _rotateButton->OnUp(onUp);
  _removeButton->OnUp(onUp);
}

void ActionControllerView::CloseUIModePulldown() {
  if (IsOpen()) _modePulldown->SetNowButton(true);
}

static void Slide(BaseUIComponent& element, float y) {
  const auto& motion = MotionParameter::Instance();
  Motion::Cancel(element.Host(), Channel::XY);
  Motion::MoveY(element.Host(), y, motion.UIShowDuration).With(motion.UIShowGapEase);
}

void ActionControllerView::ShowUIModeButton() {
  _modePulldown->Show();
  Slide(*_modePulldown, -22);
}

void ActionControllerView::HideUIModeButton(bool doMotion) {
  const float below = ViewConfiguration::IsNotch() ? -98 : -86;
  if (doMotion) {
    _modePulldown->SetNowButton(false);
    Slide(*_modePulldown, below);
  } else {
    Motion::Cancel(_modePulldown->Host(), Channel::XY);
    _modePulldown->SetPosition(-52, below);
    _modePulldown->Hide();
  }
}

void ActionControllerView::ShowUIHandButtons() {
  _rotateButton->ShowUIMotion();
  _removeButton->ShowUIMotion();
}

void ActionControllerView::HideUIHandButtons(bool doMotion) {
  _rotateButton->HideUIMotion(doMotion);
  _removeButton->HideUIMotion(doMotion);
}

void ActionControllerView::ApplyEditMovementRestriction(bool rotation, bool remove) {
  _rotateButton->SetStatus(rotation);
  _removeButton->SetStatus(remove);
}

void ActionControllerView::SetMode(const EditModeType& type) {
  if (type == EditModeType::Init()) return _modePulldown->SelectedButton(*_freeMoveButton, false);
  const auto& shown = type == EditModeType::Place() ? EditModeType::FreeMove() : type;
  for (auto& entry : Entries()) {
    if (entry.Type == shown) _modePulldown->SelectedButton(*entry.Button, true);
  }
}

// ---- Removing many pieces at once

void BulkRemoveModeView::Initialize() {
  constexpr float BELOW_TOP = 69;
  _allSelectButton->OnClick([this] { OnClickedAllSelectButton(); });
  _backButton->OnClick([this] {
    OnClickedBackButton();
    SetDecideEnabled(false);
  });
  _decideButton->OnClick([this] { OnClickedDecideButton(); });
  if (ViewConfiguration::IsNotch()) SetPosition(-8, 12);
  _allSelectButton->SetPosition(_allSelectButton->X(), ViewConfiguration::CanvasHeight() - Y() - BELOW_TOP);
}

void BulkRemoveModeView::SetOnPointUp(const Callback<void()>& onUp) {
  for (auto& button : Buttons()) button->OnUp(onUp);
}

void BulkRemoveModeView::ShowUIMotion() {
  for (auto& button : Buttons()) button->ShowUIMotion();
}

void BulkRemoveModeView::HideUIMotion(bool doMotion) {
  for (auto& button : Buttons()) button->HideUIMotion(doMotion);
}

REGISTER_COMPONENT(EditModeButton);
REGISTER_COMPONENT(EditModePullDownItem);
REGISTER_COMPONENT(EditModePullDown);
REGISTER_COMPONENT(ActionControllerView);
REGISTER_COMPONENT(BulkRemoveModeView);

}  // namespace Halvo
