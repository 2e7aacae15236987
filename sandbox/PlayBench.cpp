// Measures a small command with its reply, beside two plain Boost.Beast endpoints that exchange a text over the same
// TLS. Neither may block, just like client and server.
#include <unistd.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <filesystem>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/device/LocalDevice.h"
#include "engine/net/Trust.h"
#include "game/core/services/LocalPreferences.h"
#include "game/protocol/VeskClient.h"
#include "game/protocol/commands/Login.h"
#include "sandbox/Host.h"
#include "tools/bench/Bench.h"

using namespace Halvo;

namespace {

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using asio::ip::tcp;

constexpr int COUNT = 200;

asio::ssl::context ServerTls(const Sandbox::Identity& identity) {
  asio::ssl::context tls(asio::ssl::context::tls_server);
  tls.use_certificate(asio::buffer(identity.Certificate), asio::ssl::context::pem);
  tls.use_private_key(asio::buffer(identity.Key), asio::ssl::context::pem);
  return tls;
}

/// Echoes this number of messages.
struct EchoEnd {
  asio::io_context io{1};
  asio::ssl::context tls;
  websocket::stream<asio::ssl::stream<tcp::socket>> stream{io, tls};
  boost::beast::flat_buffer buffer;
  int left = 0;

  explicit EchoEnd(asio::ssl::context context) : tls(std::move(context)) {}
  tcp::socket& TcpSocket() { return stream.next_layer().next_layer(); }

  void Run(int times) {
    left = times;
    io.restart();
    Read();
    io.run();
  }
  void Read() {
    stream.async_read(buffer, [this](boost::system::error_code error, size_t) {
      if (!error && --left != 0) Write();
    });
  }
  void Write() {
    stream.async_write(buffer.data(), [this](boost::system::error_code, size_t) {
      buffer.clear();
      Read();
    });
  }
};

class Echo {
 public:
  explicit Echo(const Sandbox::Identity& identity) : _server(ServerTls(identity)) {
    tcp::acceptor acceptor(_server.io, {asio::ip::address_v4::loopback(), 0});
    const auto place = acceptor.local_endpoint();
    _serving = std::thread([this, acceptor = std::move(acceptor)]() mutable {
      acceptor.accept(_server.TcpSocket());
      _server.TcpSocket().set_option(tcp::no_delay(true));
      _server.stream.next_layer().handshake(asio::ssl::stream_base::server);
      _server.stream.accept();
      _server.Run(-1);
    });
    _client.TcpSocket().connect(place);
    _client.TcpSocket().set_option(tcp::no_delay(true));
    _client.stream.next_layer().handshake(asio::ssl::stream_base::client);
    _client.stream.handshake("localhost", "/");
  }
  ~Echo() {
    _client.TcpSocket().close();
    _serving.join();
  }

  void RoundTrips() {
    _client.stream.write(asio::buffer(_text));
    _client.Run(COUNT);
    _client.buffer.clear();
  }

 private:
  const std::string _text = std::string(60, 'x');
  EchoEnd _server, _client{asio::ssl::context(asio::ssl::context::tls_client)};
  std::thread _serving;
};

void StepUntil(const std::function<bool()>& ready) {
  while (!ready()) {
    Loop::BeginFrame(0);
    Loop::RunPosted();
  }
}

const Bench::Row ROUND_TRIP("round-trip", 1.5, [] {
  const std::string folder = std::filesystem::temp_directory_path() / ("round-trip" + std::to_string(getpid()));
  Files::MakeFolder(folder);
  Sandbox::Host host({.Data = folder, .Settings = folder + "/client.json"});
  std::thread serving([&] { host.Run(); });
  const JsonRef settings = Json::Parse(*Files::Read(folder + "/client.json"));
  Trust::SetExtraCertificates(std::string((*settings)["trustedCertificate"].Text()));
  Device::Use(std::make_shared<LocalDevice>(DeviceSettings{.Root = folder + "/device"}));  // for the log of the client
  LocalDebugPreferences::DisableClientLog.Set(true);
  Engine::Log::SetLevel(LogLevel::Warning);

  VeskClient& client = Node::Create("client").Add<VeskClient>();
  Owner owner;
  bool open = false;
  client.OnSocketOpen.Subscribe(owner, [&] { open = true; });
  client.OnSocketCallbackMessage.Subscribe(
      owner, [](const CommandRef& command, const std::shared_ptr<IResponse>& reply) { command->OnExecute(reply); });
  client.Open({"wss://" + std::string((*settings)["apiHost"].Text()) + "/"}, "");
  StepUntil([&] { return open; });

  const auto ours = [&] {
    for (int i = 0; i < COUNT; ++i) {
      bool answered = false;
      client.Send(Request(UserHeartbeatCommand(), [&](auto&) { answered = true; }));
      StepUntil([&] { return answered; });
    }
  };
  Echo echo(Sandbox::Identity::Load(folder));
  const auto result = Bench::Compare(ours, [&] { echo.RoundTrips(); });
  World::Close();
  Device::Use(nullptr);
  host.Stop();
  serving.join();
  Files::Remove(folder);
  return result;
});

}  // namespace
