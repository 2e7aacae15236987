#pragma once
// What goes with a picture that the player shows outside the game.
#include "game/core/records/ResponseData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct ShareGetData : ResponseData {
  std::string Type;
  OrderedMap<std::string> Background;  // pictures to choose from
  std::string Message;

  void Describe(auto& field) { FIELDS(field, Type, Background, Message); }
};
struct ShareGetCommand : Command<"share.get", ShareGetData> {
  std::optional<std::string> Type;  // "area", "profile", "fishing" or "ranking"

  void Describe(auto& field) { FIELDS(field, Type); }
};

}  // namespace Halvo
