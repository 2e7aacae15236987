#include <sqlite3.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "sandbox/DataLock.h"
#include "sandbox/Tables.h"

namespace {

constexpr const char* HELP = R"(The game's server for this machine: game, web pages, content and accounts on one port.

  --data FOLDER      where players and gardens are saved (default: sandbox-data)
  --content FOLDER   files of the content host
  --settings FILE    file for the settings with which clients find this server; written once it listens
  --port N           default: any free port with --settings, otherwise 8443
  --stage NAME       new players skip the tutorial ("garden"), or own everything as well ("all"). With --settings,
                     this holds only for those who play with that file
  --sign-in NAME     clients with these settings are signed in to the platform's account service by this name. Players
                     can link their garden to it, and get it back on another device that is signed in by the same name
  --hurry N          plants, stamina and boosts are N times faster
  --check            only checks the world's tables, as the build does
  --faults           allows POST /faults and POST /world from this machine, with JSON

POST /faults makes things fail:
  {"command": "user.start", "refuse": "user.badword"}   refuses a command; "*" is any. Instead of "refuse":
                         "delay": 2.5    answers later
                         "drop": true    doesn't execute the command, and doesn't answer
                         "mute": true    executes the command, but doesn't answer
                         "cut": true     cuts the connection before the answer; with "drop", before the execution
                       With "once": true, this happens to the next such command only, and is logged
  {"web": "503"}       error of all web requests, or "html" for a wrong page, or "update": a newer client is required;
                       "silent": the content host doesn't answer; "" ends it
  {"cut": true}        cuts all connections
  {"push": "server.stop", "data": {}}   sends a push to all players, or to one with "to": "the player's code"
  {"clear": true}      ends all faults

POST /world changes the world. "The player" is whoever logged in last:
  {"skip": "2h"}       puts the clock forward, as does {"clock": "04:58"}. After this and "stage", players
                       must reconnect with their button
  {"stage": "new"}     gives the player the state before the tutorial, or as --stage: "garden", "all"
  {"give": "cooking_pie", "count": 3}   gives the player things
  {"event": "boost", "minutes": 5}      starts an event: "boost", "double", "fishing", "wagon", "sale", "offer",
                       "gift", "moved", "board" (closes the boards) or "maintenance" (counts down, then stops the
                       game until POST /faults {"web": ""})
  {"clear": "event_turnipfair_2"}       completes a quest; the player's next reply reports it
  {"fair": "notice"}   state of the fair: "notice", "start", "join", "end" or ""
  {"ranking": "running"}   state of its ranking: "running", "aggregate", "result", "expired", "" or "calendar"
  {"visitors": 3}      lets simulated players visit the player's garden

With --faults, and ./run in another terminal, the game plays on this server:
  curl -k https://127.0.0.1:8443/faults -d '{"cut": true}'

The server ends on SIGINT or SIGTERM, or when the program that started it ends.
)";

struct UsageError : std::runtime_error {
  using runtime_error::runtime_error;
};

int CheckTables() {
  Sandbox::Tables::Get();  // throws if a value has the wrong type
  int result = 0;
  Sandbox::ReadTables([&](std::string_view name, const Engine::Json& file) {
    for (const std::string& fault : Sandbox::FaultsOf(name, file)) {
      std::fprintf(stderr, "%s\n", fault.c_str());
      result = 1;
    }
  });
  return result;
}

Sandbox::Options Read(int count, char** words) {
  Sandbox::Options options{.Data = "sandbox-data"};
  std::optional<uint16_t> port;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = words[i];
    const auto value = [&] {
      if (++i == count) throw UsageError(std::string(name) + " needs a value");
      return std::string(words[i]);
    };
    if (name == "--data") options.Data = value();
    else if (name == "--content") options.Content = value();
    else if (name == "--settings") options.Settings = value();
    else if (name == "--stage") {
      options.Stage = value();
      if (options.Stage != "garden" && options.Stage != "all") throw UsageError("a stage is \"garden\" or \"all\"");
    } else if (name == "--sign-in") options.SignIn = value();
    else if (name == "--faults") options.Faults = true;
    else if (name == "--hurry") {
      options.SpeedFactor = Engine::ParseNumber<double>(value()).value_or(0);
      if (options.SpeedFactor < 1 || options.SpeedFactor > 10'000) throw UsageError("--hurry is a number from 1 on");
    } else if (name == "--port") {
      port = Engine::ParseNumber<uint16_t>(value());
      if (!port) throw UsageError("a port is a number up to 65535");
    } else if (name == "--check") {
      std::exit(CheckTables());
    } else if (name == "--help") {
      std::fputs(HELP, stdout);
      std::exit(0);
    } else {
      throw UsageError("there is no option " + std::string(name) + "; see --help");
    }
  }
  options.Port = port.value_or(options.Settings.empty() ? 8443 : 0);
  return options;
}

void LogSqliteMessage(void*, int code, const char* what) {
  const bool isNotice = (code & 0xFF) == SQLITE_NOTICE;  // after a crash, SQLite reports what it has recovered
  Engine::Log::Write(isNotice ? Engine::LogLevel::Info : Engine::LogLevel::Warning, std::string("SQLite: ") + what);
}

}  // namespace

int main(int count, char** words) {
  const pid_t parent = getppid();
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  if (getppid() != parent) return 0;  // the parent has ended already
  umask(077);
  try {
    Sandbox::Options options = Read(count, words);
    sqlite3_config(SQLITE_CONFIG_LOG, LogSqliteMessage, nullptr);
    Engine::Files::MakeFolder(options.Data);
    Sandbox::DataLock data(options);
    Sandbox::Host host(options);
    const std::string port = std::to_string(host.Port());
    data.WritePort(port);
    // With a settings file, clients read the address there.
    if (options.Settings.empty()) Engine::Log::Info("the game's server listens on https://127.0.0.1:" + port);
    host.Run();
    return 0;
  } catch (const UsageError& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 2;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "The sandbox can't run: %s\n", e.what());
    return 1;
  }
}
