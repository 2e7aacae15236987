#include "engine/ui/Canvas.h"

#include "engine/render/Window.h"
#include "engine/ui/CanvasStack.h"
#include "engine/ui/PointerDispatcher.h"

namespace Engine {

static constexpr float HALF_HEIGHT = 640;  // half the height that the UI camera shows, in world units

void Canvas::FitAll() {
  for (Canvas* canvas : All()) canvas->Fit();  // inactive canvases too, since their sizes may be read
}

void Canvas::OnWake() {
  static const bool JOINED = (World::AddFrameFunction(Stage::Input, FitAll), true);
  (void)JOINED;
  _awake = true;
  Fit();
}

bool Canvas::IsRoot() const {
  const Node* const parent = Host().Parent();
  return !parent || !parent->FindUpwards<Canvas>();
}

void Canvas::InheritSorting() {
  const Canvas* const above = IsRoot() ? nullptr : Host().Parent()->FindUpwards<Canvas>();
  if (!above) return;
  SortingLayer = above->SortingLayer;
  Order = above->Order;
}

void Canvas::SetReference(Vec2 size) {
  _reference = size;
  Fit();
}

const Camera* Canvas::FindCamera() const {
  if (SourceCamera) return SourceCamera.Get();
  const Camera* front = nullptr;
  for (const Camera* camera : Camera::All()) {
    const bool sees = camera->Active() && camera->Mask >> Host().Layer & 1;
    if (sees && (!front || camera->Order > front->Order)) front = camera;
  }
  return front;
}

/// Counts in game time, which hardly advances during the slow frame that opening a window may cause.
void Canvas::BlockInputBriefly() { _settled = World::Now() + PointerDispatcher::DOUBLE_CLICK; }

bool Canvas::IsInputBlocked(double time) const {
  const Canvas* const above = IsRoot() ? nullptr : Host().Parent()->FindUpwards<Canvas>();
  return time < _settled || (above && above->IsInputBlocked(time));
}

void Canvas::Paint(Painter& painter) { CanvasStack::Instance().Paint(*this, painter); }

bool Canvas::IsRendered() const {
  const Camera* const camera = FindCamera();
  return camera ? camera->Active() && camera->Mask >> Host().Layer & 1 : Camera::All().empty();
}

/// Adapts size and position to the present screen and camera.
void Canvas::Fit() {
  const Vec2 screen = Screen::Size();
  if (!_awake || Host().IsDestroyed() || !IsRoot() || _reference.x <= 0 || _reference.y <= 0 || screen.x <= 0 ||
      screen.y <= 0)
    return;
  const Vec2 size = screen / std::min(screen.x / _reference.x, screen.y / _reference.y);
  const Camera* const camera = FindCamera();
  const float unit = 2 * (camera ? camera->HalfHeight : HALF_HEIGHT) / size.y;
  AnchoredRect& rect = Host().Rectangle();
  rect.SetPivot({0.5f, 0.5f});
  rect.SetSize(size);
  Host().SetScale({unit, unit});
  const Vec3 middle = camera ? camera->Host().WorldPosition() : Vec3();
  Host().SetWorldPosition({middle.x, middle.y, Host().WorldPosition().z});
}

Vec2 Canvas::ToWorld(Vec2 screen) const {
  if (const Camera* camera = FindCamera()) return camera->ToWorld(screen).Flat();
  return (screen - Screen::Size() / 2) * (2 * HALF_HEIGHT / Screen::Size().y);
}

Vec2 Canvas::ToScreen(Vec2 world) const {
  if (const Camera* camera = FindCamera()) return camera->ToScreen(world).Flat();
  return world / (2 * HALF_HEIGHT / Screen::Size().y) + Screen::Size() / 2;
}

}  // namespace Engine
