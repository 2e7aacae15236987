#pragma once
#include <array>
#include <optional>

#include "engine/base/Time.h"
#include "game/protocol/records/PlantData.h"

namespace Halvo {

enum class GrowthState { Unknown, Sprout, SproutRiped, MiddleToRiped, Riped, Expired };

/// When a crop was planted, is ripe and withers, and so when it looks how.
class GrowthTimestamps {
 public:
  /// Milliseconds since 1970.
  GrowthTimestamps(int64_t start, int64_t expire, int64_t grow) : _start(start), _expire(expire), _grow(grow) {}
  explicit GrowthTimestamps(const PlantTimeData& time) : GrowthTimestamps(time.Start, time.Expire, time.Grow) {}

  DateTime Start() const { return Time::FromMilliseconds(_start); }
  DateTime Expire() const { return Time::FromMilliseconds(_expire); }
  DateTime Grow() const { return Time::FromMilliseconds(_grow); }
  /// From planting until it is ripe, in milliseconds.
  double GrowingTime() const { return double(_grow) - double(_start); }

  /// Sprouts have always been there.
  DateTime GetTimestampForState(GrowthState state) const;
  /// A withered crop still reads as ripe.
  GrowthState GetGrowthStateFor(DateTime moment) const;

 private:
  int64_t _start, _expire, _grow;
};

/// What players see of a crop, the latest first.
inline constexpr std::array GrowthStates{GrowthState::Riped, GrowthState::MiddleToRiped, GrowthState::SproutRiped,
                                         GrowthState::Sprout};

}  // namespace Halvo
