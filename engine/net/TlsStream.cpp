#include "engine/net/TlsStream.h"

#include <boost/asio/ssl.hpp>

namespace Engine {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;

/// Finds the headers of WebSocket frames in received data.
class FrameHeads {
 public:
  explicit FrameHeads(bool behindHttp) : _httpEnd(behindHttp ? 0 : HTTP_END.size()) {}

  void TextsToBytes(char* from, size_t size) {
    for (char* const end = from + size; from < end;) {
      const size_t skipped = std::min(_payload, uint64_t(end - from));
      _payload -= skipped;
      from += skipped;
      for (; from < end && _payload == 0; ++from) PassHead(*from);
    }
  }

 private:
  static constexpr std::string_view HTTP_END = "\r\n\r\n";

  void PassHead(char& byte) {
    if (_httpEnd < HTTP_END.size()) {
      _httpEnd = byte == HTTP_END[_httpEnd] ? _httpEnd + 1 : byte == HTTP_END[0];
      return;
    }
    if (_place == 0 && (byte & 15) == 1) ++byte;  // changes the frame type from text (1) to binary (2)
    if (_place == 1) {
      const int size = byte & 127;
      _sizeEnd = size == 127 ? 10 : size == 126 ? 4 : 2;
      _size = size < 126 ? size : 0;
      _end = _sizeEnd + (byte & 128 ? 4 : 0);  // the header may end with a mask of 4 bytes
    } else if (_place > 1 && _place < _sizeEnd) {
      _size = _size << 8 | uint8_t(byte);
    }
    if (++_place < _end) return;
    _payload = _size;
    _place = 0;
    _end = 2;
  }

  size_t _httpEnd;
  int _place = 0, _sizeEnd = 2, _end = 2;  // `_place`: position in the frame's header
  uint64_t _size = 0, _payload = 0;
};

}  // namespace

struct TlsStream::Core {
  asio::ssl::stream<tcp::socket> stream;
  std::optional<FrameHeads> frames;
};

TlsStream::TlsStream(tcp::socket socket, asio::ssl::context& tls) : _core(new Core{{std::move(socket), tls}, {}}) {}
TlsStream::~TlsStream() = default;

tcp::socket& TlsStream::TcpSocket() { return _core->stream.next_layer(); }
ssl_st* TlsStream::Tls() { return _core->stream.native_handle(); }

void TlsStream::Handshake(Side side, std::function<void(Error)> done) {
  using Stream = asio::ssl::stream_base;
  _core->stream.async_handshake(side == Side::Client ? Stream::client : Stream::server, std::move(done));
}

void TlsStream::ExpectFrames(bool behindHttp) { _core->frames.emplace(behindHttp); }

void TlsStream::Read(asio::mutable_buffer to, Done done) {
  _core->stream.async_read_some(to, [this, to, done = std::move(done)](Error error, size_t size) {
    if (_core->frames) _core->frames->TextsToBytes(static_cast<char*>(to.data()), size);
    done(error, size);
  });
}

void TlsStream::Write(const Pieces& pieces, Done done) { _core->stream.async_write_some(pieces, std::move(done)); }

}  // namespace Engine
