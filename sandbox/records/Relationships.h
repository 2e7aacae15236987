#pragma once
#include "game/core/records/ResponseData.h"

namespace Sandbox {

using namespace Halvo;

/// A player's relations to others: their codes, with the time since when.
struct Relationships {
  static constexpr std::string_view KIND = "circle";
  using Since = OrderedMap<int64_t>;

  struct Help {
    int32_t Count = 0;
    int64_t Time = 0;  // time of the latest help

    void Describe(auto& field) { FIELDS(field, Count, Time); }
  };
  Since Friends, Favorites, Blocked;
  Since Asked, AskedBy;       // open friend requests: sent and received
  OrderedMap<Help> HelpedBy;  // help in this player's garden, by helper
  int32_t Points = 0;
  int32_t NewFriends = 0, NewHelp = 0;  // numbers of friends and of help that the player hasn't seen yet

  void Describe(auto& field) {
    FIELDS(field, Friends, Favorites, Blocked, Asked, AskedBy, HelpedBy, Points, NewFriends, NewHelp);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Relationships)
