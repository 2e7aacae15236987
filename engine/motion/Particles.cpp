#include "engine/motion/Particles.h"

#include "engine/base/Random.h"
#include "engine/scene/Fields.h"

namespace Engine {

static auto& all = *new std::vector<Particles*>;  // never destroyed: nodes may outlive static objects

float Particles::Range::Random() const { return From == To ? From : From + (To - From) * Random::Fraction(); }

void ReadField(const FieldValue& from, Particles::Range& to) {
  const auto numbers = ReadNumbers(from, 1, 2);
  to = {numbers.front(), numbers.back()};
}

Particles::Particles() {
  [[maybe_unused]] static const bool joined = (World::AddFrameFunction(Stage::Animation, PlayAll), true);
  all.push_back(this);
}

Particles::~Particles() { std::erase(all, this); }

void Particles::OnWake() {
  if (_autoPlay) Play();
}

void Particles::Play() {
  if (_state == Stopped) _time = -std::max(Delay.Random(), 0.f);
  _state = Playing;
}

bool Particles::Alive() const {
  return std::ranges::any_of(Host().FindAllInSubtree<Particles>(),
                             [](auto* one) { return one->_state != Stopped || !one->Live.empty(); });
}

// ---- Emitting and moving

void Particles::PlayAll() {
  for (Particles* one : all) {
    if (one->Active() && one->_state != Paused) one->Advance(float(World::Delta()));
  }
}

void Particles::Advance(float dt) {
  for (Particle& particle : Live) {
    particle.Age += dt;
    particle.Speed += Gravity * dt;
    particle.Position += particle.Speed * dt;
    particle.Turn += particle.Spin * dt;
  }
  std::erase_if(Live, [](const Particle& particle) { return particle.Age >= particle.Life; });
  if (_state != Playing) return;

  const double duration = std::max(double(EmissionTime), 0.01);
  double from = _time, to = _time + dt;
  for (; Loops && to >= duration; from = 0, to -= duration) Emit(from, duration, to - duration);
  Emit(from, std::min(to, duration), std::max(to - duration, 0.0));
  _time = to;
  if (to >= duration) _state = Stopped;
}

/// Emits the particles of a time span that ended `after` seconds ago.
void Particles::Emit(double from, double to, double after) {
  if (to <= 0) return;
  from = std::max(from, 0.0);
  for (const Vec2 burst : Bursts) {
    if (burst.x < from || burst.x >= to) continue;
    for (float i = 0; i < burst.y && int(Live.size()) < Limit; ++i) Add(float(to - burst.x + after));
  }
  if (Rate <= 0) return;
  for (double i = std::ceil(from * Rate); i < to * Rate && int(Live.size()) < Limit; ++i) {
    Add(float(to - i / Rate + after));
  }
}

void Particles::Add(float age) {
  const float angle = Direction.Random() * 0.01745329f, speed = Speed.Random();
  Particle& one = Live.emplace_back();
  one.Speed = Vec2{std::cos(angle), std::sin(angle)} * speed;
  one.Position = Area * Vec2{Random::Fraction() - 0.5f, Random::Fraction() - 0.5f} + one.Speed * age;
  one.Age = age;
  one.Life = Life.Random();
  one.Size = Size.Random();
  one.Turn = Turn.Random();
  one.Spin = Spin.Random();
  one.Tint = StartColour;
}

// ---- Drawing

/// Returns the interpolated colour at a fraction of the list.
static Colour Between(const std::vector<Colour>& colours, float part) {
  if (colours.empty()) return {};
  const float place = part * float(colours.size() - 1);
  const size_t i = std::min(size_t(place), colours.size() - 1), next = std::min(i + 1, colours.size() - 1);
  const Colour &a = colours[i], &b = colours[next];
  const float t = place - float(i), s = 1 - t;
  return {a.r * s + b.r * t, a.g * s + b.g * t, a.b * s + b.b * t, a.a * s + b.a * t};
}

void Particles::Paint(Painter& painter) {
  if (!Image) return;
  const Affine& world = Host().GetWorldTransform().World;
  const auto appearance = Appearance();
  const Vec2 size = Image->Size(), corner = size * -Image->Pivot;
  for (const Particle& one : Live) {
    const float part = one.Life > 0 ? std::clamp(one.Age / one.Life, 0.f, 1.f) : 1;
    const float scale = SizeOverLife.Keys.empty() ? one.Size : one.Size * SizeOverLife.At(part);
    const Colour tint = one.Tint * Between(ColoursOverLife, part);
    if (scale <= 0 || tint.a <= 0) continue;
    painter.Image(*Image, world * Affine::From(one.Position, {scale, scale}, one.Turn),
                  {corner.x, corner.y, size.x, size.y}, {}, appearance.GetColourTransform(tint, World::Now()));
  }
}

/// Includes the centres of all particles and a margin of half a sprite.
Bounds Particles::WorldBounds() const {
  if (Live.empty()) return BoundsOf({});
  Vec2 lower = Live[0].Position, upper = lower;
  for (const Particle& one : Live) {
    lower = {std::min(lower.x, one.Position.x), std::min(lower.y, one.Position.y)};
    upper = {std::max(upper.x, one.Position.x), std::max(upper.y, one.Position.y)};
  }
  const Vec2 edge = Image ? Image->Size() * (Size.Max() / 2) : Vec2();
  lower -= edge, upper += edge;
  return BoundsOf({lower.x, lower.y, upper.x - lower.x, upper.y - lower.y});
}

}  // namespace Engine
