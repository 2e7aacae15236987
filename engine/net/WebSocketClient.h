#pragma once
// The connection to a game server.
#include <memory>
#include <string>

#include "engine/async/Event.h"

namespace Engine {

/// WebSocket client for text messages over TLS. Its events are raised on the main thread, in the order in which they
/// happened.
///
/// Each connection ends with one event: `Closed` if Close() was called or the server closed it, otherwise `Failed`. The
/// client may be destroyed at any time.
class WebSocketClient {
 public:
  WebSocketClient();
  WebSocketClient(const WebSocketClient&) = delete;
  WebSocketClient& operator=(const WebSocketClient&) = delete;
  ~WebSocketClient();

  /// Connects to an address such as wss://host/path. Closes the previous connection, which raises no more events.
  void Connect(const std::string& url, const std::string& origin = {});
  /// Sends messages in order. Until the connection is open, they are kept.
  void Send(std::string text);
  /// Closes the connection after all messages were sent. `Closed` follows, with the code 1006 if the server doesn't
  /// reply to that, or if the connection wasn't open yet.
  void Close();

  Event<> Opened;
  Event<std::string> Received;  // may be invalid UTF-8; cut after 16 MB
  /// Reason and close code: 1006 if the connection was lost or refused, 1015 if TLS failed.
  Event<std::string, int> Failed;
  Event<int, std::string> Closed;  // close code, reason

 private:
  struct Receiver;
  class Connection;
  std::shared_ptr<Receiver> _receiver;
  std::shared_ptr<Connection> _connection;
};

}  // namespace Engine
