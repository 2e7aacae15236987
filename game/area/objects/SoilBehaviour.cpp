#include "game/area/objects/SoilBehaviour.h"

#include "engine/motion/Motion.h"
#include "game/area/model/AreaUtility.h"
#include "game/area/objects/AreaObjectManager.h"
#include "game/area/objects/AreaObjectSorting.h"
#include "game/area/objects/SpriteEffects.h"
#include "game/content/ContentLoader.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/ui/effects/YREffectManager.h"

namespace Halvo {

SoilBehaviour& SoilBehaviour::Create(uint64_t id, const Isometric::Grid& grid, WeakRef<ContentLoader> loader,
                                     std::string code) {
  Node& node = Node::Create("soil");
  auto& soil = node.Add<SoilBehaviour>();
  soil.Initialize(id, code.empty() ? DEFAULT_CODE : std::move(code), grid);
  soil._loader = std::move(loader);
  soil._cells = {std::make_shared<Isometric::Cell>(AreaUtility::CellForPlant())};
  soil._sprite = &node.Add<SpriteRenderer>();
  soil._sprite->Material = SpriteEffects::AreaMaterial();
  return soil;
}

// ---- Picture

Task<> SoilBehaviour::LoadAndApplyImage(bool animate) {
  if (!_loader) co_return;
  _nextTry.Cancel();
  const bool isShown = co_await Show(Code(), animate);
  if (isShown) co_return _nextTry.Reset();
  if (!_sprite->Image && Code() != DEFAULT_CODE) co_await Show(DEFAULT_CODE, animate);
  _nextTry.Schedule(*this, [this] { Start(*this, LoadAndApplyImage(false)); });
}

Task<bool> SoilBehaviour::Show(std::string code, bool animate) {
  const auto texture = co_await Try(_loader->LoadSoilContent(std::move(code)));
  texture ? ApplyImage(*texture.Value, animate) : LogError(texture.Error, this);
  co_return bool(texture);
}

void SoilBehaviour::ApplyImage(const TextureRef& texture, bool animate) {
  _sprite->Image = AreaObjectManager::CreateSoilSprite(texture);
  if (animate) ApplySelectEffect();
}

/// The pivot is the front corner of the cell.
void SoilBehaviour::AdjustPosition() {
  Motion::Cancel(Host());
  Host().SetScale({1, 1});
  const Vec3 corner = Grid().CoordToPositionOfTopVertex(LocalCoord()) - Vec3(0, Grid().RealCellSize().y);
  Host().SetPosition({corner.Flat(), AreaObjectSorting::CalcPositionZ(LocalCoord().z)});
  Sort(*_sprite, LocalCoord(), InnerOrder::Back, true);
  if (_lightPillar) _lightPillar->SetSortingOrder(OrderAbove());
}

Vec3 SoilBehaviour::GetHandlePosition() const {
  return {AreaConstant::IsometricGridSize.x * 1.5f, -AreaConstant::IsometricGridSize.y};
}

// ---- Effects

void SoilBehaviour::OnDisplayStateChanged() {
  CleanSelectedLoopEffect();
  using State = Halvo::DisplayState;
  const State state = DisplayState();
  if (IsFurnishing()) {
    const bool isChosen = state == State::Selected || state == State::CanNotPut;
    return SpriteEffects::ApplyEffect(*_sprite, isChosen ? ShaderType::SoftLightWhite : ShaderType::Normal);
  }
  static constexpr ShaderType EFFECTS[]{ShaderType::Normal, ShaderType::Selectable, ShaderType::SoilSelected,
                                        ShaderType::CanNotPut};
  SpriteEffects::ApplyEffect(*_sprite, EFFECTS[size_t(state)]);
  ShowPillar(state == State::Selected);
  if (state == State::Selected) _selectedLoopEffect = Play(EffectType::CommonSelecting);
}

void SoilBehaviour::ShowPillar(bool on) {
  if (!_lightPillar) {
    if (!on) return;
    _lightPillar = LightPillarBehaviour::Create(std::array{Vec3()}, 100, Grid(), SortingLayerDefine::Object);
    _lightPillar->Host().SetParent(&Host());
    _lightPillar->Host().SetPosition({0, Grid().RealCellSize().y});
    _lightPillar->SetSortingOrder(OrderAbove());
  }
  _lightPillar->Host().SetActive(on);
}

/// Returns the draw order for effects between the soil and its plant.
int SoilBehaviour::OrderAbove() const { return AreaObjectSorting::SortingOrder(LocalCoord(), InnerOrder::Middle); }
Vec3 SoilBehaviour::Middle() const { return {0, Grid().HalfCellSize().y}; }

EffectBase* SoilBehaviour::Play(EffectType type, const LayerName& layer, int order) const {
  return YREffectManager::Instance().Play(type, layer, order, Host().Parent(), Host().Position() + Middle());
}

void SoilBehaviour::ApplySelectEffect() {
  AdjustPosition();
  PlaySparkles(Middle());
  PlayHop(Host(), 1.2f, 0);
}

void SoilBehaviour::ApplyWaterEffect() {
  Play(EffectType::CommonApplywater, SortingLayerDefine::BaseUI,
       SceneCanvasManager::Instance().GetSortingOrder(ProjectScene::Area().ToString(), 0));
}
void SoilBehaviour::ApplyHarvestEffect() { Play(EffectType::CommonApplyharvest); }
void SoilBehaviour::ApplyPlantEffect() { Play(EffectType::CommonApplyplant); }

void SoilBehaviour::CleanSelectedLoopEffect() {
  if (_selectedLoopEffect) _selectedLoopEffect->Stop();
  _selectedLoopEffect = nullptr;
}

}  // namespace Halvo
