#include <cxxabi.h>

#include "engine/base/Strings.h"
#include "engine/scene/PendingDestruction.h"
#include "engine/scene/World.h"

namespace Engine {

void Component::SetEnabled(bool on) {
  _enabled = on;
  if (!IsDestroyed() && !_host->InTemplate()) UpdateState();
}

void Component::Destroy() {
  if (IsDestroyed()) return;
  auto& all = _host->_components;
  const auto place = std::ranges::find(all, this, &std::unique_ptr<Component>::get);
  PendingDestruction pending;
  pending.components = {this};
  pending.what = std::move(*place);
  all.erase(place);
  World::Remove(std::move(pending));
}

/// Calls the hooks that are due in the present state of the tree.
void Component::UpdateState() {
  if (_waking) return;  // changes made in OnWake take effect after it
  if (!std::exchange(_awake, true)) {
    Component* const outer = std::exchange(HookState::waking, this);
    _waking = true;
    CatchAndLog([&] { OnWake(); }, this);
    _waking = false;
    HookState::waking = outer;
  }
  const auto shouldBeActive = [this] { return _enabled && _host->ActiveInTree() && !IsDestroyed(); };
  if (!_host->ActiveInTree() || IsDestroyed()) {  // OnWake may have started routines
    for (auto& routine : std::exchange(_routines, {})) routine.Cancel();
  }
  const bool active = shouldBeActive();  // destructors in the cancelled routines may have changed the state
  if (active == _active) return;
  _active = active;
  ++HookState::changes;
  if (active) {
    if (!_started && _type->InFrames()) HookState::starting.push_back(this);
    CatchAndLog([&] { OnEnable(); }, this);
  } else {
    CatchAndLog([&] { OnDisable(); }, this);
  }
}

const MethodTable& Component::Published() {
  if (!_calls) {
    _calls = std::make_unique<MethodTable>(*this);
    Publish(*_calls);
  }
  return *_calls;
}

CallValue Component::Call(std::string_view method, const std::vector<CallValue>& with) {
  if (const auto* found = Published().Find(method)) return (*found)(with);
  throw CallError("there is no method " + std::string(method));
}

std::string Component::DebugName() const { return _host->DebugName() + " (" + TypeName(typeid(*this)) + ")"; }

std::string TypeName(const std::type_info& type) {
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                    std::free);
  return Strings::Replace(name ? name.get() : type.name(), "::", ".");
}

TaskHandle StartRoutine(Component& component, Task<> task) {
  const auto active = [&] { return component._host->ActiveInTree() && !component.IsDestroyed(); };
  if (!active()) return TaskHandle();
  TaskHandle routine = Start(component, std::move(task));
  if (!active()) routine.Cancel();  // the task has deactivated its own node
  std::erase_if(component._routines, [](auto& old) { return !old.Active(); });
  component._routines.push_back(routine);
  return routine;
}

}  // namespace Engine
