#pragma once
#include "engine/render/Renderer.h"

namespace Engine {

/// Looks straight at the world from its node. Cameras draw in ascending `Order`.
class Camera final : public Component {
 public:
  float HalfHeight = 320;              // units from the centre to the upper edge
  float Near = -100000, Far = 100000;  // range of visible depths, relative to the node; both ends included
  unsigned Mask = ~0u;                 // bit n: nodes of layer n are visible
  int Order = 0;
  std::optional<Colour> ClearColour;  // background; none: draws over what earlier cameras have drawn

  Camera();
  ~Camera() override;
  /// Returns all cameras in drawing order, inactive ones included.
  static const std::vector<Camera*>& All();

  /// Convert between the screen and the world. Screen positions are in pixels from the lower left; z is the distance
  /// from the camera.
  Vec3 ToWorld(Vec3 screen) const;
  Vec3 ToScreen(Vec3 world) const;

  /// Draws into a picture at once. If `only` is given, draws just this node and its descendants, on any layer.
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

/// Returns the picture of the whole screen once the current frame is drawn. Without a window it is blank.
Task<Picture> CaptureScreen();

}  // namespace Engine
