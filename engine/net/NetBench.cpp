// Web requests and WebSocket messages, compared with plain programs that do the same.
#include <fmt/format.h>

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/async/Loop.h"
#include "engine/net/Trust.h"
#include "engine/net/WebRequest.h"
#include "engine/net/WebSocketClient.h"
#include "tools/bench/Bench.h"
#include "tools/testserver/TestServer.h"

using namespace Engine;

namespace {

void StepUntil(const std::function<bool()>& ready) {
  while (!ready()) {
    Loop::BeginFrame(0);
    Loop::RunPosted();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

// Downloads 1,000 small files over TLS, 15 at a time.
const Bench::Row DOWNLOADS("downloads", 1.3, [] {
  constexpr int COUNT = 1000;
  TestServer server([](auto&) { return TestReply{.Body = std::string(2000, 'x')}; });
  Trust::SetExtraCertificates(server.Certificate());
  const auto folder = std::filesystem::temp_directory_path() / fmt::format("downloads{}", server.Port());
  std::filesystem::create_directories(folder);
  std::ofstream(folder / "server.pem") << server.Certificate();
  std::ofstream list(folder / "list");
  for (int i = 0; i < COUNT; ++i) {
    list << fmt::format("url = \"{}\"\noutput = /dev/null\n", server.Address("/" + std::to_string(i)));
  }
  list.close();
  const std::string curl = fmt::format(
      "curl --no-progress-meter --fail --parallel --parallel-max 15 --cacert {0}/server.pem --config {0}/list",
      folder.string());

  const auto ours = [&] {
    server.DisconnectAll();  // the reference, a new process, has no open connections either
    Owner owner;
    int done = 0;
    std::vector<WebRequest> requests;
    for (int i = 0; i < COUNT; ++i) {
      requests.emplace_back("GET", server.Address("/" + std::to_string(i)));
      requests.back().Send().Then(owner, [&](const WebReply& reply) {
        if (!reply.Error.empty()) throw std::runtime_error(reply.Error);
        ++done;
      });
    }
    StepUntil([&] { return done == COUNT; });
  };
  const auto reference = [&] {
    if (std::system(curl.c_str()) != 0) throw std::runtime_error("curl failed");
  };
  const auto result = Bench::Compare(ours, reference, 7);
  std::filesystem::remove_all(folder);
  return result;
});

// Receives 10,000 messages through the main loop, compared with a plain client.
const Bench::Row MESSAGES("socket-messages", 1.5, [] {
  constexpr int COUNT = 10'000;
  const TestServer server([](auto&) { return TestReply{404}; },
                          [](TestSocket& socket, const std::string& text) {
                            if (text.empty()) return;
                            for (int i = 0; i < COUNT; ++i)
                              socket.Send(fmt::format("_:{{\"_req\":{},\"text\":\"{}\"}}", i, text));
                          });
  Trust::SetExtraCertificates(server.Certificate());

  namespace asio = boost::asio;
  asio::io_context io;
  asio::ssl::context tls(asio::ssl::context::tls_client);
  boost::beast::websocket::stream<asio::ssl::stream<asio::ip::tcp::socket>> plain(io, tls);
  plain.next_layer().next_layer().connect({asio::ip::address_v4::loopback(), uint16_t(server.Port())});
  plain.next_layer().handshake(asio::ssl::stream_base::client);
  plain.handshake("localhost", "/");

  Owner owner;
  WebSocketClient socket;
  bool open = false;
  int count = 0;
  socket.Opened.Subscribe(owner, [&] { open = true; });
  socket.Received.Subscribe(owner, [&](const std::string& text) {
    if (!text.starts_with(fmt::format("_:{{\"_req\":{},", count++))) throw std::runtime_error("out of order");
  });
  socket.Connect(server.SocketAddress());
  StepUntil([&] { return open; });

  const std::string text(100, 'x');
  return Bench::Compare(
      [&] {
        count = 0;
        socket.Send(text);
        StepUntil([&] { return count == COUNT; });
      },
      [&] {
        plain.write(asio::buffer(text));
        boost::beast::flat_buffer buffer;
        for (int i = 0; i < COUNT; ++i) {
          plain.read(buffer);
          buffer.clear();
        }
      });
});

}  // namespace
