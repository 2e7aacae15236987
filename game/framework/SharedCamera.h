#pragma once
#include "engine/render/Camera.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Camera that other scenes use, too. Null while there is none.
template <class For> class SharedCamera {
 public:
  static const WeakRef<Camera>& Get() { return _camera; }
  static void Set(WeakRef<Camera> camera) { _camera = std::move(camera); }

 private:
  static inline WeakRef<Camera> _camera;
};

/// Renders all canvases. Set by the view of the scene "Main".
using UICamera = SharedCamera<struct ForUI>;
/// Renders the area. Set by the view of the scene "Area".
using AreaCamera = SharedCamera<struct ForArea>;

}  // namespace Halvo
