#include "game/features/sample/TemplateView.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void TemplateView::Initialize(const std::string& sceneName) {
  BaseView::Initialize(sceneName);
  auto& factory = UIComponentFactory::Instance();
  YRWindow& window = factory.CreateWindow();
  window.SetSize(250, 300);
  AddCanvas(0, window, false);

  _countText = factory.CreateText(100, 30, 14, UIConstant::FontNameHiragino, 0x99784C, 0.7f, 1);
  _countText->SetText("---");
  _countText->AddTo(window);
  _countText->SetPosition(11, -33);

  constexpr float HEIGHT = 45, GAP = 10;
  float y = -70;
  const std::pair<const char*, WeakRef<YRThickButton>&> buttons[]{
      {"+1", PlusOneButton}, {"+3", PlusThreeButton}, {"+5", PlusFiveButton}};
  for (auto& [title, button] : buttons) {
    button = factory.CreateThickButton(title, 80, HEIGHT, "pink", 12);
    AddCanvas(0, *button, false);
    button->SetPosition(10, y);
    y -= HEIGHT + GAP;
  }

  _image = factory.CreateImage(100, 100, 0xFFFFFF, 1);
  AddCanvas(0, *_image, false);
  _image->SetPosition(200, -100);
}

void TemplateView::SetSprites(const std::vector<SpriteRef>& sprites) {
  if (sprites.size() > 1) _image->SetImage(sprites[1]);
}

REGISTER_COMPONENT(TemplateView);

}  // namespace Halvo
