#include "game/foundation/qnkit/CameraPreviewController.h"

#include "engine/ui/Input.h"

namespace QNKit {

using Engine::Input;
using Engine::Vec3;

/// Returns whether the left or right key is held. The code of the right one is 4 higher.
static bool Held(int left) { return Input::IsKeyDown(Engine::Key(left)) || Input::IsKeyDown(Engine::Key(left + 4)); }
static constexpr int SHIFT = 0x400000E1, ALT = 0x400000E2, COMMAND = 0x400000E3;

CameraPreviewController::CameraPreviewController(Engine::Camera& camera)
    : _camera(camera), _halfHeight(camera.HalfHeight) {
  const Vec3 start = camera.Host().WorldPosition();
  _length = std::hypot(start.x, start.y, start.z);
}

void CameraPreviewController::Update(float wheel) {
  if (!_camera) return;
  const bool isFast = !IsEditorEventControll && Held(SHIFT);
  if (IsEditorEventControll || !Drag(isFast)) Zoom((isFast ? 9 : 3) * wheel);
  _camera->Host().SetWorldPosition(Pivot + Vec3(0, 0, _size - _length));
  // The camera has no perspective, so the view height must change, too.
  if (_size < _length) _camera->HalfHeight = _halfHeight * (_length - _size) / _length;
}

bool CameraPreviewController::Drag(bool isFast) {
  const auto& touches = Input::Touches();
  const auto touch = std::ranges::find(touches, 0, &Engine::Touch::Finger);
  if (touch == touches.end() || touch->State >= Engine::Touch::Ended || !Held(ALT) || !Held(COMMAND)) return false;
  const Vec3 step = _camera->ToWorld(_camera->ToScreen(Pivot) - Vec3(touch->Delta)) - Pivot;
  Pivot += step * (isFast ? 4 : 1);
  return true;
}

void CameraPreviewController::Zoom(float step) {
  if (step == 0) return;
  if (_size > _length) _size = _length;
  else _size += step * ZoomSpeed * 0.003f;
}

}  // namespace QNKit
