#pragma once
#include <cstdint>

namespace Halvo {

/// What a player is busy with, as the others in the area see it. The names go over the wire.
enum class AreaAvatarStatus : int32_t {
  Normal,
  Kick,
  Plant,
  Water,
  AbundanceHarvest,
  Harvest,
  Item,
  Help,
  // From here on it is away from the garden, and a balloon says where.
  EditArea,
  Dressup,
  Map,
  Loading,
  Shop,
  Gacha,
  OtherUI,
  Quiet,
};

}  // namespace Halvo
