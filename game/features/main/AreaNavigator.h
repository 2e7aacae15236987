#pragma once
#include "engine/base/Ownership.h"
#include "game/framework/SceneCalls.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

class MainPresenter;

/// Takes the player from one place to another, and tells all scenes of it that must know.
class AreaNavigator {
 public:
  explicit AreaNavigator(MainPresenter& root) : _root(root) {}

  /// Of a garden by its owner's code, with isLand, or of any other place by its own. Does nothing while the player is
  /// on the way already.
  void RequestAreaEnter(const std::string& code, bool isLand);
  /// After a login: into the player's own garden, or back to its place there if the connection was only lost for a
  /// moment. All open scenes hear "AskAnew" then: what they have asked for may have got lost.
  void EnterAfterLogin(const std::string& code);
  /// The same where the player is, after something has got no answer although the line is there. Several that are lost
  /// together ask once, and a server that stays silent is asked ever more seldom.
  void Refetch();
  /// The place becomes what the server has there.
  void ResumeArea();
  /// Whether the server knows whose connection this is. A new one begins with a login.
  bool IsAuthenticated() const { return _isKnown; }
  void ResetLogin();
  /// Whether the player has come into the game since it began anew, also when the server is away now.
  bool HasLoggedIn() const { return _hasLoggedIn; }
  void RequestFrontSetting(const std::vector<std::string>& keys);
  /// The player begins anew.
  void Reset();

 private:
  std::string Here() const;
  bool IsNowhere() const;
  bool IsFishing() const;
  void EndAbsence(bool isAgain = false);
  void TellToAskAnew();
  void CloseScenesFor(const std::string& code, const std::string& areaCode);
  void OnAreaEnter(const std::shared_ptr<AreaEnterData>& reply);
  void OnAreaEnterError(const VeskClientException& error);
  /// What the player has and may do. What the screen shows goes on from what it has shown.
  void TakeOver(const AreaEnterData& reply);
  void RequestNotificationSetting();

  // ---- how often the player may still help: that begins anew at five in the afternoon
  void StartHelpStaminaTimer();
  void CheckHelpStamina();
  std::shared_ptr<HelpLeftData> HelpLeft() const;

  MainPresenter& _root;
  ScopedSubscription _entering, _helpStaminaTimer, _asking;
  LoadingScreenLock _waiting;  // for the answer. Then the place stands behind the loading screen until it is built
  bool _hasLoggedIn = false;
  bool _isKnown = false;
  double _asked = -INFINITY, _pause = 0;  // seconds
  int _beforeHour = -1;                   // in Japan, when the timer last looked
};

}  // namespace Halvo
