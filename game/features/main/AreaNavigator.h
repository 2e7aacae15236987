#pragma once
#include "engine/base/Ownership.h"
#include "game/framework/SceneCalls.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

class MainPresenter;

/// Moves the player between areas, and notifies the other scenes.
class AreaNavigator {
 public:
  explicit AreaNavigator(MainPresenter& root) : _root(root) {}

  /// Enters the garden of the player `code` if `isLand` is set, otherwise the area `code`. Does nothing while another
  /// change is running.
  void RequestAreaEnter(const std::string& code, bool isLand);
  /// Call this after each login. Enters the player's garden, or the area of the opening film until that has ended.
  /// After a short disconnect, an area that is still shown is resumed, and all open scenes receive "AskAnew", which
  /// makes them reload their data.
  void EnterAfterLogin(const std::string& code);
  /// Reloads the area and all open scenes without a new login, after a request has timed out. Several calls in a short
  /// time are combined, and the pauses grow while the server doesn't answer.
  void Refetch();
  /// Enters the current area again and shows its present state.
  void ResumeArea();
  /// Returns whether this connection has logged in. Each new connection has to.
  bool IsAuthenticated() const { return _isAuthenticated; }
  void ResetLogin();
  /// Returns whether the player has logged in since the last restart of the game, even if the connection is lost now.
  bool HasLoggedIn() const { return _hasLoggedIn; }
  void RequestFrontSetting(const std::vector<std::string>& keys);
  /// Cancels everything, since the game restarts.
  void Reset();

 private:
  std::string CurrentArea() const;
  /// Returns whether the player is in this area: it is shown, and the server's last answer doesn't lead elsewhere.
  /// While another area loads, the former one is still shown.
  bool IsIn(const std::string& area) const;
  bool HasNoArea() const;
  bool IsFishing() const;
  void FinishReconnect(bool isAgain = false);
  void ReloadScenes();
  void CloseScenesFor(const std::string& code, const std::string& areaCode);
  void OnAreaEnter(const std::shared_ptr<AreaEnterData>& reply);
  void OnAreaEnterError(const VeskClientException& error);
  void UpdateOwnLook(const AreaEnterData& reply);
  /// Updates the player's status and remaining helps. Counters continue from the values that they show.
  void UpdateStatus(const AreaEnterData& reply);
  void RequestNotificationSetting();

  // ---- Remaining helps, which are refilled at 17:00
  void StartHelpStaminaTimer();
  void CheckHelpStamina();
  std::shared_ptr<HelpLeftData> HelpLeft() const;

  MainPresenter& _root;
  ScopedSubscription _entering, _helpStaminaTimer, _refetching;
  /// Loading screen until the answer; the Area scene then keeps it up until the area is built.
  LoadingScreenLock _loadingLock;
  bool _hasLoggedIn = false;
  bool _isAuthenticated = false;
  double _lastRefetch = -INFINITY, _pause = 0;  // seconds
  int _helpTimerHour = 0;                       // hour in Japan at which the timer was started
};

}  // namespace Halvo
