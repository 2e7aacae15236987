#pragma once
#include "game/core/records/ResponseData.h"

namespace Halvo {

/// When it was planted, is ripe and withers, and when it last got water.
struct PlantTimeData : Record {
  int64_t Start = 0, Grow = 0, Expire = 0;
  std::optional<int64_t> Water;

  void Describe(auto& field) { FIELDS(field, Start, Grow, Expire, Water); }
};

struct PlantData : ResponseData {
  std::string Code, Name;
  std::shared_ptr<PlantTimeData> Time;
  OrderedMap<int64_t> Help;  // when which player helped
  std::optional<int32_t> Water, Precious;
  std::shared_ptr<Record> Luck;  // there is some if the server sends anything

  void Describe(auto& field) { FIELDS(field, Code, Name, Time, Help, Water, Precious, Luck); }
  bool IsLuck() const { return Luck != nullptr; }
};

}  // namespace Halvo
