#include "sandbox/Game.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "game/protocol/Frame.h"

namespace Sandbox {

using Engine::Log;

namespace {

std::string ForLog(std::string_view text) { return Strings::OneLine(text.substr(0, 60)); }

void BeginReply(JsonWriter& to, uint32_t req) {
  to.BeginMap();
  to.Key("_req");
  to.Integer(int64_t(req));
}

void SendRefusal(Wire& wire, uint32_t req, const std::string& key) {
  if (!req) return;
  JsonWriter writer;
  BeginReply(writer, req);
  writer.Key("name");
  writer.Text(key);
  writer.EndMap();
  wire.Send("error:" + writer.Take());
}

}  // namespace

Game::Game(const std::string& dataFolder) : Saved(dataFolder + "/sandbox.db"), DataFolder(dataFolder) {
  for (const auto add : Tables()) add(*this);
}

void Game::Hear(Wire& wire, const std::string& text) {
  const Frame frame(text);
  const uint32_t req = frame.Req.value_or(0);
  const auto what = [&] { return frame.Name.empty() ? "a message without a name" : ForLog(frame.Name); };
  std::string key;
  try {
    if (!frame.Value) throw JsonError(frame.Fault);
    const auto command = _commands.find(frame.Name);
    if (command == _commands.end()) throw Refused("request.invalid");
    JsonWriter writer;
    BeginReply(writer, req);
    command->second(_guests[&wire], *frame.Value, writer);
    writer.EndMap();
    if (req) wire.Send("_:" + writer.Take());
    return;
  } catch (const Refused& e) {
    key = e.what();
    Log::Info(what() + " is refused: " + key);
  } catch (const JsonError& e) {
    key = "badRequest";
    Log::Warning(what() + " cannot be read: " + ForLog(e.what()));
  } catch (const std::exception& e) {
    key = "cluster.notExist";
    Log::Error(what() + " has failed: " + e.what());
  }
  SendRefusal(wire, req, key);
}

void Game::Refuse(Wire& wire, const std::string& frame, const std::string& key) {
  SendRefusal(wire, Frame(frame).Req.value_or(0), key);
}

void Game::Push(const std::string& name, const std::string& json, std::string_view player) {
  for (auto& [wire, guest] : _guests) {
    if (player.empty() || guest.Player == player) wire->Send(name + ":" + json);
  }
}

std::optional<Account> Game::FindAccount(const std::string& token) {
  auto account = Saved.Find<Account>(token.substr(0, ID_SIZE));
  if (account && account->Token != Fingerprint(token)) account.reset();
  return account;
}

void Game::LogIn(Guest& guest, const Account& account) {
  for (auto& [wire, other] : _guests) {
    if (&other == &guest || other.Account != account.Id) continue;
    wire->Send("user.disconnect:{}");
    other = {};
  }
  guest = {account.Id, account.Player, {}};
}

Player Game::PlayerOf(const Guest& guest) {
  auto player = guest.Player.empty() ? std::nullopt : Saved.Find<Player>(guest.Player);
  if (!player) throw Refused("area.lostUser");
  return std::move(*player);
}

std::vector<Player> Game::PlayersIn(std::string_view area) {
  std::vector<Player> players;
  for (auto& [wire, guest] : _guests) {
    if (guest.Area == area) players.push_back(PlayerOf(guest));
  }
  return players;
}

}  // namespace Sandbox
