#pragma once
#include "game/framework/BaseUIComponent.h"
#include "game/framework/SceneCanvas.h"

namespace Halvo {

/// Identifies a canvas, as SceneCanvas::Gacha::Base. Scenes that share another scene's enum pass their own name, too.
struct CanvasId {
  std::string Scene;
  int Index = 0;

  template <class T>
  requires std::is_enum_v<T>
  CanvasId(T canvas) : CanvasId(std::string(SceneCanvas::SceneOf(canvas)), canvas) {}
  template <class T> CanvasId(std::string scene, T canvas) : Scene(std::move(scene)), Index(int(canvas)) {}
};

/// Locks touches on a canvas and everything behind it as long as it exists, independently of other locks.
///
///   _sending = ScreenLock(SceneCanvas::Gacha::Base);
class ScreenLock {
 public:
  ScreenLock() = default;
  explicit ScreenLock(const CanvasId& canvas, float dim = 0, bool isDimFixed = false);
  ScreenLock(ScreenLock&& other) noexcept : _key(std::exchange(other._key, 0)) {}
  ScreenLock& operator=(ScreenLock&& other) noexcept {
    Release();
    _key = std::exchange(other._key, 0);
    return *this;
  }
  ~ScreenLock() { Release(); }

  bool Active() const { return _key != 0; }
  void Release();

 private:
  int _key = 0;
};

/// Opens a window over its scene. While it is open, everything behind it is dimmed and locked.
///
///   ModalOpener _confirm;  // a field of the presenter
///   _confirm.Open(_view->Confirm(), SceneCanvas::Gacha::Base);  // the canvas below that of the window
///   _confirm.Close();
///
/// If several windows are open over one canvas, it is unlocked when the last one closes.
class ModalOpener {
 public:
  static constexpr float DIM = 0.5f;

  ModalOpener() = default;
  ModalOpener(ModalOpener&&) = default;
  ~ModalOpener() = default;  // doesn't hide the window: its scene is being destroyed, too

  /// Call it again when the open window shows another question. It stays open, and fingers that are already down click
  /// nothing.
  void Open(BaseUIComponent& window, const CanvasId& below, float dim = DIM);
  void Close();
  bool IsOpen() const { return _lock.Active(); }

 private:
  WeakRef<BaseUIComponent> _window;
  ScreenLock _lock;
};

}  // namespace Halvo
