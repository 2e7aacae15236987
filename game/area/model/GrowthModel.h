#pragma once
#include "engine/async/Event.h"
#include "game/area/model/GrowthTimestamps.h"

namespace Halvo {

/// Model of something that grows by the server's clock and needs water. It uses timers, so it costs nothing per frame.
class GrowthModel {
 public:
  static constexpr int32_t MinPreciousLevel = 0, MaxPreciousLevel = 5;

  std::string Code;
  ObservableValue<int> GrowthDisplayLevel{0};  // picture to show, from 1; 0 until SetTime() is called
  Event<> OnWaterLevelUpdated;
  Event<bool> OnLuckUpdated;
  Event<int32_t> OnPreciousLevelUpdated;

  virtual ~GrowthModel() { _timers.CancelOwned(); }

  /// nullopt until SetTime() is called.
  const std::optional<GrowthTimestamps>& Time() const { return _time; }
  /// Sets the growth state for the current time and starts timers for the following states.
  void SetTime(GrowthTimestamps time);
  void DisposeGrowthTimers() { _timers.CancelOwned(); }
  GrowthState State() const { return _state; }
  bool IsHarvestable() const { return _state == GrowthState::Riped; }

  int32_t WaterLevel() const { return _waterLevel; }
  bool IsFullWater() const { return _waterLevel > 2; }
  /// Returns whether the plant is neither ripe nor full of water, and a third of its growing time has passed since the
  /// last watering.
  bool IsWaterable() const;
  double GetNextWaterableTime() const;  // milliseconds until the plant can be watered; 0 or less: now
  /// Keeps the time of the last watering if `lastWaterTime` is nullopt.
  void UpdateWaterInfo(int32_t waterLevel, std::optional<int64_t> lastWaterTime, bool notify);

  /// Returns whether this user may water the plant as a helper: once a day, which starts at 5:00 in Japan.
  bool IsHelpable(std::string_view userCode) const;
  /// `helpedList`: time of the last help by user code.
  void UpdateHelp(int32_t waterLevel, OrderedMap<int64_t> helpedList, bool notify);

  bool IsLuck() const { return _isLuck; }
  bool IsLuckItemUsable() const { return !_isLuck; }
  void UpdateLuck(bool luck, bool notify);
  /// Hides the luck effect of a crop that is being harvested.
  void ApplyMotionHarvest() { OnLuckUpdated(false); }

  int32_t PreciousLevel() const { return _preciousLevel; }
  bool IsPreciousItemUsable() const { return _preciousLevel > MinPreciousLevel && _preciousLevel < MaxPreciousLevel; }
  void UpdatePrecious(int32_t precious, bool notify);

  virtual int ToDisplayLevel(GrowthState state) const = 0;

 private:
  void Become(GrowthState state);
  double SinceLastWater() const;

  std::optional<GrowthTimestamps> _time;
  GrowthState _state = GrowthState::Sprout;
  int32_t _waterLevel = 0, _preciousLevel = 0;
  DateTime _lastWater{};
  OrderedMap<int64_t> _helped;
  bool _isLuck = false;
  Owner _timers;
};

class PlantModel final : public GrowthModel {
 public:
  const uint64_t Id;
  std::string Name;
  OrderedMap<int64_t> Help;

  explicit PlantModel(uint64_t id) : Id(id) {}
  int ToDisplayLevel(GrowthState state) const override;
};

}  // namespace Halvo
