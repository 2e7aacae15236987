#include "game/ui/toolkit/YRSimpleButton.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/ResourceLoader.h"
#include "game/core/services/SoundManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

YRSimpleButton& YRSimpleButton::Initialize(std::shared_ptr<Halvo::SimpleButtonStyle> style) {
  if (style) SetStyle(std::move(style));
  return *this;
}

void YRSimpleButton::SetStyle(std::shared_ptr<Halvo::SimpleButtonStyle> style) {
  SimpleButtonStyle = std::move(style);
  ApplyStyle();
}

void YRSimpleButton::ApplyStyle() { SetSize(SimpleButtonStyle->Width, SimpleButtonStyle->Height); }

YRSimpleButton& YRSimpleButton::SetSize(float width, float height) {
  InteractiveUIComponent::SetSize(width, height);
  _base->SetSize(Width(), Height());
  return *this;
}

void YRSimpleButton::Enable() {
  InteractiveUIComponent::Enable();
  if (_buttonComponent) _buttonComponent->SetEnabled(true);
}

void YRSimpleButton::Disable() {
  InteractiveUIComponent::Disable();
  if (_buttonComponent) _buttonComponent->SetEnabled(false);
}

YRSimpleButton& YRSimpleButton::AddContent(BaseUIComponent& content, float x, float y) {
  content.SetPosition(x, y);
  content.AddTo(*this);
  return *this;
}

void YRSimpleButton::ApplyLock() {
  const Vec2 size = SimpleButtonStyle->LockIconSize;
  if (_lockIcon) RemoveChild(*_lockIcon);
  _lockIcon = UIComponentFactory::Instance().CreateImage(size.x, size.y, 0xFFFFFF, 1);
  _lockIcon->SetImage(ResourceLoader::LoadSprite("LockIcon"));
  _lockIcon->SetPosition(SimpleButtonStyle->LockIconPosition);
  _lockIcon->AddTo(*this);
  _lockIcon->Hide();
}

void YRSimpleButton::Lock(bool disable) {
  if (disable) Disable();
  if (!_lockIcon) return;
  _lockIcon->AddTo(*this);
  _lockIcon->Show();
}

void YRSimpleButton::Unlock() {
  Enable();
  if (_lockIcon) _lockIcon->Hide();
}

void YRSimpleButton::OnClick(const Pointer& pointer) {
  const std::string own = SimpleButtonStyle ? SimpleButtonStyle->TapSound : "";
  SoundManager::Instance().PlaySe(!Enabled() ? "DisableTap" : own.empty() ? "Tap" : own);
  InteractiveUIComponent::OnClick(pointer);
}

// ---- image buttons

YRImageButton& YRImageButton::Initialize(std::shared_ptr<Halvo::ImageButtonStyle> style) {
  if (style) SetStyle(std::move(style));
  return *this;
}

void YRImageButton::SetStyle(std::shared_ptr<Halvo::ImageButtonStyle> style) {
  ImageButtonStyle = style;
  YRSimpleButton::SetStyle(std::move(style));
}

void YRImageButton::ApplyStyle() {
  YRSimpleButton::ApplyStyle();
  _image->SetColor(ImageButtonStyle->EnableColor, ImageButtonStyle->EnableAlpha);
}

YRImageButton& YRImageButton::SetSize(float width, float height) {
  YRSimpleButton::SetSize(width, height);
  _image->SetSize(Width(), Height());
  return *this;
}

void YRImageButton::Enable() {
  YRSimpleButton::Enable();
  if (ImageButtonStyle) _image->SetColor(ImageButtonStyle->EnableColor, ImageButtonStyle->EnableAlpha);
}

void YRImageButton::Disable() {
  YRSimpleButton::Disable();
  if (ImageButtonStyle) _image->SetColor(ImageButtonStyle->DisableColor, ImageButtonStyle->DisableAlpha);
}

// ---- thick buttons

YRButton& YRButton::Initialize(std::shared_ptr<Halvo::ButtonStyle> style) {
  if (style) SetStyle(std::move(style));
  return *this;
}

void YRButton::SetStyle(std::shared_ptr<Halvo::ButtonStyle> style) {
  ButtonStyle = style;
  YRImageButton::SetStyle(std::move(style));
}

void YRButton::ApplyStyle() {
  YRImageButton::ApplyStyle();
  _thickImage->SetPosition(0, -ButtonStyle->ThickSize);
  _outlineImage->SetPosition(0, 0);
  _image->SetPosition(ButtonStyle->OutlineSize, -ButtonStyle->OutlineSize);
  SetEnableColor();
}

YRButton& YRButton::SetSize(float width, float height) {
  if (!ButtonStyle) {
    YRImageButton::SetSize(width, height);
    return *this;
  }
  ButtonStyle->Width = width;
  ButtonStyle->Height = height;
  YRImageButton::SetSize(width, height);
  const Vec2 plate{Width(), Height() - ButtonStyle->ThickSize};
  _thickImage->SetSize(plate.x, plate.y);
  _outlineImage->SetSize(plate.x, plate.y);
  _image->SetSize(plate.x - 2 * ButtonStyle->OutlineSize, plate.y - 2 * ButtonStyle->OutlineSize);
  return *this;
}

void YRButton::SetEnableColor() {
  const auto& style = *ButtonStyle;
  _image->SetColor(style.EnableColor, style.EnableAlpha);
  _outlineImage->SetColor(style.EnableOutlineColor, style.EnableOutlineAlpha);
  _thickImage->SetColor(style.EnableThickColor, style.EnableThickAlpha);
}

void YRButton::SetDisableColor() {
  const auto& style = *ButtonStyle;
  _image->SetColor(style.DisableColor, style.DisableAlpha);
  _outlineImage->SetColor(style.DisableOutlineColor, style.DisableOutlineAlpha);
  _thickImage->SetColor(style.DisableThickColor, style.DisableThickAlpha);
}

void YRButton::Enable() {
  YRImageButton::Enable();
  if (ButtonStyle) SetEnableColor();
}

void YRButton::Disable() {
  YRImageButton::Disable();
  if (ButtonStyle) SetDisableColor();
}

void YRButton::SetTappedPosition() {
  if (ButtonStyle) _outlineImage->SetPosition(0, ButtonStyle->TappedThickSize - ButtonStyle->ThickSize);
}

REGISTER_COMPONENT(YRSimpleButton);
REGISTER_COMPONENT(YRImageButton);
REGISTER_COMPONENT(YRButton);

}  // namespace Halvo
