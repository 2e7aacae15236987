#pragma once
// A small web server for tests, with TLS, WebSockets and many kinds of errors.
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct TestRequest {
  std::string Method, Path, Body;
  std::vector<std::pair<std::string, std::string>> Headers;
  std::string Header(std::string_view name) const;  // ignores upper and lower case; empty if there is no such header
};

struct TestReply {
  int Status = 200;
  std::string Body = {};
  std::vector<std::pair<std::string, std::string>> Headers = {};
  // Content-Length to send instead of the true one; closes the connection after the body.
  std::optional<uint64_t> ContentLength = {};
  bool Silent = false;   // never replies
  std::string Raw = {};  // sent instead of a reply; then the connection is closed
};

/// The server's end of a WebSocket connection.
class TestSocket {
 public:
  virtual ~TestSocket() = default;
  virtual void Send(const std::string& text) = 0;
  virtual void Close(int code, const std::string& reason) = 0;
  virtual void Disconnect() = 0;
};

/// Listens on 127.0.0.1, at a port that the system chooses, until it is destroyed. Calls the given functions on a
/// thread for each connection.
class TestServer {
 public:
  using Answer = std::function<TestReply(const TestRequest&)>;
  using MessageHandler = std::function<void(TestSocket&, const std::string& text)>;

  /// Creates a self-signed certificate for `host`. It is valid for a day, starting `secondsFromNow`.
  explicit TestServer(Answer answer, MessageHandler onMessage = {}, std::string host = "localhost",
                      int secondsFromNow = -3600);
  ~TestServer();

  std::string Address(std::string_view path = "/") const;  // https://localhost:port/path
  std::string SocketAddress() const;                       // wss://localhost:port/
  int Port() const;
  const std::string& Certificate() const;  // as PEM
  int Connections() const;                 // number of all connections so far
  void DisconnectAll();                    // drops all open connections

 private:
  class Core;
  std::unique_ptr<Core> _core;
};
