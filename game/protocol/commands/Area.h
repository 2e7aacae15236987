#pragma once
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AreaData.h"

namespace Halvo {

struct AreaEnterCommand : Command<"area.enter", AreaEnterData> {
  std::optional<std::string> Code;  // "land-" and the owner's code for a player's garden

  void Describe(auto& field) { FIELDS(field, Code); }
};

}  // namespace Halvo
