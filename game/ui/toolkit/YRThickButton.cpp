#include "game/ui/toolkit/YRThickButton.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/MotionParameter.h"

namespace Halvo {

void YRThickButton::OnWake() {
  YRBaseButton::OnWake();
  _default = BaseImage->UIRect().Position();
  _targetY = _default.y;
  _enableFaceColor = Face->Color();
  _enableFaceImage = Face->ImageComponent().Picture;
  if (!Label) return;
  _enableFontColor = Label->TextColor();
  _isLabelOutlined = Label->IsOutlined();
}

/// A button that is hidden under a finger isn't notified when the finger is released.
void YRThickButton::OnDisable() {
  _move.Cancel();
  if (BaseImage) BaseImage->SetPosition(_default);
  _targetY = _default.y;
  ShowPressed(false);
}

void YRThickButton::Enable() {
  if (Enabled()) return;
  YRBaseButton::Enable();
  SetDefaultPosition();
  SetEnableImage();
}

void YRThickButton::Disable() {
  if (!Enabled()) return;
  YRBaseButton::Disable();
  SetDefaultPosition();
  SetDisableImage();
}

void YRThickButton::SetEnableColor() {
  BaseImage->SetColor(EnableBaseColor);
  Face->SetColor(_enableFaceColor);
  if (!Label) return;
  Label->SetColor(_enableFontColor);
  if (_isLabelOutlined && !Label->IsOutlined()) Label->SetOutline();
}

void YRThickButton::SetDisableColor() {
  BaseImage->SetColor(DisableBaseColor);
  Face->SetColor(_disableFaceColor);
  if (!Label || _disableFontColor.a == 0) return;
  Label->SetColor(_disableFontColor);
  if (_isLabelOutlined) Label->UnsetOutline();  // the outline has the colour of the enabled face
}

void YRThickButton::ApplyEnableColor() {
  if (Enabled()) SetEnableColor();
}

void YRThickButton::SetEnableImage() { Face->ImageComponent().Picture = _enableFaceImage; }

void YRThickButton::SetDisableImage() {
  if (_disableFaceImage) Face->ImageComponent().Picture = _disableFaceImage;
}

YRThickButton& YRThickButton::SetText(std::string text) {
  if (Label) Label->SetText(std::move(text));
  return *this;
}

YRThickButton& YRThickButton::SetFontSize(int size) {
  if (Label) Label->SetFontSize(size);
  return *this;
}

void YRThickButton::SetTextColor(uint32_t color) {
  if (Label) Label->SetColor(color);
}

// ---- touches

void YRThickButton::SetDefaultPosition() {
  const auto& motion = MotionParameter::Instance();
  MoveTo(_default.y, motion.UIBtnOutDuration, motion.UIBtnOutEase);
  ShowPressed(false);
}

void YRThickButton::SetTappedPosition() {
  const auto& motion = MotionParameter::Instance();
  MoveTo(_default.y - _distanceY, motion.UIBtnOverDuration, motion.UIBtnOverEase);
  ShowPressed(true);
}

void YRThickButton::MoveTo(float y, float seconds, const Curve& ease) {
  if (std::exchange(_targetY, y) == y) return;
  _move.Cancel();
  _move = Motion::Move(BaseImage->Host(), {_default.x, y}, seconds).With(ease);
}

void YRThickButton::ShowPressed(bool pressed) {
  if (_glint) _glint->SetActive(!pressed && Enabled());
  if (_shade) _shade->SetActive(pressed);
}

bool YRThickButton::HasFace(YRColor color) const {
  return _enableFaceColor.a == 1 && _enableFaceColor.Rgb() == ToUInt(color);
}

void YRThickButton::PrepareTap() {
  TapSound = HasFace(YRColor::PinkFF7C79) ? "Cancel" : IsConfirmButton() ? "Decide" : "Tap";
}

// ---- selection

void YRSelectThickButton::OnWake() {
  YRThickButton::OnWake();
  if (_isSelected) Select();
}

void YRSelectThickButton::SetSelected() {
  if (_selectedFaceImage) Face->ImageComponent().Picture = _selectedFaceImage;
  BaseImage->SetColor(_selectedBaseColor);
  Face->SetColor(_selectedFaceColor);
  if (Label) Label->SetColor(_selectedFontColor);
}

void YRSelectThickButton::SetUnselect() {
  Enabled() ? SetEnableColor() : SetDisableColor();
  SetEnableImage();
  if (!Enabled()) SetDisableImage();
}

void YRSelectThickButton::Enable() {
  YRThickButton::Enable();
  if (IsSelected()) SetSelected();
}

void YRSelectThickButton::Select() {
  YRThickButton::Select();
  SetSelected();
}

void YRSelectThickButton::Unselect() {
  YRThickButton::Unselect();
  SetUnselect();
}

void YRToggleThickButton::PrepareTap() {
  IsSelected() ? Unselect() : Select();
  YRSelectThickButton::PrepareTap();
}

void YRWoodSelectButton::OnWake() {
  YRSelectThickButton::OnWake();
  if (!_isSelected) _selectedImage->Hide();
}

void YRWoodSelectButton::Select() {
  YRSelectThickButton::Select();
  _selectedImage->Show();
}

void YRWoodSelectButton::Unselect() {
  YRSelectThickButton::Unselect();
  _selectedImage->Hide();
}

// ---- wooden buttons

void YRWoodButton::Enable() {
  InteractiveUIComponent::Enable();
  Face->ImageComponent().Picture = _faceImageEnabled;
  if (Label) Label->SetColor(_enableLabelColor);
}

void YRWoodButton::Disable() {
  InteractiveUIComponent::Disable();
  Face->ImageComponent().Picture = _faceImageDisabled;
  if (Label) Label->SetColor(_disableLabelColor);
}

REGISTER_COMPONENT(YRThickButton);
REGISTER_COMPONENT(YRSelectThickButton);
REGISTER_COMPONENT(YRToggleThickButton);
REGISTER_COMPONENT(YRWoodButton);
REGISTER_COMPONENT(YRWoodSelectButton);

}  // namespace Halvo
