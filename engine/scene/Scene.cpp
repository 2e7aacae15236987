#include "engine/scene/Scene.h"

#include <algorithm>
#include <deque>

namespace Engine {

/// Something destroyed, until its memory goes at the end of the frame.
struct Departure {
  std::unique_ptr<Owner> what;  // a node with all below it, or one component
  std::vector<Component*> components;
  std::vector<Node*> nodes;
  std::shared_ptr<Farewell> farewell = std::make_shared<Farewell>();
};

namespace {

constexpr float FIXED_STEP = 0.02f;
constexpr uint64_t NOT_YET = -1;

std::vector<std::unique_ptr<Node>> roots;
std::vector<Component*> starting, fixedSteps, updates, lateUpdates;
std::deque<Departure> departures;
Component* waking = nullptr;  // whose wake hook is running
uint64_t age = 0;
uint64_t closing = NOT_YET;   // the age at which the world began to close
double unplayed = 0;          // by the fixed steps

/// While this lives, the members of what is destroyed see each other.
class StayOpen {
 public:
  explicit StayOpen(Farewell& farewell) : _farewell(farewell) { _farewell.open = true; }
  ~StayOpen() { _farewell.open = false; }

 private:
  Farewell& _farewell;
};

}  // namespace

// ---- components

void Component::SetEnabled(bool on) {
  _enabled = on;
  if (!_host->InTemplate()) Settle();
}

void Component::Destroy() {
  if (Gone()) return;
  auto& all = _host->_components;
  const auto place = std::ranges::find(all, this, &std::unique_ptr<Component>::get);
  Departure departure;
  departure.components = {this};
  departure.what = std::move(*place);
  all.erase(place);
  World::Remove(std::move(departure));
}

/// Runs the hooks that the present state of the tree asks for.
void Component::Settle() {
  if (!std::exchange(_awake, true)) {
    Component* const outer = std::exchange(waking, this);
    Guarded([&] { OnWake(); });
    waking = outer;
  }
  const bool active = !Gone() && _enabled && _host->ActiveInTree();
  if (active == _active) return;
  _active = active;
  if (active) {
    if (!_started) starting.push_back(this);
    Guarded([&] { OnEnable(); });
  } else {
    for (auto& routine : std::exchange(_routines, {})) routine.End();
    Guarded([&] { OnDisable(); });
  }
}

Calls& Component::Published() {
  if (!_calls) {
    _calls = std::make_unique<Calls>(*this);
    Publish(*_calls);
  }
  return *_calls;
}

Running StartRoutine(Component& component, Task<> task) {
  const auto active = [&] { return component._enabled && component._host->ActiveInTree(); };
  if (!active()) return Running();
  Running routine = Start(component, std::move(task));
  if (!active()) routine.End();  // it has deactivated its own component
  std::erase_if(component._routines, [](auto& old) { return !old.Active(); });
  component._routines.push_back(routine);
  return routine;
}

// ---- nodes

Node& Node::Create(std::string name, Node* parent) {
  auto node = std::make_unique<Node>();
  node->Name = std::move(name);
  node->_maker = waking;
  return Place(std::move(node), parent);
}

void Node::CheckParent(const Node* parent) const {
  if (parent && parent->Gone()) throw GoneError("nothing can be added to what is destroyed");
  if (parent && parent->IsIn(*this)) throw std::logic_error("a node cannot lie in itself");
}

Node& Node::Place(std::unique_ptr<Node> node, Node* parent) {
  node->CheckParent(parent);
  node->_parent = parent;
  return *(parent ? parent->_children : roots).emplace_back(std::move(node));
}

std::unique_ptr<Node> Node::Detach() {
  auto& siblings = _parent ? _parent->_children : roots;
  const auto place = std::ranges::find(siblings, this, &std::unique_ptr<Node>::get);
  std::unique_ptr<Node> self = std::move(*place);
  siblings.erase(place);
  _parent = nullptr;
  return self;
}

void Node::SetParent(Node* parent) {
  if (Gone() || parent == _parent) return;
  CheckParent(parent);
  Place(Detach(), parent);
  Settle();
}

void Node::SetActive(bool on) {
  _active = on;
  Settle();
}

std::vector<Node*> Node::Children() const {
  std::vector<Node*> children;
  for (auto& child : _children) children.push_back(child.get());
  return children;
}

/// Inner nodes come before outer ones, as in all hooks.
void Node::List(std::vector<Component*>& components, std::vector<Node*>& nodes, bool templatesToo) {
  if (_template && !templatesToo) return;
  for (auto& child : _children) child->List(components, nodes, templatesToo);
  for (auto& component : _components) components.push_back(component.get());
  nodes.push_back(this);
}

void Node::Settle() {
  if (Gone() || InTemplate()) return;
  std::vector<Component*> components;
  std::vector<Node*> nodes;
  List(components, nodes, false);
  std::ranges::stable_sort(components, {}, &Component::Rank);
  for (Component* component : components) {
    if (!component->Gone()) component->Settle();
  }
}

Component& Node::Equip(const Kind& kind) {
  Component& component = *_components.emplace_back(kind.make());
  component._kind = &kind;
  component._host = this;
  component._maker = waking;
  component._age = ++age;
  return component;
}

Component& Node::Attach(const Kind& kind) {
  if (Gone()) throw GoneError("nothing can be added to what is destroyed");
  Component& component = Equip(kind);
  if (!InTemplate()) component.Settle();
  return component;
}

// ---- copies

Node& Node::Clone(Node* parent) const {
  Twins twins(*this);
  return Clone(parent, twins);
}

Node& Node::Clone(Node* parent, Twins& twins) const {
  auto copy = Copy(*this, twins);
  copy->_template = false;
  twins.CopyFields();
  Node& placed = Place(std::move(copy), parent);
  placed.Settle();
  return placed;
}

std::unique_ptr<Node> Node::Copy(const Node& top, Twins& twins) const {
  // What a wake hook in here has added is left out: the copy's own hooks add it again.
  const auto addedByWake = [&](const Ref<Component>& maker) { return maker && maker->Host().IsIn(top); };
  auto copy = std::make_unique<Node>();
  copy->Name = Name;
  copy->_active = _active;
  copy->_template = _template;
  copy->_maker = waking;
  twins.Add(*this, *copy);
  for (auto& component : _components) {
    if (addedByWake(component->_maker)) continue;
    Component& twin = copy->Equip(*component->_kind);
    twin.Rank = component->Rank;
    twin._enabled = component->_enabled;
    twins.Add(*component, twin);
  }
  for (auto& child : _children) {
    if (addedByWake(child->_maker)) continue;
    copy->_children.push_back(child->Copy(top, twins));
    copy->_children.back()->_parent = copy.get();
  }
  return copy;
}

void Twins::Add(const Node& node, Node& copy) { _copies[&node] = &copy; }

void Twins::Add(Component& component, Component& copy) {
  _copies[&component] = &copy;
  _components.emplace_back(&component, &copy);
}

void Twins::CopyFields() const {
  for (auto& [component, copy] : _components) component->_kind->copyFields(*component, *copy, *this);
}

Owner* Twins::Of(Owner* target) const {
  if (const auto found = _copies.find(target); found != _copies.end()) return found->second;
  auto* component = dynamic_cast<Component*>(target);
  auto* node = component ? &component->Host() : dynamic_cast<Node*>(target);
  return node && node->IsIn(_original) ? nullptr : target;
}

// ---- the end

Departure Node::Depart() {
  Departure departure;
  List(departure.components, departure.nodes, true);
  departure.what = Detach();
  return departure;
}

void Node::Destroy() {
  if (!Gone()) World::Remove(Depart());
}

void Node::DestroyNow() {
  if (!Gone()) World::SayGoodbye(World::Remove(Depart()));
}

Departure& World::Remove(Departure leaving) {
  Departure& departure = departures.emplace_back(std::move(leaving));
  for (Component* component : departure.components) component->Leave(departure.farewell);
  for (Node* node : departure.nodes) node->Leave(departure.farewell);
  const StayOpen open(*departure.farewell);  // the guards of its flows may need its other members
  for (Component* component : departure.components) component->EndAll();
  for (Node* node : departure.nodes) node->EndAll();
  return departure;
}

void World::SayGoodbye(Departure& departure) {
  const auto components = std::exchange(departure.components, {});  // once only
  const auto nodes = std::exchange(departure.nodes, {});
  {
    const StayOpen open(*departure.farewell);
    for (Component* component : components) {
      if (!component->_awake || component->_age > closing) continue;
      if (std::exchange(component->_active, false)) Guarded([&] { component->OnDisable(); });
      Guarded([&] { component->OnDestroy(); });
    }
  }
  for (Node* node : nodes) node->Destroyed();
}

/// Runs the destroy hooks, also of what they destroy in turn, and only then frees the memory.
void World::ClearAway() {
  for (size_t i = 0; i < departures.size(); ++i) SayGoodbye(departures[i]);
  if (departures.empty()) return;
  for (auto* list : {&starting, &fixedSteps, &updates, &lateUpdates}) {
    std::erase_if(*list, [](Component* component) { return component->Gone(); });
  }
  const auto memory = std::exchange(departures, {});
}

// ---- the frame

Owner& World::Root() {
  static Owner root;
  return root;
}

std::vector<Node*> World::Roots() {
  std::vector<Node*> all;
  if (closing == NOT_YET) {
    for (auto& root : roots) all.push_back(root.get());
  }
  return all;
}

void World::Step(double dt) {
  const auto run = [](const std::vector<Component*>& components, FrameHook hook, float time) {
    for (Component* component : components) {
      if (component->_active && !component->Gone()) Guarded([&] { (component->*hook)(time); });
    }
  };
  Loop::Begin(dt);
  Loop::RunPosted();
  RunStarts();
  for (unplayed += Delta(); unplayed >= FIXED_STEP; unplayed -= FIXED_STEP) {
    run(fixedSteps, &Component::OnFixedStep, FIXED_STEP);
  }
  run(updates, &Component::OnUpdate, float(Delta()));
  Loop::RunTimers();
  Loop::Run(Phase::Tasks);
  // here tweens, skeletons and particles move
  run(lateUpdates, &Component::OnLateUpdate, float(Delta()));
  Loop::Run(Phase::LateUpdate);
  RunStarts();  // nothing is seen before its start
  // here rectangles are laid out and everything is drawn
  Loop::Run(Phase::EndOfFrame);
  ClearAway();
}

void World::RunStarts() {
  while (!starting.empty()) {
    auto now = std::exchange(starting, {});
    std::ranges::sort(now, {}, &Component::Turn);
    for (Component* component : now) {
      if (component->Gone() || !component->_active || std::exchange(component->_started, true)) continue;
      Guarded([&] { component->OnStart(); });
      const auto join = [&](std::vector<Component*>& list) {
        list.insert(std::ranges::upper_bound(list, component->Turn(), {}, &Component::Turn), component);
      };
      if (component->_kind->fixedSteps) join(fixedSteps);
      if (component->_kind->updates) join(updates);
      if (component->_kind->lateUpdates) join(lateUpdates);
    }
  }
}

void World::Close() {
  closing = age;
  while (!roots.empty()) {
    roots.back()->Destroy();
    ClearAway();
  }
  Root().EndAll();
  closing = NOT_YET;
}

}  // namespace Engine
