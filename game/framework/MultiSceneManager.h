#pragma once
#include <set>

#include "engine/scene/Scenes.h"
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Loads and closes scenes, one after the other, and passes on calls between them.
///
/// A scene counts as loaded once its presenter has registered. Calls to a scene that is still loading wait until then.
class MultiSceneManager {
 public:
  /// If the scene is loaded or loading: closes it if `toggle`, otherwise does nothing. `purge`: closes the scene when
  /// memory is low.
  void Open(const std::string& sceneName, bool toggle = false, bool purge = false);
  bool IsLoading(const std::string& sceneName) const;
  bool IsLoaded(const std::string& sceneName) const { return Find(sceneName); }
  std::vector<std::string> AllLoaded() const;
  void Pipe(PipeCommand command, bool force);
  Task<> Close(std::string sceneName);
  /// Closes all these scenes at the same time.
  Task<> Closes(std::vector<std::string> sceneNames);
  /// Closes all other scenes, including those that are still loading, and drops the calls that wait for them.
  Task<> CloseAllBut(std::vector<std::string> staying);
  void OnStartPresenter(WeakRef<IPresenter> presenter, IMainPresenter& root);
  CallValue Reciprocate(const PipeCommand& command);
  void LowMemPurgeScene();

 private:
  struct Loaded {
    WeakRef<IPresenter> Presenter;
    WeakRef<Scene> In;  // the presenter's scene, which outlives it
  };

  IPresenter* Find(const std::string& sceneName) const;
  Task<> Load(std::string sceneName, bool purge);
  static CallValue Invoke(IPresenter& presenter, const PipeCommand& command);
  /// Waits until the presenter has finished its tasks, and calls its Close(). Returns false if the scene isn't loaded,
  /// is being closed already, or was opened again meanwhile.
  Task<bool> ClosePresenter(std::string sceneName);
  /// Removes the scene from all lists and returns it for unloading.
  WeakRef<Scene> Remove(const std::string& sceneName);

  std::vector<std::string> _loadingScenes;  // name of the scene that is being loaded; at most one
  std::vector<std::string> _willLoadScenes, _purgeScenes;
  std::unordered_map<std::string, Loaded> _map;
  std::set<std::string> _closingScenes;
  std::map<std::string, std::vector<PipeCommand>> _poolingPipeCommands;
  Owner _life;  // last member, so that its tasks are cancelled before the other members are destroyed
};

}  // namespace Halvo
