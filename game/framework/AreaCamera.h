#pragma once
#include "engine/render/Camera.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// The camera that shows the area, while there is one. The view of the area brings it.
class AreaCamera {
 public:
  static const Ref<Camera>& Get() { return _camera; }
  static void Set(Ref<Camera> camera) { _camera = std::move(camera); }

 private:
  static inline Ref<Camera> _camera;
};

}  // namespace Halvo
