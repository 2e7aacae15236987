#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Node.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Instances of one thing that comes and goes all the time. Those that rest lie below this node. T has an Initalize,
/// for what it needs once.
template <class T> class InstancePool : public Component {
 public:
  /// Its node sleeps here from now on.
  void SetTemplate(T& original) {
    original.Host().SetActive(false);
    original.Host().SetParent(&Host());
    _template = original;
  }

  /// The one that has rested longest, or a new one.
  T& Rent() {
    if (_idle.empty()) CreateInstance();
    T& instance = *_idle.front();
    _idle.erase(_idle.begin());
    instance.Host().SetScale({1, 1});
    instance.Host().SetActive(true);
    return instance;
  }
  void Return(T& instance) {
    _idle.push_back(&instance);
    instance.Host().SetActive(false);
    instance.Host().SetParent(&Host());
  }
  bool Contains(const T& instance) const { return std::ranges::count(_idle, &instance) > 0; }
  int IdleCount() const { return int(_idle.size()); }

  /// Makes more until so many rest.
  Task<> Preload(int count, int perFrame) {
    while (IdleCount() < count) {
      for (int i = 0; i < perFrame && IdleCount() < count; ++i) CreateInstance();
      co_await NextFrame();
    }
  }
  /// Lets half of those go that rest, the oldest first, and keeps the least number.
  void Shrink(int least) {
    for (const int keep = std::max(least, IdleCount() / 2); IdleCount() > keep;) {
      T& oldest = *_idle.front();
      _idle.erase(_idle.begin());
      OnDestroying(oldest);
      oldest.Host().Destroy();
    }
  }

 protected:
  virtual void OnCreated(T&) {}
  virtual void OnDestroying(T&) {}

 private:
  void CreateInstance() {
    T& instance = Clone(*_template, &Host());
    instance.Initalize();
    OnCreated(instance);
    _idle.push_back(&instance);
  }

  WeakRef<T> _template;
  std::vector<T*> _idle;
};

}  // namespace Halvo
