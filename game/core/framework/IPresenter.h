#pragma once
#include "engine/scene/Node.h"
#include "game/core/framework/PipeCommand.h"

namespace Halvo {

class ContentLoader;
class IMainPresenter;

/// What the scene manager sees of a scene's presenter.
class IPresenter {
 public:
  virtual ~IPresenter() = default;
  virtual std::string SceneName() const = 0;
  int NowRequiredTaskCount = 0;  // until it is 0 the scene stays open
  virtual void SetMainPresenter(IMainPresenter& root) = 0;
  virtual void OnInitialize() = 0;
  virtual void Close() = 0;
  /// What others may call.
  virtual const Calls& Published() = 0;
};

/// The root presenter, as all others see it.
class IMainPresenter {
 public:
  virtual ~IMainPresenter() = default;
  /// None in a scene that was started on its own.
  virtual Halvo::ContentLoader* ContentLoader() = 0;
  virtual void OnStartPresenter(Ref<IPresenter> presenter) = 0;
  /// With force the scene is opened if it is not there, and hears the call then. Without it the call is dropped.
  virtual void PipeScene(PipeCommand command, bool force) = 0;
  /// The answer, or none if the scene is not there.
  virtual Argument ReciprocateScene(const PipeCommand& command) = 0;
  virtual void OpenScene(const ProjectScene& scene, bool toggle = false) = 0;
  virtual void CloseScene(const ProjectScene& scene) = 0;
  virtual bool IsLoadedScene(const ProjectScene& scene) const = 0;
  virtual bool IsSelfArea() const = 0;
};

}  // namespace Halvo
