#pragma once
#include <functional>
#include <memory>
#include <string>

#include "sandbox/Identity.h"

namespace Sandbox {

struct HttpRequest {
  std::string Method, Path, Body, Authorization;
  std::string Session;  // of the player who looks at a page
};
struct HttpResponse {
  int Status = 200;
  std::string Body = {};
  std::string Type = "application/json";
};

/// The server's end of a connection to a game client.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  virtual ~Connection() = default;
  virtual void Send(std::string frame) = 0;
  virtual void Disconnect() = 0;
};

/// What is behind the server. All of it is called on the server's thread.
class Service {
 public:
  virtual ~Service() = default;
  virtual HttpResponse Answer(const HttpRequest& question) = 0;
  virtual void OnConnect(Connection& connection) = 0;
  virtual void OnFrame(Connection& connection, std::string frame) = 0;
  virtual void OnDisconnect(Connection& connection) = 0;
};

/// HTTPS and WebSockets on one port of this machine, which nobody outside can reach.
class Server {
 public:
  /// Port 0 lets the system pick one.
  Server(const Identity& identity, int port);
  ~Server();

  int Port() const;
  /// Serves until Stop is called, from any thread, or the process is asked to end.
  void Run(Service& service);
  void Stop();
  /// Calls it later, on the server's thread.
  void After(double seconds, std::function<void()> call);

 private:
  class Core;
  const std::unique_ptr<Core> _core;
};

}  // namespace Sandbox
