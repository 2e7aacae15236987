#include "game/platform/ReviewManager.h"

#include <cstdio>

#include "engine/device/Device.h"
#include "game/core/services/LocalPreferences.h"
#include "game/core/services/Settings.h"
#include "game/core/services/UserSettings.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {
namespace {

using Status = ReviewManager::ReviewStatus;
using namespace std::chrono;

// Answers from before this date are discarded.
constexpr LocalDateTime FIRST_VERSION{local_days(February / 26 / 2021)};

Status GetStatus() { return Status(LocalPreferences::ReviewStatus.Get()); }
void SetStatus(Status status) { LocalPreferences::ReviewStatus.Set(int32_t(status)); }
int GetCount() { return LocalPreferences::ReviewActionCount.Get(); }

std::string FormatTime(LocalDateTime time) {
  const Time::Parts parts = Time::Split(time);
  char text[32];
  std::snprintf(text, sizeof text, "%04d/%02d/%02d %02d:%02d", parts.Year, parts.Month, parts.Day, parts.Hour,
                parts.Minute);
  return text;
}

std::optional<LocalDateTime> ParseTime(const std::string& text) {
  int y = 0, m = 0, d = 0, hour = 0, minute = 0;
  if (std::sscanf(text.c_str(), "%4d/%2d/%2d %2d:%2d", &y, &m, &d, &hour, &minute) != 5) return {};
  const year_month_day day{year(y), month(unsigned(m)), std::chrono::day(unsigned(d))};
  if (!day.ok()) return {};
  const LocalDateTime time{local_days(day) + hours(hour) + minutes(minute)};
  if (FormatTime(time) != text) return {};
  return time;
}

}  // namespace

void ReviewManager::SetUseReview(bool isUse) {
  _isUse = isUse && Device::Current().CanOpenUrl(Settings::Text("storeUrl"));
  if (!_isUse || std::exchange(_isSetup, true) || !UserSettings::IsReviewTarget()) return;
  if (GetStatus() == Status::INIT) SetStatus(Status::BEFORE);
  CheckLastShowing();
}

void ReviewManager::CheckLastShowing() {
  const std::string date = LocalPreferences::ReviewDate.Get();
  if (date.empty()) return;
  const auto last = ParseTime(date);
  if (!last || *last < FIRST_VERSION) LocalPreferences::ReviewDate.Set("");
  if (!last) return;
  if (*last < FIRST_VERSION) {
    SetStatus(Status::BEFORE);
    LocalPreferences::ReviewActionCount.Set(0);
    return;
  }
  const bool isAnswered = GetStatus() == Status::SHOWED || GetStatus() == Status::CANCEL;
  if (isAnswered && GetCount() <= 1 && DateTimeUtility::JSTNow() - *last > days(1)) SetStatus(Status::STANDBY);
}

void ReviewManager::SetIsEventLock(bool isLock) {
  if (_isUse && !isLock && GetStatus() == Status::BEFORE) SetStatus(Status::WAITING);
}

void ReviewManager::StandbyReview() {
  const bool isAgain = GetStatus() == Status::CANCEL && GetCount() == 2;
  if (_isUse && (GetStatus() == Status::WAITING || isAgain)) SetStatus(Status::STANDBY);
}

void ReviewManager::ShowReview(float delay) {
  if (!_isUse || GetStatus() != Status::STANDBY) return;
  _timer.Cancel();
  if (delay > 0) _timer = After(*this, delay, [this] { Show(); });
  else Show();
}

void ReviewManager::Show() {
  if (!_isUse || !UserSettings::IsReviewTarget() || !_show) return;
  LocalPreferences::ReviewActionCount.Set(std::min(GetCount() + 1, 3));
  SetStatus(Status::SHOWED);
  LocalPreferences::ReviewDate.Set(FormatTime(DateTimeUtility::JSTNow()));
  _show();
}

bool ReviewManager::ConfirmToSubmit() {
  SetStatus(Status::SUBMIT);
  return Device::Current().OpenUrl(Settings::Text("storeUrl"));
}

void ReviewManager::ConfirmToCancel() {
  if (GetStatus() == Status::SHOWED) SetStatus(Status::CANCEL);
}

}  // namespace Halvo
