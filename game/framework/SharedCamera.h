#pragma once
#include "engine/render/Camera.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// A camera that others need too, while there is one.
template <class For> class SharedCamera {
 public:
  static const WeakRef<Camera>& Get() { return _camera; }
  static void Set(WeakRef<Camera> camera) { _camera = std::move(camera); }

 private:
  static inline WeakRef<Camera> _camera;
};

/// Of all canvases. The view of the root scene brings it.
using UICamera = SharedCamera<struct ForUI>;
/// Shows the area. The view of the area brings it.
using AreaCamera = SharedCamera<struct ForArea>;

}  // namespace Halvo
