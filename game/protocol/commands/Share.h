#pragma once
// Command for sharing a picture outside the game.
#include "game/core/records/ResponseData.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

struct ShareGetData : ResponseData {
  std::string Type;
  OrderedMap<std::string> Background;  // background pictures to choose from
  std::string Message;

  void Describe(auto& field) { FIELDS(field, Type, Background, Message); }
};
struct ShareGetCommand : Command<"share.get", ShareGetData> {
  std::optional<std::string> Type;  // "area", "profile", "fishing" or "ranking"

  void Describe(auto& field) { FIELDS(field, Type); }
};

}  // namespace Halvo
