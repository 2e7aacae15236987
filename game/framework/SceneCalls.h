#pragma once
#include "engine/async/AsyncResult.h"
#include "engine/base/SelfReportingError.h"
#include "engine/render/Texture.h"
#include "game/core/names/TipsType.h"
#include "game/framework/IPresenter.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

/// Keeps the loading screen visible as long as it exists. With several locks, it disappears with the last one.
class LoadingScreenLock {
 public:
  LoadingScreenLock() = default;  // creates a lock that locks nothing
  explicit LoadingScreenLock(IMainPresenter& main, TipsType tips = TipsType::None, bool doMotion = true);
  LoadingScreenLock(LoadingScreenLock&&) = default;
  LoadingScreenLock& operator=(LoadingScreenLock&& other) noexcept {
    Release();
    _main = std::exchange(other._main, nullptr);
    return *this;
  }
  ~LoadingScreenLock() { Release(); }
  void Release(bool doMotion = true);
  /// Gives up the lock without hiding the loading screen: a scene's HideLoading() does that later. Call it before the
  /// call to that scene.
  void Detach();

 private:
  WeakRef<IMainPresenter> _main;
};

/// Base class of presenters and sub-presenters, with functions to call other scenes and the server.
class SceneCalls {
 protected:
  ~SceneCalls() = default;
  virtual IMainPresenter& Main() const = 0;

  // ---- scenes
  /// Calls a method of a scene. Dropped if the scene isn't loaded.
  template <class... A> void Pipe(const ProjectScene& to, MethodName method, A... with) const {
    Main().PipeScene({to, std::move(method), PipeCommand::List(std::move(with)...)}, false);
  }
  /// Calls a method of a scene, and opens it before if it isn't loaded.
  template <class... A> void PipeWakeIfNotRunning(const ProjectScene& to, MethodName method, A... with) const {
    Main().PipeScene({to, std::move(method), PipeCommand::List(std::move(with)...)}, true);
  }
  /// Calls a method of a scene and returns its result, which is empty if the scene isn't loaded:
  /// `Reciprocate(ProjectScene::Bbs(), "CloseBbs", true, true).Or(0.f)`.
  template <class... A> CallValue Reciprocate(const ProjectScene& scene, MethodName method, A... with) const {
    return Main().ReciprocateScene({scene, std::move(method), PipeCommand::List(std::move(with)...)});
  }
  /// Calls a method without arguments and returns its result, or `otherwise` if the scene isn't loaded.
  template <class T> T Ask(const ProjectScene& scene, MethodName method, T otherwise) const {
    return Reciprocate(scene, std::move(method)).Or(std::move(otherwise));
  }
  /// Opens a scene behind the loading screen, which disappears when the scene calls HideLoading(). If the scene can't
  /// be opened, the player reads so, and `takeBack` is called to undo what the caller has prepared.
  template <class... A> void OpenBehindLoading(const ProjectScene& scene, MethodName method, A... with) const {
    OpenBehindLoading({scene, std::move(method), PipeCommand::List(std::move(with)...)}, TipsType::None);
  }
  /// `command` may have no method: then the scene is only opened.
  void OpenBehindLoading(PipeCommand command, TipsType tips, Callback<void()> takeBack = {}) const;
  /// Like OpenBehindLoading(), but for shops: opens them after the account service has confirmed the player's account.
  /// `command` is called then, and may return none to open nothing.
  void OpenShopBehindLoading(const ProjectScene& scene, Callback<std::optional<PipeCommand>()> command,
                             Callback<void()> takeBack = {}) const;

  // ---- server
  /// Sends a command and returns the reply. Throws a RequestError on failure; if nobody catches it, the player reads
  /// the message. For a command that changes something on the server, the player also reads it if the caller has been
  /// cancelled meanwhile.
  template <class T> Task<std::shared_ptr<typename T::ReplyData>> Send(T command) const {
    const AsyncResult<std::shared_ptr<typename T::ReplyData>> answer;
    const auto asker = std::make_shared<char>();  // destroyed with this coroutine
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
  /// Sends a command whose reply nobody needs.
  template <class T> void SendOnly(T command) const { Main().ExecuteCommand(Request(std::move(command))); }

  // ---- overlays
  /// Hides the loading screen that was left to this scene by LoadingScreenLock::Detach().
  void HideLoading(bool doMotion = true) const { Pipe(ProjectScene::CommonUI(), "HideLoading", doMotion); }
  void ShowErrorToast(std::string message) const {
    Pipe(ProjectScene::CommonUI(), "ShowErrorToast", std::move(message));
  }
  /// Saves a picture to the device's album and shows whether that has succeeded. Finishes only after a pause, so that
  /// the button can stay disabled for the second click of a double click.
  Task<> SavePicture(TextureRef picture) const;

 private:
  Callback<void(const VeskClientException&)> Refuses(Callback<void(std::exception_ptr)> fail) const;
};

/// Thrown by Send() if the server has refused the command, or its answer was lost.
class RequestError final : public SelfReportingError {
 public:
  VeskClientException Reason;

  RequestError(VeskClientException why, WeakRef<IMainPresenter> main);
  /// Returns whether the server may have carried out the command all the same. The root presenter then informs the
  /// player and lets all scenes reload their data.
  bool IsOutcomeUnknown() const { return Reason.IsOutcomeUnknown(); }
  void Report() const override;

 private:
  WeakRef<IMainPresenter> _main;
};

}  // namespace Halvo
