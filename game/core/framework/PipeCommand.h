#pragma once
#include "engine/scene/Calls.h"
#include "game/core/framework/ProjectScene.h"

namespace Halvo {

/// A call to the presenter of another scene, by name.
struct PipeCommand {
  std::string SceneName, MethodName;
  std::vector<Argument> Args;

  PipeCommand(std::string scene, std::string method, std::vector<Argument> args = {})
      : SceneName(std::move(scene)), MethodName(std::move(method)), Args(std::move(args)) {}
  PipeCommand(const ProjectScene& scene, std::string method, std::vector<Argument> args = {})
      : PipeCommand(scene.ToString(), std::move(method), std::move(args)) {}
};

}  // namespace Halvo
