#pragma once
// What lies under a WebSocket, at both of its ends.
#include <boost/asio/buffers_iterator.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/bind_handler.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/role.hpp>
#include <optional>

namespace Engine {

/// Makes texts plain bytes in the heads of the frames that come in. Beast would look into texts and end the connection
/// over one that is not UTF-8; so only that message is lost.
class TextsAsBytes {
 public:
  /// The first frame may follow the end of an HTTP head.
  explicit TextsAsBytes(bool isBehindHttp) : _httpEnd(isBehindHttp ? 0 : HTTP_END.size()) {}

  template <class Buffers> void Pass(const Buffers& buffers, size_t size) {
    for (auto at = boost::asio::buffers_begin(buffers); size > 0;) {
      const size_t skipped = std::min<uint64_t>(_payload, size);
      _payload -= skipped;
      size -= skipped;
      at += ptrdiff_t(skipped);
      for (; size > 0 && _payload == 0; --size) PassHead(*at++);
    }
  }

 private:
  static constexpr std::string_view HTTP_END = "\r\n\r\n";

  void PassHead(char& byte) {
    if (_httpEnd < HTTP_END.size()) {
      _httpEnd = byte == HTTP_END[_httpEnd] ? _httpEnd + 1 : byte == HTTP_END[0];
      return;
    }
    if (_place == 0 && (byte & 15) == 1) ++byte;  // text has the number before that of bytes
    if (_place == 1) {
      const int size = byte & 127;
      _sizeEnd = size == 127 ? 10 : size == 126 ? 4 : 2;
      _size = size < 126 ? size : 0;
      _end = _sizeEnd + (byte & 128 ? 4 : 0);  // a mask may follow
    } else if (_place > 1 && _place < _sizeEnd) {
      _size = _size << 8 | uint8_t(byte);
    }
    if (++_place < _end) return;
    _payload = _size;
    _place = 0;
    _end = 2;
  }

  size_t _httpEnd;
  int _place = 0, _sizeEnd = 2, _end = 2;  // in the head of a frame
  uint64_t _size = 0, _payload = 0;
};

struct TlsStream : boost::asio::ssl::stream<boost::asio::ip::tcp::socket> {
  std::optional<TextsAsBytes> Frames;  // from where on there are some
  using stream::stream;

  template <class Buffers, class Handler> void async_read_some(const Buffers& buffers, Handler&& handler) {
    auto pass = [this, buffers, handler = std::forward<Handler>(handler)](auto error, size_t size) mutable {
      if (Frames) Frames->Pass(buffers, size);
      handler(error, size);
    };
    stream::async_read_some(buffers, std::move(pass));
  }
};

/// When Beast is done with it, the wire is simply dropped. A farewell of TLS would take time and hide the real error.
template <class Handler> void async_teardown(boost::beast::role_type, TlsStream& stream, Handler&& handler) {
  const boost::system::error_code fine;
  boost::asio::post(stream.get_executor(), boost::beast::bind_front_handler(std::forward<Handler>(handler), fine));
}

/// A message as it comes in, piece by piece. One that is too long comes cut, which its reader finds out, and the
/// connection lives on.
class IncomingMessage {
 public:
  explicit IncomingMessage(size_t most) : _most(most) {}

  /// Calls it with the whole text once that is there.
  template <class Socket, class Hear> void Add(const Socket& socket, Hear hear) {
    const auto piece = _piece.cdata();
    _text.append(static_cast<const char*>(piece.data()), std::min(piece.size(), _most - _text.size()));
    _piece.clear();
    if (socket.is_message_done()) hear(std::exchange(_text, {}));
  }
  template <class Socket, class Next> void Read(Socket& socket, Next next) {
    constexpr size_t LARGEST_PIECE = 64 << 10;
    socket.async_read_some(_piece, LARGEST_PIECE, std::move(next));
  }

 private:
  const size_t _most;
  boost::beast::flat_buffer _piece;
  std::string _text;
};

}  // namespace Engine
