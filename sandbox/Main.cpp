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

  --data FOLDER      where it keeps players and gardens (default: sandbox-data)
  --content FOLDER   what the content host serves
  --settings FILE    writes there what a client needs to find this server, once it listens
  --port N           default: any that is free if there is a settings file, else 8443
  --faults           lets anybody on this machine make things go wrong, by POST /faults with JSON:
                       {"command": "user.start", "refuse": "user.badword"}   or "delay": 2.5, or "drop": true,
                         or "cut": true: it is done, but the line breaks before the answer. With "drop", too, it
                         breaks before it is done; with "mute": true it is done and never answered. "*" is any
                         command. With "once": true only the next one meets it; the log tells
                       {"web": "503"}   or "html"; "update" wants a newer client; "" ends it
                       {"cut": true}   cuts all connections
                       {"push": "server.stop", "data": {}}   to all; to one with "to": "the player's code"
                       {"clear": true}
                     and changes the world, by POST /world with JSON:
                       {"skip": "2h"}   or {"clock": "04:58"}: puts the clock forward. After this and a stage,
                                        players connect again by their button
                       {"stage": "new"}   or "garden", after the tutorial, or "all": one of everything
                       {"give": "cooking_pie", "count": 3}   to who logged in last, like the stage
                       {"event": "boost", "minutes": 5}   or "double", "fishing", "wagon", "sale", "offer",
                                                      "gift", "moved", "board", which closes the boards, or
                                                      "maintenance": counts down, then stops the game until POST /faults {"web": ""}
                       {"clear": "event_turnipfair_2"}   with the next reply to who logged in last
                       {"fair": "notice"}   or "start", "join", "end", ""
                       {"ranking": "running"}   or "aggregate", "result", "expired", "", "calendar"
                       {"visitors": 3}   come into the garden of who logged in last
  --stage NAME       new players begin later: in their "garden" after the first steps, or with "all" that there is
  --sign-in NAME     who plays with that settings file is signed in with the maker of the phone, by this name. Their
                     garden can be linked to it, and fetched by who is signed in by the same name on another phone
  --hurry N          plants, stamina and boosts are N times faster
  --check            only looks for faults in the world's tables, as the build does

With --faults, and ./run in another terminal, the game plays on this server:
  curl -k https://127.0.0.1:8443/faults -d '{"cut": true}'

It ends when it is told to, or with the program that started it.
)";

struct UsageError : std::runtime_error {
  using runtime_error::runtime_error;
};

int CheckTables() {
  Sandbox::Tables::Get();  // throws if a value is of another kind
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

void TellOfSqlite(void*, int code, const char* what) {
  const bool isNotice = (code & 0xFF) == SQLITE_NOTICE;  // after a sudden end it says what it has saved
  Engine::Log::Write(isNotice ? Engine::LogLevel::Info : Engine::LogLevel::Warning, std::string("SQLite: ") + what);
}

}  // namespace

int main(int count, char** words) {
  const pid_t parent = getppid();
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  if (getppid() != parent) return 0;  // it has ended already
  umask(077);
  try {
    Sandbox::Options options = Read(count, words);
    sqlite3_config(SQLITE_CONFIG_LOG, TellOfSqlite, nullptr);
    Engine::Files::MakeFolder(options.Data);
    Sandbox::DataLock data(options);
    Sandbox::Host host(options);
    const std::string port = std::to_string(host.Port());
    data.Tell(port);
    // Who has named a settings file finds it there.
    if (options.Settings.empty()) Engine::Log::Info("the game's server listens on https://127.0.0.1:" + port);
    host.Run();
    return 0;
  } catch (const UsageError& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 2;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "The sandbox cannot go on: %s\n", e.what());
    return 1;
  }
}
