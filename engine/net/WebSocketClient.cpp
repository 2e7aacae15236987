#include "engine/net/WebSocketClient.h"

#include <curl/curl.h>

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/websocket/error.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <deque>
#include <thread>

#include "engine/async/Loop.h"
#include "engine/net/SocketOptions.h"
#include "engine/net/Trust.h"
#include "engine/net/WebSocket.h"

namespace Engine {
namespace {

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using asio::ip::tcp;
using boost::system::error_code;

constexpr size_t MAX_MESSAGE_SIZE = 16 << 20;
constexpr std::chrono::seconds CONNECT_TIMEOUT(30), CLOSE_TIMEOUT(3);

/// The thread that runs all connections.
class IoThread {
 public:
  static asio::io_context& Io() {
    static IoThread thread;
    return thread._io;
  }

 private:
  IoThread() : _thread([this] { Run(); }) {}
  ~IoThread() {
    _io.stop();
    _thread.join();
  }

  /// Polls for a short time after each event, since messages often arrive in quick succession, and waking the thread
  /// takes longer.
  void Run() {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::microseconds POLL_TIME(50);
    while (!_io.stopped()) {
      _io.run_one();
      for (auto last = Clock::now(); Clock::now() - last < POLL_TIME;) {
        if (_io.poll()) last = Clock::now();
      }
    }
  }

  // Never destroyed: its destructor would wait for a name server that doesn't reply, while the program is exiting.
  asio::io_context& _io = *new asio::io_context(1);
  asio::executor_work_guard<asio::io_context::executor_type> _work = asio::make_work_guard(_io);
  std::thread _thread;
};

asio::ssl::context MakeTls() {
  asio::ssl::context tls(asio::ssl::context::tls_client);
  SSL_CTX_set_min_proto_version(tls.native_handle(), TLS1_2_VERSION);
  Trust::ApplyTo(tls.native_handle());
  return tls;
}

struct Address {
  std::string host, port, target;

  explicit Address(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parser(curl_url(), curl_url_cleanup);
    const auto part = [&](CURLUPart which) {
      char* text = nullptr;
      curl_url_get(parser.get(), which, &text, 0);
      std::string copy = text ? text : "";
      curl_free(text);
      return copy;
    };
    if (curl_url_set(parser.get(), CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK) return;
    if (part(CURLUPART_SCHEME) != "wss") return;
    host = part(CURLUPART_HOST);
    port = part(CURLUPART_PORT);
    if (port.empty()) port = "443";
    target = part(CURLUPART_PATH);
    if (const std::string query = part(CURLUPART_QUERY); !query.empty()) target += "?" + query;
  }
};

}  // namespace

/// Target of a connection's events. `socket` becomes null when the client is destroyed or connects again. Used only on
/// the main thread.
struct WebSocketClient::Receiver {
  WebSocketClient* socket;
};

/// A connection. Runs on the thread of the connections and lives as long as an operation is pending.
class WebSocketClient::Connection : public std::enable_shared_from_this<Connection> {
  static constexpr int ABNORMAL = 1006, TLS_FAILURE = 1015, NO_CODE = 1005;

  tcp::socket& TcpSocket() { return _socket.Tls().TcpSocket(); }

  /// Callback that continues with the next step, or ends the connection after an error.
  struct NextStep {
    std::shared_ptr<Connection> self;
    void (Connection::*next)();

    void operator()(error_code error) const {
      if (self->_over) return;
      error ? self->HandleError(error) : (*self.*next)();
    }
  };
  NextStep Next(void (Connection::*step)()) { return {shared_from_this(), step}; }

 public:
  Connection(std::shared_ptr<Receiver> receiver, const std::string& url, std::string origin)
      : _receiver(std::move(receiver)), _address(url), _origin(std::move(origin)) {
    SSL* const tls = _socket.Tls().Tls();
    SSL_set_verify(tls, SSL_VERIFY_PEER, nullptr);
    SSL_set_hostflags(tls, X509_CHECK_FLAG_NO_PARTIAL_WILDCARDS);  // the same rule as for web requests
    SSL_set1_host(tls, _address.host.c_str());
    SSL_set_tlsext_host_name(tls, _address.host.c_str());
  }

  /// Runs a step on the thread of the connections.
  template <class Step> static void Post(const std::shared_ptr<Connection>& connection, Step step) {
    asio::post(IoThread::Io(), [connection, step = std::move(step)]() mutable { step(*connection); });
  }

  void Connect() {
    if (_address.host.empty()) return End("this is no address for a WebSocket", ABNORMAL);
    SetTimeout(CONNECT_TIMEOUT);
    const auto next = [self = shared_from_this()](error_code error, tcp::resolver::results_type places) {
      self->_places = std::move(places);
      const NextStep go = self->Next(&Connection::OnResolved);
      go(error);
    };
    _resolver.async_resolve(_address.host, _address.port, next);
  }

  void Send(std::string text) {
    if (_over || _closing) return;
    _texts.push_back(std::move(text));
    if (_open && _texts.size() == 1) Write();
  }

  void Close() {
    if (_over || _closing) return;
    _closing = true;
    if (!_open) return End("", ABNORMAL);
    SetTimeout(CONNECT_TIMEOUT);
    if (_texts.empty()) Write();
  }

 private:
  void OnResolved() {
    asio::async_connect(TcpSocket(), _places,
                        [go = Next(&Connection::OnConnected)](error_code error, const tcp::endpoint&) { go(error); });
  }
  void OnConnected() {
    SetSocketOptions(TcpSocket().native_handle());  // Beast's own timeout would cost two system calls per message
    _securing = true;
    _socket.Tls().Handshake(TlsStream::Side::Client, Next(&Connection::OnSecured));
  }
  void OnSecured() {
    _securing = false;
    const std::string host = _address.port == "443" ? _address.host : _address.host + ":" + _address.port;
    _socket.Open(host, _address.target, _origin, Next(&Connection::OnOpen));
  }
  void OnOpen() {
    _open = true;
    _timeout.cancel();
    Notify([](WebSocketClient& socket) { socket.Opened(); });
    if (!_texts.empty()) Write();
    Read();
  }

  void Read() { _socket.Read(Next(&Connection::OnRead)); }
  void OnRead() {
    Notify([text = _socket.TakeMessage()](WebSocketClient& socket) { socket.Received(text); });
    Read();
  }

  void Write() {
    if (!_texts.empty()) return _socket.Write(_texts.front(), Next(&Connection::OnWritten));
    SetTimeout(CLOSE_TIMEOUT);
    _socket.Close(Next(&Connection::OnClosed));
  }
  void OnWritten() {
    _texts.pop_front();
    if (!_texts.empty() || _closing) Write();
  }

  void OnClosed() {
    const auto [code, reason] = _socket.Reason();
    _closing = true;
    End(reason, code ? code : NO_CODE);
  }

  void HandleError(error_code error) {
    if (error == websocket::error::closed) return OnClosed();
    int code = _securing ? TLS_FAILURE : ABNORMAL;
    if (error == websocket::condition::protocol_violation) code = websocket::close_code::protocol_error;
    End((_open ? "connection lost: " : "no connection: ") + error.message(), code);
  }

  /// Ends the connection, and reports an error unless either side has closed it.
  void End(std::string why, int code) {
    _over = true;
    Notify([why = std::move(why), code, closed = _closing](WebSocketClient& socket) {
      closed ? socket.Closed(code, why) : socket.Failed(why, code);
    });
    error_code ignored;
    _timeout.cancel();
    _resolver.cancel();
    TcpSocket().close(ignored);
  }

  void SetTimeout(std::chrono::seconds time) {
    _timeout.expires_after(time);
    _timeout.async_wait([self = shared_from_this()](error_code error) {
      if (!error && !self->_over) self->End("the server does not answer", ABNORMAL);
    });
  }

  template <class Event> void Notify(Event event) {
    Loop::Post([receiver = _receiver, event = std::move(event)] {
      if (receiver->socket) event(*receiver->socket);
    });
  }

  const std::shared_ptr<Receiver> _receiver;
  const Address _address;
  const std::string _origin;
  asio::ssl::context _tls = MakeTls();
  WebSocket _socket{tcp::socket(IoThread::Io()), _tls, MAX_MESSAGE_SIZE};
  tcp::resolver _resolver{IoThread::Io()};
  tcp::resolver::results_type _places;
  asio::steady_timer _timeout{IoThread::Io()};
  std::deque<std::string> _texts;  // the first one is being sent
  bool _securing = false, _open = false, _closing = false, _over = false;
};

WebSocketClient::WebSocketClient() = default;
WebSocketClient::~WebSocketClient() {
  if (!_connection) return;
  _receiver->socket = nullptr;
  Close();
}

void WebSocketClient::Connect(const std::string& url, const std::string& origin) {
  if (_connection) {
    _receiver->socket = nullptr;
    Close();
  }
  _receiver = std::make_shared<Receiver>(this);
  _connection = std::make_shared<Connection>(_receiver, url, origin);
  Connection::Post(_connection, [](Connection& connection) { connection.Connect(); });
}

void WebSocketClient::Send(std::string text) {
  if (!_connection) return;
  Connection::Post(_connection,
                   [text = std::move(text)](Connection& connection) mutable { connection.Send(std::move(text)); });
}

void WebSocketClient::Close() {
  if (_connection) Connection::Post(_connection, [](Connection& connection) { connection.Close(); });
}

}  // namespace Engine
