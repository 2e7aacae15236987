#pragma once
#include <map>
#include <set>

#include "engine/async/Lifecycle.h"
#include "engine/net/WebSocketClient.h"
#include "engine/scene/World.h"
#include "game/core/services/Logger.h"
#include "game/protocol/Frame.h"
#include "game/protocol/IClient.h"

namespace Halvo {

/// Sends commands as messages of the form "name:arguments" and matches the answers to them. Commands fail if there is
/// no answer in time or the connection closes. A heartbeat every ten seconds detects a lost connection and updates the
/// server time.
class VeskClient : public Component, public IClient {
 public:
  VeskClient();

  void Initialize() override;
  void Open(std::vector<std::string> urls, std::string origin) override;
  void Open() override;
  void Close() override;
  bool IsDisconnected() const override { return _state == State::Disconnected; }
  uint32_t Send(const CommandRef& command) override;

  void SendHeartbeat() override;
  void StartHeartbeatTimer() override;
  void StopHeartbeatTimer() override { _heartbeatTimer.Cancel(); }

  /// Handles a message as if it came from the socket.
  void Receive(const std::string& text);

 protected:
  /// Assigns a request number if the command waits for an answer.
  void Register(const CommandRef& command);
  /// Removes and returns the command with this number, or null if there is none.
  CommandRef Take(uint32_t req);
  void Fail(const CommandRef& command, std::string key, bool isTemporary = false);

 private:
  enum class State { Unused, Disconnected, Connected };

  void OpenNext();
  void OnOpen();
  void OnError(const std::string& why, int code);
  void OnClose(int code, const std::string& reason);
  void Reconnect();
  void CheckPendingCommands();
  void FailSoon(const CommandRef& command, std::string key, bool isTemporary);
  void FailAll();
  void ReceiveAnswer(const Frame& frame, const std::string& text);

  struct PendingCommand {
    CommandRef Command;
    int Checks = 0;  // number of checks since the command was sent
    // Delays the end of the program, since the command may change something.
    std::optional<Engine::ShutdownBlocker> Blocker;
  };

  ILogger* _log = nullptr;
  State _state = State::Unused;
  std::vector<std::string> _urlList;
  std::string _origin;
  size_t _tryCount = 0;
  uint32_t _idCounter = 1;
  std::map<uint32_t, PendingCommand> _commandMap;
  std::set<uint32_t> _timedOut;  // request numbers of commands that have timed out but may still be answered
  WebSocketClient _socket;
  ScopedSubscription _heartbeatTimer, _checkTimer;
  bool _isLeaving = false;    // the connection is being closed on purpose
  bool _hasReceived = false;  // a message has arrived on this connection
  int _unanswered = 0;        // heartbeats since the last message from the server
};

}  // namespace Halvo
