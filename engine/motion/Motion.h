#pragma once
// Changes over time: moves, fades, turns, and any number that is to run from one value to another.
#include "engine/async/Task.h"
#include "engine/base/Geometry.h"
#include "engine/motion/Easing.h"

namespace Engine {

class TweenImpl;
class Graphic;
class GraphicGroup;
class ComponentRegistry;
class Node;
class ScrollView;
class SpriteRenderer;

/// A change of some value over time. Made in a call, it starts with the next tweens of a frame. Its target owns it.
///
/// Options count until it starts. Awaiting it waits for its end; that throws a CancelledError if it is killed, or its
/// target destroyed, before.
class Tween {
 public:
  Tween() = default;
  explicit Tween(std::shared_ptr<TweenImpl> course) : _course(std::move(course)) {}

  Tween& Delay(float seconds);
  Tween& With(Easing easing);
  /// So many single ways, back and forth or each from the start; 0 for ever.
  Tween& Loops(int legs, bool back = true);
  Tween& OnStart(Callback<void()> call);  // after the delay
  Tween& OnStep(Callback<void()> call);   // after each new value
  Tween& OnEnd(Callback<void()> call);
  /// Ends with this one as well as with its target: for what its callbacks use.
  Tween& BindTo(Owner& owner);

  /// Leaves the value as it is and calls nothing.
  void Cancel();
  /// Goes to the end inside the call, callbacks included. One that runs for ever ends where its first way does.
  void Complete();
  /// Whether it runs, or waits to.
  bool Playing() const;

  class Wait;
  Wait operator co_await() const;
  const std::shared_ptr<TweenImpl>& GetImpl() const { return _course; }

 private:
  std::shared_ptr<TweenImpl> _course;
};

/// What of its target a tween changes.
struct Channel {
  enum : unsigned { X = 1, Y = 2, XY = 3, Size = 4, Scale = 8, Turn = 16, Tint = 32, Alpha = 64, Scroll = 128 };
  static constexpr unsigned All = 255;
};

namespace Motion {

// From the anchored position, or the local one of a node without a rectangle.
Tween Move(Node& node, Vec2 to, float s);
Tween MoveX(Node& node, float to, float s);
Tween MoveY(Node& node, float to, float s);
Tween MoveLocal(Node& node, Vec2 to, float s, unsigned axes = Channel::XY);
Tween MoveWorld(Node& node, Vec2 to, float s, unsigned axes = Channel::XY);
Tween Scale(Node& node, Vec2 to, float s, unsigned axes = Channel::XY);
Tween Resize(Node& node, Vec2 to, float s);
/// The shorter way, at exactly 180 degrees the rising one.
Tween Turn(Node& node, float to, float s);
/// By so many degrees, whole turns included.
Tween Spin(Node& node, float by, float s);

Tween Tint(Graphic& graphic, Colour to, float s);
Tween Tint(SpriteRenderer& sprite, Colour to, float s);
Tween Fade(Graphic& graphic, float alpha, float s);
Tween Fade(SpriteRenderer& sprite, float alpha, float s);
Tween Fade(GraphicGroup& group, float alpha, float s);
/// To a position from 0 to 1 on both axes.
Tween Scroll(ScrollView& view, Vec2 to, float s);

Tween Number(Owner& owner, float from, float to, float s, Callback<void(float)> set);
/// The first number is asked for at the start.
Tween Number(Owner& owner, Callback<float()> from, float to, float s, Callback<void(float)> set);

/// A smooth way from where the node is through all points, at even speed. Local positions, like Jump.
Tween Path(Node& node, std::vector<Vec3> points, float s);
Tween Jump(Node& node, Vec2 to, float power, int jumps, float s);
/// Swells by so much, and swings back to its present scale.
Tween Punch(Node& node, Vec2 scale, float s, int vibrato = 10, float elasticity = 1);

/// One step after the other; the tweens of a step run together, and their delays count from its beginning.
/// To await it, name it first: g++ 12 takes no list in a co_await.
Tween Sequence(Owner& owner, const std::vector<std::vector<Tween>>& steps);
Tween Pause(float s);

/// Also takes those in their delay or just made, with the whole sequence of each. Numbers end only with all channels.
void Cancel(Owner& target, unsigned channels = Channel::All);
void Complete(Owner& target, unsigned channels = Channel::All);

}  // namespace Motion

/// The components of this folder, for layouts.
void RegisterMotionTypes(ComponentRegistry& kinds);

class Tween::Wait final : public Detail::SuspendedWaiter {
 public:
  explicit Wait(std::shared_ptr<TweenImpl> course) : _course(std::move(course)) {}
  bool await_ready();
  void await_resume();

 private:
  void Suspend() override;
  std::shared_ptr<TweenImpl> _course;
};

}  // namespace Engine
