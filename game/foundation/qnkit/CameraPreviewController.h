#pragma once
#include "engine/render/Camera.h"

namespace QNKit {

/// Controls the camera of a preview: dragging with Alt and the command key held moves it, the mouse wheel zooms. Shift
/// makes both faster.
class CameraPreviewController {
 public:
  Engine::Vec3 Pivot;  // point that the camera looks at
  float ZoomSpeed = 1;
  bool IsEditorEventControll = false;  // if true, only the wheel is used

  explicit CameraPreviewController(Engine::Camera& camera);
  /// Call it every frame. `wheel`: notches that the mouse wheel has turned.
  void Update(float wheel);

 private:
  bool Drag(bool isFast);
  void Zoom(float step);

  Engine::WeakRef<Engine::Camera> _camera;
  float _halfHeight, _length;  // initial view height and distance
  float _size = 0;             // how much closer the camera has come
};

}  // namespace QNKit
