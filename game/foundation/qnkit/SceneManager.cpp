#include "game/foundation/qnkit/SceneManager.h"

#include <fmt/format.h>

#include "engine/scene/ComponentRegistry.h"

namespace QNKit {

using Engine::Log;
using Engine::Scenes;

SceneChangeParms& SceneChangeParms::OnUpdate(Engine::Callback<void(float)> progress) {
  SceneManager& manager = SceneManager::Instance();
  if (progress) _onUpdate = manager.UpdateEvent.Subscribe(manager, std::move(progress));
  return *this;
}

SceneChangeParms& SceneChangeParms::OnComplete(Engine::Callback<void()> complete) {
  SceneManager& manager = SceneManager::Instance();
  if (complete) _onComplete = manager.CompleteEvent.Subscribe(manager, std::move(complete));
  return *this;
}

void SceneChangeParms::Clear() {
  _onUpdate.Cancel();
  _onComplete.Cancel();
}

void SceneManager::OnAwake() {
  const auto scenes = Scenes::All();
  if (!scenes.empty()) _currentScene = scenes.front()->Name;
  StayBeyondScene();
}

void SceneManager::OnStart() {
  const bool isElsewhere = !_defaultScene.empty() && _defaultScene != _currentScene;
  if (_gotoDefaultScene && isElsewhere) RequestScene(_defaultScene);
}

void SceneManager::RequestScene(const std::string& targetScene, SceneChangeParms parms) {
  SceneManager& manager = Instance();
  if (manager._changing) {
    return Log::Error("SceneManager: changing " + manager._targetScene + " now, so cant change " + targetScene);
  }
  if (targetScene == manager._currentScene) Log::Warning("SceneManager: targetScene is same current scene");
  manager._targetScene = targetScene;
  Start(manager, manager.Change(targetScene, std::move(parms)));
}

void SceneManager::Complete() {
  if (!IsChangeScene()) Log::Error("not changing scene");
  Instance()._complete = true;
}

Engine::Task<> SceneManager::Change(std::string target, SceneChangeParms parms) {
  struct Changing {
    bool& is;
    SceneChangeParms& parms;
    ~Changing() {
      parms.Clear();
      is = false;
    }
  } const changing{_changing, parms};
  _changing = true;
  Log::Info("=== SceneManager Load Start " + target);

  const auto report = [this](float progress) { UpdateEvent(progress); };
  report(0);
  co_await Scenes::Prepare(target, report);
  _prevScene = std::exchange(_currentScene, target);
  CompleteEvent();
  if (parms.IsWaitComplete()) {
    const auto isComplete = [this] { return _complete; };
    co_await Engine::Until(isComplete);
    _complete = false;
  }

  const auto before = Scenes::All();
  co_await Scenes::Load(target);
  for (const auto& scene : before) {
    if (!parms.IsAdditive()) co_await Scenes::Unload(scene);
  }
  Log::Info(fmt::format("=== SceneManager Load Complete {} (prev={} current={})", target, _prevScene, _currentScene));
}

REGISTER_COMPONENT(SceneManager);

}  // namespace QNKit
