#pragma once
// State of tweens. To move and fade things, include only Motion.h.
#include "engine/motion/Motion.h"

namespace Engine {

/// Base class of all tweens: its target owns it, and it is updated in each frame.
class TweenImpl : public Cancellable {
 public:
  TweenImpl(unsigned channels, double seconds);

  /// Starts a tween. It is first updated in the next frame, or later in this one if tweens are still to come.
  static Tween Begin(Owner& target, std::shared_ptr<TweenImpl> course);
  static void ForEach(const Owner& target, unsigned channels, void (TweenImpl::*call)());

  // For a tween in a sequence, these apply to the whole sequence.
  void Kill() { Outermost().End(); }
  void Complete() { Outermost().Forward(FOR_EVER); }

 protected:
  static constexpr double FOR_EVER = std::numeric_limits<double>::infinity();

  virtual void Start() {}                       // reads the start value
  virtual void Show(int leg, double time) = 0;  // sets the value for a time within a loop
  virtual void Forget() {}                      // releases all captured objects, some time after the end
  void OnEnd() override;

  float Part(double time) const { return _easing.At(_seconds > 0 ? float(time / _seconds) : 1); }
  double Legs() const { return _legs ? _legs * _seconds : FOR_EVER; }

  // Times count from the tween's start, or from the start of its step in a sequence.
  void Forward(double time);
  void Back(double time);  // the same in reverse, without callbacks

  double _seconds;  // duration of one loop
  double _delay = 0;
  int _legs = 1;
  bool _back = false;

 private:
  friend class Sequence;
  friend class Tween;
  class Tie;
  static void PlayAll();
  static void Sweep();
  bool ShowAt(double time);
  void Finish(double overdue);
  bool Past() const;
  template <class F> void Try(F&& call);
  TweenImpl& Outermost();

  double _begin = 0;
  unsigned _channels;
  bool _running = false, _started = false, _over = false, _reached = false;
  Easing _easing;
  TweenImpl* _sequence = nullptr;
  Callback<void()> _onStart, _onStep, _onEnd;
  std::vector<std::shared_ptr<Tie>> _ties;
  Queue _joining;
};

/// Plays steps one after another. All tweens of a step play at the same time.
class Sequence final : public TweenImpl {
 public:
  explicit Sequence(const std::vector<std::vector<Tween>>& steps);

 private:
  void Show(int leg, double time) override;
  void OnEnd() override;
  void Run(double time);

  struct Part {
    std::shared_ptr<TweenImpl> course;
    double begin;
  };
  std::vector<Part> _parts;
  int _leg = 0;
  double _time = 0;
};

/// A tween made of functions: `begin` reads the start value and returns a function that sets the value. That function
/// gets 0 at the start and 1 at the end, and the eased progress in between.
template <class F> class Movement final : public TweenImpl {
 public:
  Movement(unsigned channels, double seconds, F begin) : TweenImpl(channels, seconds), _begin(std::move(begin)) {}

 private:
  void Start() override { _show.emplace((*_begin)()); }
  void Show(int, double time) override {
    if (_show) (*_show)(Part(time));
  }
  void Forget() override {
    _begin.reset();
    _show.reset();
  }

  std::optional<F> _begin;
  std::optional<std::invoke_result_t<F&>> _show;
};

template <class F> Tween StartMovement(Owner& target, unsigned channels, double seconds, F begin) {
  return TweenImpl::Begin(target, std::make_shared<Movement<F>>(channels, seconds, std::move(begin)));
}

}  // namespace Engine
