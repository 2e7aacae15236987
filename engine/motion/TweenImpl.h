#pragma once
// State of tweens. To move and fade things, include only Motion.h.
#include "engine/motion/Motion.h"

namespace Engine {

/// Base class of all tweens: its target owns it, and it is updated in each frame.
class TweenImpl : public Cancellable {
 public:
  TweenImpl(unsigned channels, double seconds);

  /// Starts a tween. It is first updated in the next frame, or later in this one if tweens haven't been updated yet.
  static Tween Begin(Owner& target, std::shared_ptr<TweenImpl> impl);
  static void ForEach(const Owner& target, unsigned channels, void (TweenImpl::*call)());

  // For a tween in a sequence, these functions apply to the whole sequence.
  void Cancel() { Outermost().End(); }
  void Complete() { Outermost().Forward(FOR_EVER); }

 protected:
  static constexpr double FOR_EVER = std::numeric_limits<double>::infinity();

  virtual void Start() {}                          // reads the start value
  virtual void Update(int loop, double time) = 0;  // sets the value for a time within a loop
  virtual void ReleaseCaptures() {}                // releases all captured objects, some time after the end
  void OnEnd() override;

  float EasedProgress(double time) const { return _easing.At(_seconds > 0 ? float(time / _seconds) : 1); }
  double TotalTime() const { return _loops ? _loops * _seconds : FOR_EVER; }

  // Times count from the tween's start, or from the start of its step in a sequence.
  void Forward(double time);
  void Back(double time);  // returns to an earlier time, without callbacks

  double _seconds;  // duration of one loop
  double _delay = 0;
  int _loops = 1;
  bool _back = false;

 private:
  friend class Sequence;
  friend class Tween;
  class OwnerLink;
  static void PlayAll();
  static void RemoveEnded();
  bool UpdateAt(double time);
  void Finish(double overdue);
  bool HasEnded() const;
  template <class F> void Try(F&& call);
  TweenImpl& Outermost();

  double _begin = 0;
  unsigned _channels;
  bool _running = false, _started = false, _over = false, _reached = false;
  Easing _easing;
  TweenImpl* _sequence = nullptr;
  Callback<void()> _onStart, _onStep, _onEnd;
  std::vector<std::shared_ptr<OwnerLink>> _ownerLinks;
  Queue _waiting;
};

/// Plays steps one after another. All tweens of a step play at the same time.
class Sequence final : public TweenImpl {
 public:
  explicit Sequence(const std::vector<std::vector<Tween>>& steps);

 private:
  void Update(int loop, double time) override;
  void OnEnd() override;
  void Run(double time);

  struct Part {
    std::shared_ptr<TweenImpl> impl;
    double begin;
  };
  std::vector<Part> _parts;
  int _loop = 0;
  double _time = 0;
};

/// A tween made of functions: `begin` reads the start value and returns a function that sets the value. That function
/// gets 0 at the start and 1 at the end, and the eased progress in between.
template <class F> class FunctionTween final : public TweenImpl {
 public:
  FunctionTween(unsigned channels, double seconds, F begin) : TweenImpl(channels, seconds), _begin(std::move(begin)) {}

 private:
  void Start() override { _update.emplace((*_begin)()); }
  void Update(int, double time) override {
    if (_update) (*_update)(EasedProgress(time));
  }
  void ReleaseCaptures() override {
    _begin.reset();
    _update.reset();
  }

  std::optional<F> _begin;
  std::optional<std::invoke_result_t<F&>> _update;
};

template <class F> Tween StartTween(Owner& target, unsigned channels, double seconds, F begin) {
  return TweenImpl::Begin(target, std::make_shared<FunctionTween<F>>(channels, seconds, std::move(begin)));
}

}  // namespace Engine
