#pragma once
#include "engine/data/Curve.h"
#include "engine/render/Renderer.h"

namespace Engine {

/// Emits many small pictures. They move together with its node.
class Particles final : public Renderer {
 public:
  /// A random value between two limits, chosen anew for each particle.
  struct Range {
    float From = 0, To = 0;

    Range(float value = 0) : From(value), To(value) {}
    Range(float from, float to) : From(from), To(to) {}
    float Random() const;
    float Max() const { return std::max(From, To); }
  };
  struct Particle {
    Vec2 Position, Speed;
    float Age = 0, Life = 1;
    float Size = 1, Turn = 0, Spin = 0;
    Colour Tint;
  };

  SpriteRef Image;
  Colour StartColour;          // initial colour of each particle
  int Limit = 100;             // maximum number of particles at once
  std::vector<Particle> Live;  // current particles, which may be changed

  // Times are in seconds.
  float EmissionTime = 1;  // how long particles are emitted
  bool Loops = false;
  Range Delay;
  float Rate = 10;           // particles per second
  std::vector<Vec2> Bursts;  // times, each with a number of particles
  Vec2 Area;                 // size of the area around the node in which particles start; 0: a point
  Range Life{1}, Speed, Direction{0, 360};
  Range Size{1}, Turn, Spin;            // scale of the sprite; rotation in degrees; degrees per second
  Vec2 Gravity;                         // acceleration, in units per second squared
  Curve SizeOverLife;                   // factor for `Size` over the lifetime; empty: constant
  std::vector<Colour> ColoursOverLife;  // factors for the colour at equal intervals of the lifetime

  Particles();
  ~Particles() override;

  /// Starts from the beginning, or continues after a pause.
  void Play();
  void Pause() { _state = _state == Playing ? Paused : _state; }
  /// Emits no more particles. Existing ones stay for their lifetime.
  void Stop() { _state = Stopped; }
  void Clear() { Live.clear(); }
  /// Returns whether this or any emitter below its node emits particles or still has some.
  bool Alive() const;

  float Duration() const { return EmissionTime; }
  float LongestDelay() const { return Delay.Max(); }
  float LongestLife() const { return Life.Max(); }

  Bounds WorldBounds() const override;
  void Paint(Painter& painter) override;
  void OnWake() override;

  void Describe(auto& field) {
    Renderer::Describe(field);
    field("sprite", Image, Optional);
    field("start", StartColour);
    field("limit", Limit);
    field("duration", EmissionTime);
    field("loops", Loops);
    field("delay", Delay);
    field("rate", Rate);
    field("bursts", Bursts);
    field("area", Area);
    field("life", Life);
    field("speed", Speed);
    field("towards", Direction);
    field("size", Size);
    field("turn", Turn);
    field("spin", Spin);
    field("gravity", Gravity);
    field("grows", SizeOverLife);
    field("fades", ColoursOverLife);
    field("plays", _autoPlay);
  }

 private:
  enum State { Stopped, Playing, Paused };

  static void PlayAll();
  void Advance(float dt);
  void Emit(double from, double to, double after);
  void Add(float age);

  State _state = Stopped;
  bool _autoPlay = false;  // whether the emission starts when the node is activated
  double _time = 0;        // seconds since the start of the current loop; negative during the delay
};

void ReadField(const FieldValue& from, Particles::Range& to);  // reads one number, or two as "from,to"

}  // namespace Engine
