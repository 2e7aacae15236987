#pragma once
// Finds components on nodes that may be destroyed. Returns null or an empty list then.
#include "engine/scene/Node.h"

namespace QNKit {

namespace SceneObjectComponentExtension {

using NodeRef = Engine::WeakRef<Engine::Node>;

inline NodeRef GetSceneObjectSafe(const Engine::WeakRef<Engine::Component>& component) {
  return component ? &component->Host() : nullptr;
}
// All functions below take a node or one of its components.
inline const NodeRef& SceneObject(const NodeRef& go) { return go; }
inline NodeRef SceneObject(const Engine::WeakRef<Engine::Component>& component) {
  return GetSceneObjectSafe(component);
}

template <class T> std::vector<T*> GetComponentsSafe(const auto& on) {
  std::vector<T*> found;
  if (const NodeRef go = SceneObject(on)) {
    for (auto& component : go->Components()) {
      if (T* one = dynamic_cast<T*>(component.get())) found.push_back(one);
    }
  }
  return found;
}
template <class T> std::vector<T*> GetComponentsInChildrenSafe(const auto& on, bool includeInactive = false) {
  const NodeRef go = SceneObject(on);
  if (!go) return {};
  std::vector<T*> found = go->FindAllInSubtree<T>();
  // unlike FindAllInSubtree(false), includes disabled components
  const auto isHidden = [](T* one) { return !dynamic_cast<Engine::Component&>(*one).Host().ActiveInTree(); };
  if (!includeInactive) std::erase_if(found, isHidden);
  return found;
}
template <class T> std::vector<T*> GetComponentsInParentSafe(const auto& on, bool includeInactive = false) {
  std::vector<T*> found;
  for (NodeRef go = SceneObject(on); go; go = go->Parent()) {
    if (!includeInactive && !go->ActiveInTree()) continue;
    for (T* one : GetComponentsSafe<T>(go)) found.push_back(one);
  }
  return found;
}

// Store the result in `results`, or leave it unchanged if the node is destroyed.
template <class T> void GetComponentsSafe(const auto& on, std::vector<T*>& results) {
  if (SceneObject(on)) results = GetComponentsSafe<T>(on);
}
template <class T> void GetComponentsInChildrenSafe(const auto& on, bool includeInactive, std::vector<T*>& results) {
  if (SceneObject(on)) results = GetComponentsInChildrenSafe<T>(on, includeInactive);
}
template <class T> void GetComponentsInParentSafe(const auto& on, bool includeInactive, std::vector<T*>& results) {
  if (SceneObject(on)) results = GetComponentsInParentSafe<T>(on, includeInactive);
}

template <class T> T* First(const std::vector<T*>& found) { return found.empty() ? nullptr : found.front(); }
template <class T> T* GetComponentSafe(const auto& on) { return First(GetComponentsSafe<T>(on)); }
template <class T> T* GetComponentInChildrenSafe(const auto& on) { return First(GetComponentsInChildrenSafe<T>(on)); }
template <class T> T* GetComponentInParentSafe(const auto& on) { return First(GetComponentsInParentSafe<T>(on)); }
/// Finds a component by the name of its class.
inline Engine::Component* GetComponentSafe(const auto& on, std::string_view componentName) {
  for (Engine::Component* component : GetComponentsSafe<Engine::Component>(on)) {
    const std::string name = Engine::TypeName(typeid(*component));
    if (name.substr(name.rfind('.') + 1) == componentName) return component;
  }
  return nullptr;
}

}  // namespace SceneObjectComponentExtension

/// Checks whether a rectangle grows with its parent.
namespace RectAnchorExtension {
inline bool IsStretchX(const Engine::AnchoredRect& rect) { return rect.AnchorMin().x == 0 && rect.AnchorMax().x == 1; }
inline bool IsStretchY(const Engine::AnchoredRect& rect) { return rect.AnchorMin().y == 0 && rect.AnchorMax().y == 1; }
inline bool IsStretchAll(const Engine::AnchoredRect& rect) { return IsStretchX(rect) && IsStretchY(rect); }
inline bool IsStretch(const Engine::AnchoredRect& rect) { return IsStretchX(rect) || IsStretchY(rect); }
}  // namespace RectAnchorExtension

}  // namespace QNKit
