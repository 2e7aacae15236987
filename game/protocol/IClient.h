#pragma once
#include "game/protocol/ServerRequestCommand.h"

namespace Halvo {

using CommandRef = std::shared_ptr<ServerRequestCommand>;

/// Connection to the game server, as the root presenter uses it.
class IClient {
 public:
  virtual ~IClient() = default;

  Event<> OnSocketOpen;
  Event<int, std::string> OnSocketClose;  // status code and reason
  Event<CommandRef, std::shared_ptr<IResponse>> OnSocketCallbackMessage;
  // Name and content of a push; the content is null if it isn't valid JSON.
  Event<std::string, JsonRef> OnSocketPushMessage;
  Event<VeskClientException> OnSocketError;
  /// The connection was lost unexpectedly. The client reconnects by itself; either OnSocketOpen or OnSocketError
  /// follows.
  Event<> OnSocketLost;
  Event<CommandRef> OnAnswerOverdue;  // a command has had no answer for two seconds
  // The command had timed out before, so the server may have changed data that the client doesn't know of.
  Event<> OnAnswerAfterTimeout;
  Event<CommandRef, VeskClientException> OnReceiveError;  // the command is null if the error doesn't concern any

  /// Discards all commands that wait for an answer.
  virtual void Initialize() = 0;
  /// Tries the addresses one after the other until one connects.
  virtual void Open(std::vector<std::string> urls, std::string origin) = 0;
  /// Reconnects to the same addresses.
  virtual void Open() = 0;
  virtual void Close() = 0;
  /// Returns whether there is no connection although Open() has been called.
  virtual bool IsDisconnected() const = 0;
  /// Returns the command's request number, or 0 if it waits for no answer or can't be sent. Every command that waits
  /// for an answer is reported exactly once, after this call has returned: with the answer or with an error.
  virtual uint32_t Send(const CommandRef& command) = 0;

  virtual void SendHeartbeat() = 0;
  virtual void StartHeartbeatTimer() = 0;
  virtual void StopHeartbeatTimer() = 0;
};

}  // namespace Halvo
