#pragma once
#include <deque>
#include <functional>
#include <set>

#include "game/protocol/commands/Visitors.h"
#include "sandbox/Game.h"
#include "sandbox/Tables.h"

namespace Sandbox {

/// Connection of a simulated player. Its commands are executed like those of real clients.
class BotClient : public Connection {
 public:
  BotClient(Game& game, const std::string& player) : _game(game), _me(game.OnConnect(*this)) {
    _me.Player = player;
    _me.IsBot = true;
  }
  ~BotClient() override { _game.OnDisconnect(*this); }

  template <class T> void Ask(const T& command) {
    _game.OnFrame(*this, std::string(T::CommandName) + ":" + ToJson(command));
  }
  void Send(std::string) override {}
  void Disconnect() override {}

 protected:
  Game& _game;
  ConnectedClient& _me;
};

/// A step of a routine; see "routines" in world/crowd.json.
struct StepRow {
  std::string Do, Message, Action, Cell, Code;
  double Seconds = 0;
  int32_t Count = 0;

  void Describe(auto& field) { FIELDS(field, Do, Message, Action, Cell, Code, Seconds, Count); }
};
struct RoutineRow {
  std::string User, When;  // "home" (a player's garden), "visited" (the bot's own), "town" or "invited" (by Visit())
  std::vector<StepRow> Steps;

  void Describe(auto& field) { FIELDS(field, User, When, Steps); }
};

/// A post that a simulated player writes; see "answers" in world/crowd.json.
struct LetterRow {
  std::string User, When, Message;  // "firstDay" of a player, "reply" to a post, or the id of a global topic

  void Describe(auto& field) { FIELDS(field, User, When, Message); }
};
struct LetterRows {
  std::vector<LetterRow> Answers;

  void Describe(auto& field) { FIELDS(field, Answers); }
};

/// Simulated player who repeats the steps of a routine.
class Bot final : public BotClient {
 public:
  /// With a `host`, the bot visits that player's garden, after `number` other visitors.
  Bot(Game& game, const BotRow& row, const RoutineRow& routine, std::string host = {}, size_t number = 0);

  void Tick(double seconds);
  void Send(std::string frame) override;

 private:
  struct Act {
    std::function<void()> Do;
    double Pause = 0;  // seconds until the next action
  };
  using Acts = std::vector<Act>;

  /// Inserts these actions before the planned ones.
  void Interrupt(Acts acts);
  const std::string* AnswerTo(std::string_view line);
  Acts Say(const std::string& message);

  // ---- Places
  bool IsHome(std::string_view player);
  std::string FindHost();
  void GoHome();
  void Enter(const std::string& area);
  /// Returns whether a player is in the same area. Otherwise the routine pauses.
  bool IsPlayerNearby();
  /// Sends a friend request to each new player.
  void MakeFriends(double seconds);
  /// Likes a post that one of the players wrote on their own board or on the bot's, and replies to it.
  void ReadBoards(double seconds);
  void Write(const std::string& topic, std::string_view occasion, const std::string& replyTo);

  // ---- Routine
  void Plan();
  void Do(const StepRow& step);
  /// Skips the next line of speech, which belongs to an action that wasn't possible.
  void SkipNextLine();
  /// Walks next to the host. Each visitor takes another side, so that nobody is hidden.
  void Join();
  Coordinate EntryOf(const std::string& area);
  /// Returns false if the cell can't be reached.
  bool Walk(Coordinate wanted, bool toSeat);
  /// Waters the driest plants of others, or harvests its own. Returns false if there are none.
  bool Tend(bool isHelp, size_t count);
  /// Acts after a pause, as a player does who has to choose. Meanwhile an icon over the bot's head shows the activity.
  void Busy(const char* state, std::function<void()> act);
  /// Cooks in the kitchen of the garden. The bot gets the ingredients for free. Returns false if there is no kitchen.
  bool Make(const std::string& code);
  /// Puts on a piece of clothing in place of those of the same category.
  void Wear(const std::string& code);
  void MovePiece(const std::string& code, Coordinate to);

  const BotRow& _row;
  const RoutineRow& _routine;
  std::string _host;  // player whom the bot visits
  const bool _isInvited, _isVisiting;
  const size_t _side;  // index of the host's side on which the bot stands
  size_t _step = 0, _answers = 0;
  std::deque<Act> _plannedActs;
  double _wait = 0, _untilRequest = 0, _untilReading = 0;
  size_t _readers = 0, _letters = 0;
  std::set<std::string> _requestedFriends;  // players who got a friend request
};

}  // namespace Sandbox
