#include "engine/scene/World.h"

#include <deque>

#include "engine/async/Lifecycle.h"
#include "engine/data/KeyValueStore.h"
#include "engine/scene/PendingDestruction.h"

namespace Engine {

namespace {

constexpr float FIXED_STEP = 0.02f;
constexpr uint64_t NOT_YET = -1;

std::vector<Component*> fixedSteps, updates, lateUpdates;
std::deque<PendingDestruction> pendingDestructions;
uint64_t closing = NOT_YET;  // creation number of the newest component when Close() began
double unsteppedTime = 0;    // game time that OnFixedStep hasn't covered yet
std::optional<AppHidden> hidden;
std::vector<void (*)()> stages[int(Stage::Closed) + 1];

std::vector<std::unique_ptr<Scene>>& Open() {
  static std::vector<std::unique_ptr<Scene>> scenes;
  if (scenes.empty()) scenes.push_back(std::make_unique<Scene>("World"));
  return scenes;
}

/// While it exists, handles between objects that are destroyed together still work.
class OpenScope {
 public:
  explicit OpenScope(TeardownScope& scope) : _scope(scope) { _scope.open = true; }
  ~OpenScope() { _scope.open = false; }

 private:
  TeardownScope& _scope;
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
  Node::_isIndexed = false;
  opened._top->UpdateState();
  return opened;
}

void World::Unload(Scene& scene) {
  auto& all = Engine::Open();
  const auto place = std::ranges::find(all, &scene, &std::unique_ptr<Scene>::get);
  if (place == all.end() || place == all.begin()) return;  // the world's own scene is never closed
  PendingDestruction pending;
  scene._top->ListComponents(pending.components, &pending.nodes);
  pending.what = std::move(*place);
  all.erase(place);
  Remove(std::move(pending));
  scene.MarkDestroyed();
  scene.CancelOwned();
}

uint64_t World::TreeVersion() { return HookState::changes; }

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
  throw CallError(std::string(node) + " has no method " + std::string(method));
}

// ---- Destruction

PendingDestruction& World::Remove(PendingDestruction leaving) {
  ++HookState::changes;
  PendingDestruction& pending = pendingDestructions.emplace_back(std::move(leaving));
  for (Component* component : pending.components) component->MarkDestroyed(*pending.scope);
  for (Node* node : pending.nodes) node->MarkDestroyed(*pending.scope);
  const OpenScope open(*pending.scope);  // destructors in the cancelled tasks may use other members
  for (Component* component : pending.components) component->CancelOwned();
  for (Node* node : pending.nodes) node->CancelOwned();
  return pending;
}

void World::RunDestroyHooks(PendingDestruction& pending) {
  // Empties the list first, so that a nested call doesn't run the hooks again.
  const auto components = std::exchange(pending.components, {});
  const auto nodes = std::exchange(pending.nodes, {});
  {
    const OpenScope open(*pending.scope);
    for (Component* component : components) {
      if (!component->_awake || component->_creationIndex > closing) continue;
      if (std::exchange(component->_active, false)) CatchAndLog([&] { component->OnDisable(); }, component);
      CatchAndLog([&] { component->OnDestroy(); }, component);
    }
  }
  for (Node* node : nodes) node->Destroyed();
}

/// Runs the OnDestroy hooks, also of objects that these destroy, and then frees the memory.
void World::FreeDestroyed() {
  for (size_t i = 0; i < pendingDestructions.size(); ++i) RunDestroyHooks(pendingDestructions[i]);
  if (pendingDestructions.empty()) return;
  for (auto* list : {&HookState::starting, &fixedSteps, &updates, &lateUpdates}) {
    std::erase_if(*list, [](Component* component) { return component->IsDestroyed(); });
  }
  const auto memory = std::exchange(pendingDestructions, {});
}

void World::Close() {
  closing = HookState::lastCreationIndex;
  auto& scenes = Engine::Open();
  while (scenes.size() > 1) {
    Unload(*scenes.back());
    FreeDestroyed();
  }
  const auto empty = [top = scenes.front()->_top.get()] {
    while (Node* last = top->_last) {
      last->Destroy();
      FreeDestroyed();
    }
  };
  empty();
  GlobalOwner().CancelOwned();
  empty();  // destroys what destructors of the cancelled tasks have created
  Play(Stage::Closed);
  KeyValueStore::Flush();
  closing = NOT_YET;
  unsteppedTime = 0;
  hidden.reset();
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
  for (unsteppedTime += Delta(); unsteppedTime >= FIXED_STEP; unsteppedTime -= FIXED_STEP) {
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
  FreeDestroyed();
  KeyValueStore::Save();
}

void World::RunStarts() {
  // Copies the sort keys, since many components may start at once and reading them through pointers is slow. The static
  // array avoids allocations.
  static std::vector<std::pair<std::pair<int, uint64_t>, Component*>> now;
  while (!HookState::starting.empty()) {
    now.clear();
    for (Component* component : HookState::starting) now.emplace_back(component->SortKey(), component);
    HookState::starting.clear();
    std::ranges::sort(now);
    for (auto& [key, component] : now) {
      if (!component->Active() || std::exchange(component->_started, true)) continue;
      CatchAndLog([&] { component->OnStart(); }, component);
      const auto join = [&](std::vector<Component*>& list) {
        if (list.empty() || list.back()->SortKey() < key) list.push_back(component);
        else list.insert(std::ranges::upper_bound(list, key, {}, &Component::SortKey), component);
      };
      if (component->_type->fixedSteps) join(fixedSteps);
      if (component->_type->updates) join(updates);
      if (component->_type->lateUpdates) join(lateUpdates);
    }
  }
}

// ---- Device events

void World::CallHooks(void (*hook)(Component&)) {
  std::vector<Component*> all;
  for (auto& scene : AllScenes()) scene->_top->ListComponents(all, nullptr);
  for (Component* component : all) {
    if (component->Active()) CatchAndLog([&] { hook(*component); }, component);
  }
}

void World::Pause(bool paused) {
  if (paused) hidden.emplace();
  else hidden.reset();
  CallHooks(paused ? [](Component& component) { component.OnPause(true); }
                   : [](Component& component) { component.OnPause(false); });
}

void World::Focus(bool focused) {
  CallHooks(focused ? [](Component& component) { component.OnFocus(true); }
                    : [](Component& component) { component.OnFocus(false); });
}

const Event<>& World::LowMemory() {
  static const Event<> event;
  return event;
}

void World::Quit() {
  CallHooks([](Component& component) { component.OnQuit(); });
}

}  // namespace Engine
