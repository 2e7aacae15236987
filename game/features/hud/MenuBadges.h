#pragma once
#include <deque>

#include "game/core/services/VeskClock.h"
#include "game/features/hud/HudSubPresenter.h"
#include "game/features/hud/MenuView.h"
#include "game/protocol/commands/Notifications.h"

namespace Halvo {

/// Asks the server what is new, shows it on the menus, and tells what the player has seen.
class MenuBadges final : public HudSubPresenter {
 public:
  Callback<void(std::string text)> SetGemBarNotification;

  void Publish(MethodTable& methods) override;
  void Close();

  /// Each button's badge, while the menu is unfolded.
  void UpdateNotification(bool isShow);
  /// The player goes where the button leads.
  void Clear(MenuItem item);
  /// Somebody has asked, agreed or helped.
  bool HasNewFriends() const { return _notifications && _notifications->Friend; }
  /// Whether a rune has come since this was last asked.
  bool ConsumeNewLune() { return std::exchange(_hasNewLune, false); }

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _mainMenu);
  }

 private:
  /// Several requests in a short time become one.
  class Spacing {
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
  std::shared_ptr<NotificationMenuData> _notifications;  // what the badges on the menu tell
  Spacing _check, _update;
  DataList<BaseItemData> _newItems;                          // that the next check is about
  std::deque<std::shared_ptr<NotificationBadgeData>> _seen;  // and not told yet
  bool _isCheckedNotification = false, _hasFailed = false;
  bool _isCheckedMenuNotification = false, _isCheckedGardenMenuNotification = false;
  bool _hasNewLune = false;
};

}  // namespace Halvo
