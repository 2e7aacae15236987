#pragma once
#include "game/framework/IPresenter.h"

namespace Halvo {

/// Keeps a scene from closing until it has finished: what the server has done then is also seen by who went on.
class SceneKeepAlive {
 public:
  explicit SceneKeepAlive(IPresenter& scene) : _scene(scene) { ++scene.NowRequiredTaskCount; }
  SceneKeepAlive(const SceneKeepAlive&) = delete;
  ~SceneKeepAlive() { --_scene.NowRequiredTaskCount; }

 private:
  IPresenter& _scene;
};

}  // namespace Halvo
