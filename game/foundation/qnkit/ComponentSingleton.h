#pragma once
#include "engine/base/Log.h"
#include "engine/scene/World.h"

namespace QNKit {

namespace ComponentExtend {
/// Destroys the whole node of a component at the end of the frame, if there is one, and clears the reference.
void DestroyObjectByComponent(auto&& component) {
  if (component) component->Host().Destroy();
  component = nullptr;
}
}  // namespace ComponentExtend

/// A component that exists once. The first access finds it in the scenes or makes it; a second one that becomes active
/// takes its whole node away again.
///
/// A class with an OnWake of its own replaces the one here. Then it is registered only when somebody asks for it, and
/// duplicates stay.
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
  /// Makes one without looking for it.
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
  /// Once, when it has become the one.
  virtual void OnAwake() {}
  /// From now on its whole node stays when its scene goes.
  void StayBeyondScene() { Host().SetParent(&Engine::World::AllScenes().front()->Top(), true); }

  void OnWake() override {
    if (Host().ActiveInTree()) return Register();
    auto& herald = Host().template Add<Herald>();
    herald.Rank = Rank - 1;
    herald.Of = *this;
  }

 private:
  /// Lies beside one that is hidden at first, and tells it when it appears: its class may have an OnEnable of its own.
  struct Herald final : Engine::Component {
    Engine::WeakRef<ComponentSingleton> Of;
    void OnEnable() override {
      if (const Engine::WeakRef<ComponentSingleton> of = std::exchange(Of, nullptr)) of->Register();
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
