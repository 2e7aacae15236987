#pragma once
// Object lifetimes: owners cancel what they own, and weak handles detect destroyed objects.
#include <compare>
#include <concepts>
#include <exception>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>

namespace Engine {

class Owner;

/// A timer, listener, running task or the like, which goes on until it ends or is cancelled. Kept alive by its owner.
class Cancellable : public std::enable_shared_from_this<Cancellable> {
 public:
  virtual ~Cancellable() = default;
  bool Active() const { return _owner != nullptr; }
  bool OwnedBy(const Owner* owner) const { return _owner == owner; }
  const Owner* GetOwner() const { return _owner; }
  void End();

 protected:
  // Called once when this object ends. Must release everything that the object holds, since subscriptions may keep the
  // object itself alive much longer.
  virtual void OnEnd() = 0;

 private:
  friend class Owner;
  Owner* _owner = nullptr;
  std::shared_ptr<Cancellable> _self;                // keeps this object alive while it has an owner
  Cancellable *_older = nullptr, *_newer = nullptr;  // neighbours in the owner's list
};

/// Handle to a timer, listener or task. Its destructor cancels nothing.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<Cancellable> what) : _what(std::move(what)) {}
  void Cancel() {
    if (const auto what = _what) what->End();
  }
  bool Active() const { return _what && _what->Active(); }

 protected:
  std::shared_ptr<Cancellable> _what;
};

/// Cancels its subscription when it is destroyed or another one is assigned.
class ScopedSubscription {
 public:
  ScopedSubscription() = default;
  ScopedSubscription(ScopedSubscription&&) = default;
  ~ScopedSubscription() { Cancel(); }
  ScopedSubscription& operator=(Subscription next) {
    std::exchange(_held, std::move(next)).Cancel();
    return *this;
  }
  void Cancel() { std::exchange(_held, {}).Cancel(); }
  bool Active() const { return _held.Active(); }

 private:
  Subscription _held;
};

/// Shared by all objects that are destroyed together. While `open`, handles to them still work.
struct TeardownScope {
  bool open = false;
};

/// State that all handles to an object share. Outlives the object.
struct ControlBlock {
  const TeardownScope* scope = nullptr;  // null until the object is destroyed
  bool Visible() const { return !scope || scope->open; }
};

/// Base class of objects with timers, listeners and tasks, which are cancelled when the object is destroyed.
///
/// Members of a derived class are destroyed before its base class. So hold an Owner as the last member, or derive from
/// it and call CancelOwned() first in the destructor.
class Owner {
 public:
  Owner() = default;
  Owner(const Owner&) = delete;
  Owner& operator=(const Owner&) = delete;
  virtual ~Owner();

  bool IsDestroyed() const { return _scope != nullptr; }
  /// Name in log entries; for a node its path.
  virtual std::string DebugName() const { return {}; }
  /// Cancels everything it owns, newest first. The owner can be used further.
  void CancelOwned();
  /// Takes ownership. If this owner is already destroyed, `what` is cancelled at once.
  Subscription Own(std::shared_ptr<Cancellable> what);

 protected:
  /// Empties all handles to this object, except while `scope` is open. `scope` must outlive the object.
  void MarkDestroyed(const TeardownScope& scope = SINGLE);

 private:
  friend class Cancellable;
  template <class> friend class WeakRef;
  template <class> friend class Callback;
  const std::shared_ptr<ControlBlock>& GetControlBlock() const;

  static constexpr TeardownScope SINGLE{};              // scope of an object that is destroyed alone
  mutable std::shared_ptr<ControlBlock> _controlBlock;  // created with the first handle
  const TeardownScope* _scope = nullptr;
  Cancellable* _newest = nullptr;  // head of the list of everything that this owner owns
};

struct DestroyedError : std::logic_error {
  using logic_error::logic_error;
  [[noreturn]] static void Throw();
};

/// Non-owning handle that becomes empty when its target is destroyed. T is an Owner or an interface that an Owner
/// implements.
template <class T> class WeakRef {
 public:
  WeakRef() = default;
  WeakRef(std::nullptr_t) {}
  WeakRef(T* target) : _target(target), _controlBlock(ControlBlockOf(target)) {}
  WeakRef(T& target) : WeakRef(&target) {}
  template <class U>
  requires std::convertible_to<U*, T*>
  WeakRef(const WeakRef<U>& other) : WeakRef(other.Get()) {}

  T* Get() const { return _controlBlock && _controlBlock->Visible() ? _target : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T& operator*() const { return *operator->(); }
  T* operator->() const {
    if (T* target = Get()) return target;
    DestroyedError::Throw();
  }

  bool operator==(std::nullptr_t) const { return !Get(); }
  /// Compares by target, even if that is destroyed. So handles can be map keys.
  bool operator==(const WeakRef& other) const { return _controlBlock == other._controlBlock; }
  auto operator<=>(const WeakRef& other) const { return _controlBlock <=> other._controlBlock; }

 private:
  static std::shared_ptr<const ControlBlock> ControlBlockOf(T* target) {
    if (!target) return nullptr;
    const Owner* owner;
    if constexpr (std::derived_from<T, Owner>) owner = target;
    else owner = dynamic_cast<const Owner*>(target);
    if (!owner) throw std::logic_error("the object behind this interface isn't an Owner");
    return owner->GetControlBlock();
  }

  T* _target = nullptr;
  std::shared_ptr<const ControlBlock> _controlBlock;
};

/// Like std::function, but may be replaced or destroyed while it runs. Calling an empty one does nothing.
template <class Signature> class Callback;
template <class R, class... A> class Callback<R(A...)> {
  template <class F> static constexpr bool TAKES_ALL = std::is_invocable_r_v<R, F&, A...>;
  template <class F> static constexpr bool FITS = TAKES_ALL<F> || std::is_invocable_r_v<R, F&>;

 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  /// Accepts any callable with these parameters or none.
  template <class F>
  requires(!std::same_as<F, Callback> && FITS<F>)
  Callback(F call) : Callback(std::move(call), nullptr) {}
  /// Creates a callback that does nothing once `owner` is destroyed.
  template <class F>
  requires FITS<F>
  Callback(const Owner& owner, F call) : Callback(std::move(call), owner.GetControlBlock()) {}

  R operator()(A... a) const {
    const auto function = _function;
    return function && !Deaf() ? function->call(std::forward<A>(a)...) : R();
  }
  explicit operator bool() const { return _function != nullptr; }
  /// Returns whether calls do nothing because the owner was destroyed.
  bool Deaf() const { return _function && _function->controlBlock && _function->controlBlock->scope; }

 private:
  struct Function {
    std::function<R(A...)> call;
    std::shared_ptr<const ControlBlock> controlBlock;  // control block of the owner; may be null
  };

  template <class F> Callback(F call, std::shared_ptr<const ControlBlock> controlBlock) {
    if constexpr (std::is_constructible_v<bool, F&> && !std::is_convertible_v<F&, bool>) {
      if (!call) return;  // an empty std::function gives an empty callback
    }
    if constexpr (TAKES_ALL<F>) Store(std::move(call), std::move(controlBlock));
    else Store([call = std::move(call)](A...) mutable -> R { return R(call()); }, std::move(controlBlock));
  }
  void Store(std::function<R(A...)> call, std::shared_ptr<const ControlBlock> controlBlock) {
    _function = std::make_shared<Function>(std::move(call), std::move(controlBlock));
  }
  std::shared_ptr<Function> _function;
};

/// Thrown by co_await if the awaited task or result was cancelled.
struct CancelledError : std::runtime_error {
  CancelledError() : runtime_error("cancelled") {}
};

/// Logs an exception that nobody caught. Ignores CancelledError.
void LogError(std::exception_ptr error, const Owner* owner = nullptr);

/// Calls `call` and logs what it throws. `owner` must outlive the call.
template <class F> void CatchAndLog(F&& call, const Owner* owner = nullptr) {
  try {
    call();
  } catch (...) {
    LogError(std::current_exception(), owner);
  }
}

}  // namespace Engine
