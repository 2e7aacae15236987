#pragma once
// The wire to a game server.
#include <memory>
#include <string>

#include "engine/async/Event.h"

namespace Engine {

/// A WebSocket for text messages over TLS. Its events arrive with the other news of a frame, in the order in which
/// they happened.
///
/// A connection ends once: closed, if somebody wanted that, else failed. It can be dropped at any moment.
class WebSocketClient {
 public:
  WebSocketClient();
  WebSocketClient(const WebSocketClient&) = delete;
  WebSocketClient& operator=(const WebSocketClient&) = delete;
  ~WebSocketClient();

  /// An address like wss://host/path. A connection from before is closed, and nothing is heard of it any more.
  void Connect(const std::string& url, const std::string& origin = {});
  /// In order. What is sent before the connection is open goes out then.
  void Send(std::string text);
  /// Says goodbye after what was sent before; a connection that is not open yet just ends.
  /// Closed follows, with 1006 if the server did not say goodbye too.
  void Close();

  Event<> Opened;
  Event<std::string> Received;  // it need not be UTF-8, and what is longer than 16 MB is cut
  /// Why, and the close code that fits: 1006 for a lost or refused connection, 1015 if TLS failed.
  Event<std::string, int> Failed;
  Event<int, std::string> Closed;  // code, reason

 private:
  struct Ears;
  class Connection;
  std::shared_ptr<Ears> _ears;
  std::shared_ptr<Connection> _connection;
};

}  // namespace Engine
