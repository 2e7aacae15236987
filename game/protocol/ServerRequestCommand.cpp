#include "game/protocol/ServerRequestCommand.h"

#include "engine/async/Loop.h"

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

void ServerRequestCommand::Fail(const VeskClientException& why) { std::exchange(OnErrorCallback, {})(why); }

/// Calls back later, since the caller is in the middle of destroying the command.
void ServerRequestCommand::FailAsLost() {
  if (OnErrorCallback) Loop::Post([tell = std::move(OnErrorCallback)] { tell({.Key = "lost", .IsTemporary = true}); });
}

}  // namespace Halvo
