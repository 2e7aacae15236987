// A file of its own, since it takes as long to compile as the rest of WebSocket.
#include "engine/net/WebSocketCore.h"

namespace Engine {

namespace beast = boost::beast;

void WebSocket::Open(const std::string& host, const std::string& target, const std::string& origin, Next next) {
  Tls().ExpectFrames(true);
  _core->stream.set_option(beast::websocket::stream_base::decorator([origin](beast::websocket::request_type& request) {
    if (!origin.empty()) request.set(beast::http::field::origin, origin);
  }));
  _core->stream.async_handshake(host, target, std::move(next));
}

void WebSocket::Accept(const Request& request, Next next) {
  Tls().ExpectFrames(false);
  _core->stream.async_accept(request, std::move(next));
}

}  // namespace Engine
