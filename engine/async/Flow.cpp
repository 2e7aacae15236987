#include "engine/async/Flow.h"

namespace Engine {
namespace {
Flow* current = nullptr;
}

std::shared_ptr<Flow> Flow::Begin(Owner& owner, Task<> task, std::shared_ptr<Flow> outer) {
  auto flow = std::make_shared<Flow>(std::move(task), std::move(outer));
  owner.Own(flow);
  if (flow->Active()) {
    flow->_task.GetPromise().flow = flow.get();
    flow->Resume(flow->_task.Handle());
  }
  return flow;
}

std::shared_ptr<Flow> Flow::Current() {
  return current ? std::static_pointer_cast<Flow>(current->shared_from_this()) : nullptr;
}

void Flow::Resume(std::coroutine_handle<> coroutine) {
  const Hold hold(*this);
  Flow* const before = std::exchange(current, this);
  for (_next = coroutine; _next;) std::exchange(_next, {}).resume();
  current = before;
}

Flow::Hold::Hold(Flow& flow) : _flow(std::static_pointer_cast<Flow>(flow.shared_from_this())) {
  for (Flow* held = &flow; held; held = held->_outer.get()) ++held->_holdCount;
}

Flow::Hold::~Hold() {
  while (_flow) {
    const auto outer = _flow->_outer;
    if (--_flow->_holdCount == 0) _flow->RunPostponed();
    _flow = outer;
  }
}

void Flow::WakeWhenReleased(Waiter& waiter) {
  _wakeWhenReleased.Add(waiter);
  if (_holdCount == 0) RunPostponed();
}

bool Flow::Stopping() const { return !Active() || !_wakeWhenReleased.Empty() || (_outer && _outer->Stopping()); }

bool Flow::IsCancelledWith(const Owner* object) const {
  return OwnedBy(object) || (_outer && _outer->IsCancelledWith(object));
}

void Flow::OnEnd() {
  if (_holdCount == 0) RunPostponed();
}

/// Called while no Hold exists: wakes the next waiter, or finishes the flow if it was cancelled or has ended.
void Flow::RunPostponed() {
  if (Done()) return;
  if (Waiter* waiter = _wakeWhenReleased.Pop()) {
    const Hold hold(*this);  // calls RunPostponed() again when destroyed
    waiter->Wake();
  } else if (!Active() || _task.Handle().done()) {
    Finish();
  }
}

void Flow::Finish() {
  _outcome = _task.TakeOutcome();
  {
    // Destructors of the task's local variables may cancel an outer flow whose variables other destructors here still
    // use.
    const Hold hold(*this);
    _task.End();
  }
  const Owner* const owner = GetOwner();
  if (_outcome.Error && _wakeAtEnd.Empty()) LogError(_outcome.Error, owner);
  End();
  _outer = nullptr;
  while (Waiter* waiter = _wakeAtEnd.Pop()) Loop::ResumeInTasks(*waiter);
}

namespace Detail {

void CoroutinePromise::Return() noexcept {
  if (caller) caller->Return();
}

void SuspendedWaiter::Wake() { _promise->flow->Resume(_coroutine); }

/// Cancels an awaited member-function task when its object is destroyed.
class TaskAwaiter::ObjectLink final : public Cancellable {
 public:
  explicit ObjectLink(TaskAwaiter& call) : _call(&call) {}
  void Release() {
    _call = nullptr;
    End();
  }

 private:
  void OnEnd() override {
    if (_call) _call->_promise->flow->WakeWhenReleased(*_call);
  }
  TaskAwaiter* _call;
};

TaskAwaiter::~TaskAwaiter() {
  if (_objectLink) _objectLink->Release();
}

void TaskAwaiter::Suspend() {
  Flow& flow = *_promise->flow;
  CoroutinePromise& task = _task.GetPromise();
  task.flow = &flow;
  task.caller = this;
  if (task.object && task.object != _promise->object && !flow.IsCancelledWith(task.object)) {
    _objectLink = std::make_shared<ObjectLink>(*this);
    task.object->Own(_objectLink);
  }
  if (!flow.Stopping()) flow.SetNext(_task.Handle());
}

void TaskAwaiter::Return() {
  StopWaiting();  // the task finished before it could be cancelled
  _promise->flow->SetNext(_coroutine);
}

/// The task's object was destroyed: first destroys the task, then resumes the awaiting coroutine.
void TaskAwaiter::Wake() {
  if (!_task) return SuspendedWaiter::Wake();
  _task.End();
  Loop::ResumeInTasks(*this);
}

}  // namespace Detail
}  // namespace Engine
