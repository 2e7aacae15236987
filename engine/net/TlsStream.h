#pragma once
// The TLS connection below a WebSocket, for client and server.
#include <array>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/beast/core/bind_handler.hpp>
#include <boost/beast/core/role.hpp>
#include <functional>
#include <memory>

struct ssl_st;
namespace boost::asio::ssl {
class context;
}

namespace Engine {

/// TLS stream for Beast. Beast passes another type of callback for each step; here they are converted to a single one,
/// so that everything below is compiled only once.
class TlsStream {
 public:
  using executor_type = boost::asio::ip::tcp::socket::executor_type;
  using Error = boost::system::error_code;
  enum class Side { Client, Server };

  TlsStream(boost::asio::ip::tcp::socket socket, boost::asio::ssl::context& tls);
  ~TlsStream();
  boost::asio::ip::tcp::socket& TcpSocket();
  ssl_st* Tls();
  void Handshake(Side side, std::function<void(Error)> done);

  /// Marks all text frames that arrive from now on as binary. Otherwise Beast would check their encoding, and end the
  /// connection because of a single invalid message. `behindHttp`: an HTTP header comes first.
  void ExpectFrames(bool behindHttp);

  executor_type get_executor() { return TcpSocket().get_executor(); }
  template <class Buffers, class Handler> void async_read_some(const Buffers& buffers, Handler&& handler) {
    boost::asio::mutable_buffer first;
    for (auto at = boost::asio::buffer_sequence_begin(buffers);
         first.size() == 0 && at != boost::asio::buffer_sequence_end(buffers);)
      first = *at++;
    Read(first, Erase(std::forward<Handler>(handler)));
  }
  template <class Buffers, class Handler> void async_write_some(const Buffers& buffers, Handler&& handler) {
    Pieces pieces;
    auto at = boost::asio::buffer_sequence_begin(buffers);
    for (auto& piece : pieces) {
      if (at != boost::asio::buffer_sequence_end(buffers)) piece = *at++;
    }
    Write(pieces, Erase(std::forward<Handler>(handler)));
  }

 private:
  using Done = std::function<void(Error, size_t)>;
  using Pieces = std::array<boost::asio::const_buffer, 8>;  // if there are more buffers, Beast calls again
  struct Core;

  template <class Handler> static Done Erase(Handler&& handler) {
    using Plain = std::decay_t<Handler>;  // can't be copied, while std::function must be
    return [kept = std::make_shared<Plain>(std::forward<Handler>(handler))](Error error, size_t size) {
      Plain now = std::move(*kept);
      now(error, size);
    };
  }
  void Read(boost::asio::mutable_buffer to, Done done);
  void Write(const Pieces& pieces, Done done);

  std::unique_ptr<Core> _core;
};

inline void beast_close_socket(TlsStream& stream) {
  TlsStream::Error ignored;
  stream.TcpSocket().close(ignored);
}

/// Called by Beast at the end. Does nothing: closing TLS properly would take time and hide the real error.
template <class Handler> void async_teardown(boost::beast::role_type, TlsStream& stream, Handler&& handler) {
  boost::asio::post(stream.get_executor(),
                    boost::beast::bind_front_handler(std::forward<Handler>(handler), TlsStream::Error()));
}

}  // namespace Engine
