#include "sandbox/Server.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket/error.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <deque>

#include "engine/base/Log.h"
#include "engine/base/Ownership.h"
#include "engine/net/WebSocket.h"

namespace Sandbox {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using beast::error_code;

constexpr size_t MAX_REQUEST_SIZE = 1 << 20, MAX_FRAME_SIZE = 8 << 20;
constexpr size_t MAX_UNSENT_SIZE = 16 << 20;  // maximum size of unsent data for one client, in bytes
constexpr std::chrono::seconds IDLE_TIMEOUT(60);

/// Returns whether this only means that the client has closed the connection.
bool IsNormalClose(error_code error) {
  return error == websocket::error::closed || error == http::error::end_of_stream || error == asio::error::eof ||
         error == asio::error::connection_reset || error == asio::error::broken_pipe ||
         error == asio::error::operation_aborted || error == asio::ssl::error::stream_truncated;
}

/// Connection that starts with HTTPS requests and may be upgraded to the game's WebSocket.
class Client final : public Connection {
  /// Returns a completion handler that calls the next step, or ends the connection after an error.
  auto OnSuccess(void (Client::*next)()) {
    return [self = std::static_pointer_cast<Client>(shared_from_this()), next](error_code error, auto&&...) {
      if (next != &Client::OnFrameWritten)
        self->_isActive = true;  // not after writing: the bytes may still lie unread in the socket's buffer
      if (!error) return (*self.*next)();
      IsNormalClose(error) ? self->Disconnect() : self->DisconnectWithLog(error.message());
      if (std::exchange(self->_open, false)) self->_service.OnDisconnect(*self);
    };
  }

  /// Disconnects clients that send nothing for IDLE_TIMEOUT. This is only logged for game clients, since connections
  /// for web pages usually end like this.
  void RestartTimeout() {
    _timeout.expires_after(IDLE_TIMEOUT);
    _timeout.async_wait([weak = weak_from_this()](error_code error) {
      const auto self = std::static_pointer_cast<Client>(weak.lock());
      if (error || !self) return;
      if (std::exchange(self->_isActive, false)) return self->RestartTimeout();
      self->_open ? self->DisconnectWithLog("nothing received for 60 s") : self->Disconnect();
    });
  }

  void DisconnectWithLog(const std::string& why) {
    Engine::Log::Info("disconnecting a client: " + why);
    Disconnect();
  }

 public:
  Client(tcp::socket socket, asio::ssl::context& tls, Service& service)
      : _socket(std::move(socket), tls, MAX_FRAME_SIZE), _service(service) {}

  void Start() {
    RestartTimeout();
    _socket.Tls().Handshake(Engine::TlsStream::Side::Server, OnSuccess(&Client::ReadRequest));
  }

  void Send(std::string frame) override {
    if (!_open || !_socket.Tls().TcpSocket().is_open()) return;
    _unsentSize += frame.size();
    if (_unsentSize > MAX_UNSENT_SIZE) return DisconnectWithLog("it doesn't read its messages");
    _frames.push_back(std::move(frame));
    if (_frames.size() == 1) WriteFrame();
  }

  void Disconnect() override {
    error_code ignored;
    _socket.Tls().TcpSocket().close(ignored);
  }

 private:
  // ---- pages

  void ReadRequest() {
    _request.emplace().body_limit(MAX_REQUEST_SIZE);
    http::async_read(_socket.Tls(), _buffer, *_request, OnSuccess(&Client::AnswerRequest));
  }

  void AnswerRequest() {
    const auto& request = _request->get();
    if (websocket::is_upgrade(request)) return _socket.Accept(request, OnSuccess(&Client::OnUpgraded));
    const auto text = [](auto view) { return std::string(view.data(), view.size()); };
    HttpResponse answer = _service.Answer({text(request.method_string()), text(request.target()), request.body(),
                                           text(request[http::field::authorization]), text(request["X-Session-ID"])});
    if (answer.Status == 0) return ReadRequest();
    _response = {http::status(answer.Status), request.version()};
    _response.keep_alive(request.keep_alive());
    _response.set(http::field::content_type, answer.Type);
    _response.body() = std::move(answer.Body);
    _response.prepare_payload();
    if (request.method() == http::verb::head) _response.body().clear();
    http::async_write(_socket.Tls(), _response, OnSuccess(&Client::OnResponseWritten));
  }

  void OnResponseWritten() {
    if (_response.keep_alive()) return ReadRequest();
    Disconnect();
  }

  // ---- the game's socket

  void OnUpgraded() {
    _open = true;
    _request.reset();
    _service.OnConnect(*this);
    ReadFrame();
  }

  void ReadFrame() { _socket.Read(OnSuccess(&Client::HandleFrame)); }
  void HandleFrame() {
    Engine::CatchAndLog([&] { _service.OnFrame(*this, _socket.TakeMessage()); });
    ReadFrame();
  }

  void WriteFrame() { _socket.Write(_frames.front(), OnSuccess(&Client::OnFrameWritten)); }
  void OnFrameWritten() {
    _unsentSize -= _frames.front().size();
    _frames.pop_front();
    if (!_frames.empty()) WriteFrame();
  }

  Engine::WebSocket _socket;
  Service& _service;
  beast::flat_buffer _buffer;
  std::optional<http::request_parser<http::string_body>> _request;
  http::response<http::string_body> _response;
  std::deque<std::string> _frames;  // frames to send; the first one is being written
  size_t _unsentSize = 0;           // size of `_frames` in bytes
  asio::steady_timer _timeout{_socket.Tls().get_executor()};
  bool _isActive = false, _open = false;
};

}  // namespace

class Server::Core {
 public:
  Core(const Identity& identity, int port) : acceptor(io, {asio::ip::address_v4::loopback(), uint16_t(port)}) {
    SSL_CTX_set_min_proto_version(tls.native_handle(), TLS1_2_VERSION);
    tls.use_certificate(asio::buffer(identity.Certificate), asio::ssl::context::pem);
    tls.use_private_key(asio::buffer(identity.Key), asio::ssl::context::pem);
  }

  void Accept(Service& service) {
    acceptor.async_accept([this, &service](error_code error, tcp::socket socket) {
      if (error == asio::error::operation_aborted) return;
      if (error) return PauseAccepting(service, error);
      socket.set_option(tcp::no_delay(true), error);
      std::make_shared<Client>(std::move(socket), tls, service)->Start();
      Accept(service);
    });
  }

  /// Accepts connections again after a second, since the system may have run out of sockets.
  void PauseAccepting(Service& service, error_code error) {
    Engine::Log::Warning("can't accept connections: " + error.message());
    acceptTimer.expires_after(std::chrono::seconds(1));
    acceptTimer.async_wait([this, &service](error_code ended) {
      if (!ended) Accept(service);
    });
  }

  asio::io_context io{1};
  asio::ssl::context tls{asio::ssl::context::tls_server};
  tcp::acceptor acceptor;
  asio::steady_timer acceptTimer{io};
};

Server::Server(const Identity& identity, int port) try : _core(std::make_unique<Core>(identity, port)) {
} catch (const boost::system::system_error& e) {
  throw std::runtime_error("port " + std::to_string(port) + ": " + e.code().message());
}
Server::~Server() = default;

int Server::Port() const { return _core->acceptor.local_endpoint().port(); }

void Server::Run(Service& service) {
  asio::signal_set signals(_core->io, SIGTERM, SIGINT);
  signals.async_wait([&](error_code error, int) {
    if (!error) Stop();
  });
  _core->Accept(service);
  while (!_core->io.stopped()) Engine::CatchAndLog([&] { _core->io.run(); });
}

void Server::Stop() { _core->io.stop(); }

void Server::After(double seconds, std::function<void()> call) {
  const auto time = std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(seconds));
  const auto timer = std::make_shared<asio::steady_timer>(_core->io, time);
  timer->async_wait([timer, call = std::move(call)](error_code error) {
    if (!error) call();
  });
}

}  // namespace Sandbox
