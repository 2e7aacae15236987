#include "engine/render/Camera.h"

#include "engine/render/DrawList.h"
#include "engine/render/Gpu.h"
#include "engine/render/TextureSource.h"
#include "engine/render/Window.h"

namespace Engine {

static auto& cameras = *new std::vector<Camera*>;  // never destroyed: nodes may outlive static objects

Camera::Camera() { cameras.push_back(this); }
Camera::~Camera() { std::erase(cameras, this); }

const std::vector<Camera*>& Camera::All() {
  const auto order = [](const Camera* camera) { return camera->Order; };
  if (!std::ranges::is_sorted(cameras, {}, order)) std::ranges::stable_sort(cameras, {}, order);
  return cameras;
}

Painter::View Camera::GetView(Vec2 size) const {
  const float scale = size.y / 2 / std::max(HalfHeight, 1e-6f);
  const Vec2 at = Host().GetWorldTransform().World.Origin;
  return {{{scale, scale}, size / 2 - at * scale}, size};
}

Vec3 Camera::ToWorld(Vec3 screen) const {
  const ViewTransform transform = GetView(Screen::Size()).ToPixels;
  return {transform.Inverse(screen.Flat()), Host().GetWorldTransform().Depth + screen.z};
}

Vec3 Camera::ToScreen(Vec3 world) const {
  return {GetView(Screen::Size()).ToPixels(world.Flat()), world.z - Host().GetWorldTransform().Depth};
}

Picture Camera::Render(int width, int height, Node* only) const {
  if (!Gpu::Ready() || width <= 0 || height <= 0) return Picture(std::max(width, 0), std::max(height, 0));
  const CompressedTextureSource::FullQualityScope sharp;
  Painter painter;
  DrawList::Paint(*this, only, {float(width), float(height)}, painter);
  painter.Finish();
  return Gpu::DrawPicture(painter, width, height, ClearColour.value_or(Colour{0, 0, 0, 0}));
}

}  // namespace Engine
