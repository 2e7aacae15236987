#pragma once
#include "game/core/records/FieldNames.h"
#include "game/core/services/ITextureLoader.h"
#include "game/framework/IPresenter.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

/// One matter that a large scene looks after, with its own state. The scene's presenter starts it, and answers to the
/// names that it publishes.
class SceneTopic : public Component {
 public:
  virtual void Initialize(IMainPresenter& main, Ref<ITextureLoader> loader) {
    _main = main;
    _textureLoader = std::move(loader);
  }

 protected:
  IMainPresenter& Main() const { return *_main; }
  template <class... A> void Pipe(const ProjectScene& scene, MethodName method, A... with) const {
    Main().PipeScene({scene, std::move(method), PipeCommand::List(std::move(with)...)}, false);
  }
  template <class... A> void PipeWakeIfNotRunning(const ProjectScene& scene, MethodName method, A... with) const {
    Main().PipeScene({scene, std::move(method), PipeCommand::List(std::move(with)...)}, true);
  }
  template <class... A> Argument Reciprocate(const ProjectScene& scene, MethodName method, A... with) const {
    return Main().ReciprocateScene({scene, std::move(method), PipeCommand::List(std::move(with)...)});
  }
  template <class T> void Send(T command, Callback<void(const typename ServerRequest<T>::Reply&)> reply = {},
                               Callback<void(const VeskClientException&)> error = {}) const {
    Main().ExecuteCommand(Request(std::move(command), std::move(reply), std::move(error)));
  }
  void ShowErrorToast(std::string message) const {
    Pipe(ProjectScene::CommonUI(), "ShowErrorToast", std::move(message));
  }

  Ref<ITextureLoader> _textureLoader;

 private:
  Ref<IMainPresenter> _main;
};

}  // namespace Halvo
