#include "game/features/fishing/rod/FishingBuoy.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/framework/SceneCanvasManager.h"
#include "game/framework/ViewConfiguration.h"
#include "game/ui/effects/YREffectManager.h"
#include "game/ui/toolkit/UIComponentFactory.h"

namespace Halvo {

void PlayFishingEffect(EffectType type, const Node& at, float scale, std::optional<EffectCustomData> data) {
  const int order = SceneCanvasManager::Instance().GetSortingOrder("Fishing", int(SceneCanvas::Fishing::Front));
  const float size = ViewConfiguration::EffectCanvasScale * scale;
  YREffectManager::Instance().Play(type, SortingLayerDefine::BaseUI, order, at.Parent(), at.Position(), {size, size},
                                   true, {}, data);
}

Task<> FishingBuoy::LoadBuoySkel(std::string code) {
  YRSkel* const buoy =
      co_await UIComponentFactory::Instance().CreateSkel("fishing", std::move(code), 1, 0, false, true);
  RestartPreparation();
  _buoySkel = buoy;
  buoy->AddTo(*this);
  _waterSurfaceSkel = Clone(*buoy, &Host());
  _waterSurfaceSkel->Setup(0, 0, false);
}

void FishingBuoy::RestartPreparation() {
  _leaves.Cancel();
  _lands.Cancel();
  for (auto* const skel : {&_buoySkel, &_waterSurfaceSkel}) {
    if (*skel) std::exchange(*skel, {})->Host().Destroy();
  }
}

void FishingBuoy::SetupBuoySkel() {
  if (!IsLoaded()) return;
  Place(*_buoySkel, int(SceneCanvas::Fishing::Avatar), "ready");
  Place(*_waterSurfaceSkel, int(SceneCanvas::Fishing::FishFront), "bite_wait");
}

void FishingBuoy::Place(YRSkel& skel, int canvas, std::string_view animation) {
  skel.Skeleton().Host().SetScale({25, 25});
  skel.SetSortingOrder(ProjectScene::Fishing(), canvas);
  skel.ClearTrack(0);
  skel.Skeleton().Play(0, animation, false);
}

void FishingBuoy::Throw(float landing) {
  constexpr float LEAVES = 0.83f, DIPS = 0.7f;  // when animations start: seconds after the cast, and before the landing
  if (landing - DIPS >= LEAVES) _leaves = After(*this, LEAVES, [this] { Play("throw_angle"); });
  _lands = After(*this, landing - DIPS, [this] {
    Play("throw");
    _buoySkel->Skeleton().Queue(0, "floating_0", true, 0);
  });
}

void FishingBuoy::Investigate() {
  if (_buoySkel) _buoySkel->Skeleton().Play(1, "investigate", false);
}

void FishingBuoy::Bite() {
  if (!IsLoaded()) return;
  Play("bite");
  _waterSurfaceSkel->Skeleton().Play(0, "watersurface_bite", false);
}

void FishingBuoy::ReturnToRod() {
  _leaves.Cancel();
  _lands.Cancel();
  if (!_buoySkel) return;
  _buoySkel->SetEmptyAnimations(0);
  Play("ready");
}

void FishingBuoy::Splash(std::string_view animation, std::optional<Vec2> at) {
  if (!IsLoaded()) return;
  _waterSurfaceSkel->Host().SetPosition(at.value_or(_buoySkel->Host().Position().Flat()));
  if (!animation.empty()) _waterSurfaceSkel->Skeleton().Play(0, animation, false);
}

void FishingBuoy::Glitter() const {
  if (_buoySkel) PlayFishingEffect(EffectType::CommonGlittersmall, _buoySkel->Host(), 0.6f);
}

REGISTER_COMPONENT(FishingBuoy);

}  // namespace Halvo
