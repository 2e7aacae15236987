#pragma once
#include "engine/render/Camera.h"
#include "engine/render/text/WorldText.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Debugging: shows the coordinates of the cell under the pointer.
class CellPositionIndicatorBehaviour final : public Component {
 public:
  static constexpr int FontSize = 140;

  /// Creates the component inactive.
  static CellPositionIndicatorBehaviour& Create(Camera& camera);
  void UpdateInfo(Vec3 worldPoint, Vec3 worldCoord);
  void OnWake() override;

 private:
  WeakRef<Camera> _camera;
  WeakRef<WorldText> _text;
};

}  // namespace Halvo
