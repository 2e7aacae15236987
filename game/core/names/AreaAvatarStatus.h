#pragma once
#include <cstdint>

namespace Halvo {

/// Activity of a player, as shown to other players in the area. The names of the values are sent to the server.
enum class AreaAvatarStatus : int32_t {
  Normal,
  Kick,
  Plant,
  Water,
  AbundanceHarvest,
  Harvest,
  Item,
  Help,
  // With these values the player has another screen open. A balloon over the avatar shows which one.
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
