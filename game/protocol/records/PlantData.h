#pragma once
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// Times when the plant was planted, will be ripe and will wither, and when it was last watered.
struct PlantTimeData : Record {
  int64_t Start = 0, Grow = 0, Expire = 0;
  std::optional<int64_t> Water;

  void Describe(auto& field) { FIELDS(field, Start, Grow, Expire, Water); }
};

struct PlantData : ResponseData {
  std::string Code, Name;
  std::shared_ptr<PlantTimeData> Time;
  OrderedMap<int64_t> Help;  // when each player last helped, by player code
  std::optional<int32_t> Water, Precious;
  std::shared_ptr<Record> Luck;  // set for lucky plants; its content doesn't matter

  void Describe(auto& field) { FIELDS(field, Code, Name, Time, Help, Water, Precious, Luck); }
  bool IsLuck() const { return Luck != nullptr; }
};

}  // namespace Halvo
