#pragma once
// Nodes and components: what the world consists of.
#include <typeinfo>

#include "engine/async/AsyncResult.h"
#include "engine/scene/AnchoredRect.h"
#include "engine/scene/MethodTable.h"

namespace Engine {

class Component;
class Copies;
class Node;
class Scene;
struct Departure;

/// The full name of a class: "Game.Shop".
std::string TypeName(const std::type_info& type);

/// Clones the component's node and gives the component of the copy.
template <class T> T& Clone(const T& component, Node* parent = nullptr);

/// Tells a component class by its address. Whoever only looks for one needs nothing else of its kind.
template <class T> inline constexpr char MARK = 0;

/// What the engine knows of a component class.
struct Kind {
  const char* mark;
  std::unique_ptr<Component> (*make)();
  void (*copyFields)(const Component& from, Component& to, const Copies& copies);
  bool starts, fixedSteps, updates, lateUpdates;  // the frame hooks that it overrides; others cost nothing
  bool InFrames() const { return starts || fixedSteps || updates || lateUpdates; }
};

/// What comes and goes by the thousand. Its memory is kept for the next ones.
struct Pooled {
  static void* operator new(size_t size);
  static void operator delete(void* place, size_t size);
};

/// The behaviour of a node. A hook may destroy anything, its own node included.
///
/// Fields that layouts set and copies keep are named once, inherited ones first:
///   void Describe(auto& field) { field("title", _title); field("hint", _hint, Optional); }
class Component : public Owner, public Pooled {
 public:
  int Rank = 0;  // hooks run by rank, then by age; layouts call it "order"

  Node& Host() const { return *_host; }
  const Kind& GetKind() const { return *_kind; }
  bool Enabled() const { return _enabled; }
  /// Enabled, and its node is active in the tree.
  bool Active() const { return _active && !IsDestroyed(); }
  void SetEnabled(bool on);
  void Destroy();

  virtual void OnWake() {}  // once, when it is there with its fields, also on inactive nodes
  virtual void OnEnable() {}
  virtual void OnStart() {}  // once, in the first frame in which it is active
  virtual void OnFixedStep(float) {}
  virtual void OnUpdate(float) {}
  virtual void OnLateUpdate(float) {}
  virtual void OnPause(bool) {}
  virtual void OnFocus(bool) {}
  virtual void OnQuit() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  void Describe(auto&) {}

  virtual void Publish(MethodTable&) {}  // once, before the first call by name
  const MethodTable& Published();
  bool Answers(std::string_view method) { return Published().Find(method) != nullptr; }
  /// Throws a CallError if nothing fits.
  CallValue Call(std::string_view method, const std::vector<CallValue>& with = {});

  std::string DebugName() const override;

 private:
  friend class Copies;
  friend class LayoutBuilder;
  friend class Node;
  friend class World;
  friend TaskHandle StartRoutine(Component& component, Task<> task);
  void Settle();
  auto Turn() const { return std::pair(Rank, _age); }

  const Kind* _kind = nullptr;
  Node* _host = nullptr;
  WeakRef<Component> _maker;  // in whose wake hook it was made
  uint64_t _age = 0;
  bool _enabled = true, _waking = false, _awake = false, _active = false, _started = false;
  mutable Component* _copy = nullptr;  // while its node is being cloned
  std::vector<Subscription> _routines;
  std::unique_ptr<MethodTable> _calls;
};

/// Where a node lies in the world. Worked out when somebody asks and something has moved.
struct WorldTransform {
  Affine World;      // from the node's own plane
  float Depth = 0;   // the sum of the local z up the tree; smaller is nearer
  Vec2 Size;         // of its rectangle
  unsigned Age = 0;  // another number after each change
};

class Node final : public Owner, public Pooled {
 public:
  std::string Name, Tag;
  int Layer = 0;  // 0 to 31: which cameras see it
  Event<> Destroyed;

  static Node& Create(std::string name, Node* parent = nullptr);
  ~Node() override;
  /// Copies nodes, components and their described fields. Callbacks, timers and flows stay behind.
  Node& Clone(Node* parent = nullptr) const;
  /// Counts at once. The destroy hooks run at the end of the frame.
  void Destroy();
  void DestroyNow();
  /// All below it sleeps; only its clones live. To be called before it has components.
  void MakeTemplate() { _template = true; }
  bool IsTemplate() const { return _template; }

  void SetActive(bool on);
  bool Active() const { return _active; }
  bool ActiveInTree() const { return _shown && !IsDestroyed(); }

  /// Keeps the placement in the parent, or the one in the world.
  void SetParent(Node* parent, bool keepWorld = false);
  void ToFront();  // the last of its siblings, which is drawn over the others
  void ToBack();
  Node* Parent() const { return _parent && !_parent->_scene ? _parent : nullptr; }
  std::vector<Node*> Children() const;
  Node* FirstChild() const { return _first; }
  Node* NextSibling() const { return _after; }
  /// By names from here: "window/title". Sees inactive nodes, but no templates.
  Node* Find(std::string_view path) const;
  Scene& GetScene() const;
  bool IsIn(const Node& tree) const;

  Vec3 Position() const;  // from the parent's origin
  void SetPosition(Vec3 position);
  Vec2 Scale() const { return _scale; }
  void SetScale(Vec2 scale);
  float Rotation() const { return _turn; }  // degrees against the clock, 0 <= turn < 360
  void SetRotation(float degrees);

  Vec3 WorldPosition() const;
  void SetWorldPosition(Vec3 position);
  float WorldRotation() const;
  void SetWorldRotation(float degrees);
  Vec3 ToLocal(Vec3 world) const;
  Vec3 ToWorld(Vec3 local) const;
  const WorldTransform& GetWorldTransform() const {
    if (_stale) Place();
    return _placement;
  }
  /// Its number in the tree of all nodes: parents come before their children, siblings in order.
  unsigned TreeIndex() const {
    if (!_numbered) CountAll();
    return _number;
  }
  /// The number of the last node below it, or its own.
  unsigned LastTreeIndex() const {
    if (!_numbered) CountAll();
    return _lastNumber;
  }

  AnchoredRect& Rectangle();  // made at first use
  const AnchoredRect* RectangleOrNull() const { return _rect.get(); }

  template <class T> T& Add();
  Component& Add(const Kind& kind) { return Attach(kind); }
  // Components are found by their class, a base class or an interface. Above and Below begin with the node itself.
  template <class T> T* Get() const;
  template <class T> T* FindUpwards() const;
  template <class T> std::vector<T*> FindAllInSubtree(bool inactiveToo = true) const;
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  std::string DebugName() const override;  // its path

 private:
  friend class Component;
  friend class Copies;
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
  Component& Equip(const Kind& kind);
  Component& Attach(const Kind& kind);
  Node& CloneInto(Node* parent, const Component* wanted, Component** copy) const;
  std::unique_ptr<Node> Duplicate(const Component* wanted = nullptr, Component** copy = nullptr) const;
  void List(std::vector<Component*>& components, std::vector<Node*>* nodes) const;
  Departure Depart();
  bool InTemplate() const { return _template || (_parent && _parent->InTemplate()); }
  void Show(bool parentShown);
  void Settle();

  void Touch();  // its placement has changed, and with it all below
  void Place() const;
  static void CountAll();
  void Count(unsigned& next) const;
  Affine Local() const;
  Box ParentArea() const;

  Scene* _scene = nullptr;  // if this is the top of one
  Node *_parent = nullptr, *_before = nullptr, *_after = nullptr, *_first = nullptr, *_last = nullptr;
  std::vector<std::unique_ptr<Component>> _components;
  std::unique_ptr<AnchoredRect> _rect;
  Vec3 _position;
  Vec2 _scale{1, 1};
  float _turn = 0;
  mutable WorldTransform _placement;
  mutable bool _stale = true;            // then all below it is stale too
  static inline bool _numbered = false;  // until a node comes, goes or moves
  mutable unsigned _number = 0, _lastNumber = 0;
  bool _active = true, _shown = true, _template = false;
  WeakRef<Component> _maker;
  mutable Node* _copy = nullptr;  // while it is being cloned
};

/// Starts a flow that also ends when the component is deactivated. On an inactive one it does not begin.
TaskHandle StartRoutine(Component& component, Task<> task);
template <class F>
requires std::same_as<std::invoke_result_t<F&>, Task<>>
TaskHandle StartRoutine(Component& component, F call) {
  return StartRoutine(component, Detail::Keep(std::move(call)));
}

// ---- copies

/// The parts of a subtree that is being cloned, and their copies.
class Copies {
 public:
  explicit Copies(const Node& original) : _original(original) {}
  ~Copies() { Forget(_original); }
  void Add(const Node& node, Node& copy);
  void CopyFields(const Node& node) const;

  // Where a copied reference points: at the copy of its target, at nothing if that was not copied, and at the target
  // itself if it lies outside.
  Component* Of(Component* target) const;
  Node* Of(Node* target) const;
  Owner* Of(Owner* target) const;
  [[noreturn]] static void RefuseField(std::string_view name);  // it is no part of its component

 private:
  static void Forget(const Node& node);
  const Node& _original;
};

/// Copies the described fields of a component. Both are of one class, so each field lies in the same place of both.
template <class C> class FieldCopy {
 public:
  FieldCopy(const C& from, C& to, const Copies& copies) : _from(from), _to(to), _copies(copies) { to.Describe(*this); }

  template <class F> void operator()(std::string_view name, F& field, auto...) {
    const auto place = reinterpret_cast<const char*>(&field) - reinterpret_cast<const char*>(&_to);
    if (place < 0 || size_t(place) >= sizeof(C)) Copies::RefuseField(name);
    Copy(*reinterpret_cast<const F*>(reinterpret_cast<const char*>(&_from) + place), field);
  }

 private:
  template <class F> void Copy(const F& from, F& to) {
    to = from;
    Aim(to);
  }
  template <class T> void Copy(const WeakRef<T>& from, WeakRef<T>& to) { to = TwinOf(from.Get()); }

  template <class F> void Aim(F& part) {
    const auto aim = [this](std::string_view, auto& field, auto...) { Aim(field); };
    if constexpr (Described<F>) part.Describe(aim);
  }
  template <class F> void Aim(std::vector<F>& list) {
    if constexpr (!std::same_as<F, bool>) {
      for (F& one : list) Aim(one);
    }
  }
  template <class F> void Aim(std::optional<F>& one) {
    if (one) Aim(*one);
  }
  template <class F> void Aim(OrderedMap<F>& map) {
    for (auto& [key, one] : map) Aim(one);
  }
  template <class T> void Aim(WeakRef<T>& ref) { ref = TwinOf(ref.Get()); }

  template <class T> T* TwinOf(T* target) const {
    if (!target) return nullptr;
    if constexpr (requires { static_cast<T*>(_copies.Of(target)); }) return static_cast<T*>(_copies.Of(target));
    else return dynamic_cast<T*>(_copies.Of(dynamic_cast<Owner*>(target)));
  }

  const C& _from;
  C& _to;
  const Copies& _copies;
};

// ---- templates

using FrameHook = void (Component::*)(float);

// Hooks that a class has left as they are. Nobody needs to call those.
template <class T>
concept NeverStarts = std::same_as<decltype(&T::OnStart), void (Component::*)()>;
template <class T>
concept NeverStepsFixed = std::same_as<decltype(&T::OnFixedStep), FrameHook>;
template <class T>
concept NeverUpdates = std::same_as<decltype(&T::OnUpdate), FrameHook>;
template <class T>
concept NeverUpdatesLate = std::same_as<decltype(&T::OnLateUpdate), FrameHook>;

template <class T> inline constexpr Kind KIND{
    .mark = &MARK<T>,
    .make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
    .copyFields = [](const Component& from, Component& to,
                     const Copies& copies) { FieldCopy<T>(static_cast<const T&>(from), static_cast<T&>(to), copies); },
    .starts = !NeverStarts<T>,
    .fixedSteps = !NeverStepsFixed<T>,
    .updates = !NeverUpdates<T>,
    .lateUpdates = !NeverUpdatesLate<T>,
};

template <class T> T& Node::Add() { return static_cast<T&>(Attach(KIND<T>)); }

/// The component as a T, or null. Its kind often says it at once, without a search through its bases.
template <class T> T* As(Component& component) {
  if constexpr (std::derived_from<T, Component> && std::default_initializable<T>) {
    if (component.GetKind().mark == &MARK<T>) return static_cast<T*>(&component);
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
  Component* copy = nullptr;  // no handle: its hooks may have destroyed it already
  const Node& clone = component.Host().CloneInto(parent, &component, &copy);
  T* const twin = copy ? dynamic_cast<T*>(copy) : clone.Get<T>();  // what a wake hook added is not copied but made anew
  if (!twin) throw DestroyedError("the copy has no such component");
  return *twin;
}

}  // namespace Engine
