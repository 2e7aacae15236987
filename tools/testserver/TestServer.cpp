#include "tools/testserver/TestServer.h"

#include <openssl/ec.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <list>
#include <mutex>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using Stream = asio::ssl::stream<tcp::socket&>;

namespace {

template <class T, void (*FREE)(T*)> struct OpenSslDeleter {
  void operator()(T* what) const { FREE(what); }
};
using Key = std::unique_ptr<EVP_PKEY, OpenSslDeleter<EVP_PKEY, EVP_PKEY_free>>;
using X509Ptr = std::unique_ptr<X509, OpenSslDeleter<X509, X509_free>>;

X509Ptr MakeCertificate(EVP_PKEY* key, const std::string& host, int begin) {
  X509Ptr x509(X509_new());
  X509_set_version(x509.get(), 2);
  static std::atomic<long> serial = 1;
  ASN1_INTEGER_set(X509_get_serialNumber(x509.get()), serial++);
  X509_gmtime_adj(X509_getm_notBefore(x509.get()), begin);
  X509_gmtime_adj(X509_getm_notAfter(x509.get()), begin + 24 * 3600);
  X509_set_pubkey(x509.get(), key);
  X509_NAME* name = X509_get_subject_name(x509.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8, reinterpret_cast<const unsigned char*>(host.c_str()), -1, -1,
                             0);
  X509_set_issuer_name(x509.get(), name);
  const std::string names = "DNS:" + host;
  for (auto [kind, text] : {std::pair(NID_subject_alt_name, names.c_str()), {NID_basic_constraints, "CA:TRUE"}}) {
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, text);
    X509_add_ext(x509.get(), extension, -1);
    X509_EXTENSION_free(extension);
  }
  X509_sign(x509.get(), key, EVP_sha256());
  return x509;
}

std::string Pem(X509* x509) {
  BIO* out = BIO_new(BIO_s_mem());
  PEM_write_bio_X509(out, x509);
  char* data;
  const long size = BIO_get_mem_data(out, &data);
  std::string text(data, size);
  BIO_free(out);
  return text;
}

class ServerSocket final : public TestSocket {
 public:
  explicit ServerSocket(Stream& stream) : _stream(stream) {
    _stream.read_message_max(64 << 20);
    _stream.write_buffer_bytes(64 << 10);
  }

  void Run(const http::request<http::string_body>& request, const TestServer::MessageHandler& onMessage) {
    _stream.accept(request);
    if (onMessage) onMessage(*this, "");
    for (beast::flat_buffer buffer;; buffer.clear()) {
      _stream.read(buffer);
      if (onMessage) onMessage(*this, beast::buffers_to_string(buffer.data()));
    }
  }

  void Send(const std::string& text) override { _stream.write(asio::buffer(text)); }
  void Close(int code, const std::string& reason) override {
    _stream.close(websocket::close_reason(websocket::close_code(code), reason));
  }
  void Disconnect() override { _stream.next_layer().next_layer().shutdown(tcp::socket::shutdown_both); }

 private:
  websocket::stream<Stream&, false> _stream;
};

TestRequest Read(const http::request<http::string_body>& request) {
  TestRequest read{std::string(request.method_string()), std::string(request.target()), request.body(), {}};
  for (auto& field : request) read.Headers.emplace_back(field.name_string(), field.value());
  return read;
}

std::string Write(const TestReply& reply, bool onlyHead) {
  if (!reply.Raw.empty()) return reply.Raw;
  std::string text = "HTTP/1.1 " + std::to_string(reply.Status) + " " +
                     std::string(http::obsolete_reason(http::int_to_status(reply.Status))) +
                     "\r\nContent-Length: " + std::to_string(reply.ContentLength.value_or(reply.Body.size())) + "\r\n";
  for (auto& [name, value] : reply.Headers) text += name + ": " + value + "\r\n";
  return text + "\r\n" + (onlyHead ? "" : reply.Body);
}

}  // namespace

std::string TestRequest::Header(std::string_view name) const {
  for (auto& [key, value] : Headers) {
    if (beast::iequals(key, name)) return value;
  }
  return {};
}

/// One thread accepts connections, and each connection has a thread of its own.
class TestServer::Core {
 public:
  Core(Answer answer, MessageHandler onMessage, const std::string& host, int begin)
      : _answer(std::move(answer)),
        _onMessage(std::move(onMessage)),
        _acceptor(_io, {asio::ip::address_v4::loopback(), 0}) {
    const Key key(EVP_EC_gen("P-256"));
    const X509Ptr x509 = MakeCertificate(key.get(), host, begin);
    certificate = Pem(x509.get());
    SSL_CTX_use_certificate(_tls.native_handle(), x509.get());
    SSL_CTX_use_PrivateKey(_tls.native_handle(), key.get());
    port = _acceptor.local_endpoint().port();
    _accepting = std::thread([this] { Accept(); });
  }
  ~Core() {
    _stopping = true;
    ::shutdown(_acceptor.native_handle(), SHUT_RDWR);
    _accepting.join();
    CutAll();
    for (Connection& connection : _connections) connection.thread.join();
  }

  void CutAll() {
    std::lock_guard hold(_lock);
    for (Connection& connection : _connections) {
      if (connection.socket.is_open()) ::shutdown(connection.socket.native_handle(), SHUT_RDWR);
    }
  }

  std::string certificate;
  int port;
  std::atomic<int> connections = 0;

 private:
  struct Connection {
    tcp::socket socket;
    std::thread thread = {};
  };

  void Accept() {
    while (!_stopping) {
      beast::error_code error;
      tcp::socket socket = _acceptor.accept(error);
      if (error) continue;
      ++connections;
      socket.set_option(tcp::no_delay(true));
      std::lock_guard hold(_lock);
      Connection& connection = _connections.emplace_back(std::move(socket));
      connection.thread = std::thread([this, &connection] {
        try {
          Serve(connection.socket);
        } catch (const std::exception&) {  // the client has closed the connection, or a test has dropped it
        }
        std::lock_guard hold(_lock);
        connection.socket.close();
      });
    }
  }

  void Serve(tcp::socket& socket) {
    Stream stream(socket, _tls);
    stream.handshake(asio::ssl::stream_base::server);
    for (beast::flat_buffer buffer;;) {
      http::request_parser<http::string_body> parser;
      parser.body_limit(64 << 20);
      http::read(stream, buffer, parser);
      const auto& request = parser.get();
      if (websocket::is_upgrade(request)) return ServerSocket(stream).Run(request, _onMessage);
      const TestReply reply = _answer(Read(request));
      char none;
      // Waits until the client closes the connection.
      if (reply.Silent) return void(stream.read_some(asio::buffer(&none, 1)));
      asio::write(stream, asio::buffer(Write(reply, request.method() == http::verb::head)));
      if (reply.ContentLength || !reply.Raw.empty() || !request.keep_alive()) return;
    }
  }

  const Answer _answer;
  const MessageHandler _onMessage;
  asio::io_context _io;
  asio::ssl::context _tls{asio::ssl::context::tls_server};
  tcp::acceptor _acceptor;
  std::atomic<bool> _stopping = false;
  std::mutex _lock;
  std::list<Connection> _connections;
  std::thread _accepting;
};

TestServer::TestServer(Answer answer, MessageHandler onMessage, std::string host, int secondsFromNow)
    : _core(std::make_unique<Core>(std::move(answer), std::move(onMessage), host, secondsFromNow)) {}
TestServer::~TestServer() = default;

std::string TestServer::Address(std::string_view path) const {
  return "https://localhost:" + std::to_string(Port()) + std::string(path);
}
std::string TestServer::SocketAddress() const { return "wss://localhost:" + std::to_string(Port()) + "/"; }
int TestServer::Port() const { return _core->port; }
const std::string& TestServer::Certificate() const { return _core->certificate; }
void TestServer::DisconnectAll() { _core->CutAll(); }
int TestServer::Connections() const { return _core->connections; }
