#include "game/area/objects/PlantBehaviour.h"

#include <numbers>

#include "engine/base/Random.h"
#include "engine/motion/Motion.h"
#include "engine/ui/HitShape.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/objects/AreaObjectManager.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/content/ContentLoader.h"
#include "game/core/names/Constant.h"
#include "game/core/services/LocalPreferences.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

PlantBehaviour& PlantBehaviour::Create(uint64_t id, std::string code, int level, const Isometric::Grid& grid,
                                       WeakRef<ContentLoader> loader) {
  Node& node = Node::Create(code);
  auto& plant = node.Add<PlantBehaviour>();
  plant.Initialize(id, std::move(code), grid);
  plant.SetGrowthLevel(level);
  plant._loader = std::move(loader);
  plant._cells = {std::make_shared<Isometric::Cell>(AreaUtility::CellForPlant())};
  plant._sprite = &node.Add<SpriteRenderer>();
  plant._sprite->Material = SpriteEffects::PlantMaterial();
  return plant;
}

void PlantBehaviour::SetGrowthLevel(int level) {
  _growthLevel = std::clamp(level, AreaConstant::PlantMinLevel, AreaConstant::PlantMaxLevel);
}

// ---- Picture

Task<> PlantBehaviour::LoadAndApplyImage(bool doMotion) {
  if (!_loader) co_return;
  const unsigned load = ++_loads;
  _nextTry.Cancel();
  const int level = _growthLevel;
  try {
    const GrowthContentSpecifier wanted{Code(), level};
    const auto [description, texture] = co_await _loader->LoadPlantContent(wanted);
    if (load != _loads) co_return;
    if (!description || !texture) throw std::runtime_error("its description or its picture makes no sense");
    ApplyImage(PlantMetadata(*description).GetImageMetadataForLevel(level), texture);
    _nextTry.Reset();
    if (doMotion) ApplySelectEffect();
  } catch (const std::exception& e) {
    Log::Error(Code(), " : ", e.what());
    if (load == _loads) _nextTry.Schedule(*this, [this] { Start(*this, LoadAndApplyImage(false)); });
  }
}

void PlantBehaviour::ApplyImage(const PlantMetadata::PlantImageMetadata& place, const TextureRef& texture) {
  _sprite->Image = AreaObjectManager::CreatePlantSprite(texture, place);
  _offset = -(place.Height + place.Y) - Grid().HalfCellSize().y;
  HitShape* const touched = Host().Get<HitShape>();
  (touched ? *touched : Host().Add<HitShape>())
      .Outline(*_sprite);  // a touch beside the stalk reaches the soil behind it
  AdjustPosition();
  ShowState();  // the amount of swaying depends on the height of the picture
}

void PlantBehaviour::AdjustPosition() {
  Motion::Cancel(Host());
  Host().SetScale({1, 1});
  const Vec3 corner = Grid().CoordToPositionOfTopVertex(LocalCoord());
  Host().SetPosition({corner.x, corner.y + _offset, AreaObjectSorting::CalcPositionZ(LocalCoord().z)});
  Sort(*_sprite, LocalCoord(), InnerOrder::Middle);
}

void PlantBehaviour::OnDisplayStateChanged() {
  ShowState();
  if (DisplayState() == Halvo::DisplayState::Selected && !IsFurnishing()) ApplySelectEffect();
}

void PlantBehaviour::ShowState() {
  using State = Halvo::DisplayState;
  switch (DisplayState()) {
    case State::Normal: return ApplyShakeEffect(ShaderType::PlantShake);
    case State::Selectable: return ApplyShakeEffect(IsFurnishing() ? ShaderType::Normal : ShaderType::PlantSelectable);
    case State::Selected: return ApplyShakeEffect(ShaderType::PlantSelected);
    case State::CanNotPut: return ApplyShakeEffect(ShaderType::PlantCanNotPut);
  }
}

void PlantBehaviour::ApplyShakeEffect(ShaderType type) {
  constexpr float HIGH = 128, MIN = 0.8f, JITTER = 30, CELL = 12;  // sway: heights in units; phases in degrees
  constexpr float RADIANS = std::numbers::pi_v<float> / 180;
  SpriteEffects::ApplyEffect(*_sprite, type);
  if (LocalPreferences::StopEffect.Get() || !_sprite->Image) return;
  const float phase = (Random::Fraction() * 2 - 1) * JITTER + LocalCoord().x * CELL;
  _sprite->Overrides.Set(MaterialProperties::HeightSeed, std::clamp(_sprite->Image->Size().y / HIGH, MIN, 1.f));
  _sprite->Overrides.Set(MaterialProperties::Phase, phase * RADIANS);
}

// ---- Effects

void PlantBehaviour::ApplySelectEffect() {
  AdjustPosition();
  PlayHop(Host(), 1.2f, 7);
}

void PlantBehaviour::Play(EffectType type) const {
  YREffectManager::Instance().Play(type, SortingLayerDefine::Object, _sprite->Order + 1, Host().Parent(),
                                   Host().Position());
}
void PlantBehaviour::ApplyItemLuckEffect() { Play(EffectType::CommonApplyluck); }
void PlantBehaviour::ApplyItemShizukusanEffect() { Play(EffectType::CommonApplyshizukusan); }

}  // namespace Halvo
