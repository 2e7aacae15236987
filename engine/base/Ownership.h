#pragma once
// What may be kept, and what ends when: subscriptions, owners, handles and callbacks.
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

/// Something that goes on until it ends: a timer, a listener, a flow. Its owner keeps it.
class Cancellable : public std::enable_shared_from_this<Cancellable> {
 public:
  virtual ~Cancellable() = default;
  bool Active() const { return _owner != nullptr; }
  bool OwnedBy(const Owner* owner) const { return _owner == owner; }
  const Owner* GetOwner() const { return _owner; }
  void End();

 protected:
  virtual void OnEnd() = 0;  // lets go of all it holds, since handles may keep the object itself much longer

 private:
  friend class Owner;
  Owner* _owner = nullptr;
  std::shared_ptr<Cancellable> _self;                // while it has an owner
  Cancellable *_older = nullptr, *_newer = nullptr;  // what the owner got before and after
};

/// A handle to something that goes on. Dropping it ends nothing.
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

/// Holds one subscription: assigning another ends the one before, and so does dying.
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

/// The end that the parts of one thing share. While it is open they still see each other.
struct TeardownScope {
  bool open = false;
};

/// What handles know of an object. It outlives the object.
struct ControlBlock {
  const TeardownScope* end = nullptr;  // null while the object goes on
  bool Visible() const { return !end || end->open; }
};

/// Everything delayed belongs to an owner and ends with it.
///
/// A base class goes after the fields of the class itself. So a plain object holds its owner as the last member,
/// or it derives from Owner and calls EndAll() first thing in its destructor.
class Owner {
 public:
  Owner() = default;
  Owner(const Owner&) = delete;
  Owner& operator=(const Owner&) = delete;
  virtual ~Owner();

  bool IsDestroyed() const { return _end != nullptr; }
  /// What error lines call it: for a node its place in the tree.
  virtual std::string DebugName() const { return {}; }
  /// Ends what it owns, newest first. The owner itself goes on.
  void CancelOwned();
  /// What comes after the owner's end is ended at once.
  Subscription Own(std::shared_ptr<Cancellable> what);

 protected:
  /// From now on handles read as empty, except while the farewell is open. It must outlive the object.
  void Leave(const TeardownScope& farewell = ALONE);

 private:
  friend class Cancellable;
  template <class> friend class WeakRef;
  template <class> friend class Callback;
  const std::shared_ptr<ControlBlock>& GetLife() const;

  static constexpr TeardownScope ALONE{};       // nobody shares it
  mutable std::shared_ptr<ControlBlock> _life;  // made for the first handle
  const TeardownScope* _end = nullptr;
  Cancellable* _newest = nullptr;  // of what it owns
};

struct DestroyedError : std::logic_error {
  using logic_error::logic_error;
  [[noreturn]] static void Throw();
};

/// A handle that reads as empty once its target is destroyed. The target is an owner or an interface of one.
template <class T> class WeakRef {
 public:
  WeakRef() = default;
  WeakRef(std::nullptr_t) {}
  WeakRef(T* target) : _target(target), _life(LifeOf(target)) {}
  WeakRef(T& target) : WeakRef(&target) {}
  template <class U>
  requires std::convertible_to<U*, T*>
  WeakRef(const WeakRef<U>& other) : WeakRef(other.Get()) {}

  T* Get() const { return _life && _life->Visible() ? _target : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T& operator*() const { return *operator->(); }
  T* operator->() const {
    if (T* target = Get()) return target;
    DestroyedError::Throw();
  }

  bool operator==(std::nullptr_t) const { return !Get(); }
  /// Handles are told apart by their target, also when it is gone. So they can be the keys of a map.
  bool operator==(const WeakRef& other) const { return _life == other._life; }
  auto operator<=>(const WeakRef& other) const { return _life <=> other._life; }

 private:
  static std::shared_ptr<const ControlBlock> LifeOf(T* target) {
    if (!target) return nullptr;
    const Owner* owner;
    if constexpr (std::derived_from<T, Owner>) owner = target;
    else owner = dynamic_cast<const Owner*>(target);
    if (!owner) throw std::logic_error("there is no owner behind this interface");
    return owner->GetLife();
  }

  T* _target = nullptr;
  std::shared_ptr<const ControlBlock> _life;
};

/// A callback that may be empty, and may be replaced or destroyed while it runs.
template <class Signature> class Callback;
template <class R, class... A> class Callback<R(A...)> {
  template <class F> static constexpr bool TAKES_ALL = std::is_invocable_r_v<R, F&, A...>;
  template <class F> static constexpr bool FITS = TAKES_ALL<F> || std::is_invocable_r_v<R, F&>;

 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  /// Any callable that takes these arguments, or none.
  template <class F>
  requires(!std::same_as<F, Callback> && FITS<F>)
  Callback(F call) : Callback(std::move(call), nullptr) {}
  /// For callbacks that others keep: it does nothing once the owner is gone.
  template <class F>
  requires FITS<F>
  Callback(const Owner& owner, F call) : Callback(std::move(call), owner.GetLife()) {}

  R operator()(A... a) const {
    const auto kept = _kept;
    return kept && !Deaf() ? kept->call(std::forward<A>(a)...) : R();
  }
  explicit operator bool() const { return _kept != nullptr; }
  /// Whether it has an owner that is gone, so that nobody hears of a call.
  bool Deaf() const { return _kept && _kept->life && _kept->life->end; }

 private:
  struct Kept {
    std::function<R(A...)> call;
    std::shared_ptr<const ControlBlock> life;  // of its owner
  };

  template <class F> Callback(F call, std::shared_ptr<const ControlBlock> life) {
    if constexpr (std::is_constructible_v<bool, F&> && !std::is_convertible_v<F&, bool>) {
      if (!call) return;  // an empty callback or function stays empty
    }
    if constexpr (TAKES_ALL<F>) Keep(std::move(call), std::move(life));
    else Keep([call = std::move(call)](A...) mutable -> R { return R(call()); }, std::move(life));
  }
  void Keep(std::function<R(A...)> call, std::shared_ptr<const ControlBlock> life) {
    _kept = std::make_shared<Kept>(std::move(call), std::move(life));
  }
  std::shared_ptr<Kept> _kept;
};

/// What was awaited had been ended before it was done.
struct CancelledError : std::runtime_error {
  CancelledError() : runtime_error("ended before it was done") {}
};

/// Errors that nobody handles end here. A cancellation is none.
void LogError(std::exception_ptr error, const Owner* owner = nullptr);

/// Runs a callback that must not stop the others: what it throws is logged. The owner must outlive the call.
template <class F> void CatchAndLog(F&& call, const Owner* owner = nullptr) {
  try {
    call();
  } catch (...) {
    LogError(std::current_exception(), owner);
  }
}

}  // namespace Engine
