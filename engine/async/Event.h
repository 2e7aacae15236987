#pragma once
// Events and observable values. They call their listeners at once, in the order of subscription.
#include <vector>

#include "engine/base/Ownership.h"

namespace Engine {

/// Common base of all lists of listeners.
class ListenerList {
 public:
  ListenerList() = default;
  ListenerList(const ListenerList&) = delete;
  ~ListenerList() { CancelAll(); }
  void CancelAll();

 protected:
  Subscription Add(Owner& owner, std::shared_ptr<Cancellable> listener);
  void RemoveCancelled();

  std::vector<std::shared_ptr<Cancellable>> _entries;
  int _notifying = 0;
};

/// List of listeners with parameters A. Notifying them allocates no memory.
template <class... A> class Listeners : public ListenerList {
 public:
  Subscription Add(Owner& owner, Callback<void(const A&...)> callback) {
    return ListenerList::Add(owner, std::make_shared<Listener>(std::move(callback)));
  }

  /// Calls the listeners as long as `isCurrent()` returns true. Listeners added meanwhile are first called next time.
  template <class IsCurrent> void Notify(IsCurrent isCurrent, const A&... arguments) {
    ++_notifying;
    for (size_t i = 0, count = _entries.size(); i < count && isCurrent(); ++i) {
      const auto listener = _entries[i];
      try {
        static_cast<Listener&>(*listener).callback(arguments...);
      } catch (...) {
        LogError(std::current_exception(), listener->GetOwner());
      }
    }
    if (--_notifying == 0) RemoveCancelled();
  }

 private:
  struct Listener final : Cancellable {
    Callback<void(const A&...)> callback;
    explicit Listener(Callback<void(const A&...)> call) : callback(std::move(call)) {}
    void OnEnd() override { callback = nullptr; }
  };
};

/// Calls its listeners. Copies share them; destroying the last copy cancels them.
template <class... A> class Event {
 public:
  Event() = default;
  Event(const Event& other) : _listeners(other.GetListeners()) {}
  Event& operator=(const Event& other) {
    _listeners = other.GetListeners();
    return *this;
  }

  void operator()(const A&... arguments) const {
    const auto listeners = _listeners;  // a listener may destroy this event
    if (listeners) listeners->Notify([] { return true; }, arguments...);
  }
  Subscription Subscribe(Owner& owner, Callback<void(const A&...)> callback) const {
    return GetListeners()->Add(owner, std::move(callback));
  }

 private:
  const std::shared_ptr<Listeners<A...>>& GetListeners() const {
    if (!_listeners) _listeners = std::make_shared<Listeners<A...>>();
    return _listeners;
  }
  mutable std::shared_ptr<Listeners<A...>> _listeners;  // null until first used
};

/// Value that notifies its listeners when it changes.
///
/// If a listener sets it again, all listeners get the newer value at once, and those that were not yet notified never
/// get the older one.
template <class T> class ObservableValue {
 public:
  explicit ObservableValue(T value = T()) : _state(std::make_shared<State>(std::move(value))) {}
  ObservableValue(const ObservableValue&) = delete;
  ObservableValue& operator=(const ObservableValue&) = delete;

  const T& Get() const { return _state->value; }
  void Set(T value) {
    if (value == _state->value) return;
    const auto state = _state;  // a listener may destroy this object
    state->value = value;
    const auto version = ++state->version;
    state->listeners.Notify([&] { return state->version == version; }, value);
  }

  Subscription SubscribeToChanges(Owner& owner, Callback<void(const T&)> callback) const {
    return _state->listeners.Add(owner, std::move(callback));
  }
  /// Like SubscribeToChanges(), but first calls the listener with the present value.
  Subscription Subscribe(Owner& owner, Callback<void(const T&)> callback) const {
    const auto subscription = SubscribeToChanges(owner, callback);
    if (subscription.Active()) CatchAndLog([&] { callback(T(_state->value)); });
    return subscription;
  }

 private:
  struct State {
    T value;
    uint64_t version = 0;
    Listeners<T> listeners;
    explicit State(T first) : value(std::move(first)) {}
  };
  std::shared_ptr<State> _state;
};

}  // namespace Engine
