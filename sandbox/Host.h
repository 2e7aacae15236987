#pragma once
#include <map>
#include <set>

#include "sandbox/Game.h"

namespace Sandbox {

struct Options {
  std::string Data;        // folder for all that is remembered
  std::string Content;     // folder with what the content host serves; may be none
  std::string Settings;    // file that tells a client where this server is; may be none
  int Port = 0;            // 0: any that is free
  bool Faults = false;     // whether /faults and /world are there
  double SpeedFactor = 1;  // so many times faster passes what takes its time
  std::string Stage;       // at which new players begin; may be none
  std::string SignIn;      // whom the phone's maker knows those by who play with these settings; may be none
};

/// All that the game finds in the net: the game server, the web pages around it and the content host.
class Host final : public Service {
 public:
  explicit Host(Options options);

  /// Serves until Stop, or until the process is asked to end.
  void Run() { _server.Run(*this); }
  void Stop() { _server.Stop(); }
  int Port() const { return _server.Port(); }
  /// Of what clients download: they keep drawings only as long as it stays the same.
  static std::string ContentVersion(const Options& options);
  /// The settings of a client that plays on that port of this machine, with the content that is there.
  static std::string ClientSettings(const Options& options, const Identity& identity, int port,
                                    const std::string& contentVersion);

 private:
  /// What shall go wrong with a command.
  struct Fault {
    std::string Refuse;  // with this key
    double Delay = 0;    // so many seconds
    bool Drop = false;   // it is not done, and never answered
    bool Cut = false;    // the line breaks before its answer
    bool Mute = false;   // it is done, and never answered
    bool Once = false;   // only the next one
  };

  HttpResponse Answer(const HttpRequest& question) override;
  void OnConnect(Connection& connection) override;
  void OnFrame(Connection& connection, std::string frame) override;
  void OnDisconnect(Connection& connection) override;

  /// The world goes on, whether somebody plays or not.
  void Tick();
  static std::string Address(int port) { return "127.0.0.1:" + std::to_string(port); }
  HttpResponse Find(const HttpRequest& question);
  HttpResponse ReadFile(const std::string& path) const;
  HttpResponse CheckUser(const std::string& body);
  void LinkZamu(const std::string& session);
  HttpResponse AddDevice(const std::string& body);
  HttpResponse ChangeFaults(const std::string& body);
  HttpResponse ChangeWorld(const std::string& body);

  const Options _options;
  const Identity _identity;
  Server _server;
  Game _game;
  std::set<Connection*> _connections;
  std::map<std::string, Fault, std::less<>> _faults;
  unsigned _beats = 0;
  std::string _webFault;  // "503" or "html"
};

}  // namespace Sandbox
