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

/// Sends commands as frames, "name:arguments", and gives their answers back with the command that asked. What is not
/// answered in time, or before the connection ends, fails. A heartbeat every ten seconds keeps the connection alive and
/// the clock right.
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

  /// Whatever arrives, as the socket does it.
  void Receive(const std::string& text);

 protected:
  /// Numbers the command if it waits for an answer.
  void Register(const CommandRef& command);
  /// Nobody waits for this any more. Null if nobody has.
  CommandRef Take(uint32_t req);
  void Fail(const CommandRef& command, std::string key, bool isTemporary = false);

 private:
  enum class State { Unused, Disconnected, Connected };

  void OpenNext();
  void OnOpen();
  void OnError(const std::string& why, int code);
  void OnClose(int code, const std::string& reason);
  void Lose();
  void LookForSilence();
  void FailSoon(const CommandRef& command, std::string key, bool isTemporary);
  void FailAll();
  void ReceiveAnswer(const Frame& frame, const std::string& text);

  struct Asked {
    CommandRef Command;
    int Looks = 0;                                  // how often somebody has looked whether it is still there
    std::optional<Engine::ShutdownBlocker> Errand;  // it may write something, and the program may be about to end
  };

  ILogger* _log = nullptr;
  State _state = State::Unused;
  std::vector<std::string> _urlList;
  std::string _origin;
  size_t _tryCount = 0;
  uint32_t _idCounter = 1;
  std::map<uint32_t, Asked> _commandMap;
  std::set<uint32_t> _givenUp;  // may be answered yet
  WebSocketClient _socket;
  ScopedSubscription _heartbeatTimer, _silenceTimer;
  bool _isLeaving = false;  // somebody wants the end of the connection
  bool _hasHeard = false;   // anything on this connection
  int _unanswered = 0;      // heartbeats since anything has come
};

}  // namespace Halvo
