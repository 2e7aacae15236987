#include "game/ui/windows/TutorialHelper.h"

#include "engine/data/Resources.h"
#include "engine/motion/Motion.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {
namespace {

constexpr Vec2 MIDDLE{0.5f, 0.5f}, FINGER{24, -12};
constexpr float ROOT = 100;

UIComponentFactory& Factory() { return UIComponentFactory::Instance(); }

YRImage& Put(const BaseUIComponent& on, const std::string& picture, Vec2 size, Vec2 at) {
  YRImage& image = Factory().CreateImage(size.x, size.y, 0xFFFFFF, 1);
  image.SetImage(Resources::Get<Sprite>("start/" + picture));
  image.AddTo(on);
  image.SetPosition(at);
  return image;
}

YRImage& PutMiddle(const BaseUIComponent& on, const std::string& picture, Vec2 size, Vec2 at) {
  YRImage& image = Put(on, picture, size, at);
  image.SetPivot(MIDDLE);
  image.SetPosition(at);
  return image;
}

void AnimateFinger(Node& finger, float rest) {
  const auto back = [&finger] {
    Motion::Turn(finger, 0, 0.5f).OnEnd({finger, [&finger] { AnimateFinger(finger, 0.5f); }});
  };
  Motion::Turn(finger, 10, 0.4f).Delay(rest).OnEnd({finger, back});
}

}  // namespace

TutorialHelper& TutorialHelper::Instance() {
  static TutorialHelper helper;
  return helper;
}

// ---- fingers

void TutorialHelper::Turn(const Finger& finger, std::string_view dir) {
  const bool isLeft = dir == "left";
  if (!finger.Pointer || (!isLeft && dir != "right")) return;
  finger.Pointer->Host().SetScale({isLeft ? 1.f : -1.f, 1});
  finger.Pointer->SetPosition(isLeft ? FINGER.x : -FINGER.x, FINGER.y);
}

InteractiveUIComponent& TutorialHelper::Tap(std::string_view dir, float labelX, float labelY) {
  Finger& finger = _fingers["tap"];
  if (!finger.Root) {
    auto& root = Factory().CreateInteractiveComponent(ROOT, ROOT);
    PutMiddle(root, "oval", {60, 60}, {});
    finger = {root, PutMiddle(root, "ForefingerIcon", {58, 48}, FINGER), Put(root, "tap", {65, 24}, {0, 50})};
    AnimateFinger(finger.Pointer->Host(), 0);
  }
  Turn(finger, dir);
  finger.Label->SetPosition(labelX, labelY);
  return *finger.Root;
}

TutorialHelper::Finger& TutorialHelper::MakeTracing(const std::string& type, const char* arrow, Vec2 size, float y) {
  Finger& finger = _fingers[type];
  if (finger.Root) return finger;
  auto& root = Factory().CreateInteractiveComponent(ROOT, ROOT);
  Put(root, arrow, size, {-12, y}).ImageComponent().Touchable = false;
  auto& label = Put(root, "tracing", {63, 25}, {0, 70});
  finger = {root, PutMiddle(root, "ForefingerIcon", {58, 48}, FINGER), label};
  Motion::Move(finger.Pointer->Host(), {44, 0}, 1).Loops(0);
  return finger;
}

InteractiveUIComponent& TutorialHelper::Tracing(std::string_view dir, float labelX, float labelY) {
  Finger& finger = MakeTracing("tracing", "arrow_4g", {114, 57}, 51);
  Turn(finger, dir);
  finger.Label->SetPosition(labelX, labelY);
  return *finger.Root;
}

InteractiveUIComponent& TutorialHelper::TracingS() { return *MakeTracing("tracing_s", "arrow4", {86, 43}, 37).Root; }

InteractiveUIComponent& TutorialHelper::ForefingerIcon(const std::string& type) {
  Finger& circle = _fingers[type];
  if (!circle.Root) {
    circle.Root = Factory().CreateInteractiveComponent(ROOT, ROOT);
    PutMiddle(*circle.Root, "circle", {40, 40}, {});
  }
  return *circle.Root;
}

void TutorialHelper::UpdateLabelPosition(const std::string& type, float x, float y) {
  if (const auto& label = _fingers[type].Label) label->SetPosition(x, y);
}

InteractiveUIComponent* TutorialHelper::GetIcon(const std::string& type) { return _fingers[type].Root.Get(); }

void TutorialHelper::ShowTapIcon() {
  if (auto* icon = GetIcon("tap")) icon->Show();
}
void TutorialHelper::HideTapIcon() {
  if (auto* icon = GetIcon("tap")) icon->Hide();
}

// ---- signs

BaseUIComponent& TutorialHelper::LabelArrow(const std::string& type, std::string_view dir, float labelX, float labelY) {
  static const std::map<std::string, Vec2> SIZES{
      {"condition", {104, 25}}, {"reward", {123, 25}}, {"soil", {82, 24}}, {"stamina", {83, 24}}};
  auto& sign = _arrows[type];
  if (!sign.Root) {
    const auto size = SIZES.find(type);
    auto& root = Factory().CreateBaseComponent(ROOT, ROOT);
    auto& arrow = PutMiddle(root, "check_arrow", {38, 54}, {});
    sign = {root, arrow, Put(root, "label_" + type, size == SIZES.end() ? Vec2() : size->second, {})};
    Motion::Move(arrow.Host(), {4, 0}, 0.5f).Loops(0);
  }
  sign.Pointer->Host().SetRotation(dir == "left" ? 0 : -186);
  sign.Label->SetPosition(labelX - sign.Label->Width() * 0.5f, labelY);
  return *sign.Root;
}

BaseUIComponent& TutorialHelper::Label(const std::string& type) {
  static const std::map<std::string, const char*> TEXTS{{"till", "耕す場所を4個選びましょう！"},
                                                        {"soil", "植える畑を4個選びましょう！"},
                                                        {"water", "水をやる植物を4個選びましょう！"},
                                                        {"help", "お手伝いする植物を3個選びましょう！"},
                                                        {"harvest", "植物を4個選びましょう！"}};
  constexpr Vec2 SIZE{256, 24};
  WeakRef<BaseUIComponent>& root = _labels[type];
  if (root) return *root;
  root = Factory().CreateBaseComponent(ROOT, ROOT);
  Put(*root, "rectangle", SIZE, {}).SetImageType(Fill::Sliced);
  YRText& text = Factory().CreateText(SIZE.x, SIZE.y, 14, UIConstant::FontNameHiragino, 0x99784C, 0.7f, 1);
  const auto found = TEXTS.find(type);
  text.SetText(found == TEXTS.end() ? "" : found->second).SetAlignment(TextAnchor::Middle);
  text.AddTo(*root);
  text.SetPosition(0, 0);
  return *root;
}

}  // namespace Halvo
