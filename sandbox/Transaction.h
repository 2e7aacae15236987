#pragma once
#include "game/core/records/Coordinate.h"
#include "game/core/records/SharedData.h"
#include "sandbox/Clock.h"
#include "sandbox/RecordStore.h"
#include "sandbox/Refused.h"
#include "sandbox/Server.h"
#include "sandbox/records/Player.h"

namespace Sandbox {

class Game;

/// A connected client, and who and where it is once it has logged in. Nothing of this outlives the connection.
struct ConnectedClient {
  Connection* Link = nullptr;
  std::string Account, Player;
  std::string Area;
  std::optional<Coordinate> Cell;  // none: still at the entry
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  std::string State = "Normal";
  int64_t LastTalk = 0;
  std::string HiddenMessageId;  // the id of what it said last, if that should not be read
  bool ExpectsReply = false;    // for the answer to what it has sent last
  ReplyLists LastResults;       // with this answer
  int64_t AnnouncedFair = 0;    // the start of the fair of which the first news have gone out here
  bool IsBot = false;           // one of the world's own people
};

/// A transaction: something that a player does. It reads and changes records, the player's own and those of others, and
/// tells who shall hear of it. All of that happens together when it is kept, or not at all.
class Transaction {
 public:
  Transaction(Game& world, ConnectedClient& client);

  Game& World;
  ConnectedClient& Client;
  const std::string Code;  // the player's
  const int64_t Now;
  ReplyLists Lists;  // for the player who does it

  /// A record of that player, or of the one who does this. One that was never written has its first values; without a
  /// player or a garden the deed is refused.
  template <class T> const T& Read(std::string_view player = {}) { return Hold<T>(player).Record; }
  template <class T> T& Change(std::string_view player = {}) {
    Held<T>& held = Hold<T>(player);
    held.Changed = true;
    return held.Record;
  }
  /// One that isn't there yet, or starts anew.
  template <class T> T& Reset(std::string_view player) {
    Held<T>* held = Find<T>(player);
    if (!held) _held.push_back(std::unique_ptr<Any>(held = new Held<T>(T::KIND, player)));
    held->Changed = true;
    return held->Record = T();
  }
  template <class T> bool Has(std::string_view player) { return Load<T>(player) != nullptr; }

  /// To the others in the same place.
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

  /// Writes what has changed and then tells who shall hear of it.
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
    for (const auto& held : _held) {
      if (held->Kind == T::KIND && held->Player == player) return static_cast<Held<T>*>(held.get());
    }
    return nullptr;
  }
  /// Null if it was never written.
  template <class T> Held<T>* Load(std::string_view player) {
    if (Held<T>* const held = Find<T>(player)) return held;
    auto record = Saved().Find<T>(player);
    if (!record) return nullptr;
    auto* const held = new Held<T>(T::KIND, player);
    _held.push_back(std::unique_ptr<Any>(held));
    held->Record = std::move(*record);
    if constexpr (requires { held->Record.SetBack(Now); }) held->Changed = held->Record.SetBack(Now);
    return held;
  }
  template <class T> Held<T>& Hold(std::string_view player) {
    if (player.empty()) player = Code;
    if (Held<T>* const held = Load<T>(player)) return *held;
    if constexpr (requires { T::MISSING; }) throw Refused(std::string(T::MISSING));
    auto* const held = new Held<T>(T::KIND, player);
    _held.push_back(std::unique_ptr<Any>(held));
    return *held;
  }
  RecordStore& Saved();

  std::vector<std::unique_ptr<Any>> _held;
  std::vector<std::pair<Connection*, std::string>> _news;
};

}  // namespace Sandbox
