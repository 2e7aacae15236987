#include "game/framework/ModalOpener.h"

#include "game/framework/SceneCanvasManager.h"

namespace Halvo {

ScreenLock::ScreenLock(const CanvasId& canvas, float dim, bool isDimFixed)
    : _key(SceneCanvasManager::Instance().Hold(canvas.Scene, canvas.Index, dim, isDimFixed)) {}

void ScreenLock::Release() {
  const int key = std::exchange(_key, 0);
  if (key && SceneCanvasManager::HasInstance()) SceneCanvasManager::Instance().Release(key);
}

void ModalOpener::Open(BaseUIComponent& window, const CanvasId& below, float dim) {
  if (_window != WeakRef(window)) Close();
  _window = window;
  if (!IsOpen()) _lock = ScreenLock(below, dim);
  window.Show();
  if (auto* const canvas = window.Host().FindUpwards<Canvas>()) canvas->BlockInputBriefly();
}

void ModalOpener::Close() {
  if (!IsOpen()) return;
  if (_window) _window->Hide();
  _window = nullptr;
  _lock.Release();
}

}  // namespace Halvo
