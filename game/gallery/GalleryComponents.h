#pragma once
// Small components for the interactive parts of the gallery's pages.
#include "engine/media/sound/SoundSource.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Skeleton.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace Gallery {

using namespace Engine;

/// Changes its picture while it is pressed, and moves its label down.
class Press final : public Component, public PointerListener {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("down", _down);
    field("label", _label, Optional);
  }
  unsigned HandledEvents() const override { return Tap; }
  void OnDown(const Pointer&) override { Show(_held = true); }
  void OnUp(const Pointer&) override { Show(_held = false); }
  void OnEnter(const Pointer&) override { Show(_held); }
  void OnExit(const Pointer&) override { Show(false); }

 private:
  void Show(bool pressed);

  SpriteRef _down, _up;
  WeakRef<Node> _label;
  bool _held = false, _pressed = false;
};

/// Fills a list with numbered copies of a row, with alternating pictures.
class Rows final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("row", _row);
    field("count", _count);
    field("pictures", _pictures);
  }
  void OnWake() override;

 private:
  WeakRef<Node> _row;
  int _count = 0;
  std::vector<SpriteRef> _pictures;
};

/// Shows how often a group of buttons was tapped.
class Tally final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("buttons", _buttons);
  }
  void OnWake() override;

 private:
  std::vector<WeakRef<Button>> _buttons;
  int _taps = 0;
};

/// Shows the value of its node's slider as a number and as a partly filled picture.
class Gauge final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("text", _text);
    field("picture", _picture);
  }
  void OnWake() override;

 private:
  void Show(float value);
  WeakRef<Engine::Text> _text;
  WeakRef<Image> _picture;
};

/// Follows the finger in front of its siblings, but stays within its parent.
class Carry final : public Component, public PointerListener {
 public:
  unsigned HandledEvents() const override { return Down | Drag; }
  void OnDown(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

 private:
  Vec2 _touchOffset;
};

/// Moves its node back and forth endlessly.
class Mover final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("how", _how);
    field("ease", _ease);
    field("by", _by);
    field("seconds", _seconds);
  }
  void OnStart() override;

  enum How { Move, Jump, Path, Spin, Punch, Fade, Swell };

 private:
  How _how = Move;
  int _ease = 1;
  Vec2 _by;
  float _seconds = 1;
};
constexpr auto EnumNames(Mover::How) {
  return std::to_array<std::string_view>({"move", "jump", "path", "spin", "punch", "fade", "swell"});
}

/// Plays another animation of a skeleton for a while when the node's button is tapped.
class Cheer final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("who", _who);
    field("joy", _cheering);
    field("rest", _idle);
  }
  void OnWake() override;

 private:
  WeakRef<Skeleton> _who;
  std::string _cheering, _idle;
};

/// Emits particles when the node's button is tapped.
class Burst final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("what", _what);
  }
  void OnWake() override;

 private:
  WeakRef<Particles> _what;
};

/// Mesh with vertex colours.
class Rainbow final : public Component {
 public:
  void OnWake() override;
};

/// List of sounds that play when tapped. Short sounds mix; music replaces the previous piece.
class Jukebox final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("source", _source);
    field("row", _row);
    field("music", _music);
    field("names", _names);
  }
  void OnWake() override;

 private:
  void Play(const std::string& name);
  void ShowNames(const std::string& playing = "");

  WeakRef<SoundSource> _source;
  WeakRef<Node> _row;
  bool _music = false;
  std::vector<std::string> _names;
};

/// Sets the volume by the slider of its node.
class Loudness final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("sources", _sources);
  }
  void OnWake() override;

 private:
  std::vector<WeakRef<SoundSource>> _sources;
};

/// Takes a picture of a part of the page, and another one whenever the node's button is tapped.
class Photo final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("eye", _eye);
    field("what", _what);
    field("shown", _shown);
  }
  void OnWake() override;
  void OnStart() override;

 private:
  void Take();

  WeakRef<Camera> _eye;
  WeakRef<Node> _what;
  WeakRef<Image> _shown;
};

/// Draws its node's line as a rope between two other nodes.
class Rope final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("from", _from);
    field("to", _to);
  }
  void OnLateUpdate(float) override;

 private:
  WeakRef<Node> _from, _to;
};

/// Shows a packaged file in its node's web page.
class Leaflet final : public Component {
 public:
  void Describe(auto& field) {
    Component::Describe(field);
    field("file", _file);
  }
  void OnStart() override;

 private:
  std::string _file;
};

}  // namespace Gallery
