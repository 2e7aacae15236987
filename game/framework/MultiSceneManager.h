#pragma once
#include <set>

#include "engine/scene/Scenes.h"
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Opens and closes scenes, one after the other, and carries the calls between them.
///
/// A scene counts as loaded from the registration of its presenter on. Calls that must reach a scene wait until then.
class MultiSceneManager {
 public:
  /// If it is there already, or on its way: with toggle it is closed, else nothing happens. Those marked with purge
  /// are closed when memory runs low.
  void Open(const std::string& sceneName, bool toggle = false, bool purge = false);
  bool IsLoading(const std::string& sceneName) const;
  bool IsLoaded(const std::string& sceneName) const { return Find(sceneName); }
  std::vector<std::string> AllLoaded() const;
  void Pipe(PipeCommand command, bool force);
  Task<> Close(std::string sceneName);
  /// All together.
  Task<> Closes(std::vector<std::string> sceneNames);
  /// All but these, also those that are on their way. What they were told is forgotten.
  Task<> CloseAllBut(std::vector<std::string> staying);
  void OnStartPresenter(WeakRef<IPresenter> presenter, IMainPresenter& root);
  CallValue Reciprocate(const PipeCommand& command);
  void LowMemPurgeScene();

 private:
  struct Loaded {
    WeakRef<IPresenter> Presenter;
    WeakRef<Scene> In;  // which outlives it
  };

  IPresenter* Find(const std::string& sceneName) const;
  Task<> Load(std::string sceneName, bool purge);
  static CallValue Invoke(IPresenter& presenter, const PipeCommand& command);
  /// Tells its presenter. False if the scene is not there, or somebody else closes it.
  Task<bool> ClosePresenter(std::string sceneName);
  /// Takes it out of all lists and gives what is to be unloaded.
  WeakRef<Scene> Remove(const std::string& sceneName);

  std::vector<std::string> _loadingScenes;  // never more than one
  std::vector<std::string> _willLoadScenes, _purgeScenes;
  std::unordered_map<std::string, Loaded> _map;
  std::set<std::string> _closingScenes;
  std::map<std::string, std::vector<PipeCommand>> _poolingPipeCommands;
  Owner _life;  // last: its flows end before what they use
};

}  // namespace Halvo
