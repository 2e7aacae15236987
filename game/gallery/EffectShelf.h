#pragma once
#include "game/ui/effects/YREffectManager.h"

namespace Gallery {

using namespace Halvo;

/// Plays many effects of the game repeatedly, each in a field of its own.
class EffectShelf final : public Component {
 public:
  void OnWake() override;
  void OnUpdate(float dt) override;

  void Describe(auto& field) {
    Component::Describe(field);
    field("cell", _cell);
    field("columns", _columns);
    field("acts", _demos);
  }

 private:
  struct Demo {
    EffectType Effect = EffectType::CommonEmpty;
    SpriteRef Prop;     // picture on which the effect plays
    float Size = 0.3f;  // scale of the picture
    Colour Ground = Colour::Rgb(0xB4DC72);
    Vec2 At;          // position relative to the middle of the field
    float Scale = 1;  // relative to the effect's usual scale
    void Describe(auto& field) {
      field("effect", Effect);
      field("prop", Prop, Optional);
      field("size", Size);
      field("ground", Ground);
      field("at", At);
      field("scale", Scale);
    }
  };
  struct Field {
    WeakRef<Node> Stage;
    WeakRef<EffectBase> Playing;
    float Pause = 0;  // seconds until the effect plays again
  };
  void Play(size_t number);

  WeakRef<Node> _cell;
  int _columns = 7;
  std::vector<Demo> _demos;
  std::vector<Field> _fields;
};

}  // namespace Gallery
