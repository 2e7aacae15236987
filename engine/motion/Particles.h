#pragma once
#include "engine/data/Curve.h"
#include "engine/render/Renderer.h"

namespace Engine {

/// Sends out many small pictures. They live in the plane of its node and go where it goes.
class Particles final : public Renderer {
 public:
  /// A value that is drawn anew each time, somewhere between two.
  struct Range {
    float From = 0, To = 0;

    Range(float value = 0) : From(value), To(value) {}
    Range(float from, float to) : From(from), To(to) {}
    float Random() const;
    float Most() const { return std::max(From, To); }
  };
  struct Particle {
    Vec2 Position, Speed;
    float Age = 0, Life = 1;
    float Size = 1, Turn = 0, Spin = 0;
    Colour Tint;
  };

  SpriteRef Image;
  Colour StartColour;          // of new ones
  int Limit = 100;             // how many live at once
  std::vector<Particle> Live;  // to be read and changed

  // All times in seconds.
  float EmissionTime = 1;  // how long it sends them out
  bool Loops = false;
  Range Delay;
  float Rate = 10;           // a second
  std::vector<Vec2> Bursts;  // time, number
  Vec2 Area;                 // where they begin, around the node; 0: at a point
  Range Life{1}, Speed, Direction{0, 360};
  Range Size{1}, Turn, Spin;            // by how much the sprite is larger; degrees, and degrees a second
  Vec2 Gravity;                         // a second, for each second
  Curve SizeOverLife;                   // the size over the life; none: it stays
  std::vector<Colour> ColoursOverLife;  // colours over the life, evenly

  Particles();
  ~Particles() override;

  /// From the beginning, or on from a pause.
  void Play();
  void Pause() { _state = _state == Playing ? Paused : _state; }
  /// Sends out no more. What lives goes on.
  void Stop() { _state = Stopped; }
  void Clear() { Live.clear(); }
  /// Whether it, or one below it, sends out particles or still has some.
  bool Alive() const;

  float Duration() const { return EmissionTime; }
  float LongestDelay() const { return Delay.Most(); }
  float LongestLife() const { return Life.Most(); }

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
    field("plays", _plays);
  }

 private:
  enum State { Stopped, Playing, Paused };

  static void PlayAll();
  void Advance(float dt);
  void SendOut(double from, double to, double after);
  void Add(float age);

  State _state = Stopped;
  bool _plays = false;  // from the start on
  double _time = 0;     // in this round; below 0 while it is delayed
};

void ReadField(const FieldValue& from, Particles::Range& to);  // one number, or two: from,to

}  // namespace Engine
