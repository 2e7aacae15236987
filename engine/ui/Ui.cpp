#include "engine/ui/Ui.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasStack.h"
#include "engine/ui/Effects.h"
#include "engine/ui/Grid.h"
#include "engine/ui/HitShape.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/PointerDispatcher.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace Engine {

void RegisterUiTypes(ComponentRegistry& kinds) {
  kinds.Add<Canvas>("Canvas");
  kinds.Add<Image>("Image");
  kinds.Add<Text>("Text");
  kinds.Add<Shadow>("Shadow");
  kinds.Add<Outline>("Outline");
  kinds.Add<Gradient>("Gradient");
  kinds.Add<GraphicGroup>("Group");
  kinds.Add<Mask>("Mask");
  kinds.Add<Button>("Button");
  kinds.Add<Slider>("Slider");
  kinds.Add<ScrollBar>("ScrollBar");
  kinds.Add<ScrollView>("ScrollView");
  kinds.Add<Grid>("Grid");
  kinds.Add<InputField>("InputField");
  kinds.Add<HitShape>("HitShape");
  Input::ListenToWindow();
}

bool Ui::IsPointerOver(int finger) { return PointerDispatcher::IsOverUi(finger); }

bool Ui::MayClick(int finger) { return PointerDispatcher::MayClick(finger); }
bool Ui::IsRepeat(int finger) { return PointerDispatcher::IsRepeat(finger); }

std::vector<Node*> Ui::GraphicsAt(Vec2 screen) {
  std::vector<Node*> all;
  CanvasStack::Instance().Search(screen, [&](const Graphic& graphic) {
    all.push_back(&graphic.Host());
    return true;
  });
  return all;
}

bool Ui::IsTouchedOutside(const Node& tree) {
  return std::ranges::any_of(Input::Touches(), [&](const Touch& touch) {
    return touch.State == Touch::Began && MayClick(touch.Finger) &&
           std::ranges::none_of(GraphicsAt(touch.Position), [&](Node* node) { return node->IsIn(tree); });
  });
}

Vec2 Ui::FromScreen(const Node& node, Vec2 screen) {
  const Canvas* const canvas = node.FindUpwards<Canvas>();
  return canvas ? node.GetWorldTransform().World.InverseTransform(canvas->ToWorld(screen)) : Vec2();
}

Vec2 Ui::ToScreen(const Node& node, Vec2 place) {
  const Canvas* const canvas = node.FindUpwards<Canvas>();
  return canvas ? canvas->ToScreen(node.GetWorldTransform().World(place)) : Vec2();
}

std::string Ui::VisibleText(const Node& tree) {
  std::string words;
  for (auto* const text : tree.FindAllInSubtree<Text>(false)) {
    if (!text->Get().empty()) words += (words.empty() ? "" : " ") + text->Get();
  }
  std::ranges::replace(words, '\n', ' ');
  return words;
}

}  // namespace Engine
