#pragma once
// Nodes form the tree of the world; components give them their behaviour.
#include <typeinfo>

#include "engine/async/AsyncResult.h"
#include "engine/scene/AnchoredRect.h"
#include "engine/scene/MethodTable.h"

namespace Engine {

class Component;
class CloneMap;
class Node;
class Scene;
struct PendingDestruction;

/// Returns the full name of a class, such as "Game.Shop".
std::string TypeName(const std::type_info& type);

/// Clones the component's node with its descendants, and returns the component of the clone.
template <class T> T& Clone(const T& component, Node* parent = nullptr);

/// Its address identifies component class T, without instantiating COMPONENT_TYPE<T>.
template <class T> inline constexpr char COMPONENT_TYPE_ID = 0;

/// Static description of a component class.
struct ComponentType {
  const char* id;
  std::unique_ptr<Component> (*make)();
  void (*copyFields)(const Component& from, Component& to, const CloneMap& clones);
  bool starts, fixedSteps, updates, lateUpdates;  // whether the class overrides these hooks; others aren't called
  bool InFrames() const { return starts || fixedSteps || updates || lateUpdates; }
};

/// Allocates objects from a memory pool, for classes with thousands of short-lived instances.
struct Pooled {
  static void* operator new(size_t size);
  static void operator delete(void* place, size_t size);
};

/// Behaviour of a node. Derived classes override hooks such as OnStart. A hook may destroy any node, including its own.
///
/// Describe() lists the fields that layouts set and clones copy, inherited ones first:
///   void Describe(auto& field) { field("title", _title); field("hint", _hint, Optional); }
class Component : public Owner, public Pooled {
 public:
  // Hooks run in ascending order of this number, then of creation. Layouts call it "order".
  int HookOrder = 0;

  Node& Host() const { return *_host; }
  const ComponentType& GetComponentType() const { return *_type; }
  bool Enabled() const { return _enabled; }
  /// Whether the component is enabled, and its node and all parents are active.
  bool Active() const { return _active && !IsDestroyed(); }
  void SetEnabled(bool on);
  void Destroy();

  virtual void OnWake() {}  // called once, when the fields are set; also on inactive nodes
  virtual void OnEnable() {}
  virtual void OnStart() {}  // called once, in the component's first active frame
  virtual void OnFixedStep(float) {}
  virtual void OnUpdate(float) {}
  virtual void OnLateUpdate(float) {}
  virtual void OnPause(bool) {}
  virtual void OnFocus(bool) {}
  virtual void OnQuit() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  void Describe(auto&) {}

  virtual void Publish(MethodTable&) {}  // registers the methods for calls by name, before the first such call
  const MethodTable& Published();
  bool HasMethod(std::string_view method) { return Published().Find(method) != nullptr; }
  /// Calls a published method. Throws a CallError if there is none that takes these arguments.
  CallValue Call(std::string_view method, const std::vector<CallValue>& with = {});

  std::string DebugName() const override;

 private:
  friend class CloneMap;
  friend class LayoutBuilder;
  friend class Node;
  friend class World;
  friend TaskHandle StartRoutine(Component& component, Task<> task);
  void UpdateState();
  auto SortKey() const { return std::pair(HookOrder, _creationIndex); }

  const ComponentType* _type = nullptr;
  Node* _host = nullptr;
  WeakRef<Component> _creator;  // component whose OnWake created this one
  uint64_t _creationIndex = 0;
  bool _enabled = true, _waking = false, _awake = false, _active = false, _started = false;
  mutable Component* _copy = nullptr;  // copy of this component while its node is being cloned
  std::vector<Subscription> _routines;
  std::unique_ptr<MethodTable> _calls;
};

/// Position, rotation and scale of a node in the world. Recalculated when it is read after a change.
struct WorldTransform {
  Affine World;     // from the node's coordinates to the world
  float Depth = 0;  // sum of the z of the node and its parents; smaller is nearer
  Vec2 Size;        // of the node's rectangle
};

class Node final : public Owner, public Pooled {
 public:
  std::string Name, Tag;
  int Layer = 0;  // 0 to 31; cameras choose which layers they draw
  Event<> Destroyed;

  static Node& Create(std::string name, Node* parent = nullptr);
  ~Node() override;
  /// Copies the node with its descendants, components and described fields. Subscriptions, timers and running tasks
  /// aren't copied.
  Node& Clone(Node* parent = nullptr) const;
  /// Destroys the node and all below it. Handles are empty at once; OnDestroy runs at the end of the frame.
  void Destroy();
  void DestroyNow();
  /// Makes this subtree inactive for good, so that only its clones are used. Call it before adding components.
  void MakeTemplate() { _template = true; }
  bool IsTemplate() const { return _template; }

  void SetActive(bool on);
  bool Active() const { return _active; }
  bool ActiveInTree() const { return _activeInTree && !IsDestroyed(); }

  /// Moves the node to another parent; null is the top of the scene. Keeps its local transform, or with `keepWorld` the
  /// one in the world.
  void SetParent(Node* parent, bool keepWorld = false);
  void ToFront();  // draws the node over its siblings
  void ToBack();
  Node* Parent() const { return _parent && !_parent->_scene ? _parent : nullptr; }
  std::vector<Node*> Children() const;
  Node* FirstChild() const { return _first; }
  Node* NextSibling() const { return _after; }
  /// Finds a descendant by the names on the path to it, such as "window/title". Finds inactive nodes, but nothing in
  /// templates.
  Node* Find(std::string_view path) const;
  Scene& GetScene() const;
  bool IsIn(const Node& tree) const;

  Vec3 Position() const;  // relative to the parent
  void SetPosition(Vec3 position);
  Vec2 Scale() const { return _scale; }
  void SetScale(Vec2 scale);
  float Rotation() const { return _rotation; }  // counterclockwise degrees, from 0 to below 360
  void SetRotation(float degrees);

  Vec3 WorldPosition() const;
  void SetWorldPosition(Vec3 position);
  float WorldRotation() const;
  void SetWorldRotation(float degrees);
  Vec3 ToLocal(Vec3 world) const;
  Vec3 ToWorld(Vec3 local) const;
  const WorldTransform& GetWorldTransform() const {
    if (_isTransformStale) UpdateWorldTransform();
    return _worldTransform;
  }
  /// Returns the index of this node in depth-first order of the world.
  unsigned TreeIndex() const {
    if (!_isIndexed) IndexAllNodes();
    return _treeIndex;
  }
  /// Returns the index of the last descendant, or of this node if it has none.
  unsigned LastTreeIndex() const {
    if (!_isIndexed) IndexAllNodes();
    return _lastTreeIndex;
  }

  AnchoredRect& Rectangle();  // created at the first call
  const AnchoredRect* RectangleOrNull() const { return _rect.get(); }

  template <class T> T& Add();
  Component& Add(const ComponentType& type) { return Attach(type); }
  // Find components by class, base class or interface. FindUpwards() and FindAllInSubtree() begin with the node itself.
  template <class T> T* Get() const;
  template <class T> T* FindUpwards() const;
  template <class T> std::vector<T*> FindAllInSubtree(bool inactiveToo = true) const;
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  std::string DebugName() const override;  // path of the node

 private:
  friend class Component;
  friend class CloneMap;
  friend class LayoutBuilder;
  friend class AnchoredRect;
  friend class Scene;
  friend class World;
  template <class T> friend T& Clone(const T& component, Node* parent);

  Node() = default;
  static std::unique_ptr<Node> Make(std::string name);
  template <class T> void Collect(std::vector<T*>& found, bool inactiveToo) const;
  void CheckParent(const Node& parent) const;
  static Node& Insert(std::unique_ptr<Node> node, Node* parent);
  void Link(Node& parent, Node* before);
  void Unlink();
  std::unique_ptr<Node> Detach();
  Component& CreateComponent(const ComponentType& type);
  Component& Attach(const ComponentType& type);
  Node& CloneInto(Node* parent, const Component* wanted, Component** copy) const;
  std::unique_ptr<Node> Duplicate(const Component* wanted = nullptr, Component** copy = nullptr) const;
  void ListComponents(std::vector<Component*>& components, std::vector<Node*>* nodes) const;
  PendingDestruction ExtractForDestruction();
  bool InTemplate() const { return _template || (_parent && _parent->InTemplate()); }
  void UpdateActiveInTree(bool parentShown);
  void UpdateState();

  void InvalidateTransform();  // marks the world transforms of this subtree as outdated
  void UpdateWorldTransform() const;
  static void IndexAllNodes();
  void IndexSubtree(unsigned& next) const;
  Affine LocalTransform() const;
  Box ParentArea() const;

  Scene* _scene = nullptr;  // the scene, if this node is its root
  Node *_parent = nullptr, *_before = nullptr, *_after = nullptr, *_first = nullptr, *_last = nullptr;
  std::vector<std::unique_ptr<Component>> _components;
  std::unique_ptr<AnchoredRect> _rect;
  Vec3 _position;
  Vec2 _scale{1, 1};
  float _rotation = 0;
  mutable WorldTransform _worldTransform;
  mutable bool _isTransformStale = true;  // if set, also set in all descendants
  static inline bool _isIndexed = false;  // whether all tree indices are up to date
  mutable unsigned _treeIndex = 0, _lastTreeIndex = 0;
  bool _active = true, _activeInTree = true, _template = false;
  WeakRef<Component> _creator;
  mutable Node* _copy = nullptr;  // copy of this node while it is being cloned
};

/// Like Start(), but also cancels the task when the node is deactivated. Does nothing on an inactive node.
TaskHandle StartRoutine(Component& component, Task<> task);
template <class F>
requires std::same_as<std::invoke_result_t<F&>, Task<>>
TaskHandle StartRoutine(Component& component, F call) {
  return StartRoutine(component, Detail::RunLambda(std::move(call)));
}

// ---- Cloning

/// Maps the nodes and components of a subtree to their clones.
class CloneMap {
 public:
  explicit CloneMap(const Node& original) : _original(original) {}
  ~CloneMap() { Forget(_original); }
  void Add(const Node& node, Node& copy);
  void CopyFields(const Node& node) const;

  // Return where a reference in the clone points: to the clone of its target, to the target itself if that lies outside
  // of the subtree, or to null if the target wasn't cloned.
  Component* CloneOf(Component* target) const;
  Node* CloneOf(Node* target) const;
  Owner* CloneOf(Owner* target) const;
  [[noreturn]] static void ThrowInvalidField(std::string_view name);  // described fields must be members of the class

 private:
  static void Forget(const Node& node);
  const Node& _original;
};

/// Copies the described fields of a component. Each field is found by its offset, which is the same in both objects.
template <class C> class FieldCopier {
 public:
  FieldCopier(const C& from, C& to, const CloneMap& clones) : _from(from), _to(to), _clones(clones) {
    to.Describe(*this);
  }

  template <class F> void operator()(std::string_view name, F& field, auto...) {
    const auto place = reinterpret_cast<const char*>(&field) - reinterpret_cast<const char*>(&_to);
    if (place < 0 || size_t(place) >= sizeof(C)) CloneMap::ThrowInvalidField(name);
    Copy(*reinterpret_cast<const F*>(reinterpret_cast<const char*>(&_from) + place), field);
  }

 private:
  template <class F> void Copy(const F& from, F& to) {
    to = from;
    Redirect(to);
  }
  template <class T> void Copy(const WeakRef<T>& from, WeakRef<T>& to) { to = Resolve(from.Get()); }

  template <class F> void Redirect(F& part) {
    const auto redirect = [this](std::string_view, auto& field, auto...) { Redirect(field); };
    if constexpr (Described<F>) part.Describe(redirect);
  }
  template <class F> void Redirect(std::vector<F>& list) {
    if constexpr (!std::same_as<F, bool>) {
      for (F& one : list) Redirect(one);
    }
  }
  template <class F> void Redirect(std::optional<F>& one) {
    if (one) Redirect(*one);
  }
  template <class F> void Redirect(OrderedMap<F>& map) {
    for (auto& [key, one] : map) Redirect(one);
  }
  template <class T> void Redirect(WeakRef<T>& ref) { ref = Resolve(ref.Get()); }

  template <class T> T* Resolve(T* target) const {
    if (!target) return nullptr;
    if constexpr (requires { static_cast<T*>(_clones.CloneOf(target)); })
      return static_cast<T*>(_clones.CloneOf(target));
    else return dynamic_cast<T*>(_clones.CloneOf(dynamic_cast<Owner*>(target)));
  }

  const C& _from;
  C& _to;
  const CloneMap& _clones;
};

// ---- Templates

using FrameHook = void (Component::*)(float);

// Whether a class doesn't override a hook, so that it needn't be called.
template <class T>
concept NeverStarts = std::same_as<decltype(&T::OnStart), void (Component::*)()>;
template <class T>
concept NeverStepsFixed = std::same_as<decltype(&T::OnFixedStep), FrameHook>;
template <class T>
concept NeverUpdates = std::same_as<decltype(&T::OnUpdate), FrameHook>;
template <class T>
concept NeverUpdatesLate = std::same_as<decltype(&T::OnLateUpdate), FrameHook>;

template <class T> inline constexpr ComponentType COMPONENT_TYPE{
    .id = &COMPONENT_TYPE_ID<T>,
    .make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
    .copyFields =
        [](const Component& from, Component& to, const CloneMap& clones) {
          FieldCopier<T>(static_cast<const T&>(from), static_cast<T&>(to), clones);
        },
    .starts = !NeverStarts<T>,
    .fixedSteps = !NeverStepsFixed<T>,
    .updates = !NeverUpdates<T>,
    .lateUpdates = !NeverUpdatesLate<T>,
};

template <class T> T& Node::Add() { return static_cast<T&>(Attach(COMPONENT_TYPE<T>)); }

/// Returns the component as a T, or null. Compares the class first, which is faster than dynamic_cast.
template <class T> T* As(Component& component) {
  if constexpr (std::derived_from<T, Component> && std::default_initializable<T>) {
    if (component.GetComponentType().id == &COMPONENT_TYPE_ID<T>) return static_cast<T*>(&component);
    if constexpr (std::is_final_v<T>) return nullptr;
  }
  return dynamic_cast<T*>(&component);
}

template <class T> T* Node::Get() const {
  for (auto& component : _components) {
    if (T* found = As<T>(*component)) return found;
  }
  return nullptr;
}

template <class T> T* Node::FindUpwards() const {
  for (const Node* node = this; node; node = node->_parent) {
    if (T* found = node->Get<T>()) return found;
  }
  return nullptr;
}

template <class T> std::vector<T*> Node::FindAllInSubtree(bool inactiveToo) const {
  std::vector<T*> found;
  Collect(found, inactiveToo);
  return found;
}

template <class T> void Node::Collect(std::vector<T*>& found, bool inactiveToo) const {
  if (_template || !(_active || inactiveToo)) return;
  for (auto& component : _components) {
    if (!component->_enabled && !inactiveToo) continue;
    if (T* one = As<T>(*component)) found.push_back(one);
  }
  for (const Node* child = _first; child; child = child->_after) child->Collect(found, inactiveToo);
}

template <class T> T& Clone(const T& component, Node* parent) {
  Component* copy = nullptr;  // not a handle, since its hooks may already have destroyed the clone
  const Node& clone = component.Host().CloneInto(parent, &component, &copy);
  // Components that an OnWake has added aren't copied; the clone's own OnWake adds them again.
  T* const result = copy ? dynamic_cast<T*>(copy) : clone.Get<T>();
  if (!result) throw DestroyedError("the clone has no such component");
  return *result;
}

}  // namespace Engine
