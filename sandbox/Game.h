#pragma once
#include <unordered_map>

#include "game/protocol/records/SuccessData.h"
#include "sandbox/Player.h"
#include "sandbox/Server.h"
#include "sandbox/Store.h"

namespace Sandbox {

/// The answer to a command that cannot be done. The text is the key of the message that the player reads.
struct Refused : std::runtime_error {
  using runtime_error::runtime_error;
};

/// A connected client, and who it is once it has logged in.
struct Guest {
  std::string Account, Player;
  std::string Area;  // where it is
};

/// The game server: answers commands, tells players of each other, and remembers all of them.
class Game {
 public:
  static constexpr size_t ID_SIZE = 16;  // an account's id is the start of its token

  explicit Game(const std::string& dataFolder);

  /// What adds commands to each game: the files of the folder `commands`, see COMMANDS.
  static std::vector<void (*)(Game&)>& Tables() {
    static std::vector<void (*)(Game&)> tables;
    return tables;
  }

  /// Adds a command: a function that takes it, and the player who sent it.
  ///
  ///   game.Add([](Player& player, const UserSettingSaveCommand& asked) { player.Setting.Land = asked.Land; });
  ///
  /// It returns the reply, or nothing if that only says "success", and refuses by throwing Refused. Then nothing has
  /// changed. With a Guest in place of the Player it also answers clients that have not started yet; a const Player is
  /// not saved.
  template <class F> void Add(F answer) { Enter(std::move(answer), &F::operator()); }

  void Welcome(Wire& wire) { _guests[&wire]; }
  void Hear(Wire& wire, const std::string& frame);
  void Leave(Wire& wire) { _guests.erase(&wire); }

  static void Refuse(Wire& wire, const std::string& frame, const std::string& key);
  /// To one player, or to all who are there if no code is given.
  void Push(const std::string& name, const std::string& json, std::string_view player = {});

  /// By the token that the account service gave the device. None if it is not good, or no longer.
  std::optional<Account> FindAccount(const std::string& token);
  /// Lets a client in. One that plays with the same account already is sent away.
  void LogIn(Guest& guest, const Account& account);
  /// Refuses those who have not started.
  Player PlayerOf(const Guest& guest);
  std::vector<Player> PlayersIn(std::string_view area);

  Store Saved;
  const std::string DataFolder;

 private:
  /// Reads the arguments and writes the fields of the reply.
  using Answer = std::function<void(Guest&, const Json& args, JsonWriter& reply)>;

  template <class F, class R, class Who, class Asked> void Enter(F answer, R (F::*)(Who&, const Asked&) const) {
    _commands[std::string(Asked::CommandName)] = [this, answer](Guest& guest, const Json& args, JsonWriter& reply) {
      Asked asked;
      ReadJson(args, asked);
      if constexpr (std::same_as<Who, Guest>) {
        WriteReply<Asked>(reply, [&] { return answer(guest, asked); });
      } else if constexpr (std::is_const_v<Who>) {
        const Player player = PlayerOf(guest);
        WriteReply<Asked>(reply, [&] { return answer(player, asked); });
      } else {
        Store::Change change(Saved);
        Player player = PlayerOf(guest);
        WriteReply<Asked>(reply, [&] { return answer(player, asked); });
        Saved.Put(player.Code, player);
        change.Keep();
      }
    };
  }

  template <class Asked, class F> static void WriteReply(JsonWriter& to, F answer) {
    using Reply = typename Asked::ReplyData;
    Reply reply;
    if constexpr (!std::is_void_v<std::invoke_result_t<F>>) {
      reply = answer();
    } else {
      answer();
      if constexpr (std::derived_from<Reply, SuccessData>) reply.Success = true;
    }
    WriteFields(to, reply);
    if constexpr (std::derived_from<Reply, ResponseData>) {
      if (reply.Lists) WriteFields(to, *reply.Lists);
    }
  }

  std::unordered_map<std::string, Answer> _commands;
  std::unordered_map<Wire*, Guest> _guests;
};

/// In a file of the folder `commands`: what belongs together.
///   COMMANDS(Fishing) { game.Add(...); }
#define COMMANDS(name)                                                                                     \
  static void name(Game& game);                                                                            \
  [[maybe_unused]] static const bool name##IsKnown = (Game::Tables().push_back(&name), true);              \
  static void name([[maybe_unused]] Game& game)

}  // namespace Sandbox
