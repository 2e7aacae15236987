#include "game/area/view/AreaBehaviour.h"

#include "engine/scene/Kinds.h"
#include "game/framework/AreaCamera.h"

namespace Halvo {

AreaBehaviour::AreaBehaviour()
    : _world(InitWorld(AreaConstant::MaxAreaHeight, {})), _selectionWorld(InitWorld(AreaConstant::MaxAreaHeight, {})) {}

Isometric::World AreaBehaviour::InitWorld(int height, Vec3 offset) {
  const Isometric::Grid grid(AreaConstant::IsometricGridSize, AreaConstant::PixelRatio, offset);
  return {grid, float(height), AreaConstant::AvatarHeight, AreaConstant::AvatarMaxJump};
}

void AreaBehaviour::UpdateWorldSize(Isometric::World& world, int width, int depth) {
  std::vector<Vec2> footprints;
  for (int i = 0; i < width; ++i) {
    for (int j = 0; j < depth; ++j) footprints.push_back({float(i), float(j)});
  }
  world.UpdateAreaSize(footprints);
}

void AreaBehaviour::OnWake() {
  _instance = this;
  AreaCamera::Set(_mainCamera);
  _mainCamera->HalfHeight = AreaConstant::InitialZoom;
}

void AreaBehaviour::Initialize(const std::string& sceneName, Ref<Halvo::ContentLoader> loader) {
  BaseView::Initialize(sceneName);
  AreaId = "mock";
  _contentLoader = std::move(loader);
}

LAYOUT_KIND(AreaBehaviour);

}  // namespace Halvo
