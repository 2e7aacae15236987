#include "game/demo/Garden.h"

#include "engine/base/Random.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Skeleton.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/ui/HitShape.h"
#include "engine/ui/Ui.h"
#include "game/core/names/Constant.h"
#include "game/core/services/SoundManager.h"
#include "game/framework/AreaCamera.h"

namespace Demo {

constexpr int SIDE = 16, FENCES = 14;  // cells

Vec3 Garden::PlaceOf(Vec2 cell) {
  const float down = cell.x + cell.y;
  return {(cell.x - cell.y) * 64, -(down + 1) * 32, -down};
}

Node& Garden::Put(const Thing& thing, const char* sortingLayer, int order) {
  Node& node = Node::Create(thing.Picture->Name, &Host());
  node.SetPosition(PlaceOf(thing.At));
  auto& renderer = node.Add<SpriteRenderer>();
  renderer.Image = thing.Picture;
  renderer.FlipX = thing.Flipped;
  renderer.SortingLayer = sortingLayer;
  renderer.Order = order;
  return node;
}

void Garden::OnWake() {
  for (int i = 0; i < SIDE; ++i) {
    for (int j = i % 2; j < SIDE; j += 2) Put({_grass, Vec2(float(i), float(j))}, SortingLayerDefine::Floor);
  }
  for (int i = 0; i < FENCES; ++i) {
    Put({_fence, {float(i), 0}}, SortingLayerDefine::Soil);
    Put({_fence, {0, float(i)}, true}, SortingLayerDefine::Soil);
  }
  for (auto& thing : _ground) Put(thing, SortingLayerDefine::Soil, 1);
  for (auto& thing : _things) {
    Node& node = Put(thing, SortingLayerDefine::Object);
    node.Add<HitShape>().Outline(*node.Get<SpriteRenderer>());
    if (thing.Coins) node.Tag = std::to_string(thing.Coins);
    if (!thing.Sways) continue;
    _plants.push_back(node);
    node.SetTurn(-1);
    Motion::Turn(node, 1, 1.3f + 0.4f * Random::Fraction()).With(Ease::InOutSine).Loops(0);
  }
  auto& gestures = Host().Add<GestureDetectorBehaviour>();
  gestures.OnTap.Subscribe(*this, [this](const GestureInformation& tap) { Touch(tap.Current); });
}

/// Sky and bushes reach from edge to edge.
void Garden::OnLateUpdate(float) {
  constexpr float UNIT = 766 / 320.f;  // their sprites are drawn for the canvas
  const Vec2 screen = Screen::Size();
  const float wide = UNIT * std::max(1.f, screen.x / screen.y * 320 / 568);
  _sky->SetScale({wide, wide});
  _bushes->SetScale({wide, UNIT});
}

/// Whatever is touched gives a little, and some of it coins.
void Garden::Touch(Vec3 screen) {
  const auto touched = Ui::ShapesAt(AreaCamera::Get()->ToWorld(screen).Flat());
  if (touched.empty()) return;
  Node& thing = *touched.front();
  Motion::Complete(thing, Channel::Scale);
  Motion::Punch(thing, {0.05f, -0.07f}, 0.5f, 6);
  if (auto* animal = thing.Get<Skeleton>()) {
    animal->Play(0, "joy", false, 0.15f);
    animal->Queue(0, "waiting_0", true, 0);
  }
  const int coins = ParseNumber<int>(thing.Tag).value_or(0);
  SoundManager::Instance().PlaySe(coins ? SoundConstant::SoundSorceHarvest : SoundConstant::SoundSorceTapObject);
  if (coins) Picked(coins);
}

void Garden::Water() {
  SoundManager::Instance().PlaySe(SoundConstant::SoundSorceWater);
  for (auto* drops : _rain->Below<Particles>()) drops->Play();
  for (auto& plant : _plants) {
    Motion::Complete(*plant, Channel::Scale);
    Motion::Punch(*plant, {-0.04f, 0.1f}, 0.8f, 5).Delay(0.2f + 0.3f * Random::Fraction());
  }
}

}  // namespace Demo
