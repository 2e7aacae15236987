#pragma once
// Tweens: functions that move, fade and rotate things, or change any number over time.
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

/// Changes a value over time. A tween starts when tweens are next updated, later in this frame or in the next one. It
/// is cancelled when its target is destroyed.
///
/// Options must be set before it starts. Awaiting it waits for its end, and throws a CancelledError if it is cancelled
/// or its target is destroyed before.
class Tween {
 public:
  Tween() = default;
  explicit Tween(std::shared_ptr<TweenImpl> impl) : _impl(std::move(impl)) {}

  Tween& Delay(float seconds);
  Tween& With(Easing easing);
  /// Plays the motion `loops` times, or for ever if `loops` is 0. If `back` is set, every second time is in reverse.
  Tween& Loops(int loops, bool back = true);
  Tween& OnStart(Callback<void()> call);  // called after the delay
  Tween& OnStep(Callback<void()> call);   // called after each change of the value
  Tween& OnEnd(Callback<void()> call);
  /// Cancels the tween also when `owner` is destroyed. For objects that its callbacks use.
  Tween& BindTo(Owner& owner);

  /// Stops without changing the value or calling any callback.
  void Cancel();
  /// Sets the final value and calls the callbacks at once. An endless tween ends where its first loop does.
  void Complete();
  /// Returns whether it is running or waiting to start.
  bool Playing() const;

  class Wait;
  Wait operator co_await() const;
  const std::shared_ptr<TweenImpl>& GetImpl() const { return _impl; }

 private:
  std::shared_ptr<TweenImpl> _impl;
};

/// Properties of a target that tweens change, as a bit mask.
struct Channel {
  enum : unsigned { X = 1, Y = 2, XY = 3, Size = 4, Scale = 8, Turn = 16, Tint = 32, Alpha = 64, Scroll = 128 };
  static constexpr unsigned All = 255;
};

namespace Motion {

// Moves the anchored position, or the local position of a node without a rectangle.
Tween Move(Node& node, Vec2 to, float s);
Tween MoveX(Node& node, float to, float s);
Tween MoveY(Node& node, float to, float s);
Tween MoveLocal(Node& node, Vec2 to, float s, unsigned axes = Channel::XY);
Tween MoveWorld(Node& node, Vec2 to, float s, unsigned axes = Channel::XY);
Tween Scale(Node& node, Vec2 to, float s, unsigned axes = Channel::XY);
Tween Resize(Node& node, Vec2 to, float s);
/// Rotates to an angle in the direction of the shorter way. At exactly 180 degrees the angle rises.
Tween Turn(Node& node, float to, float s);
/// Rotates by an angle, which may exceed 360 degrees.
Tween Spin(Node& node, float by, float s);

Tween Tint(Graphic& graphic, Colour to, float s);
Tween Tint(SpriteRenderer& sprite, Colour to, float s);
Tween Fade(Graphic& graphic, float alpha, float s);
Tween Fade(SpriteRenderer& sprite, float alpha, float s);
Tween Fade(GraphicGroup& group, float alpha, float s);
/// Scrolls to a position, from 0 to 1 on both axes.
Tween Scroll(ScrollView& view, Vec2 to, float s);

Tween Number(Owner& owner, float from, float to, float s, Callback<void(float)> set);
/// Like the other overload, but calls `from` at the start to get the first value.
Tween Number(Owner& owner, Callback<float()> from, float to, float s, Callback<void(float)> set);

/// Moves smoothly through all points at constant speed, starting from the current position. Uses local positions, as
/// Jump does.
Tween Path(Node& node, std::vector<Vec3> points, float s);
Tween Jump(Node& node, Vec2 to, float power, int jumps, float s);
/// Scales the node up by `scale` and lets it swing back to its current scale.
Tween Punch(Node& node, Vec2 scale, float s, int vibrato = 10, float elasticity = 1);

/// Plays steps one after another. The tweens of a step play at the same time, and their delays count from its start.
/// Store a sequence in a variable before awaiting it (see engine/async/Task.h).
Tween Sequence(Owner& owner, const std::vector<std::vector<Tween>>& steps);
Tween Pause(float s);

/// Cancel or complete all tweens of a target that change any of these channels, including those that haven't started
/// yet. For a tween in a sequence, this applies to the whole sequence. Number() has no channel, so only Channel::All
/// includes it.
void Cancel(Owner& target, unsigned channels = Channel::All);
void Complete(Owner& target, unsigned channels = Channel::All);

}  // namespace Motion

/// Registers this folder's components for layouts.
void RegisterMotionTypes(ComponentRegistry& kinds);

class Tween::Wait final : public Detail::SuspendedWaiter {
 public:
  explicit Wait(std::shared_ptr<TweenImpl> impl) : _impl(std::move(impl)) {}
  bool await_ready();
  void await_resume();

 private:
  void Suspend() override;
  std::shared_ptr<TweenImpl> _impl;
};

}  // namespace Engine
