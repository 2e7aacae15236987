#pragma once
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>

#include <string>

#include "engine/net/WebSocket.h"

namespace Engine {

struct WebSocket::Core {
  Core(boost::asio::ip::tcp::socket wire, boost::asio::ssl::context& tls, size_t most)
      : stream(std::move(wire), tls), longest(most) {}

  boost::beast::websocket::stream<TlsStream, false> stream;
  const size_t longest;
  boost::beast::flat_buffer piece;
  std::string text;
};

}  // namespace Engine
