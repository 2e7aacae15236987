#pragma once
#include "game/area/model/AreaConstant.h"
#include "game/area/objects/AreaObjectGroup.h"
#include "game/area/objects/EditHandles.h"
#include "game/area/objects/GridLineRendererBehaviour.h"
#include "game/area/objects/LightWallBehaviour.h"
#include "game/area/objects/ObjectSelectedIndicator.h"

namespace Halvo {

class AreaBehaviour;

/// What shows where the piece stands that is being moved: tiles and light around it, red where it doesn't fit, the
/// lines of all cells, and beside it a handle and its height.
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
  /// They go back to where they wait, so that they don't end with the piece.
  void HideFurnitureHandle();
  void UpdateFurnitureHandleSize();
  /// Its picture goes with the select mode.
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
