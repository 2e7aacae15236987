#include "engine/async/AsyncResult.h"

namespace Engine {
namespace Detail {

void ConditionAwaiter::Wake() {
  const Flow::Hold hold(*_promise->flow);  // the condition may cancel the flow that contains this awaiter
  bool isTrue = true;
  try {
    isTrue = _condition();
  } catch (...) {
    _error = std::current_exception();
  }
  if (_promise->flow->Stopping()) return;
  if (isTrue) SuspendedWaiter::Wake();
  else Suspend();
}

static Task<> Await(Task<> task) { co_await task; }

Task<> FailWhenDue(AsyncResult<> timeout, AsyncResult<> finished) {
  co_await timeout;
  finished.TryFail(std::make_exception_ptr(TimeoutError()));
}

static Task<> CallLater(int frames, Callback<void()> call) {
  co_await NextFrame(frames);
  call();
}

}  // namespace Detail

TaskHandle Start(Owner& owner, Task<> task) {
  const Owner* object = task.GetPromise().object;
  // Wraps the task in another one, so that destroying either `object` or `owner` cancels it.
  if (object && object != &owner) task = Detail::Await(std::move(task));
  return TaskHandle(Flow::Begin(owner, std::move(task)));
}

Subscription AfterFrames(Owner& owner, int frames, Callback<void()> call) {
  return Start(owner, Detail::CallLater(frames, std::move(call)));
}

}  // namespace Engine
