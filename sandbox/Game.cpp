#include "sandbox/Game.h"

#include "engine/base/DuplicateNameError.h"
#include "engine/base/Files.h"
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

/// Sends an error. A request without a number expects no reply, but the player still reads the error, except after
/// leaving an area, when late commands from there are normal.
void SendRefusal(Connection& connection, std::optional<uint32_t> req, const std::string& key) {
  if (req ? *req == 0 : key == "area.lostUser") return;
  JsonWriter writer;
  BeginReply(writer, req);
  writer.Key("name");
  writer.Text(key);
  writer.EndMap();
  connection.Send("error:" + writer.Take());
}

constexpr const char* DISK_FULL = "server.diskFull";

}  // namespace

Game::Game(const std::string& dataFolder, double speedFactor)
    : Saved(dataFolder + "/sandbox.db"),
      DataFolder(dataFolder),
      SpeedFactor(speedFactor),
      State(Saved.Find<WorldState>("").value_or(WorldState())) {
  for (const auto add : CommandRegistrations()) add(*this);
  _bots = std::make_unique<Bots>(*this);
}
Game::~Game() = default;

int64_t Game::Now() const { return Time::ToMilliseconds(Time::UtcNow()) + State.Skipped; }

Game::Answer& Game::NewAnswer(std::string_view command, const std::source_location& at) {
  const std::string place = at.file_name() + (":" + std::to_string(at.line()));
  const auto [entry, isNew] = _commands.try_emplace(std::string(command), Command{{}, place});
  if (!isNew) throw Engine::DuplicateNameError("commands", command, entry->second.SourceLocation, place);
  return entry->second.Execute;
}

void Game::OnFrame(Connection& connection, const std::string& text) {
  const Frame frame(text);
  const uint32_t req = frame.Req.value_or(0);
  const auto name = [&] { return frame.Name.empty() ? "a message without a name" : ForLog(frame.Name); };
  std::string key;
  try {
    if (!frame.Value) throw JsonError(frame.ParseError);
    const auto command = _commands.find(frame.Name);
    if (command == _commands.end()) throw Refused("no such method " + name());
    JsonWriter writer;
    BeginReply(writer, req);
    ConnectedClient& client = _clients.at(&connection);
    client.ExpectsReply = req != 0;
    command->second.Execute(client, *frame.Value, writer);
    writer.EndMap();
    if (req) connection.Send("_:" + writer.Take());
    return;
  } catch (const Refused& e) {
    key = e.what();
    LogThrottled(LogLevel::Info, name() + " is refused: " + key);
  } catch (const JsonError& e) {
    key = "badRequest";
    LogThrottled(LogLevel::Warning, name() + " cannot be read: " + ForLog(e.what()));
  } catch (const std::exception& e) {
    key = ErrorKeyOf(e);
    LogThrottled(LogLevel::Error, name() + " has failed: " + (key == DISK_FULL ? "the disk is full. " : "") + e.what());
  }
  SendRefusal(connection, frame.Req, key);
}

/// Logs at most one message a second, so that a misbehaving client can't flood the log.
void Game::LogThrottled(LogLevel level, const std::string& name) {
  const int64_t now = Time::ToMilliseconds(Time::UtcNow());
  if (std::abs(now - _lastLogTime) < SECOND) return void(++_unloggedCount);
  _lastLogTime = now;
  const size_t more = std::exchange(_unloggedCount, 0);
  Log::Write(level, more == 0 ? name : name + " (and " + std::to_string(more) + " more since the last one)");
}

std::string Game::ErrorKeyOf(const std::exception& fault) {
  const auto* const file = dynamic_cast<const Engine::FileError*>(&fault);
  const auto* const database = dynamic_cast<const TobuKit::Sqlite3::Sqlite3Exception*>(&fault);
  const bool isFull = (file && file->DiskFull) || (database && (database->Code & 0xFF) == SQLITE_FULL);
  return isFull ? DISK_FULL : "cluster.notExist";
}

void Game::Refuse(Connection& connection, const std::string& frame, const std::string& key) {
  SendRefusal(connection, Frame(frame).Req, key);
}

void Game::Push(const std::string& name, const std::string& json, std::string_view player) {
  for (auto& [connection, client] : _clients) {
    if (player.empty() || client.Player == player) connection->Send(name + ":" + json);
  }
}

void Game::PushAt(int64_t time, const std::string& name, const std::string& json, std::string_view player) {
  _scheduledPushes[{std::string(player), name, json}] = time;
}

ConnectedClient& Game::OnConnect(Connection& connection) {
  ConnectedClient& client = _clients[&connection];
  client.Link = &connection;
  return client;
}

void Game::Tick(double seconds) {
  std::erase_if(_scheduledPushes, [&, now = Now()](const auto& push) {
    const auto& [player, name, json] = push.first;
    if (push.second > now) return false;
    Push(name, json, player);
    return true;
  });
  _bots->Tick(seconds);
}

void Game::OnDisconnect(Connection& connection) {
  TakeOut(_clients[&connection]);
  _clients.erase(&connection);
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
  for (auto& [connection, client] : _clients) {
    if (&client == but || client.Account != account) continue;
    TakeOut(client);
    connection->Send("user.disconnect:{}");
    client = {connection};
  }
}

void Game::LogIn(ConnectedClient& client, const Account& account) {
  DisconnectAccount(account.Id, &client);
  TakeOut(client);
  const bool hasPlayer = Saved.Has<Player>(account.Player);  // otherwise the player creates an avatar first
  client = {client.Link, account.Id, hasPlayer ? account.Player : ""};
}

void Game::TakeOut(ConnectedClient& client) {
  Transaction transaction(*this, client);
  transaction.TakeOut(client);
  transaction.Commit();
}

std::vector<ConnectedClient*> Game::ClientsIn(std::string_view area) {
  std::vector<ConnectedClient*> there;
  for (auto& [connection, client] : _clients) {
    if (!area.empty() && client.Area == area) there.push_back(&client);
  }
  return there;
}

ConnectedClient* Game::FindClient(std::string_view player) {
  for (auto& [connection, client] : _clients) {
    if (!player.empty() && client.Player == player) return &client;
  }
  return nullptr;
}

std::vector<ConnectedClient*> Game::Players() {
  std::vector<ConnectedClient*> players;
  for (auto& [connection, client] : _clients) {
    if (!client.Player.empty() && !client.IsBot) players.push_back(&client);
  }
  return players;
}

// ---- transactions

Transaction::Transaction(Game& world, ConnectedClient& client)
    : World(world), Client(client), Code(client.Player), Now(world.Now()), _client(client) {}

Transaction::~Transaction() {
  for (auto& [client, former] : _formerClients) *client = std::move(former);
}

ConnectedClient& Transaction::ChangeClient(ConnectedClient& client) {
  const auto isSame = [&](auto& entry) { return entry.first == &client; };
  if (std::ranges::none_of(_formerClients, isSame)) _formerClients.emplace_back(&client, client);
  return client;
}

void Transaction::TakeOut(ConnectedClient& client) {
  AreaUserLeaveData push;
  push.Code = client.Player;
  PushJsonToArea(client.Area, "area.user.leave", ToJson(push), &client);
  ChangeClient(client).Area.clear();
  client.Cell.reset();
  client.State = "Normal";
}

RecordStore& Transaction::Saved() { return World.Saved; }

void Transaction::PushJsonToArea(std::string_view area, std::string_view name, const std::string& json,
                                 const ConnectedClient* except) {
  for (const ConnectedClient* client : World.ClientsIn(area)) {
    if (client != except) Push(*client, name, json);
  }
}

void Transaction::PushJsonTo(std::string_view player, std::string_view name, const std::string& json) {
  const ConnectedClient* const client = World.FindClient(player);
  if (client) Push(*client, name, json);
}

void Transaction::Push(const ConnectedClient& to, std::string_view name, const std::string& json) {
  _pushes.emplace_back([link = to.Link, frame = std::string(name) + ":" + json] { link->Send(frame); });
}

void Transaction::PushAt(int64_t time, const std::string& name, const std::string& json) {
  _pushes.emplace_back([this, time, name, json] { World.PushAt(time, name, json, Code); });
}

void Transaction::Commit() {
  if (std::ranges::any_of(_records, &Any::Changed)) {
    RecordStore::Batch change(Saved());
    for (const auto& held : _records) {
      if (held->Changed) held->Put(Saved());
    }
    change.Commit();
  }
  for (const auto& held : _records) held->Changed = false;
  _formerClients.clear();
  for (const auto& push : std::exchange(_pushes, {})) push();
}

}  // namespace Sandbox
