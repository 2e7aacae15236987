#include "engine/net/WebSocketCore.h"

namespace Engine {

namespace websocket = boost::beast::websocket;

WebSocket::WebSocket(boost::asio::ip::tcp::socket socket, boost::asio::ssl::context& tls, size_t maxSize)
    : _core(std::make_unique<Core>(std::move(socket), tls, maxSize)) {
  _core->stream.read_message_max(0);
  _core->stream.write_buffer_bytes(64 << 10);
  _core->stream.auto_fragment(false);
}
WebSocket::~WebSocket() = default;

TlsStream& WebSocket::Tls() { return _core->stream.next_layer(); }

void WebSocket::Read(Next next) {
  constexpr size_t MAX_PIECE_SIZE = 64 << 10;
  auto add = [this, next = std::move(next)](Error error, size_t) mutable {
    auto& [stream, maxSize, piece, text] = *_core;
    text.append(static_cast<const char*>(piece.cdata().data()), std::min(piece.size(), maxSize - text.size()));
    piece.clear();
    error || stream.is_message_done() ? next(error) : Read(std::move(next));
  };
  _core->stream.async_read_some(_core->piece, MAX_PIECE_SIZE, std::move(add));
}
std::string WebSocket::TakeMessage() { return std::exchange(_core->text, {}); }

void WebSocket::Write(const std::string& text, Next next) {
  auto done = [next = std::move(next)](Error error, size_t) { next(error); };
  _core->stream.async_write(boost::asio::buffer(text), std::move(done));
}

void WebSocket::Close(Next next) { _core->stream.async_close(websocket::close_code::normal, std::move(next)); }
std::pair<int, std::string> WebSocket::Reason() const {
  const auto& reason = _core->stream.reason();
  return {reason.code, reason.reason.c_str()};
}

}  // namespace Engine
