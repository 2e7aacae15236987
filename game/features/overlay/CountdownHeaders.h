#pragma once
#include "engine/base/Time.h"
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

struct MaintenanceUpdateData;

/// Countdowns at the upper edge of the screen: to an announced maintenance, and in the last hour of the game's day to
/// its end at 5:00 Japan time. At most one is shown.
class CountdownHeaders final : public Component {
 public:
  Callback<void()> DayReload;  // called when the day has ended
  Callback<void()>
      ShowDayReloadAlert;  // called when the day's countdown appears, which announces that a new day is about to load
  Callback<bool()> IsSpaceOccupied;  // returns whether something else is shown at the countdowns' position

  void ShowMaintenanceCountDown(std::shared_ptr<MaintenanceUpdateData> data);
  void HideMaintenanceCountDown();
  /// Starts the countdown of the current day. Called at login and when the player enters an area.
  void ShowAM5CountDown();
  /// Ends the day at another time.
  void ShowAM5CountDownForDebug(int hour, int minute);
  void HideAM5CountDown();
  /// Returns whether the day has ended since the last area was entered.
  bool IsDayOver() const;
  bool IsShowingHeaderAlert() const;
  /// Returns the countdowns' position in screen pixels, even while they are hidden.
  Vec2 DayCountdownCenter() const;
  /// Hides the countdowns without stopping them, so that photos don't show them.
  void SetHeaderAlertSeen(bool isSeen);

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _maintenanceCountDown, _maintenanceCountdownText, _am5CountDown, _am5CountdownText);
  }

 private:
  void UpdateVisibility();
  void UpdateMaintenance();
  void UpdateAM5();
  void UpdateAM5Alert();

  WeakRef<YRImage> _maintenanceCountDown, _am5CountDown;
  WeakRef<YRText> _maintenanceCountdownText, _am5CountdownText;
  ScopedSubscription _maintenanceObserver, _am5Observer;
  DateTime _maintenanceStartTime;
  LocalDateTime _am5StartTime;
  int _dayReloadHour = 5, _dayReloadMinute = 0;
  bool _isMaintenanceNear = false, _isLastHour = false;  // whether each countdown is due
};

}  // namespace Halvo
