#pragma once
// Events and observable values. Listeners hear them inside the call, in the order in which they came.
#include <vector>

#include "engine/base/Ownership.h"

namespace Engine {

/// What all lists of listeners have in common.
class ListenerList {
 public:
  ListenerList() = default;
  ListenerList(const ListenerList&) = delete;
  ~ListenerList() { EndAll(); }
  void EndAll();

 protected:
  Subscription Add(Owner& owner, std::shared_ptr<Cancellable> listener);
  void Forget();  // those that have ended

  std::vector<std::shared_ptr<Cancellable>> _all;
  int _telling = 0;
};

/// All who listen to one thing. Telling them allocates nothing.
template <class... A> class Listeners : public ListenerList {
 public:
  Subscription Add(Owner& owner, Callback<void(const A&...)> hears) {
    return ListenerList::Add(owner, std::make_shared<Listener>(std::move(hears)));
  }

  /// Stops when the news is no longer fresh. Meanwhile listeners may come and go; who comes hears the next news.
  template <class Fresh> void Notify(Fresh fresh, const A&... news) {
    ++_telling;
    for (size_t i = 0, count = _all.size(); i < count && fresh(); ++i) {
      const auto listener = _all[i];
      try {
        static_cast<Listener&>(*listener).hears(news...);
      } catch (...) {
        LogError(std::current_exception(), listener->GetOwner());
      }
    }
    if (--_telling == 0) Forget();
  }

 private:
  struct Listener final : Cancellable {
    Callback<void(const A&...)> hears;
    explicit Listener(Callback<void(const A&...)> call) : hears(std::move(call)) {}
    void OnEnd() override { hears = nullptr; }
  };
};

/// Relays and keeps nothing. Copies share their listeners, which end with the last copy.
template <class... A> class Event {
 public:
  Event() = default;
  Event(const Event& other) : _listeners(other.All()) {}
  Event& operator=(const Event& other) {
    _listeners = other.All();
    return *this;
  }

  void operator()(const A&... news) const {
    const auto listeners = _listeners;  // one of them may destroy this
    if (listeners) listeners->Notify([] { return true; }, news...);
  }
  Subscription Subscribe(Owner& owner, Callback<void(const A&...)> hears) const {
    return All()->Add(owner, std::move(hears));
  }

 private:
  const std::shared_ptr<Listeners<A...>>& All() const {
    if (!_listeners) _listeners = std::make_shared<Listeners<A...>>();
    return _listeners;
  }
  mutable std::shared_ptr<Listeners<A...>> _listeners;  // most events never have one
};

/// Tells its listeners when it becomes a different one.
/// If one of them sets it again, all hear the newer value at once, and nobody the older one after it.
template <class T> class ObservableValue {
 public:
  explicit ObservableValue(T value = T()) : _state(std::make_shared<State>(std::move(value))) {}
  ObservableValue(const ObservableValue&) = delete;
  ObservableValue& operator=(const ObservableValue&) = delete;

  const T& Get() const { return _state->value; }
  void Set(T value) {
    if (value == _state->value) return;
    const auto state = _state;  // a listener may destroy this
    state->value = value;
    const auto version = ++state->version;
    state->listeners.Notify([&] { return state->version == version; }, value);
  }

  Subscription SubscribeToChanges(Owner& owner, Callback<void(const T&)> hears) const {
    return _state->listeners.Add(owner, std::move(hears));
  }
  /// Hears the present value first.
  Subscription Subscribe(Owner& owner, Callback<void(const T&)> hears) const {
    const auto subscription = SubscribeToChanges(owner, hears);
    if (subscription.Active()) CatchAndLog([&] { hears(T(_state->value)); });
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
