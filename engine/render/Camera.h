#pragma once
#include "engine/render/Renderer.h"

namespace Engine {

/// Looks straight at the world from its node. What several cameras see is drawn in their order.
class Camera final : public Component {
 public:
  float HalfHeight = 320;              // units from the middle to the upper edge
  float Near = -100000, Far = 100000;  // from the node, both included
  unsigned Mask = ~0u;                 // a bit for each node layer that it sees
  int Order = 0;
  std::optional<Colour> ClearColour;  // none: it draws over what is there

  Camera();
  ~Camera() override;
  /// All of them, in drawing order, those that rest too.
  static const std::vector<Camera*>& All();

  /// Screen pixels count from the lower left; their z is the distance from the camera.
  Vec3 ToWorld(Vec3 screen) const;
  Vec3 ToScreen(Vec3 world) const;

  /// Draws once, now, into a picture. Given a node, it draws this subtree alone, whatever its layers.
  Picture Render(int width, int height, Node* only = nullptr) const;

  Painter::View GetView(Vec2 size) const;

  void Describe(auto& field) {
    Component::Describe(field);
    field("halfHeight", HalfHeight);
    field("near", Near);
    field("far", Far);
    field("mask", Mask);
    field("cameraOrder", Order);
    field("clear", ClearColour, Optional);
  }
};

/// What the whole screen shows once this frame is drawn. Nothing without a window.
Task<Picture> CaptureScreen();

}  // namespace Engine
