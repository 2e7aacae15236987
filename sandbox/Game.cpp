#include "sandbox/Game.h"

#include "engine/base/Files.h"
#include "engine/base/NameClash.h"
#include "engine/base/Strings.h"
#include "game/protocol/Frame.h"
#include "game/protocol/commands/Visitors.h"
#include "sandbox/Bots.h"

namespace Sandbox {

using Engine::Log;

namespace {

std::string ForLog(std::string_view text) { return Strings::OneLine(text.substr(0, 60)); }

void BeginReply(JsonWriter& to, std::optional<uint32_t> req) {
  to.BeginMap();
  if (!req) return;
  to.Key("_req");
  to.Integer(int64_t(*req));
}

/// Without a number nobody waits for it, but the player reads why. Only who has just left or been sent out, and still
/// walks on, needn't hear that.
void SendRefusal(Connection& wire, std::optional<uint32_t> req, const std::string& key) {
  if (req ? *req == 0 : key == "area.lostUser") return;
  JsonWriter writer;
  BeginReply(writer, req);
  writer.Key("name");
  writer.Text(key);
  writer.EndMap();
  wire.Send("error:" + writer.Take());
}

constexpr const char* DISK_FULL = "server.diskFull";

}  // namespace

Game::Game(const std::string& dataFolder, double hurry)
    : Saved(dataFolder + "/sandbox.db"),
      DataFolder(dataFolder),
      SpeedFactor(hurry),
      State(Saved.Find<WorldState>("").value_or(WorldState())) {
  for (const auto add : Families()) add(*this);
  _neighbours = std::make_unique<Bots>(*this);
}
Game::~Game() = default;

int64_t Game::Now() const { return Time::ToMilliseconds(Time::UtcNow()) + State.Skipped; }

Game::Answer& Game::NewAnswer(std::string_view command, const std::source_location& at) {
  const std::string place = at.file_name() + (":" + std::to_string(at.line()));
  const auto [entry, isNew] = _commands.try_emplace(std::string(command), Command{{}, place});
  if (!isNew) throw Engine::NameClash("commands", command, entry->second.Place, place);
  return entry->second.Give;
}

void Game::OnFrame(Connection& wire, const std::string& text) {
  const Frame frame(text);
  const uint32_t req = frame.Req.value_or(0);
  const auto what = [&] { return frame.Name.empty() ? "a message without a name" : ForLog(frame.Name); };
  std::string key;
  try {
    if (!frame.Value) throw JsonError(frame.Fault);
    const auto command = _commands.find(frame.Name);
    if (command == _commands.end()) throw Refused("no such method " + what());
    JsonWriter writer;
    BeginReply(writer, req);
    ConnectedClient& guest = _guests.at(&wire);
    guest.Waits = req != 0;
    command->second.Give(guest, *frame.Value, writer);
    writer.EndMap();
    if (req) wire.Send("_:" + writer.Take());
    return;
  } catch (const Refused& e) {
    key = e.what();
    Complain(LogLevel::Info, what() + " is refused: " + key);
  } catch (const JsonError& e) {
    key = "badRequest";
    Complain(LogLevel::Warning, what() + " cannot be read: " + ForLog(e.what()));
  } catch (const std::exception& e) {
    key = KeyOf(e);
    Complain(LogLevel::Error, what() + " has failed: " + (key == DISK_FULL ? "the disk is full. " : "") + e.what());
  }
  SendRefusal(wire, frame.Req, key);
}

/// A client that sends nonsense all the time gets a line in a while.
void Game::Complain(LogLevel level, const std::string& what) {
  const int64_t now = Time::ToMilliseconds(Time::UtcNow());
  if (std::abs(now - _lastComplaint) < SECOND) return void(++_swallowed);
  _lastComplaint = now;
  const size_t more = std::exchange(_swallowed, 0);
  Log::Write(level, more == 0 ? what : what + " (and " + std::to_string(more) + " more since the last one)");
}

std::string Game::KeyOf(const std::exception& fault) {
  const auto* const file = dynamic_cast<const Engine::FileError*>(&fault);
  const auto* const database = dynamic_cast<const TobuKit::Sqlite3::Sqlite3Exception*>(&fault);
  const bool isFull = (file && file->DiskFull) || (database && (database->Code & 0xFF) == SQLITE_FULL);
  return isFull ? DISK_FULL : "cluster.notExist";
}

void Game::Refuse(Connection& wire, const std::string& frame, const std::string& key) {
  SendRefusal(wire, Frame(frame).Req, key);
}

void Game::Push(const std::string& name, const std::string& json, std::string_view player) {
  for (auto& [wire, guest] : _guests) {
    if (player.empty() || guest.Player == player) wire->Send(name + ":" + json);
  }
}

void Game::PushAt(int64_t time, const std::string& name, const std::string& json, std::string_view player) {
  _later[{std::string(player), name, json}] = time;
}

ConnectedClient& Game::OnConnect(Connection& wire) {
  ConnectedClient& guest = _guests[&wire];
  guest.Line = &wire;
  return guest;
}

void Game::Tick(double seconds) {
  std::erase_if(_later, [&, now = Now()](const auto& push) {
    const auto& [player, name, json] = push.first;
    if (push.second > now) return false;
    Push(name, json, player);
    return true;
  });
  _neighbours->Tick(seconds);
}

void Game::OnDisconnect(Connection& wire) {
  TakeOut(_guests[&wire]);
  _guests.erase(&wire);
}

std::optional<Account> Game::FindAccount(const std::string& token) {
  auto account = Saved.Find<Account>(token.substr(0, ID_SIZE));
  if (account && account->Token != Fingerprint(token)) account.reset();
  return account;
}

std::optional<Account> Game::FindSession(const std::string& session) {
  auto account = Saved.Find<Account>(session.substr(0, ID_SIZE));
  if (account && account->Session != Fingerprint(session)) account.reset();
  return account;
}

void Game::DisconnectAccount(const std::string& account, const ConnectedClient* but) {
  for (auto& [wire, guest] : _guests) {
    if (&guest == but || guest.Account != account) continue;
    TakeOut(guest);
    wire->Send("user.disconnect:{}");
    guest = {wire};
  }
}

void Game::LogIn(ConnectedClient& guest, const Account& account) {
  DisconnectAccount(account.Id, &guest);
  TakeOut(guest);
  const bool isWhole = Saved.Has<Player>(account.Player);  // else the player makes a new avatar first
  guest = {guest.Line, account.Id, isWhole ? account.Player : ""};
}

void Game::TakeOut(ConnectedClient& guest) {
  const std::string area = std::exchange(guest.Area, {});
  guest.Place.reset();
  guest.State = "Normal";
  AreaUserLeaveData news;
  news.Code = guest.Player;
  for (const ConnectedClient* other : ClientsIn(area)) other->Line->Send("area.user.leave:" + ToJson(news));
}

std::vector<ConnectedClient*> Game::ClientsIn(std::string_view area) {
  std::vector<ConnectedClient*> there;
  for (auto& [wire, guest] : _guests) {
    if (!area.empty() && guest.Area == area) there.push_back(&guest);
  }
  return there;
}

ConnectedClient* Game::FindClient(std::string_view player) {
  for (auto& [wire, guest] : _guests) {
    if (!player.empty() && guest.Player == player) return &guest;
  }
  return nullptr;
}

std::vector<ConnectedClient*> Game::Players() {
  std::vector<ConnectedClient*> players;
  for (auto& [wire, guest] : _guests) {
    if (!guest.Player.empty() && !guest.IsBot) players.push_back(&guest);
  }
  return players;
}

// ---- deeds

Transaction::Transaction(Game& world, ConnectedClient& guest)
    : World(world), Me(guest), Code(guest.Player), Now(world.Now()) {}

RecordStore& Transaction::Saved() { return World.Saved; }

void Transaction::TellIn(std::string_view area, std::string_view name, const std::string& json,
                         const ConnectedClient* except) {
  for (const ConnectedClient* guest : World.ClientsIn(area)) {
    if (guest != except) _news.emplace_back(guest->Line, std::string(name) + ":" + json);
  }
}

void Transaction::TellPlayer(std::string_view player, std::string_view name, const std::string& json) {
  const ConnectedClient* const guest = World.FindClient(player);
  if (guest) _news.emplace_back(guest->Line, std::string(name) + ":" + json);
}

void Transaction::Commit() {
  if (std::ranges::any_of(_held, &Any::Changed)) {
    RecordStore::Change change(Saved());
    for (const auto& held : _held) {
      if (held->Changed) held->Put(Saved());
    }
    change.Commit();
  }
  for (const auto& held : _held) held->Changed = false;
  for (auto& [wire, frame] : std::exchange(_news, {})) wire->Send(std::move(frame));
}

}  // namespace Sandbox
