#pragma once
#include <functional>

#include "game/core/records/Coordinate.h"
#include "game/core/records/SharedData.h"
#include "sandbox/Clock.h"
#include "sandbox/RecordStore.h"
#include "sandbox/Refused.h"
#include "sandbox/Server.h"
#include "sandbox/records/Player.h"

namespace Sandbox {

class Game;

/// A connected client, and its player's state. None of this outlives the connection.
struct ConnectedClient {
  Connection* Link = nullptr;
  std::string Account, Player;
  std::string Area;
  std::optional<Coordinate> Cell;  // empty: the player is still at the entrance
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  std::string State = "Normal";
  int64_t LastTalk = 0;
  std::string HiddenMessageId;  // ID of the client's last chat message if that was refused
  bool ExpectsReply = false;    // whether the client expects a reply to its last request
  ReplyLists LastResults;       // drops and similar lists that were sent with the last reply
  int64_t LastResultsTime = 0;  // when LastResults were sent
  int64_t AnnouncedFair = 0;    // start of the fair that was last announced to this client
  bool IsBot = false;           // whether this is a simulated player
};

/// Something that a player does. It reads and changes records of this player and others, and collects pushes. Commit()
/// saves all changes and then sends the pushes; without it nothing happens.
class Transaction {
 public:
  Transaction(Game& world, ConnectedClient& client);
  /// Restores all clients that were changed since the last successful Commit().
  ~Transaction();

  Game& World;
  const ConnectedClient& Client;
  const std::string Code;  // code of the player who sent the command
  const int64_t Now;
  ReplyLists Lists;  // drops and similar lists for the sending player's reply

  /// Returns a player's record for reading or changing; without `player`, that of the sender. A record that was never
  /// saved has its default values, but without a player or a garden the command is refused.
  template <class T> const T& Read(std::string_view player = {}) { return Hold<T>(player).Record; }
  template <class T> T& Change(std::string_view player = {}) {
    Held<T>& held = Hold<T>(player);
    held.Changed = true;
    return held.Record;
  }
  /// Creates the record or resets it to its default values.
  template <class T> T& Reset(std::string_view player) {
    Held<T>* held = Find<T>(player);
    if (!held) _records.push_back(std::unique_ptr<Any>(held = new Held<T>(T::KIND, player)));
    held->Changed = true;
    return held->Record = T();
  }
  template <class T> bool Has(std::string_view player) { return Load<T>(player) != nullptr; }

  /// Returns the state of the sender's client for changing.
  ConnectedClient& ChangeClient() { return ChangeClient(_client); }
  ConnectedClient& ChangeClient(ConnectedClient& client);
  /// Removes a client from its area and notifies the other clients there.
  void TakeOut(ConnectedClient& client);

  /// Sends a push to the others in the sender's area.
  template <class T> void PushToOthers(std::string_view name, const T& news) {
    PushJsonToArea(Client.Area, name, ToJson(news), &Client);
  }
  template <class T> void PushToArea(std::string_view name, const T& news) {
    PushJsonToArea(Client.Area, name, ToJson(news));
  }
  template <class T> void PushTo(std::string_view player, std::string_view name, const T& news) {
    PushJsonTo(player, name, ToJson(news));
  }
  void PushJsonToArea(std::string_view area, std::string_view name, const std::string& json,
                      const ConnectedClient* except = nullptr);
  void PushJsonTo(std::string_view player, std::string_view name, const std::string& json);
  /// Schedules a push to the sender, see Game::PushAt().
  void PushAt(int64_t time, const std::string& name, const std::string& json);

  /// Saves all changed records, then sends the pushes.
  void Commit();

 private:
  struct Any {
    const std::string_view Kind;
    const std::string Player;
    bool Changed = false;

    Any(std::string_view kind, std::string_view player) : Kind(kind), Player(player) {}
    virtual ~Any() = default;
    virtual void Put(RecordStore& store) const = 0;
  };
  template <class T> struct Held final : Any {
    T Record;
    using Any::Any;
    void Put(RecordStore& store) const override { store.Put(Player, Record); }
  };

  template <class T> Held<T>* Find(std::string_view player) {
    for (const auto& held : _records) {
      if (held->Kind == T::KIND && held->Player == player) return static_cast<Held<T>*>(held.get());
    }
    return nullptr;
  }
  /// Returns null if the record was never saved.
  template <class T> Held<T>* Load(std::string_view player) {
    if (Held<T>* const held = Find<T>(player)) return held;
    auto record = Saved().Find<T>(player);
    if (!record) return nullptr;
    auto* const held = new Held<T>(T::KIND, player);
    _records.push_back(std::unique_ptr<Any>(held));
    held->Record = std::move(*record);
    if constexpr (requires { held->Record.SetBack(Now); }) held->Changed = held->Record.SetBack(Now);
    return held;
  }
  template <class T> Held<T>& Hold(std::string_view player) {
    if (player.empty()) player = Code;
    if (Held<T>* const held = Load<T>(player)) return *held;
    if constexpr (requires { T::MISSING; }) throw Refused(std::string(T::MISSING));
    auto* const held = new Held<T>(T::KIND, player);
    _records.push_back(std::unique_ptr<Any>(held));
    return *held;
  }
  RecordStore& Saved();
  void Push(const ConnectedClient& to, std::string_view name, const std::string& json);

  ConnectedClient& _client;
  std::vector<std::pair<ConnectedClient*, ConnectedClient>> _formerClients;  // changed clients, with their former state
  std::vector<std::unique_ptr<Any>> _records;
  std::vector<std::function<void()>> _pushes;
};

}  // namespace Sandbox
