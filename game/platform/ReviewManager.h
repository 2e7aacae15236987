#pragma once
#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Asks players to rate the game, at suitable moments and at most three times. The game reports its events by calling
/// the functions.
class ReviewManager final : public QNKit::ComponentSingleton<ReviewManager> {
 public:
  enum class ReviewStatus { INIT, BEFORE, WAITING, STANDBY, SHOWED, SUBMIT, CANCEL };

  void Initialize() {}
  void RestartInitialize() { _isSetup = false; }
  /// `isUse`: whether the server wants players to be asked for a review. On a device without an app store they are
  /// never asked.
  void SetUseReview(bool isUse);
  /// Call with false once events are unlocked for the player, who isn't asked for a review before.
  void SetIsEventLock(bool isLock);
  /// Call when a quest is completed. The player is then asked for a review at home.
  void StandbyReview();
  void ShowReview(float delay);

  void SetReviewConfirm(Callback<void()> show) { _show = std::move(show); }
  /// Returns false if the app store can't be opened.
  bool ConfirmToSubmit();
  void ConfirmToCancel();

 private:
  void CheckLastShowing();
  void Show();

  bool _isUse = false, _isSetup = false;
  ScopedSubscription _timer;
  Callback<void()> _show;
};

}  // namespace Halvo
