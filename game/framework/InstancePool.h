#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Node.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Pool of clones of one template, for things that are created and destroyed all the time. Idle instances are children
/// of this node. T needs a method Initalize(), which is called once for each instance.
template <class T> class InstancePool : public Component {
 public:
  /// Deactivates the template's node and moves it below this one.
  void SetTemplate(T& original) {
    original.Host().SetActive(false);
    original.Host().SetParent(&Host());
    _template = original;
  }

  /// Returns the instance that has been idle for longest, or a new one.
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

  /// Creates instances until `count` are idle, at most `perFrame` in a frame.
  Task<> Preload(int count, int perFrame) {
    while (IdleCount() < count) {
      for (int i = 0; i < perFrame && IdleCount() < count; ++i) CreateInstance();
      co_await NextFrame();
    }
  }
  /// Destroys the older half of the idle instances, but keeps at least `least`.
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
