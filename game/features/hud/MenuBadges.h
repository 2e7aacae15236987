#pragma once
#include <deque>

#include "game/core/services/VeskClock.h"
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/MenuView.h"
#include "game/protocol/commands/Notifications.h"

namespace Halvo {

/// Requests from the server what is new, shows it as badges on the menus, and reports what the player has seen.
class MenuBadges final : public HudSubPresenter {
 public:
  Callback<void(std::string text)> SetGemBarNotification;

  void Publish(MethodTable& methods) override;
  void Close();

  /// Shows or hides the badges of the single menu buttons.
  void UpdateNotification(bool isShow);
  /// Removes a button's badge when the player opens its screen.
  void Clear(MenuItem item);
  /// Returns whether there are new friends, friend requests or helpers.
  bool HasNewFriends() const { return _notifications && _notifications->Friend; }
  /// Returns whether a rune was received since the last call.
  bool ConsumeNewLune() { return std::exchange(_hasNewLune, false); }

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _mainMenu);
  }

 private:
  /// Combines requests that follow each other within 0.3 seconds.
  class RequestSpacer {
   public:
    void Send(Owner& owner, Callback<void()> send);
    void End() { _deferred.Cancel(); }

   private:
    std::optional<DateTime> _last;
    ScopedSubscription _deferred;
  };

  void RequestNotificationCheck(bool forced, const DataList<BaseItemData>& items);
  void ReceiveNotificationCheck(const std::shared_ptr<NotificationCheckData>& reply);
  void RequestNotificationUpdate(std::shared_ptr<NotificationBadgeData> data);
  void SendNotificationUpdate();

  WeakRef<MenuView> _mainMenu;
  std::shared_ptr<NotificationMenuData> _notifications;  // what the menu's badges show
  RequestSpacer _check, _update;
  DataList<BaseItemData> _newItems;                          // received items for the next check
  std::deque<std::shared_ptr<NotificationBadgeData>> _seen;  // seen badges that weren't reported yet
  bool _isCheckedNotification = false, _hasFailed = false;
  bool _isCheckedMenuNotification = false, _isCheckedGardenMenuNotification = false;
  bool _hasNewLune = false;
};

}  // namespace Halvo
