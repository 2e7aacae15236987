#pragma once
#include "engine/base/Life.h"
#include "game/protocol/commands/Shop.h"

namespace Halvo {

class MainPresenter;
struct UserInformationGetData;

/// Keeps stamina exact to the second, and apart from what the screen shows: what arrives as drops is counted there when
/// it lands. The same holds for the garden's experience and for money.
class StaminaCounter {
 public:
  explicit StaminaCounter(MainPresenter& root) : _root(root) {}

  /// Publishes it with its countdown, which goes on by itself.
  void SetUserStaminaDataAndCheckTimer(std::shared_ptr<StaminaData> stamina);
  /// Asks the server for a point that must have grown, at most every 2.2 seconds.
  void RequestStaminaCheck();
  void UpdateStamina(const DataList<UserStaminaUpdateData>& updates);
  void UpdateLevel(const DataList<UserLevelupData>& levels);
  void OnEndDropItem(const std::vector<std::shared_ptr<DropData>>& drops);

  void OnBuy(std::shared_ptr<ShopItemData> bought);
  /// So many points fly from the player to the counter.
  void RecoveryStaminaWithDrop(int healValue, int waitMs);
  void RequestUserInformationGet();
  /// The game goes to sleep: the device tells when it is full.
  void UpdateStaminaRecoveryNotification();

 private:
  void OnUserInformationGet(const UserInformationGetData& reply);

  MainPresenter& _root;
  Slot _timer, _check;
  std::optional<double> _lastCheck;  // on the real clock
};

}  // namespace Halvo
