#include "game/ui/toolkit/YRBaseButton.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"

namespace Halvo {

void YRBaseButton::OnWake() {
  InteractiveUIComponent::OnWake();
  EnableBaseColor = BaseImage->Color();
}

void YRBaseButton::OnClick(const Pointer& pointer) {
  if (Enabled()) PrepareTap();
  SoundManager::Instance().PlaySe(!Enabled() ? "DisableTap" : TapSound.empty() ? "Tap" : TapSound);
  InteractiveUIComponent::OnClick(pointer);
}

void YRBaseButton::Enable() {
  InteractiveUIComponent::Enable();
  if (UseDisableColor) SetEnableColor();
}

void YRBaseButton::Disable() {
  InteractiveUIComponent::Disable();
  if (UseDisableColor) SetDisableColor();
}

YRBaseButton& YRBaseButton::Initialize() {
  EnableBaseColor = BaseImage->Color();
  return *this;
}

YRBaseButton& YRBaseButton::AddContent(BaseUIComponent& content, float x, float y) {
  content.SetPosition(x, y);
  content.AddTo(*this);
  return *this;
}

YRBaseButton& YRBaseButton::SetText(std::string text) {
  if (BaseLabel) BaseLabel->SetText(std::move(text));
  return *this;
}

YRBaseButton& YRBaseButton::SetFontColor(uint32_t color) {
  if (BaseLabel) BaseLabel->SetColor(color);
  return *this;
}

YRBaseButton& YRBaseButton::SetFontSize(int size) {
  if (BaseLabel) BaseLabel->SetFontSize(size);
  return *this;
}

YRBaseButton& YRBaseButton::SetFontFamily(std::string_view name) {
  if (BaseLabel) BaseLabel->SetFontFamily(name);
  return *this;
}

YRBaseButton& YRBaseButton::SetImage(const TextureRef& texture, std::string destroyTextureUrl,
                                     WeakRef<ITextureLoader> loader) {
  BaseImage->SetImage(texture, std::move(destroyTextureUrl), loader);
  return *this;
}

YRBaseButton& YRBaseButton::SetImage(SpriteRef sprite) {
  BaseImage->SetImage(std::move(sprite));
  EnableBaseColor = BaseImage->Color();
  return *this;
}

// ---- check boxes

void YRCheckBox::OnWake() {
  YRBaseButton::OnWake();
  if (!IsSelected()) BaseLabel->Hide();
}

void YRCheckBox::Select() {
  YRBaseButton::Select();
  BaseLabel->Show();
}

void YRCheckBox::Unselect() {
  YRBaseButton::Unselect();
  BaseLabel->Hide();
}

REGISTER_COMPONENT(YRBaseButton);
REGISTER_COMPONENT(YRCheckBox);

}  // namespace Halvo
