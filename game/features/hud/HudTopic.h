#pragma once
#include "game/core/records/Fields.h"
#include "game/core/services/ITextureLoader.h"
#include "game/framework/IPresenter.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

/// Something that the frame around a garden looks after beside its menu and its gauges. The scene's presenter starts
/// it, and answers to the names that it publishes.
class HudTopic : public Component {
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
  template <class T> void Send(T command, Callback<void(const typename ServerRequest<T>::Reply&)> reply = {},
                               Callback<void(const VeskClientException&)> error = {}) const {
    Main().ExecuteCommand(Request(std::move(command), std::move(reply), std::move(error)));
  }
  void ShowErrorToast(std::string message) const {
    Pipe(ProjectScene::CommonUI(), "ShowErrorToast", std::move(message));
  }
  // Keeps touches from the garden and its frame.
  static void LockHud();
  static void UnlockHud();

  Ref<ITextureLoader> _textureLoader;

 private:
  Ref<IMainPresenter> _main;
};

}  // namespace Halvo
