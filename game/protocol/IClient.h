#pragma once
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

using CommandRef = std::shared_ptr<ServerRequestCommand>;

/// The connection to the game server, as the root presenter sees it.
class IClient {
 public:
  virtual ~IClient() = default;

  Event<> OnSocketOpen;
  Event<int, std::string> OnSocketClose;  // code, reason
  Event<CommandRef, std::shared_ptr<IResponse>> OnSocketCallbackMessage;
  Event<std::string, JsonRef> OnSocketPushMessage;  // a name, and what came with it; null if that cannot be read
  Event<VeskClientException> OnSocketError;
  /// The connection is gone, and nobody wanted that. The client looks for the server again by itself; either
  /// OnSocketOpen or OnSocketError follows.
  Event<> OnSocketLost;
  Event<CommandRef> OnAnswerOverdue;  // for seconds nobody has answered this
  Event<> OnAnswerAfterTimeout;  // nobody waited for it any more, so something may have been done that nobody knows of
  Event<CommandRef, VeskClientException> OnReceiveError;  // null if it is about no command

  /// Forgets all commands that wait.
  virtual void Initialize() = 0;
  /// Tries one address after the other.
  virtual void Open(std::vector<std::string> urls, std::string origin) = 0;
  /// The same addresses again.
  virtual void Open() = 0;
  virtual void Close() = 0;
  /// There was a connection, and there is none now.
  virtual bool IsDisconnected() const = 0;
  /// Gives the command's number, or 0 if it waits for no answer or could not be sent. Whatever becomes of it, a command
  /// that waits is heard of again, exactly once and not inside this call: with its answer or with an error.
  virtual uint32_t Send(const CommandRef& command) = 0;

  virtual void SendHeartbeat() = 0;
  virtual void StartHeartbeatTimer() = 0;
  virtual void StopHeartbeatTimer() = 0;
};

}  // namespace Halvo
