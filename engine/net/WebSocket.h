#pragma once
// One end of a WebSocket connection, client or server.
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

#include <functional>
#include <memory>
#include <string>

#include "engine/net/TlsStream.h"

namespace Engine {

/// Wraps Beast's sockets, so that they are compiled only once, which takes long. All functions must be called on the
/// same thread. Callbacks must keep the socket alive until they are called.
class WebSocket {
 public:
  using Error = TlsStream::Error;
  using Next = std::function<void(Error)>;
  using Request = boost::beast::http::request<boost::beast::http::string_body>;

  /// Longer messages are cut after `maxSize` bytes.
  WebSocket(boost::asio::ip::tcp::socket socket, boost::asio::ssl::context& tls, size_t maxSize);
  ~WebSocket();
  /// Returns the TLS connection below. Its handshake must have succeeded before Open() or Accept().
  TlsStream& Tls();

  void Open(const std::string& host, const std::string& target, const std::string& origin, Next next);
  void Accept(const Request& request, Next next);

  /// Waits for a whole message, which TakeMessage() then returns. It may be invalid UTF-8.
  void Read(Next next);
  std::string TakeMessage();
  /// `text` must exist until `next` is called.
  void Write(const std::string& text, Next next);

  void Close(Next next);
  /// Returns the code and the reason with which the other side has closed the connection. The code is 0 if it gave
  /// none.
  std::pair<int, std::string> Reason() const;

 private:
  struct Core;
  std::unique_ptr<Core> _core;
};

}  // namespace Engine
