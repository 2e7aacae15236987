#pragma once
// Starting tasks, and waiting for frames, times and conditions.
//
// Only clang is known to build them rightly. g++ 12 destroys some temporary objects within a co_await twice: a list or
// struct in braces, a lambda's captures, and an object that a conditional operator chooses.
#include "engine/async/Flow.h"

namespace Engine {
namespace Detail {

class FlowAwaiter final : public SuspendedWaiter {
 public:
  explicit FlowAwaiter(std::shared_ptr<Flow> flow) : _flow(std::move(flow)) {}
  bool await_ready() { return !_flow || _flow->Done(); }
  void await_resume() {
    if (_flow) _flow->Result().Take();
  }

 private:
  void Suspend() override { _flow->WakeAtEnd(*this); }
  std::shared_ptr<Flow> _flow;
};

class FrameAwaiter final : public SuspendedWaiter {
 public:
  FrameAwaiter(int frames, Phase phase) : _frames(frames), _phase(phase) {}
  void Wake() override { --_frames > 0 ? Suspend() : SuspendedWaiter::Wake(); }

 private:
  void Suspend() override { Loop::Wait(*this, _phase); }
  int _frames;
  Phase _phase;
};

class TimeAwaiter final : public SuspendedWaiter {
 public:
  TimeAwaiter(double seconds, Clock clock) : _seconds(seconds), _clock(clock) {}

 private:
  void Suspend() override { Loop::Wait(*this, _seconds, _clock); }
  double _seconds;
  Clock _clock;
};

class ConditionAwaiter final : public SuspendedWaiter {
 public:
  explicit ConditionAwaiter(Callback<bool()> isTrue) : _condition(std::move(isTrue)) {}
  bool await_ready() { return _condition(); }
  void await_resume() {
    if (_error) std::rethrow_exception(_error);
  }
  void Wake() override;

 private:
  void Suspend() override { Loop::Wait(*this, Phase::Tasks); }
  Callback<bool()> _condition;
  std::exception_ptr _error;
};

template <class F> Task<> RunLambda(F call) { co_await call(); }

}  // namespace Detail

/// Handle to a started task. Awaiting it waits for its end and rethrows its error, or throws a CancelledError if it was
/// cancelled.
class TaskHandle : public Subscription {
 public:
  TaskHandle() = default;
  explicit TaskHandle(std::shared_ptr<Flow> flow) : Subscription(std::move(flow)) {}
  auto operator co_await() const { return Detail::FlowAwaiter(std::static_pointer_cast<Flow>(_what)); }
};

/// Runs the task until it first waits, and cancels it when `owner` is destroyed. Logs its error if nobody awaits the
/// handle.
TaskHandle Start(Owner& owner, Task<> task);

/// Starts a lambda that returns a task, and keeps its captures until the task has ended.
template <class F>
requires std::same_as<std::invoke_result_t<F&>, Task<>>
TaskHandle Start(Owner& owner, F call) {
  return Start(owner, Detail::RunLambda(std::move(call)));
}

Subscription AfterFrames(Owner& owner, int frames, Callback<void()> call);

// ---- Other awaitables

class NextFrame {
 public:
  explicit NextFrame(int frames = 1, Phase phase = Phase::Tasks) : _frames(frames), _phase(phase) {}
  auto operator co_await() const { return Detail::FrameAwaiter(_frames, _phase); }

 private:
  int _frames;
  Phase _phase;
};

class Seconds {
 public:
  explicit Seconds(double seconds, Clock clock = Clock::Game) : _seconds(seconds), _clock(clock) {}
  auto operator co_await() const { return Detail::TimeAwaiter(_seconds, _clock); }

 private:
  double _seconds;
  Clock _clock;
};

/// Awaits a condition. Tests it at once and then once a frame.
class Until {
 public:
  template <class F>
  requires std::is_invocable_r_v<bool, F&>
  explicit Until(F&& condition) : _condition(std::forward<F>(condition)) {}
  auto operator co_await() const { return Detail::ConditionAwaiter(_condition); }

 private:
  Callback<bool()> _condition;
};

}  // namespace Engine
