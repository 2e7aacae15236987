#include "game/ui/toolkit/YRBaseButton.h"

#include "game/core/framework/SoundManager.h"

namespace Halvo {

void YRBaseButton::OnWake() {
  InteractiveUIComponent::OnWake();
  EnableBaseColor = BaseImage->Color();
}

void YRBaseButton::OnClick(const Pointer& pointer) {
  const std::string sound = !Enabled() ? "DisableTap" : TapSound.empty() ? "Tap" : TapSound;
  SoundManager::Instance().PlaySe(sound);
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

YRBaseButton& YRBaseButton::SetImageType(Fill::Kind type) {
  BaseImage->SetImageType(type);
  return *this;
}

YRBaseButton& YRBaseButton::SetImage(const TextureRef& texture, std::string destroyTextureUrl,
                                     Ref<ITextureLoader> loader) {
  BaseImage->SetImage(texture, std::move(destroyTextureUrl), loader);
  return *this;
}

YRBaseButton& YRBaseButton::SetImage(SpriteRef sprite) {
  BaseImage->SetImage(std::move(sprite));
  EnableBaseColor = BaseImage->Color();
  return *this;
}

YRBaseButton& YRBaseButton::SetColor(Colour color) {
  BaseImage->SetColor(color);
  return *this;
}

// ---- check boxes

void YRCheckBox::OnWake() {
  YRBaseButton::OnWake();
  ShowMark();
}

void YRCheckBox::OnClick(const Pointer& pointer) {
  if (Enabled()) IsSelected() ? Unselect() : Select();
  YRBaseButton::OnClick(pointer);
}

void YRCheckBox::Select() {
  YRBaseButton::Select();
  ShowMark();
}

void YRCheckBox::Unselect() {
  YRBaseButton::Unselect();
  ShowMark();
}

void YRCheckBox::ShowMark() {
  BaseUIComponent* const mark = _mark ? _mark.Get() : BaseLabel.Get();
  if (mark) IsSelected() ? mark->Show() : mark->Hide();
}

}  // namespace Halvo
