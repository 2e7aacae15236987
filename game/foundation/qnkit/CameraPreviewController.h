#pragma once
#include "engine/render/Camera.h"

namespace QNKit {

/// Looks around in a preview: dragging with Alt and the command key shifts the view, the wheel brings it nearer. Shift
/// makes both faster.
class CameraPreviewController {
 public:
  Engine::Vec3 Pivot;  // what the camera looks at
  float ZoomSpeed = 1;
  bool IsEditorEventControll = false;  // somebody else minds the mouse, all but its wheel

  explicit CameraPreviewController(Engine::Camera& camera);
  /// To be called in each frame, with the notches that the wheel has turned.
  void Update(float wheel);

 private:
  bool Drag(bool isFast);
  void Zoom(float step);

  Engine::WeakRef<Engine::Camera> _camera;
  float _halfHeight, _length;  // its view and its distance at first
  float _size = 0;             // how much nearer it is now
};

}  // namespace QNKit
