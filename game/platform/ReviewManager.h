#pragma once
#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Decides when players are asked to rate the game: at a good moment, and three times at most. Others only tell it what
/// has happened.
class ReviewManager final : public QNKit::ComponentSingleton<ReviewManager> {
 public:
  enum class ReviewStatus { INIT, BEFORE, WAITING, STANDBY, SHOWED, SUBMIT, CANCEL };

  void Initialize() {}
  void RestartInitialize() { _isSetup = false; }
  /// Whether the server wants it at all. Where there is no store, nobody is asked.
  void SetUseReview(bool isUse);
  /// Players who can take part in events know the game.
  void SetIsEventLock(bool isLock);
  /// A quest is done. So the next time at home is a good one.
  void StandbyReview();
  void ShowReview(float delay);

  void SetReviewConfirm(Callback<void()> show) { _show = std::move(show); }
  /// False if the store doesn't open.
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
