#pragma once
#include "engine/base/Time.h"
#include "game/core/records/FieldNames.h"
#include "game/ui/toolkit/YRImage.h"
#include "game/ui/toolkit/YRText.h"

namespace Halvo {

struct MaintenanceUpdateData;

/// Signs at the upper edge that count down: to an announced maintenance, and in the last hour of the game's day to its
/// end at five in the morning, Japan time. One of them is seen, and not over what else is to be read there.
class CountdownHeaders final : public Component {
 public:
  Callback<void()> DayReload;           // the day is over
  Callback<void()> ShowDayReloadAlert;  // a sign has appeared
  Callback<bool()> IsSpaceOccupied;     // something else is to be read there

  void ShowMaintenanceCountDown(std::shared_ptr<MaintenanceUpdateData> data);
  void HideMaintenanceCountDown();
  /// For who logs in or is on the way into a garden now: that one ends with its day.
  void ShowAM5CountDown();
  /// Another time of day.
  void ShowAM5CountDownForDebug(int hour, int minute);
  void HideAM5CountDown();
  /// Whether the garden that was entered last is of a day that is over.
  bool IsDayOver() const;
  bool IsShowingHeaderAlert() const;
  /// Where the signs hang, or would, in pixels of the screen.
  Vec2 DayCountdownCenter() const;
  /// They count on, but can't be seen: no photo has them on it.
  void SetHeaderAlertSeen(bool isSeen);

  void Describe(auto& field) {
    Component::Describe(field);
    FIELDS(field, _maintenanceCountDown, _maintenanceCountdownText, _am5CountDown, _am5CountdownText);
  }

 private:
  void Arrange();
  void UpdateMaintenance();
  void UpdateAM5();
  void UpdateAM5Alert();

  WeakRef<YRImage> _maintenanceCountDown, _am5CountDown;
  WeakRef<YRText> _maintenanceCountdownText, _am5CountdownText;
  ScopedSubscription _maintenanceObserver, _am5Observer;
  DateTime _maintenanceStartTime;
  LocalDateTime _am5StartTime;
  int _dayReloadHour = 5, _dayReloadMinute = 0;
  bool _isMaintenanceNear = false, _isLastHour = false;  // a sign has to tell of it
};

}  // namespace Halvo
