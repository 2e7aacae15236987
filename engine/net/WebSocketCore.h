#pragma once
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>

#include <string>

#include "engine/net/WebSocket.h"

namespace Engine {

struct WebSocket::Core {
  Core(boost::asio::ip::tcp::socket socket, boost::asio::ssl::context& tls, size_t maximum)
      : stream(std::move(socket), tls), maxSize(maximum) {}

  boost::beast::websocket::stream<TlsStream, false> stream;
  const size_t maxSize;
  boost::beast::flat_buffer piece;
  std::string text;
};

}  // namespace Engine
