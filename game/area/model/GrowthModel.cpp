#include "game/area/model/GrowthModel.h"

#include "engine/async/Task.h"
#include "game/core/services/VeskClock.h"

namespace Halvo {
namespace {

double Milliseconds(Ticks time) { return std::chrono::duration<double, std::milli>(time).count(); }

}  // namespace

DateTime GrowthTimestamps::GetTimestampForState(GrowthState state) const {
  const int64_t third = (_grow - _start) / 3;
  switch (state) {
    case GrowthState::SproutRiped: return Time::FromMilliseconds(_start + third);
    case GrowthState::MiddleToRiped: return Time::FromMilliseconds(_start + 2 * third);
    case GrowthState::Riped: return Grow();
    case GrowthState::Expired: return Expire();
    default: return DateTime::min();
  }
}

GrowthState GrowthTimestamps::GetGrowthStateFor(DateTime moment) const {
  return *std::ranges::find_if(GrowthStates, [&](GrowthState state) { return GetTimestampForState(state) <= moment; });
}

void GrowthModel::SetTime(GrowthTimestamps time) {
  DisposeGrowthTimers();
  _time = time;
  const DateTime now = VeskClock::UtcNow();
  for (const GrowthState state : GrowthStates) {
    const DateTime moment = time.GetTimestampForState(state);
    if (moment <= now) continue;
    After(
        _timers, Milliseconds(moment - now) / 1000, [this, state] { Become(state); }, Clock::Real);
  }
  Become(time.GetGrowthStateFor(now));
}

void GrowthModel::Become(GrowthState state) {
  _state = state;
  GrowthDisplayLevel.Set(ToDisplayLevel(state));
}

double GrowthModel::SinceLastWater() const { return Milliseconds(VeskClock::UtcNow() - _lastWater); }

double GrowthModel::GetNextWaterableTime() const { return (_time ? _time->GrowingTime() / 3 : 0) - SinceLastWater(); }

bool GrowthModel::IsWaterable() const { return !IsHarvestable() && !IsFullWater() && GetNextWaterableTime() <= 0; }

void GrowthModel::UpdateWaterInfo(int32_t waterLevel, std::optional<int64_t> lastWaterTime, bool notify) {
  _waterLevel = waterLevel;
  if (lastWaterTime) _lastWater = Time::FromMilliseconds(*lastWaterTime);
  if (notify) OnWaterLevelUpdated();
}

bool GrowthModel::IsHelpable(std::string_view userCode) const {
  if (IsFullWater()) return false;
  const int64_t* const helped = _helped.Find(userCode);
  if (!helped) return true;
  // Between midnight and 5:00 this time is still to come. Earlier help doesn't count then.
  const auto newDay = std::chrono::floor<std::chrono::days>(DateTimeUtility::JSTNow()) + std::chrono::hours(5);
  return DateTimeUtility::ToJSTDateTimeFromUTCMillisec(*helped) < newDay;
}

void GrowthModel::UpdateHelp(int32_t waterLevel, OrderedMap<int64_t> helpedList, bool notify) {
  _waterLevel = waterLevel;
  _helped = std::move(helpedList);
  if (notify) OnWaterLevelUpdated();
}

void GrowthModel::UpdateLuck(bool luck, bool notify) {
  _isLuck = luck;
  if (notify) OnLuckUpdated(luck);
}

void GrowthModel::UpdatePrecious(int32_t precious, bool notify) {
  _preciousLevel = precious;
  if (notify) OnPreciousLevelUpdated(precious);
}

int PlantModel::ToDisplayLevel(GrowthState state) const {
  switch (state) {
    case GrowthState::SproutRiped: return 2;
    case GrowthState::MiddleToRiped: return 3;
    case GrowthState::Riped:
    case GrowthState::Expired: return 4;
    default: return 1;
  }
}

}  // namespace Halvo
