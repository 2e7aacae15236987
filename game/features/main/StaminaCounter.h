#pragma once
#include "engine/base/Ownership.h"
#include "game/protocol/commands/Shop.h"

namespace Halvo {

class MainPresenter;
struct UserInformationGetData;

/// Keeps stamina exact to the second, and counts what the player earns and pays. What an answer brings is the player's
/// at once; the screen counts it when it has landed.
class StaminaCounter {
 public:
  explicit StaminaCounter(MainPresenter& root) : _root(root) {}

  /// Publishes it with its countdown, which goes on by itself.
  void SetUserStaminaDataAndCheckTimer(std::shared_ptr<StaminaData> stamina);
  /// Asks the server for a point that must have grown, at most every 2.2 seconds.
  void RequestStaminaCheck();
  void UpdateStamina(const DataList<UserStaminaUpdateData>& updates);
  void UpdateLevel(const DataList<UserLevelupData>& levels);
  /// The player begins anew: the window of a new level would lie over the title.
  void CancelLevelUp() { _levelUp.Cancel(); }
  /// What an answer has brought. It comes before totals in the same answer, which hold it already.
  void AddEarnings(const ResponseData& reply);
  void OnEndDropItem(const DataList<DropData>& drops);

  void OnBuy(std::shared_ptr<ShopItemData> bought);
  /// So many points fly from the player to the counter.
  void RecoveryStaminaWithDrop(int healValue, int waitMs);
  void RequestUserInformationGet();
  void OnUserInformationGet(const UserInformationGetData& reply);
  /// The game goes to sleep: the device tells when it is full.
  void UpdateStaminaRecoveryNotification();

 private:
  void Count(const DataList<DropData>& drops);
  void HoldBack(int32_t points);
  Task<> Celebrate(std::shared_ptr<UserLevelupData> level);

  MainPresenter& _root;
  ScopedSubscription _timer, _check, _told, _levelUp;
  std::shared_ptr<DropData> _refill;  // stamina that the server has given, and that will fly to its counter
  ScopedSubscription _refillEnds;
  std::optional<double> _lastCheck;  // on the real clock
};

}  // namespace Halvo
