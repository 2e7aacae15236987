#pragma once
// Nodes and components: their life, their copies, and the frame that drives them.
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/Calls.h"
#include "engine/async/Load.h"

namespace Engine {

class Component;
class Node;
struct Departure;

/// What a subtree consists of, and the copy of each part.
class Twins {
 public:
  explicit Twins(const Node& original) : _original(original) {}
  void Add(const Node& node, Node& copy);
  void Add(Component& component, Component& copy);
  void CopyFields() const;
  /// Where a copied reference points: at the copy of its target, at nothing if that was not copied,
  /// and at the target itself if it lies outside.
  Owner* Of(Owner* target) const;

 private:
  const Node& _original;
  std::unordered_map<const Owner*, Owner*> _copies;
  std::vector<std::pair<Component*, Component*>> _components;
};

/// Copies the described fields of a component. Two walks meet the same fields in the same order:
/// the one over the original notes where they are, the one over the copy fetches them.
class FieldCopy {
 public:
  template <class C> static void Run(C& from, C& to, const Twins& twins) {
    FieldCopy fields(twins);
    from.Describe(fields);
    fields._fetching = true;
    to.Describe(fields);
  }
  template <class F, class... Options> void operator()(std::string_view, F& field, Options...) {
    if (!_fetching) return _places.push_back(&field);
    field = *static_cast<const F*>(_places[_next++]);
    Aim(field);
  }

 private:
  explicit FieldCopy(const Twins& twins) : _twins(twins) {}
  template <class F> void Aim(F&) {}
  template <class T> void Aim(Ref<T>& ref) { ref = dynamic_cast<T*>(_twins.Of(dynamic_cast<Owner*>(ref.Get()))); }
  template <class F> void Aim(std::vector<F>& list) {
    for (auto& one : list) Aim(one);
  }

  const Twins& _twins;
  std::vector<const void*> _places;
  size_t _next = 0;
  bool _fetching = false;
};

/// What the engine knows of a component class.
struct Kind {
  std::unique_ptr<Component> (*make)();
  void (*copyFields)(Component& from, Component& to, const Twins& twins);
  bool fixedSteps, updates, lateUpdates;  // the frame hooks that it overrides; others cost nothing
};

/// The behaviour of a node. A hook may destroy anything, its own node included.
class Component : public Owner {
 public:
  int Rank = 0;  // hooks run by rank, then by age

  Node& Host() const { return *_host; }
  bool Enabled() const { return _enabled; }
  void SetEnabled(bool on);
  void Destroy();

  virtual void OnWake() {}  // once, when it is there with its fields, also on inactive nodes
  virtual void OnEnable() {}
  virtual void OnStart() {}  // once, in the first frame in which it is active
  virtual void OnFixedStep(float) {}
  virtual void OnUpdate(float) {}
  virtual void OnLateUpdate(float) {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  void Describe(auto&) {}

  virtual void Publish(Calls&) {}  // once, before the first call by name
  bool Answers(std::string_view method) { return Published().Has(method); }
  Argument Call(std::string_view method, const std::vector<Argument>& with = {}) {
    return Published().Invoke(method, with);
  }

 private:
  friend class Node;
  friend class Twins;
  friend class World;
  friend Running StartRoutine(Component& component, Task<> task);
  Calls& Published();
  void Settle();
  auto Turn() const { return std::pair(Rank, _age); }

  const Kind* _kind = nullptr;
  Node* _host = nullptr;
  Ref<Component> _maker;  // in whose wake hook it was made
  uint64_t _age = 0;
  bool _enabled = true, _awake = false, _active = false, _started = false;
  std::vector<Subscription> _routines;
  std::unique_ptr<Calls> _calls;
};

class Node : public Owner {
 public:
  std::string Name;
  Event<> Destroyed;

  static Node& Create(std::string name, Node* parent = nullptr);
  /// Copies nodes, components and their described fields. Callbacks, timers and flows stay behind.
  Node& Clone(Node* parent = nullptr) const;
  Node& Clone(Node* parent, Twins& twins) const;  // also tells what became of each part
  /// Counts at once. The destroy hooks run at the end of the frame.
  void Destroy();
  void DestroyNow();
  /// All below it sleeps; only its clones live.
  void MakeTemplate() { _template = true; }

  void SetActive(bool on);
  bool Active() const { return _active; }
  bool ActiveInTree() const { return _active && (!_parent || _parent->ActiveInTree()); }
  void SetParent(Node* parent);
  Node* Parent() const { return _parent; }
  std::vector<Node*> Children() const;
  bool IsIn(const Node& tree) const { return this == &tree || (_parent && _parent->IsIn(tree)); }

  template <class T> T& Add();
  // Components are found by their class, a base class or an interface. Above and Below begin with the node itself.
  template <class T> T* Get() const;
  template <class T> T* Above() const;
  template <class T> std::vector<T*> Below(bool inactiveToo = true) const;

 private:
  friend class Component;
  friend class Twins;
  friend class World;

  template <class T> void Collect(std::vector<T*>& found, bool inactiveToo) const;
  void CheckParent(const Node* parent) const;
  static Node& Place(std::unique_ptr<Node> node, Node* parent);
  std::unique_ptr<Node> Detach();
  Component& Equip(const Kind& kind);
  Component& Attach(const Kind& kind);
  std::unique_ptr<Node> Copy(const Node& top, Twins& twins) const;
  void List(std::vector<Component*>& components, std::vector<Node*>& nodes, bool templatesToo);
  Departure Depart();
  bool InTemplate() const { return _template || (_parent && _parent->InTemplate()); }
  void Settle();

  Node* _parent = nullptr;
  std::vector<std::unique_ptr<Node>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  Ref<Component> _maker;
  bool _active = true, _template = false;
};

/// Clones the component's node and gives the component of the copy.
template <class T> T& Clone(const T& component, Node* parent = nullptr);

/// Starts a flow that also ends when the component is deactivated. On an inactive one it does not begin.
Running StartRoutine(Component& component, Task<> task);
template <class F> requires std::same_as<std::invoke_result_t<F&>, Task<>>
Running StartRoutine(Component& component, F call) {
  return StartRoutine(component, Detail::Keep(std::move(call)));
}

class World {
 public:
  static void Step(double dt);  // one frame
  static void Close();          // ends everything, the newest first
  static Owner& Root();         // for what outlives its scene
  static void Post(Callback<void()> call) { Loop::Post(std::move(call)); }
  static double Now(Clock clock = Clock::Game) { return Loop::Now(clock); }
  static double Delta() { return Loop::Delta(); }
  template <class T> static T* First();  // an active one

 private:
  friend class Component;
  friend class Node;
  static std::vector<Node*> Roots();
  static void RunStarts();
  static Departure& Remove(Departure departure);
  static void SayGoodbye(Departure& departure);
  static void ClearAway();
};

// ---- templates

using FrameHook = void (Component::*)(float);

template <class T> constexpr Kind KIND{
    .make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
    .copyFields = [](Component& from, Component& to, const Twins& twins) {
      FieldCopy::Run(static_cast<T&>(from), static_cast<T&>(to), twins);
    },
    .fixedSteps = !requires { requires std::same_as<decltype(&T::OnFixedStep), FrameHook>; },
    .updates = !requires { requires std::same_as<decltype(&T::OnUpdate), FrameHook>; },
    .lateUpdates = !requires { requires std::same_as<decltype(&T::OnLateUpdate), FrameHook>; },
};

template <class T> T& Node::Add() { return static_cast<T&>(Attach(KIND<T>)); }

template <class T> T* Node::Get() const {
  for (auto& component : _components) {
    if (auto* found = dynamic_cast<T*>(component.get())) return found;
  }
  return nullptr;
}

template <class T> T* Node::Above() const {
  T* found = Get<T>();
  return found || !_parent ? found : _parent->Above<T>();
}

template <class T> std::vector<T*> Node::Below(bool inactiveToo) const {
  std::vector<T*> found;
  Collect(found, inactiveToo);
  return found;
}

template <class T> void Node::Collect(std::vector<T*>& found, bool inactiveToo) const {
  if (_template || !(_active || inactiveToo)) return;
  for (auto& component : _components) {
    auto* one = dynamic_cast<T*>(component.get());
    if (one && (component->_enabled || inactiveToo)) found.push_back(one);
  }
  for (auto& child : _children) child->Collect(found, inactiveToo);
}

template <class T> T& Clone(const T& component, Node* parent) {
  Twins twins(component.Host());
  const Node& copy = component.Host().Clone(parent, twins);
  auto* twin = dynamic_cast<T*>(twins.Of(const_cast<T*>(&component)));
  return twin ? *twin : *copy.Get<T>();  // what a wake hook added is not copied but made anew
}

template <class T> T* World::First() {
  for (Node* root : Roots()) {
    if (const auto found = root->Below<T>(false); !found.empty()) return found.front();
  }
  return nullptr;
}

}  // namespace Engine
