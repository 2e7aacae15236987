#pragma once
#include "engine/base/Log.h"
#include "engine/scene/World.h"

namespace QNKit {

namespace ComponentExtend {
/// Destroys the component's node at the end of the frame and sets the reference to null. Accepts null.
void DestroyObjectByComponent(auto&& component) {
  if (component) component->Host().Destroy();
  component = nullptr;
}
}  // namespace ComponentExtend

/// Base class of singleton components. Instance() finds the component in the scenes or creates it. If another one
/// becomes active, its node is destroyed.
///
/// If T overrides OnWake, it is registered only by Instance(), and duplicates aren't destroyed.
template <class T> class ComponentSingleton : public Engine::Component {
 public:
  static T& Instance() {
    if (T* live = _instance.Get()) return *live;
    _instance = Engine::World::FindComponent<T>();
    if (!_instance) {
      _instance = CreateInstance();
      Engine::Log::Info("Instance create. " + FullName());
    }
    return *_instance;
  }
  static bool HasInstance() { return bool(_instance); }
  /// Creates an instance without searching the scenes.
  static T& CreateInstance() {
    if (T* live = _instance.Get()) {
      Engine::Log::Warning("Instance is already existed! " + FullName());
      return *live;
    }
    T& made = Engine::Node::Create("_Singleton " + FullName()).template Add<T>();
    _instance = made;
    return made;
  }

 protected:
  /// Called once, when it becomes the singleton.
  virtual void OnAwake() {}
  /// Keeps its node when the scene is closed.
  void StayBeyondScene() { Host().SetParent(&Engine::World::AllScenes().front()->Top(), true); }

  void OnWake() override {
    if (Host().ActiveInTree()) return Register();
    auto& listener = Host().template Add<ActivationListener>();
    listener.HookOrder = HookOrder - 1;
    listener.Target = *this;
  }

 private:
  /// Registers a singleton on an inactive node when that becomes active. A separate component, since T may override
  /// OnEnable.
  struct ActivationListener final : Engine::Component {
    Engine::WeakRef<ComponentSingleton> Target;
    void OnEnable() override {
      if (const Engine::WeakRef<ComponentSingleton> target = std::exchange(Target, nullptr)) target->Register();
    }
  };
  void Register() {
    if (_instance && _instance.Get() != this) return Host().DestroyNow();
    _instance = static_cast<T*>(this);
    OnAwake();
  }
  static std::string FullName() { return Engine::TypeName(typeid(T)); }

  static inline Engine::WeakRef<T> _instance;
};

}  // namespace QNKit
