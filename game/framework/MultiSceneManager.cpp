#include "game/framework/MultiSceneManager.h"

#include "engine/data/Resources.h"
#include "game/core/services/AppLogger.h"
#include "game/framework/SceneCanvasManager.h"

namespace Halvo {
namespace {

constexpr int MAX_FRAMES = 2;  // frames after loading in which a presenter must have registered

bool Has(const std::vector<std::string>& names, const std::string& name) {
  return std::ranges::find(names, name) != names.end();
}

}  // namespace

bool MultiSceneManager::IsLoading(const std::string& sceneName) const {
  return Has(_loadingScenes, sceneName) || Has(_willLoadScenes, sceneName);
}

std::vector<std::string> MultiSceneManager::AllLoaded() const {
  std::vector<std::string> scenes;
  for (auto& [name, loaded] : _map) {
    if (loaded.Presenter) scenes.push_back(name);
  }
  return scenes;
}

void MultiSceneManager::Open(const std::string& sceneName, bool toggle, bool purge) {
  if (IsLoading(sceneName) || IsLoaded(sceneName)) {
    if (!toggle) return;
    Start(_life, [this, sceneName]() -> Task<> {
      co_await Close(sceneName);
      Assets::Trim();
    });
  } else if (!Scenes::Has(sceneName)) {
    // A scene of a feature that this version doesn't have.
    AppLogger::Instance().Debug("there is no scene ", sceneName);
    _poolingPipeCommands.erase(sceneName);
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
  // A scene with this name is left if its presenter was destroyed without closing it.
  if (_map.contains(sceneName)) co_await Scenes::Unload(Remove(sceneName));

  auto scene = co_await Try(Scenes::Load(sceneName));
  // Returns whether the scene is loaded, but its presenter hasn't registered yet.
  const auto waits = [&] { return scene && *scene && !IsLoaded(sceneName); };
  for (int frame = 0; frame < MAX_FRAMES && waits(); ++frame) co_await NextFrame();
  if (!scene || waits()) {
    // Drops the scene and its calls, so that the next scene can load.
    if (scene.Error) AppLogger::Instance().Exception(scene.Error);
    else AppLogger::Instance().Error("no presenter has registered for the scene ", sceneName);
    _poolingPipeCommands.erase(sceneName);
    if (scene) co_await Scenes::Unload(*scene);
  }
  co_await NextFrame();
  std::erase(_loadingScenes, sceneName);
  // Loads the scene again if calls to it have arrived since it was closed.
  if (_poolingPipeCommands.contains(sceneName)) _willLoadScenes.push_back(sceneName);
  if (!_willLoadScenes.empty()) Start(_life, Load(_willLoadScenes.front(), false));
}

// ---- calls

IPresenter* MultiSceneManager::Find(const std::string& sceneName) const {
  const auto presenter = _map.find(sceneName);
  return presenter == _map.end() ? nullptr : presenter->second.Presenter.Get();
}

void MultiSceneManager::Pipe(PipeCommand command, bool force) {
  if (IPresenter* const presenter = Find(command.SceneName)) {
    Invoke(*presenter, command);
  } else if (force) {
    const std::string scene = command.SceneName;
    _poolingPipeCommands[scene].push_back(std::move(command));
    Open(scene);
  }
}

CallValue MultiSceneManager::Reciprocate(const PipeCommand& command) {
  IPresenter* const presenter = Find(command.SceneName);
  return presenter ? Invoke(*presenter, command) : CallValue();
}

CallValue MultiSceneManager::Invoke(IPresenter& presenter, const PipeCommand& command) {
  try {
    if (const auto* const method = presenter.Published().Find(command.MethodName)) return (*method)(command.Args);
    AppLogger::Instance().Error(command.SceneName, " has no method ", std::string_view(command.MethodName));
    return {};
  } catch (...) {
    auto& log = AppLogger::Instance();
    if (command.SceneName == "Main" && command.MethodName == "OnTutorial" && !command.Args.empty()) {
      std::string arguments;
      for (auto& argument : command.Args) arguments += argument.Text() + ", ";
      log.Error("Failed Invoke Main.OnTutorial  [command.Args is : ", arguments, "]");
    } else {
      log.Error("Invoke pipe command failed. SceneName: ", command.SceneName,
                " MethodName: ", std::string_view(command.MethodName));
    }
    log.Exception(std::current_exception());
    return {};
  }
}

void MultiSceneManager::OnStartPresenter(WeakRef<IPresenter> presenter, IMainPresenter& root) {
  const std::string sceneName = presenter->SceneName();
  const auto* const component = dynamic_cast<Component*>(presenter.Get());
  _map[sceneName] = {presenter, component ? component->Host().GetScene() : WeakRef<Scene>()};
  presenter->SetMainPresenter(root);
  try {
    presenter->OnInitialize();
  } catch (...) {
    AppLogger::Instance().Exception(std::current_exception());
    // A scene that is only half initialized could keep its locks for ever. The root presenter stays, since nothing
    // works without it.
    if (presenter.Get() != dynamic_cast<IPresenter*>(&root)) Start(_life, Close(sceneName));
  }
  const auto calls = _poolingPipeCommands.extract(sceneName);
  if (calls.empty()) return;
  for (auto& call : calls.mapped()) {
    if (IPresenter* const there = Find(sceneName)) Invoke(*there, call);
  }
}

// ---- closing scenes

Task<bool> MultiSceneManager::ClosePresenter(std::string sceneName) {
  const auto free = [&] {
    const IPresenter* const presenter = Find(sceneName);
    return !presenter || presenter->NowRequiredTaskCount == 0;
  };
  const auto isOpen = [&] { return Reciprocate({sceneName, "IsOpen"}).Or(false); };
  const bool wasOpen = isOpen();
  co_await Until(free);
  if (!wasOpen && isOpen()) co_return false;  // the scene was opened again meanwhile
  IPresenter* const presenter = Find(sceneName);
  if (!presenter || !_closingScenes.insert(sceneName).second) co_return false;
  CatchAndLog([&] { presenter->Close(); });
  co_return true;
}

WeakRef<Scene> MultiSceneManager::Remove(const std::string& sceneName) {
  SceneCanvasManager::Instance().UnmanageSortingOrder(sceneName);
  _closingScenes.erase(sceneName);
  const auto entry = _map.extract(sceneName);
  return entry.empty() ? WeakRef<Scene>() : entry.mapped().In;
}

Task<> MultiSceneManager::Close(std::string sceneName) {
  const bool closes = co_await ClosePresenter(sceneName);
  if (!closes) co_return;
  const WeakRef<Scene> scene = Remove(sceneName);
  Engine::Log::Breadcrumb("Close Scene", {{"name", sceneName}});
  co_await Scenes::Unload(scene);
}

Task<> MultiSceneManager::Closes(std::vector<std::string> sceneNames) {
  std::erase_if(sceneNames, [&](auto& name) { return !IsLoaded(name); });
  std::vector<std::string> closed;
  for (auto& name : sceneNames) {
    const bool closes = co_await ClosePresenter(name);
    if (closes) closed.push_back(name);
  }
  std::vector<Task<>> unloads;
  for (auto& name : closed) unloads.push_back(Scenes::Unload(Remove(name)));
  co_await All(std::move(unloads));
}

Task<> MultiSceneManager::CloseAllBut(std::vector<std::string> staying) {
  const auto stays = [&](const std::string& name) { return Has(staying, name); };
  const auto isSettled = [&] {
    return std::ranges::all_of(_loadingScenes, stays) && std::ranges::all_of(_willLoadScenes, stays);
  };
  for (const bool isLast : {false, true}) {  // twice, since scenes that are still open may open others
    std::erase_if(_poolingPipeCommands, [&](auto& calls) { return !stays(calls.first); });
    if (isLast) co_await Until(isSettled);
    std::vector<std::string> scenes = AllLoaded();
    std::erase_if(scenes, stays);
    co_await Closes(std::move(scenes));
  }
}

void MultiSceneManager::LowMemPurgeScene() {
  for (auto& name : std::vector(_purgeScenes)) {
    IPresenter* const presenter = Find(name);
    if (!presenter) return;
    CatchAndLog([&] { presenter->Close(); });
    Start(_life, Scenes::Unload(Remove(name)));
  }
  Assets::Trim();
}

}  // namespace Halvo
