#include "sandbox/Host.h"

#include <bit>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "game/core/services/ErrorMessages.h"
#include "game/foundation/net/Uri.h"
#include "game/foundation/serialization/JsonValue.h"
#include "sandbox/Accounts.h"
#include "sandbox/WebPages.h"

namespace Sandbox {
namespace {

using Any = TobuKit::Serialization::Json;

constexpr const char* API_VERSION = "1";
constexpr const char* MASTER_LIST = "/content/content.yr";  // this file changes with every change of the content

HttpResponse Refusal(int status, const std::string& code, const std::string& detail) {
  return {status, ToJson(OrderedMap<std::string>{{"code", code}, {"detail", detail}})};
}

std::string MediaTypeOf(std::string_view path) {
  if (path.ends_with(".json")) return "application/json";
  return path.ends_with(".png") ? "image/png" : "application/octet-stream";
}

/// Returns one field of a JSON object, or an empty text.
std::string TextIn(const std::string& body, std::string_view key) {
  const JsonRef json = Json::Parse(body);
  return json ? std::string((*json)[key].Text()) : "";
}

}  // namespace

Host::Host(Options options)
    : _options(std::move(options)),
      _identity(Identity::Load(_options.Data)),
      _server(_identity, _options.Port),
      _game(_options.Data, _options.SpeedFactor) {
  _game.Address = "https://" + Address(Port());
  if (!_options.Settings.empty()) {
    Files::Write(_options.Settings, ClientSettings(_options, _identity, Port(), ContentVersion(_options)));
  }
  Tick();
}

std::string Host::ContentVersion(const Options& options) {
  return Fingerprint(Files::Read(options.Content + MASTER_LIST).value_or(""));
}

std::string Host::ClientSettings(const Options& options, const Identity& identity, int port,
                                 const std::string& contentVersion) {
  return ToJson(OrderedMap<std::string>{{"contentHost", Address(port)},
                                        {"contentVersion", contentVersion},
                                        {"upcontentHost", Address(port)},
                                        {"apiHost", Address(port)},
                                        {"staffBlogUrl", "https://" + Address(port) + "/blog"},
                                        {"faqTopUrl", "https://" + Address(port) + "/faq"},
                                        {"manualUpdateUrl", "https://" + Address(port) + "/faq/update"},
                                        {"pcTransferDetailUrl", "https://" + Address(port) + "/faq/transfer"},
                                        {"systemRequirementsHelpUrl", "https://" + Address(port) + "/faq/device"},
                                        {"apiUser", identity.ApiUser},
                                        {"apiPassword", identity.ApiPassword},
                                        {"firstStage", options.Stage},
                                        {"signInAccount", options.SignIn},
                                        {"trustedCertificate", identity.Certificate}});
}

void Host::Tick() {
  constexpr double SECONDS = 0.25;
  constexpr unsigned TICKS_PER_COPY = 80;
  _server.After(SECONDS, [this] {
    _game.Tick(SECONDS);
    // Copies the database every 20 seconds; at first more often, since a new one has no copy yet.
    if (++_ticks % TICKS_PER_COPY == 0 || std::has_single_bit(_ticks)) _game.Saved.Backup();
    if (_game.State.MaintenanceStart != 0 && _game.Now() >= _game.State.MaintenanceStart) {
      _game.State.MaintenanceStart = 0;
      _webFault = "503";
      _game.Push("server.stop", "{}");
    }
    Tick();
  });
}

// ---- Game connections

void Host::OnConnect(Connection& connection) {
  _connections.insert(&connection);
  _game.OnConnect(connection);
}

void Host::OnDisconnect(Connection& connection) {
  _connections.erase(&connection);
  _game.OnDisconnect(connection);
}

void Host::OnFrame(Connection& connection, std::string frame) {
  const std::string name = frame.substr(0, frame.find(':'));
  auto found = _faults.find(name);
  if (found == _faults.end() && name != "user.heartbeat") found = _faults.find("*");
  if (found == _faults.end()) return _game.OnFrame(connection, frame);
  const Fault fault = found->second;
  Engine::Log::Info(name + ": applying its fault");
  if (fault.Once) _faults.erase(found);
  if (fault.Cut) connection.Disconnect();
  if (fault.Drop) return;
  if (fault.Mute) frame = Strings::Replace(frame, R"("_req":)", R"("_req":0,"_unheard":)");
  const auto answer = [this, frame, fault](Connection& to) {
    fault.Refuse.empty() ? _game.OnFrame(to, frame) : Game::Refuse(to, frame, fault.Refuse);
  };
  if (fault.Delay <= 0) return answer(connection);
  _server.After(fault.Delay, [this, answer, weak = connection.weak_from_this()] {
    const auto still = weak.lock();
    if (still && _connections.contains(still.get())) answer(*still);
  });
}

// ---- Web requests

HttpResponse Host::Answer(const HttpRequest& question) {
  try {
    return Find(question);
  } catch (const JsonError& e) {
    return Refusal(400, "badRequest", e.what());
  } catch (const std::exception& e) {
    Engine::Log::Error(question.Method + " has failed: " + e.what());
    const std::string key = Game::ErrorKeyOf(e);
    return Refusal(500, key, Halvo::ErrorMessages::getMessage(key));
  }
}

HttpResponse Host::Find(const HttpRequest& question) {
  const std::string path = TobuKit::UriEncode::Decode(question.Path.substr(0, question.Path.find('?')));
  const std::string what = (question.Method == "HEAD" ? "GET" : question.Method) + " " + path;
  if (what == "POST /faults" && _options.Faults) return ChangeFaults(question.Body);
  if (what == "POST /world" && _options.Faults) return ChangeWorld(question.Body);
  if (what == "GET /zamu/success") LinkZamu(question.Session);
  const auto page = what.starts_with("GET ") ? WebPage(path) : std::nullopt;
  // These pages are served even during a simulated fault, as if they were on another server.
  if (page) return {200, *page, "text/html; charset=utf-8"};
  if (_webFault == "503") return {503, "<html>maintenance</html>", "text/html"};
  if (_webFault == "html") return {404, "<html>not here</html>", "text/html"};
  for (const char* folder : {"GET /content/", "GET /asset/", "GET /upcontent/"}) {
    if (!what.starts_with(folder)) continue;
    if (_webFault == "silent") return {.Status = 0};
    return ReadFile(path.substr(1));
  }

  if (question.Authorization != "Basic " + Base64::Encode(_identity.ApiUser + ":" + _identity.ApiPassword)) {
    return Refusal(401, "unauthorized", "wrong client credentials");
  }
  if (what == "GET /version") {
    const bool isOld = _webFault == "update";
    return {200,
            Any(Any::Map{{"apiVersion", API_VERSION}, {"host", Address(Port())}, {"forceUpdate", isOld}}).ToString()};
  }
  if (what == "POST /user/check") return CheckUser(question.Body);
  if (constexpr std::string_view ACCOUNT = "POST /account/"; what.starts_with(ACCOUNT)) {
    try {
      // Clients with a settings file name the stage. Without such a file, it applies to all new players.
      const std::string usualStage = _options.Settings.empty() ? _options.Stage : "";
      return {200, Accounts(_game, usualStage).Answer(what.substr(ACCOUNT.size()), question.Body)};
    } catch (const AccountError& e) {
      return Refusal(e.Status, e.what(), "refused by the account service");
    }
  }
  return Refusal(404, "notFound", "there is no " + path);
}

HttpResponse Host::ReadFile(const std::string& path) const {
  const auto read = [&](const std::string& folder) {
    const std::string file = folder + "/" + path;
    const bool isThere = !folder.empty() && Files::IsSafePath(path) && Files::Size(file);
    return isThere ? Files::Read(file) : std::nullopt;
  };
  // Pictures of players are stored with the database, those of bots belong to the content.
  auto bytes = path.starts_with("upcontent/") ? read(_options.Data) : std::nullopt;
  if (!bytes) bytes = read(_options.Content);
  for (const std::string side : {"left", "right"}) {
    const std::string faces = "upcontent/thumb/body/" + side + "/";
    if (!bytes && path.starts_with(faces)) bytes = Files::Read(_options.Content + "/" + faces + "ne/wc/newcomer.png");
  }
  return bytes ? HttpResponse{200, *bytes, MediaTypeOf(path)} : Refusal(404, "notFound", "there is no " + path);
}

HttpResponse Host::CheckUser(const std::string& body) {
  auto account = _game.FindAccount(TextIn(body, "userToken"));
  if (!account) return Refusal(401, "user.notFound", "invalid user token");
  const std::string session = account->Id + RandomSecret(16);
  account->Session = Fingerprint(session);
  _game.Saved.Put(account->Id, *account);
  const std::string status = account->Player.empty() ? "new" : account->IsZamu ? "zamu" : "tessel";
  return {200, ToJson(OrderedMap<std::string>{{"code", account->Player}, {"status", status}, {"sid", session}})};
}

/// Marks the session's account as linked to the older service.
void Host::LinkZamu(const std::string& session) {
  auto account = _game.FindSession(session);
  if (!account) return;  // the page was opened outside the game
  account->IsZamu = true;
  _game.Saved.Put(account->Id, *account);
}

// ---- Faults for tests

HttpResponse Host::ChangeFaults(const std::string& body) {
  constexpr std::string_view KNOWN[] = {"command", "refuse", "delay", "drop", "web",   "push",
                                        "data",    "to",     "cut",   "once", "clear", "mute"};
  const Any asked = Any::Deserialize(body);
  const auto* const keys = std::get_if<Any::Map>(&asked.Data);
  if (!keys) throw JsonError("faults must be a JSON object");
  for (auto& [key, value] : *keys) {
    if (std::ranges::find(KNOWN, key) == std::end(KNOWN)) throw JsonError("unknown fault " + key + "; see --help");
  }
  const auto text = [&](std::string_view key) { return asked[key].As<std::string>(); };
  if (const std::string command = text("command"); !command.empty()) {
    _faults[command] = {text("refuse"),          asked["delay"].As<double>(), asked["drop"].As<bool>(),
                        asked["cut"].As<bool>(), asked["mute"].As<bool>(),    asked["once"].As<bool>()};
  } else if (asked["cut"].As<bool>()) {
    for (Connection* const connection : _connections) connection->Disconnect();
  }
  if (asked.ContainsKey("web")) _webFault = text("web");
  if (const std::string push = text("push"); !push.empty()) _game.Push(push, asked["data"].ToString(), text("to"));
  if (asked["clear"].As<bool>()) {
    _faults.clear();
    _webFault.clear();
    _game.State.MaintenanceStart = 0;
  }
  return {};
}

HttpResponse Host::ChangeWorld(const std::string& body) {
  std::string fault;
  const JsonRef asked = Json::Parse(body, &fault);
  if (!asked) throw JsonError(fault);
  if (_game.ChangeWorld(*asked)) _game.Push("server.stop", "{}");  // makes clients reconnect and reload their data
  return {};
}

}  // namespace Sandbox
