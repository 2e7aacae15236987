#pragma once
#include "engine/render/Renderer.h"
#include "game/area/model/AreaTypes.h"
#include "game/foundation/isometric/IsometricWorld.h"

namespace Halvo {

/// Draws the lines between all cells of the area.
class GridLineRendererBehaviour final : public Component {
 public:
  static GridLineRendererBehaviour& Create();
  void Draw(const Isometric::World& world);
  /// Draws only the border of the area.
  void DrawFrame(const Isometric::World& world);
  void Clean();

 private:
  void AddLine(const char* name, std::vector<Vec3> points, float width, Colour colour, int sortingOrder);
};

}  // namespace Halvo
