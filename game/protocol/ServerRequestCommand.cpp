#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

std::string ServerRequestCommand::Args() {
  JsonWriter writer;
  writer.BeginMap();
  WriteArgs(writer);
  if (Req) {
    writer.Key("_req");
    writer.Integer(int64_t(Req));
  }
  writer.EndMap();
  return writer.Take();
}

void NamedCommand::WriteArgs(JsonWriter& to) {
  for (auto& [key, value] : Given) {
    to.Key(key);
    WriteJson(to, value);
  }
}

}  // namespace Halvo
