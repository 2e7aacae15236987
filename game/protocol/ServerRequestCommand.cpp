#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

std::string ServerRequestCommand::Args() {
  if (_args) {
    if (Req) (*_args)["_req"] = Req;
    return ToJson(*_args);
  }
  JsonWriter writer;
  writer.BeginMap();
  WriteArgs(writer);
  if (Req || IsAlwaysNumbered()) {
    writer.Key("_req");
    writer.Integer(int64_t(Req));
  }
  writer.EndMap();
  return writer.Take();
}

}  // namespace Halvo
