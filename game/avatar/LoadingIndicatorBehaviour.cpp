#include "game/avatar/LoadingIndicatorBehaviour.h"

#include "engine/data/Resources.h"
#include "engine/scene/ComponentRegistry.h"
#include "game/core/names/Constant.h"
#include "game/core/services/ResourceLoader.h"

namespace Halvo {

LoadingIndicatorBehaviour& LoadingIndicatorBehaviour::Create() {
  return Node::Create("LoadingIndicator").Add<LoadingIndicatorBehaviour>();
}

void LoadingIndicatorBehaviour::OnWake() {
  auto& renderer = Host().Add<SpriteRenderer>();
  renderer.Image = ResourceLoader::LoadSprite("spinner");
  renderer.SortingLayer = SortingLayerDefine::Info;
  RotationSpeedRps.Subscribe(*this, [this](float rps) { OnRpsChanged(rps); });
}

void LoadingIndicatorBehaviour::OnRpsChanged(float rps) {
  _rotationDuration = 1 / rps;
  rps > 0 ? RestartLoading() : KillLoading();
}

void LoadingIndicatorBehaviour::StartLoading() {
  if (_rotation.Playing()) return;
  Host().SetRotation(0);
  _rotation = Motion::Spin(Host(), -360, _rotationDuration).With(Ease::Linear).Loops(0, false);
}

void LoadingIndicatorBehaviour::KillLoading() {
  _rotation.Cancel();
  _rotation = {};
}

void LoadingIndicatorBehaviour::RestartLoading() {
  KillLoading();
  StartLoading();
}

REGISTER_COMPONENT(LoadingIndicatorBehaviour);

}  // namespace Halvo
