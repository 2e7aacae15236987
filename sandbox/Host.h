#pragma once
#include <map>
#include <set>

#include "sandbox/Game.h"

namespace Sandbox {

struct Options {
  std::string Data;        // folder of the database
  std::string Content;     // folder that the content host serves; may be empty
  std::string Settings;    // file in which the settings for clients are written; may be empty
  int Port = 0;            // 0: any free port
  bool Faults = false;     // whether to answer /faults and /world
  double SpeedFactor = 1;  // how many times faster plants, stamina and boosts proceed
  std::string Stage;       // stage at which new players start: "garden", "all", or empty for the tutorial
  std::string SignIn;      // sign-in name of all who play with the settings file; may be empty
};

/// All servers that the game needs, on one port: game server, web pages, account service and content host.
class Host final : public Service {
 public:
  explicit Host(Options options);

  /// Serves until Stop() is called or the process receives a signal to end.
  void Run() { _server.Run(*this); }
  void Stop() { _server.Stop(); }
  int Port() const { return _server.Port(); }
  /// Returns a fingerprint of all content. Clients delete cached drawings when it changes.
  static std::string ContentVersion(const Options& options);
  /// Returns the settings in JSON for a client on this machine.
  static std::string ClientSettings(const Options& options, const Identity& identity, int port,
                                    const std::string& contentVersion);

 private:
  /// Deliberate fault of a command, for tests.
  struct Fault {
    std::string Refuse;  // error key of the answer
    double Delay = 0;    // seconds before the command is handled
    bool Drop = false;   // the command is neither carried out nor answered
    bool Cut = false;    // closes the connection before the answer
    bool Mute = false;   // the command is carried out, but not answered
    bool Once = false;   // the fault ends after the next such command
  };

  HttpResponse Answer(const HttpRequest& question) override;
  void OnConnect(Connection& connection) override;
  void OnFrame(Connection& connection, std::string frame) override;
  void OnDisconnect(Connection& connection) override;

  /// Updates the world four times a second, and sometimes copies the database.
  void Tick();
  static std::string Address(int port) { return "127.0.0.1:" + std::to_string(port); }
  HttpResponse Find(const HttpRequest& question);
  HttpResponse ReadFile(const std::string& path) const;
  HttpResponse CheckUser(const std::string& body);
  void LinkZamu(const std::string& session);
  HttpResponse ChangeFaults(const std::string& body);
  HttpResponse ChangeWorld(const std::string& body);

  const Options _options;
  const Identity _identity;
  Server _server;
  Game _game;
  std::set<Connection*> _connections;
  std::map<std::string, Fault, std::less<>> _faults;
  unsigned _ticks = 0;
  std::string _webFault;  // "503", "html", "update" or "silent": what web requests receive instead of an answer
};

}  // namespace Sandbox
