#pragma once
#include "engine/scene/Scenes.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

/// What a change of scenes is to do besides. Its callbacks join the manager's events at once, and leave them with
/// Clear, which the change does at its end.
class SceneChangeParms {
 public:
  SceneChangeParms& OnUpdate(Engine::Callback<void(float)> progress);
  SceneChangeParms& OnComplete(Engine::Callback<void()> complete);
  void Clear();
  /// The new scene waits for SceneManager::Complete.
  SceneChangeParms& SwitchWaitCompleteMode() { return _isWaitComplete = true, *this; }
  /// The others stay.
  SceneChangeParms& SwitchLoadAdditiveMode() { return _isAdditive = true, *this; }
  bool IsAdditive() const { return _isAdditive; }
  bool IsWaitComplete() const { return _isWaitComplete; }

 private:
  Engine::Subscription _onUpdate, _onComplete;
  bool _isAdditive = false, _isWaitComplete = false;
};

/// Changes the whole application from one scene to another, one change at a time. It stays through all of them.
class SceneManager final : public ComponentSingleton<SceneManager> {
 public:
  Engine::Event<float> UpdateEvent;  // 0 to 1
  Engine::Event<> CompleteEvent;     // the new scene can show itself

  void Describe(auto& field) {
    ComponentSingleton::Describe(field);
    field("gotoDefaultScene", _gotoDefaultScene);
    field("defaultScene", _defaultScene);
  }

  static void RequestScene(const std::string& targetScene, SceneChangeParms parms = {});
  static bool IsChangeScene() { return Instance()._changing; }
  /// Ends the wait of this change, or of the next one.
  static void Complete();
  const std::string& CurrentScene() const { return _currentScene; }
  const std::string& PrevScene() const { return _prevScene; }

 private:
  void OnAwake() override;
  void OnStart() override;
  Engine::Task<> Change(std::string target, SceneChangeParms parms);

  bool _gotoDefaultScene = false;
  std::string _defaultScene;
  std::string _prevScene, _currentScene, _targetScene;
  bool _changing = false, _complete = false;
};

}  // namespace QNKit
