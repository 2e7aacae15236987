#include "game/ui/toolkit/SmallViews.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void AlertView::OnWake() {
  BaseUIComponent::OnWake();
  _closeButton->OnTappedHandler = [this] { OnClickClose(); };
}

void ConfirmView::Initialize() {
  auto& factory = UIComponentFactory::Instance();
  _window = factory.CreateWindowCloth();
  _window->SetSize(324, 268);
  _window->SetPosition((ViewConfiguration::CanvasWidth() - _window->Width()) / 2,
                       (_window->Height() - ViewConfiguration::CanvasHeight()) / 2);
  _window->HideCloseButton();
  _window->AddTo(*this);

  _descriptionText =
      factory.CreateText(268, 44, 14, UIConstant::FontNameHiragino, ToUInt(YRColor::Brown99784C), 0.7f, 1);
  _descriptionText->SetAlignment(TextAnchor::Middle).SetPosition(19, -18);
  _descriptionText->AddTo(*_window);

  const auto button = [&](std::string_view color, float x) -> YRThickButton& {
    auto& created = factory.CreateThickButton("", 120, 44, color, 12);
    created.SetPosition(x, -194);
    created.AddTo(*_window);
    return created;
  };
  CancelButton = button(UIConstant::ColorTypePink, 30);
  CancelButton->OnTappedHandler = {*this, [this] { OnCancelAction(_onCancel); }};
  SubmitButton = button(UIConstant::ColorTypeGreen, 174);
  SubmitButton->OnTappedHandler = {*this, [this] { OnSubmitAction(_onSubmit); }};
}

void ConfirmView::UpdateDescription(std::string txt, float x, float y) {
  _descriptionText->SetText(std::move(txt)).SetPosition(x, y);
}

void VeskWindowBehaviour::OnWake() {
  BaseUIComponent::OnWake();
  if (const Node* const ground = Host().Find(ComponentNameBackground)) _background = ground->Get<Image>();
  SetSize(136, 150);
}

VeskWindowBehaviour& VeskWindowBehaviour::SetSize(float width, float height) {
  BaseUIComponent::SetSize(width, height);
  if (_background) _background->Host().Rectangle().SetSizeDelta({Width(), Height()});
  return *this;
}

VeskWindowBehaviour& VeskWindowBehaviour::SetWindowImage(SpriteRef sprite) {
  if (!_background) return *this;
  _background->Picture = std::move(sprite);
  _background->Draw.Mode = Fill::Tiled;
  return *this;
}

REGISTER_COMPONENT(AlertView);
REGISTER_COMPONENT(ConfirmView);
REGISTER_COMPONENT(VeskWindowBehaviour);

}  // namespace Halvo
