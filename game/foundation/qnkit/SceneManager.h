#pragma once
#include "engine/scene/Scenes.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace QNKit {

/// Options of a scene change. The callbacks are subscribed at once, and removed by Clear() when the change ends.
class SceneChangeParms {
 public:
  SceneChangeParms& OnUpdate(Engine::Callback<void(float)> progress);
  SceneChangeParms& OnComplete(Engine::Callback<void()> complete);
  void Clear();
  /// Delays the new scene until SceneManager::Complete() is called.
  SceneChangeParms& SwitchWaitCompleteMode() { return _isWaitComplete = true, *this; }
  /// Keeps the other scenes open.
  SceneChangeParms& SwitchLoadAdditiveMode() { return _isAdditive = true, *this; }
  bool IsAdditive() const { return _isAdditive; }
  bool IsWaitComplete() const { return _isWaitComplete; }

 private:
  Engine::Subscription _onUpdate, _onComplete;
  bool _isAdditive = false, _isWaitComplete = false;
};

/// Replaces the open scenes by another one. Only one change can run at a time. The manager's node stays.
class SceneManager final : public ComponentSingleton<SceneManager> {
 public:
  Engine::Event<float> UpdateEvent;  // progress from 0 to 1
  Engine::Event<> CompleteEvent;     // the new scene is loaded and about to open

  void Describe(auto& field) {
    ComponentSingleton::Describe(field);
    field("gotoDefaultScene", _gotoDefaultScene);
    field("defaultScene", _defaultScene);
  }

  static void RequestScene(const std::string& targetScene, SceneChangeParms parms = {});
  static bool IsChangeScene() { return Instance()._changing; }
  /// Ends the delay of SwitchWaitCompleteMode(), also if called before it begins.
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
