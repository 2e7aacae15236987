#pragma once
#include <array>
#include <optional>

#include "engine/base/Time.h"
#include "game/protocol/records/PlantData.h"

namespace Halvo {

enum class GrowthState { Unknown, Sprout, SproutRiped, MiddleToRiped, Riped, Expired };

/// Times of a crop: planted, ripe, withered. The states in between follow from them.
class GrowthTimestamps {
 public:
  /// Times are in milliseconds since 1970.
  GrowthTimestamps(int64_t start, int64_t expire, int64_t grow) : _start(start), _expire(expire), _grow(grow) {}
  explicit GrowthTimestamps(const PlantTimeData& time) : GrowthTimestamps(time.Start, time.Expire, time.Grow) {}

  DateTime Start() const { return Time::FromMilliseconds(_start); }
  DateTime Expire() const { return Time::FromMilliseconds(_expire); }
  DateTime Grow() const { return Time::FromMilliseconds(_grow); }
  /// Time from planting to ripeness in milliseconds.
  double GrowingTime() const { return double(_grow) - double(_start); }

  /// Returns when the crop reaches this state. For Sprout that is DateTime::min().
  DateTime GetTimestampForState(GrowthState state) const;
  /// Returns the state at this time. A withered crop still counts as Riped.
  GrowthState GetGrowthStateFor(DateTime moment) const;

 private:
  int64_t _start, _expire, _grow;
};

/// All states that have a picture of their own, latest first.
inline constexpr std::array GrowthStates{GrowthState::Riped, GrowthState::MiddleToRiped, GrowthState::SproutRiped,
                                         GrowthState::Sprout};

}  // namespace Halvo
