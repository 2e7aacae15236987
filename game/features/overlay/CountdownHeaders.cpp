#include "game/features/overlay/CountdownHeaders.h"

#include "engine/scene/ComponentRegistry.h"
#include "engine/ui/Ui.h"
#include "game/core/services/VeskClock.h"
#include "game/protocol/commands/Login.h"

namespace Halvo {

using namespace std::chrono;

/// Returns whole seconds, from 0 to INT32_MAX.
static int SecondsOf(Ticks left) {
  return int(std::clamp<int64_t>(duration_cast<seconds>(left).count(), 0, INT32_MAX));
}

static std::string Write(int left) { return left < 1 ? "" : DateUtility::formatDisitColon(left); }

/// Shows the countdown that ends first. It hides where a page has its title, except in its last minute.
void CountdownHeaders::UpdateVisibility() {
  const Ticks day = _am5StartTime - DateTimeUtility::JSTNow(),
              maintenance = _maintenanceStartTime - VeskClock::UtcNow();
  const bool isDayFirst = _isLastHour && (!_isMaintenanceNear || day < maintenance);
  const bool isUrgent = (isDayFirst ? day : maintenance) < minutes(1);
  const bool isSeen = (_isLastHour || _isMaintenanceNear) && (isUrgent || !IsSpaceOccupied || !IsSpaceOccupied());
  const bool wasSeen = IsShowingHeaderAlert();
  const auto show = [](YRImage& header, bool isShown) { isShown ? header.Show() : header.Hide(); };
  show(*_am5CountDown, isSeen && isDayFirst);
  show(*_maintenanceCountDown, isSeen && !isDayFirst);
  if (isSeen && !wasSeen) ShowDayReloadAlert();
}

// ---- Maintenance

void CountdownHeaders::ShowMaintenanceCountDown(std::shared_ptr<MaintenanceUpdateData> data) {
  if (!data || !data->Term) return;
  _maintenanceStartTime = VeskClock::At(data->Term->Start);
  _isMaintenanceNear = true;
  UpdateMaintenance();
}

/// Updates the countdown every second. At its end it stays until the server's state is known.
void CountdownHeaders::UpdateMaintenance() {
  _maintenanceObserver.Cancel();
  const int left = SecondsOf(_maintenanceStartTime - VeskClock::UtcNow());
  _maintenanceCountdownText->SetText(Write(left));
  UpdateVisibility();
  if (left >= 2)
    _maintenanceObserver = After(
        *this, 1, [this] { UpdateMaintenance(); }, Clock::Real);
}

void CountdownHeaders::HideMaintenanceCountDown() {
  _maintenanceObserver.Cancel();
  _isMaintenanceNear = false;
  UpdateVisibility();
}

// ---- End of the day

void CountdownHeaders::ShowAM5CountDown() {
  const LocalDateTime now = DateTimeUtility::JSTNow();
  if (_am5Observer.Active() && now >= _am5StartTime)
    return UpdateAM5Alert();  // the day has ended while the player was changing areas
  _am5StartTime = floor<days>(now) + hours(_dayReloadHour) + minutes(_dayReloadMinute);
  if (now >= _am5StartTime) _am5StartTime += days(1);
  UpdateAM5();
}

void CountdownHeaders::ShowAM5CountDownForDebug(int hour, int minute) {
  _dayReloadHour = hour;
  _dayReloadMinute = minute;
  ShowAM5CountDown();
}

/// Checks the time at least once a minute, because the server may correct the clock.
void CountdownHeaders::UpdateAM5() {
  constexpr int HOUR = 3600, MINUTE = 60;
  const int left = SecondsOf(_am5StartTime - DateTimeUtility::JSTNow());
  if (left < HOUR) {
    UpdateAM5Alert();
  } else {
    HideAM5CountDown();
    _am5Observer = After(
        *this, std::clamp(left - HOUR, 1, MINUTE), [this] { UpdateAM5(); }, Clock::Real);
  }
}

void CountdownHeaders::UpdateAM5Alert() {
  _am5Observer.Cancel();
  const Ticks left = _am5StartTime - DateTimeUtility::JSTNow();
  _am5CountdownText->SetText(Write(SecondsOf(left)));
  if (left <= Ticks(0)) {
    HideAM5CountDown();
    DayReload();
  } else {
    _isLastHour = true;
    UpdateVisibility();
    _am5Observer = After(
        *this, 1, [this] { UpdateAM5Alert(); }, Clock::Real);
  }
}

void CountdownHeaders::HideAM5CountDown() {
  _am5Observer.Cancel();
  _isLastHour = false;
  UpdateVisibility();
}

bool CountdownHeaders::IsDayOver() const { return DateTimeUtility::JSTNow() >= _am5StartTime; }

bool CountdownHeaders::IsShowingHeaderAlert() const {
  return _am5CountDown->IsActive() || _maintenanceCountDown->IsActive();
}

Vec2 CountdownHeaders::DayCountdownCenter() const {
  Node& sign = _am5CountDown->Host();
  const Box box = sign.Rectangle().Area();
  return Ui::ToScreen(sign, {box.Centre().x, box.y + box.h / 4});  // the upper half of its picture is above the screen
}

void CountdownHeaders::SetHeaderAlertSeen(bool isSeen) { _am5CountDown->Host().Parent()->SetActive(isSeen); }

REGISTER_COMPONENT(CountdownHeaders);

}  // namespace Halvo
