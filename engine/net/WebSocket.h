#pragma once
// One end of a WebSocket, client or server.
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

#include <functional>
#include <memory>
#include <string>

#include "engine/net/TlsStream.h"

namespace Engine {

/// Beast's sockets are compiled here once, since that takes long. One thread plays all steps. What waits for a step
/// must keep the socket alive.
class WebSocket {
 public:
  using Error = TlsStream::Error;
  using Next = std::function<void(Error)>;
  using Request = boost::beast::http::request<boost::beast::http::string_body>;

  /// Of a longer message only that many bytes come.
  WebSocket(boost::asio::ip::tcp::socket wire, boost::asio::ssl::context& tls, size_t longest);
  ~WebSocket();
  /// What lies below. Ready for the socket once both ends have shaken hands there.
  TlsStream& Tls();

  void Open(const std::string& host, const std::string& target, const std::string& origin, Next next);
  void Accept(const Request& request, Next next);

  /// Waits for a whole message, which Heard() then gives away. It need not be UTF-8.
  void Read(Next next);
  std::string TakeMessage();
  /// The text must stay until it is written.
  void Write(const std::string& text, Next next);

  void Close(Next next);
  /// What the other side has said at its end: code and reason. Without a word the code is 0.
  std::pair<int, std::string> Reason() const;

 private:
  struct Core;
  std::unique_ptr<Core> _core;
};

}  // namespace Engine
