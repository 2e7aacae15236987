#pragma once
#include "engine/motion/Motion.h"
#include "engine/render/Renderer.h"
#include "game/framework/GestureDetectorBehaviour.h"
#include "game/framework/SceneCanvasManager.h"

namespace Demo {

using namespace Halvo;

/// A garden to look at and to touch. It is laid out in cells: the first number runs down to the right, the second one
/// down to the left.
class Garden final : public Component {
 public:
  Event<int> Picked;  // coins

  /// All plants get a little higher for it.
  void Water();

  void OnWake() override;
  void OnLateUpdate(float) override;
  void Describe(auto& field) {
    Component::Describe(field);
    field("sky", _sky);
    field("bushes", _bushes);
    field("rain", _rain);
    field("grass", _grass);
    field("fence", _fence);
    field("ground", _ground);
    field("things", _things);
  }

 private:
  struct Thing {
    SpriteRef Picture;
    Vec2 At;
    bool Flipped = false, Sways = false;
    int Coins = 0;  // for who touches it

    void Describe(auto& field) {
      field("picture", Picture);
      field("at", At);
      field("flipped", Flipped);
      field("sways", Sways);
      field("coins", Coins);
    }
  };
  static Vec3 PlaceOf(Vec2 cell);
  Node& Put(const Thing& thing, const char* sortingLayer, int order = 0);
  void Touch(Vec3 screen);

  Ref<Node> _sky, _bushes, _rain;
  SpriteRef _grass, _fence;
  std::vector<Thing> _ground, _things;
  std::vector<Ref<Node>> _plants;
};

}  // namespace Demo
