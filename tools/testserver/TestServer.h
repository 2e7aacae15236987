#pragma once
// A small web server inside the test, with TLS, WebSockets and all the faults that real ones have.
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
  std::string Header(std::string_view name) const;  // in any case; empty if there is none
};

struct TestReply {
  int Status = 200;
  std::string Body = {};
  std::vector<std::pair<std::string, std::string>> Headers = {};
  std::optional<uint64_t> ContentLength = {};  // a Content-Length that lies; the connection is cut after the body
  bool Silent = false;                         // never answers
  std::string Raw = {};                        // sent in place of a reply; then the connection is cut
};

/// The server's end of one WebSocket.
class TestSocket {
 public:
  virtual ~TestSocket() = default;
  virtual void Send(const std::string& text) = 0;
  virtual void Close(int code, const std::string& reason) = 0;
  virtual void Disconnect() = 0;
};

/// Listens on 127.0.0.1 at a port that the system picks, until it dies. Each connection has a
/// thread of its own, and there the functions given here are called.
class TestServer {
 public:
  using Answer = std::function<TestReply(const TestRequest&)>;
  using MessageHandler = std::function<void(TestSocket&, const std::string& text)>;

  /// The certificate is made for that host and is its own authority. It is valid for a day, from then on.
  explicit TestServer(Answer answer, MessageHandler hear = {}, std::string host = "localhost",
                      int secondsFromNow = -3600);
  ~TestServer();

  std::string Address(std::string_view path = "/") const;  // https://localhost:port/path
  std::string SocketAddress() const;                       // wss://localhost:port/
  int Port() const;
  const std::string& Certificate() const;  // as PEM
  int Connections() const;                 // how many were ever accepted
  void DisconnectAll();                    // the connections of the moment

 private:
  class Core;
  std::unique_ptr<Core> _core;
};
