#include "game/gallery/EffectShelf.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/framework/ViewConfiguration.h"

namespace Gallery {

void EffectShelf::OnWake() {
  auto& manager = YREffectManager::Instance();
  manager.Initialize();
  if (!manager.IsLoaded()) Start(manager, [&manager]() -> Task<> { co_await manager.Load(); });

  const Vec2 room = Host().Rectangle().Size(), size = _cell->Rectangle().Size();
  const Vec2 step{room.x / float(_columns), size.y + 3};
  for (size_t i = 0; i < _demos.size(); ++i) {
    const Demo& demo = _demos[i];
    Node& field = _cell->Clone(&Host());
    field.Rectangle().SetPosition(step * Vec2{float(i % size_t(_columns)), -float(i / size_t(_columns))});
    field.Get<Image>()->Tint = demo.Ground;
    field.Find("prop")->Get<Image>()->Picture = demo.Prop;
    if (demo.Prop) field.Find("prop")->Rectangle().SetSize(demo.Prop->Size() * demo.Size);
    const std::string_view name = EnumNames(EffectType())[size_t(demo.Effect)];
    field.Find("name")->Get<Text>()->Set(std::string(name.substr(name.find_first_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ", 1))));
    _fields.push_back({.Stage = field.Find("prop"), .Playing = {}, .Pause = 0.1f * float(i % 5)});
  }
}

void EffectShelf::Play(size_t number) {
  const Demo& demo = _demos[number];
  Field& field = _fields[number];
  const float scale = 30 * demo.Scale;
  EffectCustomData flight(44 / scale, 10 / scale, 0.9f);
  flight.HiY = 30 / scale;
  flight.MotionSpPer = 0.4f;
  field.Playing = YREffectManager::Instance().Play(demo.Effect, "BaseUI", 1, field.Stage.Get(),
                                                   {demo.At.x, demo.At.y, 0}, {scale, scale}, true, {}, flight);
  field.Pause = 0.6f;
}

void EffectShelf::OnUpdate(float dt) {
  for (size_t i = 0; i < _fields.size(); ++i) {
    Field& field = _fields[i];
    const bool isPlaying = field.Playing && field.Playing->Host().Parent() == field.Stage.Get();
    if (!isPlaying && (field.Pause -= dt) <= 0) Play(i);
  }
}

REGISTER_COMPONENT(EffectShelf);

}  // namespace Gallery
