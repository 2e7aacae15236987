#pragma once
#include "engine/async/Task.h"
#include "game/core/services/ErrorMessages.h"
#include "game/core/services/StartUp.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {

class MainPresenter;

/// Start-up from the launch of the program to the player's garden: finds the server, checks the account and the
/// content, shows the title, connects and logs in. A reload does the same without the title. Each step is recorded on
/// the device, so that support mails contain where the start has failed.
class StartUpChain {
 public:
  explicit StartUpChain(MainPresenter& root) : _root(root) {}

  /// While true, players are informed about every failed connection.
  bool IsInitChecking() const { return _isInitChecking; }
  bool IsMaintenance() const { return _isMaintenance; }
  bool IsRestarting() const { return _restartAutoLogin; }
  /// Returns false if a restart is already running.
  bool BeginRestart() { return !std::exchange(_restartAutoLogin, true); }
  /// Returns whether the game waits at the title, or hasn't reached it yet. A login, or the acceptance of the terms,
  /// needs a touch there.
  bool IsAtTitle() const { return _isAtTitle; }
  void EnterTitle();
  static void SetStatus(StartUpStatus status);
  /// Returns whether the garden was moved to another device; false if the account service doesn't answer soon.
  static Task<bool> HasGardenMoved();
  /// Returns whether a maintenance is running.
  static Task<bool> IsServerInMaintenance();

  void CheckSystemRequirements();
  std::optional<int64_t> CheckEnoughStorage();
  /// Starts all steps anew and cancels those still running.
  void GetVersion(bool autoLogin);
  void OpenClient();

  // ---- Login
  void StartLoginAuth();
  void FailureLogin(const VeskClientException& error);
  void SucceedCheckTobu(const std::shared_ptr<UserTobuCheckData>& reply, bool hasBegun);
  /// Requests the player's money and bonus times. Also called for new players once they are registered.
  void OnLoggedIn();

  // ---- End of the tutorial
  void RequestUserTutorialEnd();
  void CompleteTutorial();

 private:
  Task<> Run(bool autoLogin);
  Task<> RunSteps(bool autoLogin);
  // The steps return whether to continue.
  Task<bool> CheckVersion(bool autoLogin);
  Task<> AwaitServer();
  Task<bool> CheckUser();
  Task<bool> CheckResources();
  /// Awaits `update`, which downloads the list `name`. Returns false if the game can't start without it.
  Task<bool> CheckList(Task<> update, std::string name);

  Task<> Reload();
  Task<> ShowTitleOrDownload();
  Task<> CheckAndShowSystemRequirements();
  /// Ends the start-up. The player has to touch the title to retry.
  void Stop(bool showsError = true);
  void FailureCheckTobu(const VeskClientException& error);
  Task<> EnterFirstArea(std::shared_ptr<UserTobuCheckData> player);

  static void SetProgress(StartUpProgress progress);
  void SetLoadingText(std::string text);
  void ShowErrorToast(std::string text);
  void ShowTitle(std::string motion);

  MainPresenter& _root;
  bool _isInitChecking = true, _isMaintenance = false, _restartAutoLogin = false, _isAtTitle = true;
  bool _isReplaced = false;  // the garden was moved to another device, and a new player uses this one
  ScopedSubscription _chain, _retryTimer, _enteringArea;
};

}  // namespace Halvo
