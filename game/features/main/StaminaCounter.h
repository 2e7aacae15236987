#pragma once
#include "engine/base/Ownership.h"
#include "game/protocol/commands/Shop.h"

namespace Halvo {

class MainPresenter;
struct UserInformationGetData;

/// Keeps the player's stamina, money and level up to date. Gains from answers count at once; the display follows when
/// the drops have flown to their counters.
class StaminaCounter {
 public:
  explicit StaminaCounter(MainPresenter& root) : _root(root) {}

  /// Publishes the stamina with its remaining recovery times and updates these every second.
  void SetUserStaminaDataAndCheckTimer(std::shared_ptr<StaminaData> stamina);
  /// Asks the server about recovered points, at most every 2.2 seconds.
  void RequestStaminaCheck();
  void UpdateStamina(const DataList<UserStaminaUpdateData>& updates);
  void UpdateLevel(const DataList<UserLevelupData>& levels);
  /// Prevents the level-up window from opening over the title.
  void CancelLevelUp() { _levelUp.Cancel(); }
  /// Adds the gains of an answer. Call this before handling the rest of the answer, whose totals include them already.
  void AddEarnings(const ResponseData& reply);
  void OnEndDropItem(const DataList<DropData>& drops);

  void OnBuy(std::shared_ptr<ShopItemData> bought);
  /// Lets `healValue` points fly from the player to the gauge after `waitMs`.
  void RecoveryStaminaWithDrop(int healValue, int waitMs);
  void RequestUserInformationGet();
  void OnUserInformationGet(const UserInformationGetData& reply);
  /// Schedules the device's notification for full stamina. Call this when the game is paused.
  void UpdateStaminaRecoveryNotification();

 private:
  void AddToStatus(const DataList<DropData>& drops);
  void DelayDisplay(int32_t points);
  Task<> ShowLevelUp(std::shared_ptr<UserLevelupData> level);

  MainPresenter& _root;
  ScopedSubscription _timer, _check, _publishing, _levelUp;
  std::shared_ptr<DropData> _refill;  // points from the server that haven't flown to the gauge yet
  ScopedSubscription _refillEnds;
  std::optional<double> _lastCheck;  // time of the last check in seconds of Clock::Real
};

}  // namespace Halvo
