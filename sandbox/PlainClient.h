#pragma once
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/data/Json.h"

namespace Sandbox {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using Engine::Json, Engine::JsonRef;

/// Minimal client for tests: TLS, a few web requests, and frames "name:{json}" over a WebSocket.
class PlainClient {
 public:
  beast::websocket::stream<asio::ssl::stream<asio::ip::tcp::socket>> Stream;

  PlainClient(asio::io_context& io, const std::string& settings)
      : Stream(io, Tls()), _settings(Json::Parse(*Engine::Files::Read(settings))) {
    const auto host = Engine::Strings::Split((*_settings)["apiHost"].Text(), ':');
    Stream.next_layer().next_layer().connect(
        {asio::ip::make_address(host.front()), uint16_t(std::stoi(std::string(host.back())))});
    Stream.next_layer().handshake(asio::ssl::stream_base::client);
  }
  JsonRef Post(const std::string& path, const std::string& body) {
    http::request<http::string_body> request(http::verb::post, path, 11, body);
    const auto word = [&](const char* key) { return std::string((*_settings)[key].Text()); };
    request.set("Authorization", "Basic " + Engine::Base64::Encode(word("apiUser") + ":" + word("apiPassword")));
    request.prepare_payload();
    http::write(Stream.next_layer(), request);
    http::response<http::string_body> response;
    http::read(Stream.next_layer(), _buffer, response);
    return Json::Parse(response.body());
  }
  void Open() { Stream.handshake("localhost", "/"); }
  /// Sends a command and returns its reply, or the next frame named `wanted`. Other frames before it are ignored.
  JsonRef Ask(const std::string& name, const std::string& arguments, const std::string& wanted = "_") {
    if (!name.empty()) Stream.write(asio::buffer(name + ":{\"_req\":1" + arguments + "}"));
    for (;;) {
      beast::flat_buffer frame;
      Stream.read(frame);
      const std::string text = beast::buffers_to_string(frame.data());
      if (text.starts_with("error:")) throw std::runtime_error(text);
      if (text.starts_with(wanted + ":")) return Json::Parse(text.substr(wanted.size() + 1));
    }
  }

  /// Logs in with this device. A new device creates a new player. Returns the player's code.
  std::string LogIn(const std::string& device) {
    const JsonRef account = Post("/account/createUserToken", R"({"deviceId":"a long secret of )" + device + "\"}");
    const std::string token = R"("userToken":")" + std::string((*account)["user"]["token"].Text()) + "\"";
    const JsonRef user = Post("/user/check", "{" + token + "}");
    Open();
    const std::string known((*user)["code"].Text());
    Ask("user.login",
        "," + token + R"(,"code":")" + known + R"(","sid":")" + std::string((*user)["sid"].Text()) + "\"");
    if (!known.empty()) return known;
    const JsonRef me = Ask("user.start", R"(,"name":")" + device + R"(","body":{"color":{},"position":{},"part":{}})");
    return std::string((*me)["code"].Text());
  }

 private:
  JsonRef _settings;
  static asio::ssl::context& Tls() {
    static asio::ssl::context tls(asio::ssl::context::tls_client);
    return tls;
  }

  beast::flat_buffer _buffer;
};

}  // namespace Sandbox
