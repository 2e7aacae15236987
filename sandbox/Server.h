#pragma once
#include <functional>
#include <memory>
#include <string>

#include "sandbox/Identity.h"

namespace Sandbox {

struct HttpRequest {
  std::string Method, Path, Body, Authorization;
  std::string Session;  // session ID of the player who opens a page
};
struct HttpResponse {
  int Status = 200;  // 0: the request gets no answer
  std::string Body = {};
  std::string Type = "application/json";
};

/// Server side of a connection to a game client.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  virtual ~Connection() = default;
  virtual void Send(std::string frame) = 0;
  virtual void Disconnect() = 0;
};

/// Handles web requests and game clients. All methods are called on the server's thread.
class Service {
 public:
  virtual ~Service() = default;
  virtual HttpResponse Answer(const HttpRequest& question) = 0;
  virtual void OnConnect(Connection& connection) = 0;
  virtual void OnFrame(Connection& connection, std::string frame) = 0;
  virtual void OnDisconnect(Connection& connection) = 0;
};

/// Server for HTTPS and WebSockets on one port of this machine. It listens on the loopback interface only.
class Server {
 public:
  /// With port 0, the system chooses one.
  Server(const Identity& identity, int port);
  ~Server();

  int Port() const;
  /// Handles requests until Stop() is called, from any thread, or the process receives SIGTERM or SIGINT.
  void Run(Service& service);
  void Stop();
  /// Calls a function later, on the server's thread.
  void After(double seconds, std::function<void()> call);

 private:
  class Core;
  const std::unique_ptr<Core> _core;
};

}  // namespace Sandbox
