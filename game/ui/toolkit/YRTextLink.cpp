#include "game/ui/toolkit/YRTextLink.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/SoundManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

YRTextLink& YRTextLink::SetText(std::string message) {
  _text->SetText(std::move(message));
  _underLine->SetSize(std::min(_text->TextPreferredWidth(), Width()), 1);
  return *this;
}

YRTextLink& YRTextLink::SetSize(float width, float height) {
  InteractiveUIComponent::SetSize(width, height);
  _text->SetSize(width, height);
  _underLine->SetSize(width, 1);
  PlaceLine();
  HitArea->SetSize(Width(), Height());
  return *this;
}

/// Places the line just below the text, which is vertically centred.
void YRTextLink::PlaceLine() {
  const float size = float(_text->TextFontSize());
  _underLine->SetPosition(_underLine->X(), _text->Y() - size - (Height() - size) / 2 - 1);
}

YRTextLink& YRTextLink::SetFontSize(int fontSize) {
  _text->SetFontSize(fontSize);
  PlaceLine();
  return *this;
}

YRTextLink& YRTextLink::SetColor(Colour normal, Colour over) {
  _fontColorNormal = normal;
  _fontColorOver = over;
  Tint(normal);
  return *this;
}

void YRTextLink::Tint(Colour color) {
  _text->SetColor(color);
  _underLine->SetColor(color);
}

void YRTextLink::Enable() {
  InteractiveUIComponent::Enable();
  Tint(_fontColorNormal);
  _underLine->Show();
  HitArea->Enable();
}

void YRTextLink::Disable() {
  InteractiveUIComponent::Disable();
  Tint(_fontColorNormal);
  _underLine->Hide();
  HitArea->Disable();
}

void YRTextLink::OnClick(const Pointer& pointer) {
  SoundManager::Instance().PlaySe(Enabled() ? "Tap" : "DisableTap");
  if (!Enabled()) return;
  Tint(_fontColorNormal);
  const WeakRef<YRBaseButton> target = HitArea;  // the handler may destroy the link
  InteractiveUIComponent::OnClick(pointer);
  if (target) target->OnClick(Pointer());
}

void YRTextLink::OnEnter(const Pointer& pointer) {
  if (Enabled()) Tint(_fontColorOver);
  InteractiveUIComponent::OnEnter(pointer);
}

void YRTextLink::OnExit(const Pointer& pointer) {
  if (Enabled()) Tint(_fontColorNormal);
  InteractiveUIComponent::OnExit(pointer);
}

void VeskTextLinkBehaviour::OnWake() {
  YRTextLink::OnWake();
  auto& factory = UIComponentFactory::Instance();
  HitArea = factory.CreateButton(Width(), Height(), 0xFFFFFF, 0);
  _text =
      factory.CreateText(Width(), Height(), 12, UIConstant::FontNameHiragino, ToUInt(YRColor::Brown99784C), 0.7f, 1);
  _underLine = factory.CreateImage(Width(), 1, 0xFFFFFF, 1);
  for (BaseUIComponent* part : std::initializer_list<BaseUIComponent*>{HitArea.Get(), _text.Get(), _underLine.Get()}) {
    part->AddTo(*this);
  }
  PlaceLine();
  Tint(_fontColorNormal);
}

REGISTER_COMPONENT(YRTextLink);
REGISTER_COMPONENT(VeskTextLinkBehaviour);

}  // namespace Halvo
