#pragma once
#include "game/features/main/AreaNavigator.h"
#include "game/features/main/MainView.h"
#include "game/features/main/PushRouter.h"
#include "game/features/main/StaminaCounter.h"
#include "game/features/main/StartUpChain.h"
#include "game/framework/RootPresenter.h"
#include "game/protocol/IClient.h"

namespace Halvo {

/// Root of the game, loaded before all other scenes and never closed. It opens the scenes, sends their commands to the
/// server, and forwards answers and pushes.
class MainPresenter : public RootPresenter {
 public:
  using RootPresenter::Pipe;
  using RootPresenter::PipeWakeIfNotRunning;

  // ---- IMainPresenter
  void OnLowMemory() override;
  void OpenClient() override { _startUp.OpenClient(); }
  void ExecuteCommand(CommandRef command) override;
  void Receive(const std::string& push, const Json& content) override { _pushes.Receive(push, content); }
  void Receive(const CommandRef& command, const std::shared_ptr<IResponse>& reply) override;
  void OnEndDropItem(const std::vector<std::shared_ptr<DropData>>& drops) override { _stamina.OnEndDropItem(drops); }
  void RequestFrontSetting(const std::vector<std::string>& keys) override { _areas.RequestFrontSetting(keys); }
  void RequestAreaEnter(const std::string& code, bool isLand) override { _areas.RequestAreaEnter(code, isLand); }
  void EnterAfterLogin(const std::string& code);
  void RequestSelfAreaEnter() override;

  // ---- For its parts
  IClient& Client() const { return *_client; }
  void CloseSocketClient() { _client->Close(); }
  void RequestUserInformationGet() { _stamina.RequestUserInformationGet(); }
  StartUpChain& StartUp() { return _startUp; }
  StaminaCounter& Stamina() { return _stamina; }
  void SetCanvasSize() { _view->SetCanvasSize(); }
  void ShowReloadCover() { _view->ShowCover(); }
  /// Handles a failed login or area change. Reconnects if the outcome is unknown; if the server has refused, the reload
  /// window offers a restart. "disconnected" is ignored, since OnSocketLost shows the window already.
  void HandleEnterError(const VeskClientException& why) {
    if (why.Key == "disconnected") return;
    if (why.IsOutcomeUnknown()) return WaitForNetwork();
    _disconnectedSince.reset();
    ShowReloadView();
  }
  /// Returns whether the connection was lost and the visible data may still be outdated.
  bool IsReconnecting() const { return _disconnectedSince.has_value(); }
  /// Hides the reload window, once all visible data is up to date again.
  void OnReconnected();
  void HideReloadCover() { _view->HideCover(); }
  /// Informs the player once that an answer was lost, since its command may have been carried out, or why a visit has
  /// ended.
  void ShowLostAnswerToast();
  void SetVisitInterrupted() { _hasVisitEnded = true; }
  /// Discards commands of the previous player.
  void ClearUnsentCommands() { _unsentCommands.clear(); }
  /// Opens the window with the reload button.
  void ShowReloadView() { PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowReloadView", false); }
  /// Hides the countdowns to a maintenance and to the end of the day.
  void HideCountDowns();

  /// Closes all scenes except the title and the overlays, and starts again. `autoLogin`: enters the garden without a
  /// touch at the title.
  void Restart(bool autoLogin);
  /// Deletes the content that can be downloaded again.
  void ClearContentCache();

  void OnWake() override;
  void OnStart() override;
  void OnPause(bool isPaused) override;
  void OnQuit() override;
  void OnInitialize() override;
  void Close() override;
  void Publish(MethodTable& methods) override;
  void Describe(auto& field) {
    RootPresenter::Describe(field);
    FIELDS(field, _client, _view);
  }

 protected:
  WeakRef<IClient> _client;
  WeakRef<MainView> _view;

 private:
  void SetClientObserver();
  /// Shows the reload window and keeps reconnecting. The garden stays open meanwhile.
  void WaitForNetwork();
  void MarkDisconnected();
  /// Returns whether the player has left the title, but hasn't logged in yet since the last restart.
  bool IsLoggingIn() const;
  Task<> CheckMaintenance();
  /// Returns whether a reconnect can resume the open garden. After ten minutes the game restarts instead, unless
  /// changes of the garden would be lost.
  bool CanResumeGarden();
  bool CanStartNewDay();
  Task<> HandleServerClose();
  void SetContentLoader();
  static void SetDefaultSettings();
  void OpenResidentScenes();
  Task<> RestartScenes(bool autoLogin);
  Task<> SetResolution(bool forceLow);
  void OnReceiveError(const CommandRef& command, const VeskClientException& error);
  void RouteLists(const CommandRef& command, const ResponseData& reply);
  void UpdateOwnClothes(const IResponse& reply);

  StartUpChain _startUp{*this};
  PushRouter _pushes{*this};
  AreaNavigator _areas{*this};
  StaminaCounter _stamina{*this};
  bool _allowMemoryPurge = true;  // false while avatars are being created
  /// The most serious lost answer that the player doesn't know about yet: a query or a change.
  enum class LostAnswer { Nothing, Query, Change } _lostAnswer = LostAnswer::Nothing;
  bool _hasVisitEnded = false;  // whether the lost connection has ended a visit, and the player doesn't know yet
  std::vector<CommandRef> _unsentCommands;  // commands that must not be lost, to be sent after the next login
  std::map<std::string, std::weak_ptr<ServerRequestCommand>, std::less<>> _newestByTarget;
  std::optional<double> _disconnectedSince;  // when the connection was lost; empty if the garden can't be resumed
  ScopedSubscription _reconnectTimer, _closeHandling, _maintenanceCheck, _refetchTimer;
  Owner _observers;  // subscriptions to the client's events
};

}  // namespace Halvo
