#include "game/area/objects/CellPositionIndicatorBehaviour.h"

#include "engine/base/Format.h"
#include "game/area/model/AreaUtility.h"
#include "game/core/names/Constant.h"

namespace Halvo {

CellPositionIndicatorBehaviour& CellPositionIndicatorBehaviour::Create(Camera& camera) {
  auto& indicator = Node::Create("CellPositionIndicator").Add<CellPositionIndicatorBehaviour>();
  indicator._camera = camera;
  indicator.Host().SetActive(false);
  return indicator;
}

void CellPositionIndicatorBehaviour::OnWake() {
  _text = Host().Add<WorldText>();
  _text->FontSize = FontSize;
  _text->CharacterSize = 1;
  _text->SortingLayer = SortingLayerDefine::Foreground;
}

void CellPositionIndicatorBehaviour::UpdateInfo(Vec3 worldPoint, Vec3 worldCoord) {
  const float zoom = AreaUtility::GetCameraZoomRatio(*_camera);
  _text->Set(Format::Text(worldCoord));
  Host().SetPosition(worldPoint + Vec3(0, 40 * zoom));
  Host().SetScale({zoom, zoom});
}

}  // namespace Halvo
