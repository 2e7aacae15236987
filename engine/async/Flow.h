#pragma once
// Coroutine types. Most code needs only Task.h.
#include <coroutine>
#include <optional>
#include <variant>

#include "engine/async/Loop.h"

namespace Engine {

class Flow;
template <class T = void> class Task;

/// Result of something awaited: a value or an error. Has neither if it was cancelled.
template <class T = void> struct Outcome {
  using Stored = std::conditional_t<std::is_void_v<T>, std::monostate, T>;
  std::optional<Stored> Value;
  std::exception_ptr Error;

  explicit operator bool() const { return Value.has_value(); }
  Stored& operator*() { return *Value; }
  Stored* operator->() { return &*Value; }

  /// Returns the value, or throws the error or a CancelledError.
  T Take() {
    if (Error) std::rethrow_exception(Error);
    if (!Value) throw CancelledError();
    if constexpr (!std::is_void_v<T>) return std::move(*Value);
  }
};

namespace Detail {

class TaskAwaiter;
template <class A> struct GuardedAwaiter;
template <class T>
concept OwnerType = requires { sizeof(T); } && std::derived_from<std::remove_cvref_t<T>, Owner>;

/// Common base of the promises of all coroutines.
struct CoroutinePromise {
  Flow* flow = nullptr;
  TaskAwaiter* caller = nullptr;  // awaits this coroutine; null for the first one of a flow
  Owner* object = nullptr;        // the object if the coroutine is a member function of an Owner

  CoroutinePromise() = default;
  /// The compiler passes the object and then the coroutine's arguments. (g++ 12 deduces Self as a reference.)
  template <class Self, class... A>
  requires OwnerType<Self>
  explicit CoroutinePromise(Self& self, A&...) : object(const_cast<std::remove_cvref_t<Self>*>(&self)) {}

  struct Final {
    bool await_ready() noexcept { return false; }
    template <class P> void await_suspend(std::coroutine_handle<P> done) noexcept { done.promise().Return(); }
    void await_resume() noexcept {}
  };
  std::suspend_always initial_suspend() noexcept { return {}; }
  Final final_suspend() noexcept { return {}; }
  void Return() noexcept;

  template <class A> auto await_transform(A&& awaited) {
    using Awaiter = decltype(awaited.operator co_await());
    return GuardedAwaiter<Awaiter>{*flow, awaited.operator co_await()};
  }
};

template <class T> struct TypedPromise : CoroutinePromise {
  using CoroutinePromise::CoroutinePromise;
  Outcome<T> outcome;
  Task<T> get_return_object() { return Task<T>(*this); }
  void unhandled_exception() { outcome.Error = std::current_exception(); }
  template <class V> void return_value(V&& value) { outcome.Value.emplace(std::forward<V>(value)); }
};
template <> struct TypedPromise<void> : CoroutinePromise {
  using CoroutinePromise::CoroutinePromise;
  Outcome<> outcome;
  Task<void> get_return_object();
  void unhandled_exception() { outcome.Error = std::current_exception(); }
  void return_void() { outcome.Value.emplace(); }
};

/// Owns a coroutine frame.
class Coroutine {
 public:
  template <class P> explicit Coroutine(P& promise)
      : _handle(std::coroutine_handle<P>::from_promise(promise)), _promise(&promise) {}
  Coroutine(Coroutine&& other) noexcept : _handle(std::exchange(other._handle, {})), _promise(other._promise) {}
  Coroutine& operator=(Coroutine other) noexcept {
    std::swap(_handle, other._handle);
    std::swap(_promise, other._promise);
    return *this;
  }
  ~Coroutine() { End(); }
  explicit operator bool() const { return bool(_handle); }
  std::coroutine_handle<> Handle() const { return _handle; }
  CoroutinePromise& GetPromise() const { return *_promise; }
  void End() {  // destroys the coroutine's local variables, innermost first
    if (const auto handle = std::exchange(_handle, {})) handle.destroy();
  }

 private:
  std::coroutine_handle<> _handle;
  CoroutinePromise* _promise;
};

/// Base of all awaiters that suspend a coroutine. Lives in the coroutine's frame and resumes it when woken.
class SuspendedWaiter : public Waiter {
 public:
  bool await_ready() { return false; }
  template <class P> void await_suspend(std::coroutine_handle<P> coroutine) {
    _promise = &coroutine.promise();
    _coroutine = coroutine;
    Suspend();
  }
  void await_resume() {}
  void Wake() override;

 protected:
  virtual void Suspend() = 0;  // adds this awaiter to the queue that will wake it
  CoroutinePromise* _promise = nullptr;
  std::coroutine_handle<> _coroutine;
};

/// Awaits another task. If that task is a member function of another object, destroying the object cancels the task,
/// and the awaiting coroutine gets a CancelledError.
class TaskAwaiter : public SuspendedWaiter {
 public:
  explicit TaskAwaiter(Coroutine& task) : _task(task) {}
  ~TaskAwaiter() override;
  void Wake() override;
  void Return();

 private:
  class ObjectLink;
  void Suspend() override;
  Coroutine& _task;
  std::shared_ptr<ObjectLink> _objectLink;
};

template <class T> class TypedTaskAwaiter final : public TaskAwaiter {
 public:
  explicit TypedTaskAwaiter(Task<T>& task) : TaskAwaiter(task), _task(task) {}
  T await_resume() { return _task.TakeOutcome().Take(); }

 private:
  Task<T>& _task;
};

}  // namespace Detail

/// Coroutine type. It runs when it is awaited or passed to Start().
template <class T> class [[nodiscard]] Task : public Detail::Coroutine {
 public:
  using promise_type = Detail::TypedPromise<T>;
  using Coroutine::Coroutine;
  auto operator co_await() { return Detail::TypedTaskAwaiter<T>(*this); }
  Outcome<T> TakeOutcome() {
    if (!*this) return {};
    return std::move(static_cast<promise_type&>(GetPromise()).outcome);
  }
};
inline Task<void> Detail::TypedPromise<void>::get_return_object() { return Task<void>(*this); }

/// A started task with all tasks that it awaits. A loop resumes them one after another, so that long chains don't
/// overflow the stack.
///
/// A coroutine can't be destroyed while it executes. So a flow that is cancelled while it runs goes on until its next
/// co_await.
class Flow final : public Cancellable {
 public:
  /// Runs the task until it first waits. The task may use local variables of `outer`, which must wait for it.
  static std::shared_ptr<Flow> Begin(Owner& owner, Task<> task, std::shared_ptr<Flow> outer = nullptr);
  static std::shared_ptr<Flow> Current();
  Flow(Task<> task, std::shared_ptr<Flow> outer) : _task(std::move(task)), _outer(std::move(outer)) {}

  /// While one exists, the flow's coroutine frames aren't destroyed. If the flow is cancelled meanwhile, they are
  /// destroyed after the last Hold.
  class Hold {
   public:
    explicit Hold(Flow& flow);
    ~Hold();

   private:
    std::shared_ptr<Flow> _flow;
  };

  void Resume(std::coroutine_handle<> coroutine);
  void SetNext(std::coroutine_handle<> coroutine) { _next = coroutine; }
  void WakeWhenReleased(Waiter& waiter);  // wakes `waiter` when no Hold is left
  bool Stopping() const;                  // whether this flow ends at its next co_await
  bool IsCancelledWith(const Owner* object) const;

  bool Done() const { return !_task; }
  Outcome<> Result() const { return _outcome; }
  void WakeAtEnd(Waiter& waiter) { _wakeAtEnd.Add(waiter); }

 private:
  void OnEnd() override;
  void RunPostponed();
  void Finish();

  Task<> _task;
  std::shared_ptr<Flow> _outer;
  std::coroutine_handle<> _next;
  int _holdCount = 0;  // number of Holds on this flow and on inner flows
  Queue _wakeWhenReleased, _wakeAtEnd;
  Outcome<> _outcome;
};

/// Wraps the awaiter of every co_await, so that cancelled flows don't continue.
template <class A> struct Detail::GuardedAwaiter {
  Flow& flow;
  A awaiter;
  bool await_ready() { return !flow.Stopping() && awaiter.await_ready() && !flow.Stopping(); }
  template <class P> void await_suspend(std::coroutine_handle<P> coroutine) {
    if (!flow.Stopping()) awaiter.await_suspend(coroutine);
  }
  decltype(auto) await_resume() { return awaiter.await_resume(); }
};

}  // namespace Engine
