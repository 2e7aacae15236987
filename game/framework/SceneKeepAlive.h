#pragma once
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Keeps a scene from closing as long as it exists, so that the scene can handle an answer after the player has left
/// it.
class SceneKeepAlive {
 public:
  explicit SceneKeepAlive(IPresenter& scene) : _scene(scene) { ++scene.NowRequiredTaskCount; }
  SceneKeepAlive(const SceneKeepAlive&) = delete;
  ~SceneKeepAlive() { --_scene.NowRequiredTaskCount; }

 private:
  IPresenter& _scene;
};

}  // namespace Halvo
