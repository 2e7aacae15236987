#include "game/core/framework/MultiSceneManager.h"

#include "engine/data/Resources.h"
#include "game/core/framework/SceneCanvasManager.h"
#include "game/core/services/AppLogger.h"

namespace Halvo {
namespace {

constexpr int PATIENCE = 2;  // frames after its load in which a presenter must have registered

bool Has(const std::vector<std::string>& names, const std::string& name) {
  return std::ranges::find(names, name) != names.end();
}

}  // namespace

bool MultiSceneManager::IsLoading(const std::string& sceneName) const {
  return Has(_loadingScenes, sceneName) || Has(_willLoadScenes, sceneName);
}

void MultiSceneManager::Open(const std::string& sceneName, bool toggle, bool purge) {
  if (IsLoading(sceneName) || IsLoaded(sceneName)) {
    if (!toggle) return;
    Start(_life, [this, sceneName]() -> Task<> {
      co_await Close(sceneName);
      Assets::Trim();
    });
  } else if (_loadingScenes.empty()) {
    Start(_life, Load(sceneName, purge));
  } else {
    _willLoadScenes.push_back(sceneName);
  }
}

Task<> MultiSceneManager::Load(std::string sceneName, bool purge) {
  std::erase(_willLoadScenes, sceneName);
  _loadingScenes.push_back(sceneName);
  if (purge) _purgeScenes.push_back(sceneName);
  Engine::Log::Breadcrumb("Open Scene", {{"name", sceneName}});

  auto scene = co_await Try(Scenes::Load(sceneName));
  for (int frame = 0; scene && frame < PATIENCE && !IsLoaded(sceneName); ++frame) co_await NextFrame();
  if (IsLoaded(sceneName)) {
    const auto delivered = [&] { return !_poolingPipeCommands.contains(sceneName); };
    co_await Until(delivered);
    co_await NextFrame();
  } else {
    // Nobody will ever answer there, so it gives its place to the next one.
    if (scene.Error) AppLogger::Instance().Exception(scene.Error);
    else AppLogger::Instance().Error("no presenter has registered for the scene ", sceneName);
    _poolingPipeCommands.erase(sceneName);
    if (scene) co_await Scenes::Unload(*scene);
  }
  std::erase(_loadingScenes, sceneName);
  if (!_willLoadScenes.empty()) Start(_life, Load(_willLoadScenes.front(), false));
}

// ---- calls

void MultiSceneManager::Pipe(PipeCommand command, bool force) {
  if (const auto presenter = _map.find(command.SceneName); presenter != _map.end()) {
    Invoke(presenter->second, command);
  } else if (force) {
    const std::string scene = command.SceneName;
    _poolingPipeCommands[scene].push_back(std::move(command));
    Open(scene);
  }
}

Argument MultiSceneManager::Reciprocate(const PipeCommand& command) {
  const auto presenter = _map.find(command.SceneName);
  return presenter == _map.end() ? Argument() : Invoke(presenter->second, command);
}

Argument MultiSceneManager::Invoke(const Ref<IPresenter>& presenter, const PipeCommand& command) {
  try {
    const auto* method = presenter->Published().Find(command.MethodName);
    return method ? (*method)(command.Args) : Argument();
  } catch (...) {
    auto& log = AppLogger::Instance();
    if (command.SceneName == "Main" && command.MethodName == "OnTutorial" && !command.Args.empty()) {
      std::string arguments;
      for (auto& argument : command.Args) arguments += argument.Text() + ", ";
      log.Error("Failed Invoke Main.OnTutorial  [command.Args is : ", arguments, "]");
    } else {
      log.Error("Invoke pipe command failed. SceneName: ", command.SceneName, " MethodName: ",
                std::string_view(command.MethodName));
    }
    log.Exception(std::current_exception());
    return {};
  }
}

void MultiSceneManager::OnStartPresenter(Ref<IPresenter> presenter, IMainPresenter& root) {
  const std::string sceneName = presenter->SceneName();
  _map[sceneName] = presenter;
  presenter->SetMainPresenter(root);
  try {
    presenter->OnInitialize();
  } catch (...) {
    AppLogger::Instance().Exception(std::current_exception());  // its calls must leave the pool all the same
  }
  auto& pool = _poolingPipeCommands;
  for (auto calls = pool.find(sceneName); calls != pool.end(); calls = pool.find(sceneName)) {
    if (calls->second.empty() || !IsLoaded(sceneName)) {
      pool.erase(calls);
      return;
    }
    Invoke(presenter, PipeCommand(calls->second.front()));
    if (const auto left = pool.find(sceneName); left != pool.end()) left->second.erase(left->second.begin());
  }
}

// ---- the end of scenes

Task<> MultiSceneManager::ClosePresenter(std::string sceneName) {
  const Ref<IPresenter> presenter = _map.at(sceneName);
  const auto free = [&] { return !presenter || presenter->NowRequiredTaskCount == 0; };
  co_await Until(free);
  Guarded([&] {
    if (presenter) presenter->Close();
  });
}

Ref<Scene> MultiSceneManager::Remove(const std::string& sceneName) {
  SceneCanvasManager::Instance().UnmanageSortingOrder(sceneName);
  const auto entry = _map.extract(sceneName);
  const auto* presenter = entry.empty() ? nullptr : dynamic_cast<Component*>(entry.mapped().Get());
  return presenter ? presenter->Host().Home() : Ref<Scene>();
}

Task<> MultiSceneManager::Close(std::string sceneName) {
  if (!IsLoaded(sceneName)) co_return;
  co_await ClosePresenter(sceneName);
  if (!IsLoaded(sceneName)) co_return;  // closed twice
  const Ref<Scene> scene = Remove(sceneName);
  Engine::Log::Breadcrumb("Close Scene", {{"name", sceneName}});
  co_await Scenes::Unload(scene);
}

Task<> MultiSceneManager::Closes(std::vector<std::string> sceneNames) {
  std::erase_if(sceneNames, [&](auto& name) { return !IsLoaded(name); });
  for (auto& name : sceneNames) {
    if (IsLoaded(name)) co_await ClosePresenter(name);
  }
  std::vector<Task<>> unloads;
  for (auto& name : sceneNames) unloads.push_back(Scenes::Unload(Remove(name)));
  co_await All(std::move(unloads));
}

void MultiSceneManager::LowMemPurgeScene() {
  for (auto& name : _purgeScenes) {
    if (!IsLoaded(name)) return;
    _map.at(name)->Close();
    Start(_life, Scenes::Unload(Remove(name)));
  }
  Assets::Trim();
}

}  // namespace Halvo
