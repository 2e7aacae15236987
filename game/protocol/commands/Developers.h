#pragma once
// Commands for developers. No screen sends them.
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AreaData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct GodBullData : SuccessData {};
struct GodBullCommand : Command<"god.bull", GodBullData> {};

struct GodDrainCommand : Command<"god.drain"> {
  int32_t Quantity = 1;

  void Describe(auto& field) { FIELDS(field, Quantity); }
};

struct GodTotoroData : ResponseData {
  OrderedMap<std::shared_ptr<AreaEnterSoilData>> Soils;

  void Describe(auto& field) { FIELDS(field, Soils); }
};
struct GodTotoroCommand : Command<"god.totoro", GodTotoroData> {};

}  // namespace Halvo
