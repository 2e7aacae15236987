#pragma once
#include "game/area/model/AreaConstant.h"
#include "game/area/objects/AreaObjectGroup.h"
#include "game/area/objects/EditHandles.h"
#include "game/area/objects/GridLineRendererBehaviour.h"
#include "game/area/objects/LightWallBehaviour.h"
#include "game/area/objects/ObjectSelectedIndicator.h"

namespace Halvo {

class AreaBehaviour;

/// Markers for the object being moved: tiles and light around its cells (red where it doesn't fit), grid lines, the
/// move handle and the height label.
class EditMarks {
 public:
  explicit EditMarks(AreaBehaviour& area) : _area(area) {}
  void Create();

  void ShowGround(const AreaObjectGroup& target, AreaConstant::ColorType color);
  void Clear();
  ObjectSelectedIndicator& Tiles() const { return *_objectSelectedIndicator; }

  GridLineRendererBehaviour& GridLines() const { return *_gridLine; }
  bool IsGridLinesActive() const { return _gridLine->Host().Active(); }
  void IsGridLinesActive(bool on);

  void ShowFurnitureHandle(IFurniture& furniture);
  void ShowFurnitureZText(IFurniture& furniture);
  /// Detaches handle and height label from the object, so that they are not destroyed with it.
  void HideFurnitureHandle();
  void UpdateFurnitureHandleSize();
  /// Updates the handle's picture for the current select mode.
  void UpdateFurnitureHandleMode() { _furnitureHandle->SetMode(); }
  const Node& Handle() const { return _furnitureHandle->Host(); }

 private:
  void ShowGuides(const std::vector<Vec3>& footprint, float top);

  AreaBehaviour& _area;
  WeakRef<GridLineRendererBehaviour> _gridLine;
  WeakRef<LightWallBehaviour> _lightWall, _objectErrorlightWall;
  WeakRef<ObjectSelectedIndicator> _objectSelectedIndicator;
  WeakRef<MoveHandleBehaviour> _furnitureHandle;
  WeakRef<ZTextBehaviour> _zText;
};

}  // namespace Halvo
