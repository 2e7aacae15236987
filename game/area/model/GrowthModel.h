#pragma once
#include "engine/async/Event.h"
#include "game/area/model/GrowthTimestamps.h"

namespace Halvo {

/// Something that grows by the server's clock and needs care. It costs nothing between two steps of its growth.
class GrowthModel {
 public:
  static constexpr int32_t MinPreciousLevel = 0, MaxPreciousLevel = 5;

  std::string Code;
  ObservableValue<int> GrowthDisplayLevel{0};  // which of its pictures is right; 0 until it has its times
  Event<> OnWaterLevelUpdated;
  Event<bool> OnLuckUpdated;
  Event<int32_t> OnPreciousLevelUpdated;

  virtual ~GrowthModel() { _timers.CancelOwned(); }

  /// None until it is set.
  const std::optional<GrowthTimestamps>& Time() const { return _time; }
  /// Takes the state of this moment and waits for those to come.
  void SetTime(GrowthTimestamps time);
  void DisposeGrowthTimers() { _timers.CancelOwned(); }
  GrowthState State() const { return _state; }
  bool IsHarvestable() const { return _state == GrowthState::Riped; }

  int32_t WaterLevel() const { return _waterLevel; }
  bool IsFullWater() const { return _waterLevel > 2; }
  /// Again a third of its growing time after the last water.
  bool IsWaterable() const;
  double GetNextWaterableTime() const;  // in milliseconds from now; 0 or less once it may be
  /// Without a time the last one stays.
  void UpdateWaterInfo(int32_t waterLevel, std::optional<int64_t> lastWaterTime, bool notify);

  /// Once a day, which begins at 5 o'clock in Japan.
  bool IsHelpable(std::string_view userCode) const;
  /// Who has helped, and when.
  void UpdateHelp(int32_t waterLevel, OrderedMap<int64_t> helpedList, bool notify);

  bool IsLuck() const { return _isLuck; }
  bool IsLuckItemUsable() const { return !_isLuck; }
  void UpdateLuck(bool luck, bool notify);
  /// Takes the mark of luck from a crop that is being harvested.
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
