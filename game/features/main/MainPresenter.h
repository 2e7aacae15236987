#pragma once
#include "game/features/main/AreaNavigator.h"
#include "game/features/main/MainView.h"
#include "game/features/main/PushRouter.h"
#include "game/features/main/StaminaCounter.h"
#include "game/features/main/StartUpChain.h"
#include "game/framework/RootPresenter.h"
#include "game/protocol/IClient.h"

namespace Halvo {

/// The root of the game. It is there before all other scenes and stays: it opens them, talks to the server for them,
/// and carries what the server says to those whom it concerns.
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

  // ---- what its parts need
  IClient& Client() const { return *_client; }
  void CloseSocketClient() { _client->Close(); }
  void RequestUserInformationGet() { _stamina.RequestUserInformationGet(); }
  StartUpChain& StartUp() { return _startUp; }
  StaminaCounter& Stamina() { return _stamina; }
  void SetCanvasSize() { _view->SetCanvasSize(); }
  void ShowReloadCover() { _view->ShowCover(); }
  /// The same for who waits in vain, unless the end of the connection has brought the window already. Who was refused
  /// begins anew there. Who was on the way back needs no touch.
  void HandleEnterError(const VeskClientException& why) {
    if (why.Key == "disconnected") return;
    if (why.IsOutcomeUnknown()) return WaitForNetwork();
    _awaySince.reset();
    ShowReloadView();
  }
  /// Whether the connection was lost, and what lies below is still as it was then.
  bool IsReconnecting() const { return _awaySince.has_value(); }
  /// The player is back, and all that can be touched is as the server has it.
  void OnReconnected();
  void HideReloadCover() { _view->HideCover(); }
  /// Once, if an answer has not reached the player: it may have happened all the same. Also why a visit has ended.
  void ShowLostAnswerToast();
  void SetVisitInterrupted() { _hasVisitEnded = true; }
  /// Another one plays now.
  void ClearUnsentCommands() { _unheard.clear(); }
  /// The window from which players load the game anew.
  void ShowReloadView() { PipeWakeIfNotRunning(ProjectScene::CommonUI(), "ShowReloadView", false); }
  /// To the maintenance and to the daily reset.
  void HideCountDowns();

  /// Closes all but the title and what lies over everything, and begins anew. With autoLogin the player is in the
  /// garden again without a touch.
  void Restart(bool autoLogin);
  /// Deletes what can be downloaded again.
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
  /// The server is away. The garden stays while the game looks for it.
  void WaitForNetwork();
  void NoteAbsence();
  /// From the title, for the first time since the player began anew.
  bool IsOnTheWayIn() const;
  Task<> LookForMaintenance();
  /// Whether the player is soon back without beginning anew. After a night it is another day there.
  bool KeepsGarden();
  bool MayBeginDay();
  Task<> TellOfFarewell();
  void SetContentLoader();
  static void SetDefaultSettings();
  void OpenResidentScenes();
  Task<> BeginAnew(bool autoLogin);
  Task<> SetResolution(bool forceLow);
  void OnReceiveError(const CommandRef& command, const VeskClientException& error);
  void RouteLists(const CommandRef& command, const ResponseData& reply);
  void Redress(const IResponse& reply);

  StartUpChain _startUp{*this};
  PushRouter _pushes{*this};
  AreaNavigator _areas{*this};
  StaminaCounter _stamina{*this};
  bool _allowMemoryPurge = true;                                      // not while avatars are made
  enum class Lost { Nothing, Question, Deed } _lost = Lost::Nothing;  // of which the player has still to read
  bool _hasVisitEnded = false;                                        // the same, as the line was cut
  std::vector<CommandRef> _unheard;                                   // of what must arrive, for the next login
  std::optional<double> _awaySince;  // the network is gone, and the player gets back without beginning anew
  ScopedSubscription _nextTry, _farewell, _look, _missing;
  Owner _observers;  // of the client
};

}  // namespace Halvo
