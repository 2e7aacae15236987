#pragma once
#include "engine/async/AsyncResult.h"
#include "engine/base/SelfReportingError.h"
#include "engine/render/Texture.h"
#include "game/core/names/TipsType.h"
#include "game/framework/IPresenter.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

/// Keeps the loading screen up for as long as it lives. Several may wait: the screen goes with the last one.
class LoadingScreenLock {
 public:
  LoadingScreenLock() = default;  // for nothing
  explicit LoadingScreenLock(IMainPresenter& main, TipsType tips = TipsType::None, bool doMotion = true);
  LoadingScreenLock(LoadingScreenLock&&) = default;
  LoadingScreenLock& operator=(LoadingScreenLock&& other) noexcept {
    Release();
    _main = std::exchange(other._main, nullptr);
    return *this;
  }
  ~LoadingScreenLock() { Release(); }
  void Release(bool doMotion = true);
  /// From now on it stands until somebody says "HideLoading". Before the call that may say so.
  void Detach();

 private:
  WeakRef<IMainPresenter> _main;
};

/// How presenters, and the topics behind them, talk to other scenes and to the server.
class SceneCalls {
 protected:
  ~SceneCalls() = default;
  virtual IMainPresenter& Main() const = 0;

  // ---- scenes
  /// Reaches the scene if it is there.
  template <class... A> void Pipe(const ProjectScene& to, MethodName method, A... with) const {
    Main().PipeScene({to, std::move(method), PipeCommand::List(std::move(with)...)}, false);
  }
  /// Opens the scene if need be.
  template <class... A> void PipeWakeIfNotRunning(const ProjectScene& to, MethodName method, A... with) const {
    Main().PipeScene({to, std::move(method), PipeCommand::List(std::move(with)...)}, true);
  }
  /// What the scene answers, or nothing if it is not there. `Ask` says what stands for nothing.
  template <class... A> CallValue Reciprocate(const ProjectScene& scene, MethodName method, A... with) const {
    return Main().ReciprocateScene({scene, std::move(method), PipeCommand::List(std::move(with)...)});
  }
  template <class T, class... A> T Ask(const ProjectScene& scene, MethodName method, T otherwise, A... with) const {
    return Reciprocate(scene, std::move(method), std::move(with)...).Or(std::move(otherwise));
  }
  /// Opens the scene behind the loading screen, which goes when the scene says "HideLoading". If it doesn't come, the
  /// player is told, and what has been done on the way can be taken back.
  template <class... A> void OpenBehindLoading(const ProjectScene& scene, MethodName method, A... with) const {
    OpenBehindLoading({scene, std::move(method), PipeCommand::List(std::move(with)...)}, TipsType::None);
  }
  /// A command without a method just opens it.
  void OpenBehindLoading(PipeCommand command, TipsType tips, Callback<void()> takeBack = {}) const;
  /// The same where money is spent: the account must be sure first. The command is made when it is.
  void OpenShopBehindLoading(const ProjectScene& scene, Callback<std::optional<PipeCommand>()> command,
                             Callback<void()> takeBack = {}) const;

  // ---- the server
  /// The answer. A refusal throws a RefusedError; if nobody catches it, the player reads why. That also goes for a deed
  /// that is refused after the one who asked has gone.
  template <class T> Task<std::shared_ptr<typename T::ReplyData>> Send(T command) const {
    const AsyncResult<std::shared_ptr<typename T::ReplyData>> answer;
    const auto asker = std::make_shared<char>();  // goes with this flow
    Main().ExecuteCommand(
        Request(std::move(command), answer, Refuses([answer, asker = std::weak_ptr(asker)](std::exception_ptr why) {
                  if (answer.TryFail(why) && asker.expired() && IS_MUTATION<T>) LogError(why);
                })));
    co_return co_await answer;
  }
  template <class T> void Send(T command, Callback<void(const typename ServerRequest<T>::Reply&)> reply,
                               Callback<void(const VeskClientException&)> error = {}) const {
    Main().ExecuteCommand(Request(std::move(command), std::move(reply), std::move(error)));
  }
  /// Nobody waits for an answer.
  template <class T> void SendOnly(T command) const { Main().ExecuteCommand(Request(std::move(command))); }

  // ---- what lies over all scenes
  /// Ends the loading screen that was handed over to this scene.
  void HideLoading(bool doMotion = true) const { Pipe(ProjectScene::CommonUI(), "HideLoading", doMotion); }
  void ShowErrorToast(std::string message) const {
    Pipe(ProjectScene::CommonUI(), "ShowErrorToast", std::move(message));
  }
  /// Puts it among the phone's pictures, and tells whether that went well. Its button is off until this ends, which is
  /// late enough for those who click everything twice.
  Task<> SavePicture(TextureRef picture) const;

 private:
  Callback<void(const VeskClientException&)> Refuses(Callback<void(std::exception_ptr)> fail) const;
};

/// What `Send` throws: the server has refused, or nobody knows what has become of the command.
class RequestError final : public SelfReportingError {
 public:
  VeskClientException Reason;

  RequestError(VeskClientException why, WeakRef<IMainPresenter> main);
  /// It may have happened all the same. The root tells the player, and all scenes are asked anew; who spends something
  /// looks there.
  bool IsOutcomeUnknown() const { return Reason.IsOutcomeUnknown(); }
  void Report() const override;

 private:
  WeakRef<IMainPresenter> _main;
};

}  // namespace Halvo
