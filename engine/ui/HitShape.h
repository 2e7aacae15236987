#pragma once
#include "engine/render/Renderer.h"
#include "engine/ui/InstanceList.h"

namespace Engine {

/// Touchable area of a node in the world: a circle, a box or a polygon that moves with the node. See Ui::ShapesAt().
class HitShape final : public Component, public InstanceList<HitShape> {
 public:
  void Circle(float radius, Vec2 centre = {});
  void Box(Vec2 size, Vec2 centre = {});
  void Outline(std::vector<Vec2> points);
  /// Sets the outline of the sprite's visible pixels.
  void Outline(const SpriteRenderer& renderer);

  bool Contains(Vec2 world) const;
  bool IsBehind(const HitShape& other) const;

  void Describe(auto& field) {
    Component::Describe(field);
    field("radius", _radius);
    field("size", _size);
    field("centre", _centre);
    field("points", _points);
  }

 private:
  float _radius = 0;
  Vec2 _size, _centre;
  std::vector<Vec2> _points;
};

}  // namespace Engine
