#include "engine/scene/World.h"

#include <deque>

#include "engine/async/Lifecycle.h"
#include "engine/data/KeyValueStore.h"
#include "engine/scene/Departure.h"

namespace Engine {

namespace {

constexpr float FIXED_STEP = 0.02f;
constexpr uint64_t NOT_YET = -1;

std::vector<Component*> fixedSteps, updates, lateUpdates;
std::deque<Departure> departures;
uint64_t closing = NOT_YET;  // creation number of the newest component when Close() began
double unplayed = 0;         // game time that OnFixedStep hasn't covered yet
std::optional<AppHidden> absence;
std::vector<void (*)()> stages[int(Stage::Closed) + 1];

std::vector<std::unique_ptr<Scene>>& Open() {
  static std::vector<std::unique_ptr<Scene>> scenes;
  if (scenes.empty()) scenes.push_back(std::make_unique<Scene>("World"));
  return scenes;
}

/// While it exists, handles between objects that are destroyed together still work.
class StayOpen {
 public:
  explicit StayOpen(TeardownScope& farewell) : _farewell(farewell) { _farewell.open = true; }
  ~StayOpen() { _farewell.open = false; }

 private:
  TeardownScope& _farewell;
};

void Play(Stage stage) {
  for (size_t i = 0; i < stages[int(stage)].size(); ++i) CatchAndLog(stages[int(stage)][i]);
}

}  // namespace

// ---- Scenes

Scene::Scene(std::string name) : Name(std::move(name)), _top(Node::Make("")) { _top->_scene = this; }

Scene::~Scene() = default;

const std::vector<std::unique_ptr<Scene>>& World::AllScenes() { return Engine::Open(); }

Scene& World::Open(std::unique_ptr<Scene> scene) {
  Scene& opened = *Engine::Open().emplace_back(std::move(scene));
  Node::_numbered = false;
  opened._top->Settle();
  return opened;
}

void World::Unload(Scene& scene) {
  auto& all = Engine::Open();
  const auto place = std::ranges::find(all, &scene, &std::unique_ptr<Scene>::get);
  if (place == all.end() || place == all.begin()) return;  // the world's own scene is never closed
  Departure departure;
  scene._top->List(departure.components, &departure.nodes);
  departure.what = std::move(*place);
  all.erase(place);
  Remove(std::move(departure));
  scene.Leave();
  scene.CancelOwned();
}

uint64_t World::TreeVersion() { return Hooks::changes; }

Node* World::FindNode(std::string_view name) {
  const auto find = [&](auto& self, Node* node) -> Node* {
    for (; node; node = node->NextSibling()) {
      if (!node->Active() || node->IsTemplate()) continue;
      if (node->Name == name) return node;
      if (Node* found = self(self, node->FirstChild())) return found;
    }
    return nullptr;
  };
  for (auto& scene : AllScenes()) {
    if (Node* found = find(find, scene->Top().FirstChild())) return found;
  }
  return nullptr;
}

CallValue World::CallMethod(std::string_view node, std::string_view method, const std::vector<CallValue>& with) {
  Node* const target = FindNode(node);
  if (!target) throw CallError("there is no node " + std::string(node));
  for (auto& component : target->Components()) {
    if (const auto* found = component->Published().Find(method)) return (*found)(with);
  }
  throw CallError(std::string(node) + " has nothing called " + std::string(method));
}

// ---- Destruction

Departure& World::Remove(Departure leaving) {
  ++Hooks::changes;
  Departure& departure = departures.emplace_back(std::move(leaving));
  for (Component* component : departure.components) component->Leave(*departure.farewell);
  for (Node* node : departure.nodes) node->Leave(*departure.farewell);
  const StayOpen open(*departure.farewell);  // destructors in the cancelled tasks may use other members
  for (Component* component : departure.components) component->CancelOwned();
  for (Node* node : departure.nodes) node->CancelOwned();
  return departure;
}

void World::SayGoodbye(Departure& departure) {
  // Emptied first, so that a nested call doesn't run the hooks again.
  const auto components = std::exchange(departure.components, {});
  const auto nodes = std::exchange(departure.nodes, {});
  {
    const StayOpen open(*departure.farewell);
    for (Component* component : components) {
      if (!component->_awake || component->_age > closing) continue;
      if (std::exchange(component->_active, false)) CatchAndLog([&] { component->OnDisable(); }, component);
      CatchAndLog([&] { component->OnDestroy(); }, component);
    }
  }
  for (Node* node : nodes) node->Destroyed();
}

/// Runs the OnDestroy hooks, also of objects that these destroy, and then frees the memory.
void World::ClearAway() {
  for (size_t i = 0; i < departures.size(); ++i) SayGoodbye(departures[i]);
  if (departures.empty()) return;
  for (auto* list : {&Hooks::starting, &fixedSteps, &updates, &lateUpdates}) {
    std::erase_if(*list, [](Component* component) { return component->IsDestroyed(); });
  }
  const auto memory = std::exchange(departures, {});
}

void World::Close() {
  closing = Hooks::age;
  auto& scenes = Engine::Open();
  while (scenes.size() > 1) {
    Unload(*scenes.back());
    ClearAway();
  }
  const auto empty = [top = scenes.front()->_top.get()] {
    while (Node* last = top->_last) {
      last->Destroy();
      ClearAway();
    }
  };
  empty();
  GlobalOwner().CancelOwned();
  empty();  // destroys what destructors of the cancelled tasks have created
  Play(Stage::Closed);
  KeyValueStore::Flush();
  closing = NOT_YET;
  unplayed = 0;
  absence.reset();
}

bool World::Closing() { return closing != NOT_YET; }

Owner& World::GlobalOwner() {
  static Owner root;
  return root;
}

// ---- The frame

void World::AddFrameFunction(Stage stage, void (*play)()) { stages[int(stage)].push_back(play); }

void World::Step(double dt) {
  const auto run = [](const std::vector<Component*>& components, FrameHook hook, float time) {
    for (Component* component : components) {
      if (component->Active()) CatchAndLog([&] { (component->*hook)(time); }, component);
    }
  };
  Loop::BeginFrame(dt);
  Play(Stage::Input);
  Loop::RunPosted();
  RunStarts();
  for (unplayed += Delta(); unplayed >= FIXED_STEP; unplayed -= FIXED_STEP) {
    run(fixedSteps, &Component::OnFixedStep, FIXED_STEP);
  }
  run(updates, &Component::OnUpdate, float(Delta()));
  Loop::RunTimers();
  Loop::Run(Phase::Tasks);
  Play(Stage::Tweens);
  Play(Stage::Animation);
  run(lateUpdates, &Component::OnLateUpdate, float(Delta()));
  Loop::Run(Phase::LateUpdate);
  RunStarts();  // so that OnStart runs before a component is first drawn
  Play(Stage::Layout);
  Play(Stage::Draw);
  Loop::Run(Phase::EndOfFrame);
  ClearAway();
  KeyValueStore::Save();
}

void World::RunStarts() {
  // Copies the sort keys, since many components may start at once and reading them through pointers is slow. The static
  // array avoids allocations.
  static std::vector<std::pair<std::pair<int, uint64_t>, Component*>> now;
  while (!Hooks::starting.empty()) {
    now.clear();
    for (Component* component : Hooks::starting) now.emplace_back(component->Turn(), component);
    Hooks::starting.clear();
    std::ranges::sort(now);
    for (auto& [turn, component] : now) {
      if (!component->Active() || std::exchange(component->_started, true)) continue;
      CatchAndLog([&] { component->OnStart(); }, component);
      const auto join = [&](std::vector<Component*>& list) {
        if (list.empty() || list.back()->Turn() < turn) list.push_back(component);
        else list.insert(std::ranges::upper_bound(list, turn, {}, &Component::Turn), component);
      };
      if (component->_kind->fixedSteps) join(fixedSteps);
      if (component->_kind->updates) join(updates);
      if (component->_kind->lateUpdates) join(lateUpdates);
    }
  }
}

// ---- Device events

void World::Tell(void (*hook)(Component&)) {
  std::vector<Component*> all;
  for (auto& scene : AllScenes()) scene->_top->List(all, nullptr);
  for (Component* component : all) {
    if (component->Active()) CatchAndLog([&] { hook(*component); }, component);
  }
}

void World::Pause(bool paused) {
  if (paused) absence.emplace();
  else absence.reset();
  Tell(paused ? [](Component& component) { component.OnPause(true); }
              : [](Component& component) { component.OnPause(false); });
}

void World::Focus(bool focused) {
  Tell(focused ? [](Component& component) { component.OnFocus(true); }
               : [](Component& component) { component.OnFocus(false); });
}

const Event<>& World::LowMemory() {
  static const Event<> event;
  return event;
}

void World::Quit() {
  Tell([](Component& component) { component.OnQuit(); });
}

}  // namespace Engine
