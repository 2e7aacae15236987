#pragma once
#include "engine/async/Task.h"
#include "game/core/services/ErrorMessages.h"
#include "game/core/services/StartUp.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {

class MainPresenter;

/// The way from the start of the program to the player's garden: which server there is, who plays, what has changed on
/// the content host, the title, the connection and the login. A reload goes the same way without the title.
///
/// Each step leaves a mark on the device, so that the next support mail tells where the game stopped.
class StartUpChain {
 public:
  explicit StartUpChain(MainPresenter& root) : _root(root) {}

  /// Nothing has been decided yet, so players hear of each lost connection.
  bool IsInitChecking() const { return _isInitChecking; }
  bool IsMaintenance() const { return _isMaintenance; }
  bool IsRestarting() const { return _restartAutoLogin; }
  /// False if a reload is on its way already.
  bool BeginRestart() { return !std::exchange(_restartAutoLogin, true); }
  /// Or on the first way to it. Nobody gets from there into a garden, nor past the terms, without a touch.
  bool IsAtTitle() const { return _isAtTitle; }
  void EnterTitle();
  static void SetStatus(StartUpStatus status);
  /// To another device. If that can't be learnt soon, it counts as being here.
  static Task<bool> HasGardenMoved();
  /// Whether the server is away on purpose.
  static Task<bool> IsServerInMaintenance();

  void CheckSystemRequirements();
  std::optional<int64_t> CheckEnoughStorage();
  /// Begins the way anew. One that has not come to its end is left.
  void GetVersion(bool autoLogin);
  void OpenClient();

  // ---- the login
  void StartLoginAuth();
  void FailureLogin(const VeskClientException& error);
  void SucceedCheckTobu(const std::shared_ptr<UserTobuCheckData>& reply, bool hasBegun);
  /// Asks what the player has. New ones get here as well, once they have an avatar.
  void OnLoggedIn();

  // ---- the end of the first steps
  void RequestUserTutorialEnd();
  void CompleteTutorial();

 private:
  Task<> Run(bool autoLogin);
  Task<> Go(bool autoLogin);
  // These tell whether to go on.
  Task<bool> CheckVersion(bool autoLogin);
  Task<> AwaitServer();
  Task<bool> CheckUser();
  Task<bool> CheckResources();
  /// The list of that name, which the task brings up to date. False if the game cannot start without it.
  Task<bool> CheckList(Task<> update, std::string name);

  Task<> Reload();
  Task<> ShowTitleOrDownload();
  Task<> CheckAndShowSystemRequirements();
  /// Nothing goes on by itself from here.
  void Stop(bool showsError = true);
  void FailureCheckTobu(const VeskClientException& error);
  Task<> EnterFirstArea(std::shared_ptr<UserTobuCheckData> player);

  static void SetProgress(StartUpProgress progress);
  void SetLoadingText(std::string text);
  void ShowErrorToast(std::string text);
  void ShowTitle(std::string motion);

  MainPresenter& _root;
  bool _isInitChecking = true, _isMaintenance = false, _restartAutoLogin = false, _isAtTitle = true;
  ScopedSubscription _chain, _nextLook, _homecoming;
};

}  // namespace Halvo
