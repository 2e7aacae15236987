#pragma once
#include "game/core/records/ResponseData.h"

namespace Sandbox {

using namespace Halvo;

/// How a player stands to others: codes, and since when.
struct Relationships {
  static constexpr std::string_view KIND = "circle";
  using Since = OrderedMap<int64_t>;

  struct Help {
    int32_t Count = 0;
    int64_t Time = 0;  // the last one

    void Describe(auto& field) { FIELDS(field, Count, Time); }
  };
  Since Friends, Favorites, Blocked;
  Since Asked, AskedBy;       // requests that wait for an answer
  OrderedMap<Help> HelpedBy;  // in the player's own garden
  int32_t Points = 0;
  int32_t NewFriends = 0, NewHelp = 0;  // not seen yet

  void Describe(auto& field) {
    FIELDS(field, Friends, Favorites, Blocked, Asked, AskedBy, HelpedBy, Points, NewFriends, NewHelp);
  }
};

}  // namespace Sandbox

COMPILED_JSON(Sandbox::Relationships)
