#pragma once
#include "game/framework/BaseUIComponent.h"
#include "game/framework/SceneCanvas.h"

namespace Halvo {

/// A canvas by its name, SceneCanvas::Gacha::Base, or one of a scene that shares such names with others.
struct CanvasId {
  std::string Scene;
  int Index = 0;

  template <class T>
  requires std::is_enum_v<T>
  CanvasId(T canvas) : CanvasId(std::string(SceneCanvas::SceneOf(canvas)), canvas) {}
  template <class T> CanvasId(std::string scene, T canvas) : Scene(std::move(scene)), Index(int(canvas)) {}
};

/// Keeps touches from a canvas and all that lies below it, for as long as it lives. It leaves the locks of others
/// alone, and they leave this one.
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

/// A window that opens over its scene. While it is open, what lies below it is dimmed and can't be touched.
///
///   SceneWindow _confirm;  // a field of the presenter
///   _confirm.Open(_view->Confirm(), SceneCanvas::Gacha::Base);  // the canvas below the window's own
///   _confirm.Close();
///
/// Several may be open over the same canvas: it is free again when the last one has closed.
class ModalOpener {
 public:
  static constexpr float DIM = 0.5f;

  ModalOpener() = default;
  ModalOpener(ModalOpener&&) = default;
  ~ModalOpener() = default;  // the scene goes, and its windows with it

  /// Call it again when an open window shows another question: it stays open, and fingers that were on the old one
  /// click nothing.
  void Open(BaseUIComponent& window, const CanvasId& below, float dim = DIM);
  void Close();
  bool IsOpen() const { return _lock.Active(); }

 private:
  WeakRef<BaseUIComponent> _window;
  ScreenLock _lock;
};

}  // namespace Halvo
