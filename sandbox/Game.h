#pragma once
#include <map>
#include <source_location>
#include <unordered_map>

#include "game/protocol/records/SuccessData.h"
#include "sandbox/Transaction.h"

namespace Sandbox {

/// State of the world that all players share.
struct WorldState {
  static constexpr std::string_view KIND = "world", BY_CALENDAR = "calendar";
  int64_t Skipped = 0;                     // how far the clock was put forward, in milliseconds
  int64_t BoostEventEnd = 0;               // end of an event that prolongs harvest boosts
  int64_t DoubleStart = 0, DoubleEnd = 0;  // start and end of an event that doubles harvests
  int64_t BumperStart = 0, BumperEnd = 0;  // start and end of a time in which all fish bite
  int64_t BoardEnd = 0;                    // end of a pause in which boards can't be read or written
  int64_t OfferEnd = 0;                    // end of the beginners' gacha
  int64_t SaleStart = 0, SaleEnd = 0, WagonStart = 0,
          WagonEnd = 0;  // times of the sale in the shop, and of the visit of the wagon, which is a shop on wheels
  int32_t Sales = 0, Visits = 0;     // number of sales, and of the wagon's visits, for all players so far
  std::string Fair = "start";        // "notice", "start" or "join"; empty: no fair
  std::string Ranking{BY_CALENDAR};  // state of the fair's ranking; empty: no ranking
  std::string LastPlayer;            // code of the player who logged in last
  // Fields that aren't saved:
  std::string QuestToClear;      // quest that LastPlayer completes with the next command; set by ChangeWorld()
  int64_t MaintenanceStart = 0;  // 0: no maintenance is planned

  void Describe(auto& field) {
    FIELDS(field, Skipped, BoostEventEnd, DoubleStart, DoubleEnd, BumperStart, BumperEnd, BoardEnd, OfferEnd, SaleStart,
           SaleEnd, WagonStart, WagonEnd, Sales, Visits, Fair, Ranking, LastPlayer);
  }
};

class Bots;

/// Game server: executes the commands of clients, pushes news to them and stores all players.
class Game {
 public:
  static constexpr size_t ID_SIZE = 16;    // length of an account's ID, which is the beginning of its token
  static constexpr size_t MAX_GUESTS = 5;  // maximum number of players in one area

  /// `speedFactor`: how many times faster plants grow and other waiting times pass.
  explicit Game(const std::string& dataFolder, double speedFactor = 1);
  ~Game();

  /// Functions that add commands to a new game; see COMMANDS.
  static std::vector<void (*)(Game&)>& CommandRegistrations() {
    static std::vector<void (*)(Game&)> families;
    return families;
  }

  /// Adds a command: a function that takes the command, and the Transaction in which the sending player executes it.
  ///
  ///   game.Add([](Transaction& transaction, const UserTutorialEndCommand&) {
  ///     transaction.Change<Player>().IsTutorial = false;
  ///   });
  ///
  /// The function returns the reply, or nothing if the reply only says "success". To refuse the command, it throws
  /// Refused; then nothing is changed. A function that needs only one record of the sending player can take that in
  /// place of the Transaction, as const if it only reads it. One that takes a ConnectedClient also answers clients that
  /// haven't logged in yet.
  template <class F> void Add(F answer, std::source_location at = std::source_location::current()) {
    Register(std::move(answer), &F::operator(), at);
  }
  /// Adds a command whose answer is a named function.
  template <class R, class Context, class CommandType>
  void Add(R (*answer)(Context&, const CommandType&), std::source_location at = std::source_location::current()) {
    Add([answer](Context& who, const CommandType& command) { return answer(who, command); }, at);
  }

  ConnectedClient& OnConnect(Connection& connection);
  void OnFrame(Connection& connection, const std::string& frame);
  void OnDisconnect(Connection& connection);

  /// Returns the key of the message that players read after this exception.
  static std::string ErrorKeyOf(const std::exception& fault);
  static void Refuse(Connection& connection, const std::string& frame, const std::string& key);
  /// Sends a push to one player, or to all who are connected if `player` is empty.
  void Push(const std::string& name, const std::string& json, std::string_view player = {});

  /// Sends a push at `time`. If the same push is already scheduled for this player, it is only rescheduled.
  void PushAt(int64_t time, const std::string& name, const std::string& json, std::string_view player);

  /// Returns the account with this token of the account service, or none if the token isn't valid (any more).
  std::optional<Account> FindAccount(const std::string& token);
  /// Returns the account with this session ID, which the client has received in exchange for its token.
  std::optional<Account> FindSession(const std::string& session);
  /// Creates the player of an account that has none yet. `stage` is how far the player has come: "garden" or "all", see
  /// --help.
  void CreatePlayer(const Account& account, std::string_view stage);
  /// Logs a client in. Another client with the same account is disconnected.
  void LogIn(ConnectedClient& client, const Account& account);
  /// Disconnects all clients of this account except `but`, after telling them why.
  void DisconnectAccount(const std::string& account, const ConnectedClient* but = nullptr);

  /// Removes a client from its area and notifies the other clients there.
  void TakeOut(ConnectedClient& client);
  std::vector<ConnectedClient*> ClientsIn(std::string_view area);
  /// Returns the client of this player, or null if the player isn't connected.
  ConnectedClient* FindClient(std::string_view player);
  /// Returns the clients of all logged-in players, without bots.
  std::vector<ConnectedClient*> Players();

  /// Called regularly: sends scheduled pushes and lets the bots act.
  void Tick(double seconds);

  /// Returns the world's time in milliseconds since 1970.
  int64_t Now() const;
  /// Returns how long something takes at the speed of this game.
  int64_t ScaledDuration(int64_t milliseconds) const {
    return std::max<int64_t>(1, int64_t(double(milliseconds) / SpeedFactor));
  }
  int32_t StaminaInterval() const { return int32_t(ScaledDuration(3 * MINUTE)); }

  /// Changes the world's state, see --help. Throws a JsonError for unknown changes. Returns whether clients must reload
  /// everything.
  bool ChangeWorld(const Json& changes);
  /// Announces the planned maintenance, if there is one, to this player or to all.
  void PushMaintenance(std::string_view player = {});
  void SaveWorld() { Saved.Put("", State); }

  RecordStore Saved;
  const std::string DataFolder;
  const double SpeedFactor;
  std::string Address;  // address of the web pages that the game opens
  WorldState State;

 private:
  /// Reads the command's arguments and writes the fields of its reply.
  using Answer = std::function<void(ConnectedClient&, const Json& args, JsonWriter& reply)>;
  struct Command {
    Answer Execute;
    std::string SourceLocation;  // source file and line
  };

  template <class F, class R, class Context, class CommandType>
  void Register(F answer, R (F::*)(Context&, const CommandType&) const, const std::source_location& at) {
    NewAnswer(CommandType::CommandName, at) = [this, answer](ConnectedClient& client, const Json& args,
                                                             JsonWriter& reply) {
      CommandType command;
      ReadJson(args, command);
      if constexpr (std::same_as<Context, ConnectedClient>) {
        ConfirmOldResults(client);
        WriteReply<CommandType>(reply, [&] { return answer(client, command); });
      } else {
        if (client.Player.empty()) throw Refused("area.lostUser");
        Transaction transaction(*this, client);
        ClearDeliveredResults(transaction);
        const bool isCleared =
            !State.QuestToClear.empty() &&
            ClearOnDemand(transaction);  // comes first, so that the totals in the reply include the rewards
        WriteReply<CommandType>(reply, [&] {
          if constexpr (std::same_as<Context, Transaction>) return answer(transaction, command);
          else if constexpr (std::is_const_v<Context>)
            return answer(transaction.Read<std::remove_const_t<Context>>(), command);
          else return answer(transaction.Change<Context>(), command);
        });
        WriteFields(reply, transaction.Lists);
        transaction.Commit();
        if (isCleared) State.QuestToClear.clear();
        if (!client.ExpectsReply) return;
        client.LastResults = std::move(transaction.Lists);
        client.LastResultsTime = transaction.Now;
      }
    };
  }

  template <class CommandType, class F> static void WriteReply(JsonWriter& to, F answer) {
    using Reply = typename CommandType::ReplyData;
    if constexpr (std::is_void_v<std::invoke_result_t<F>>) {
      Reply reply;
      answer();
      if constexpr (std::derived_from<Reply, SuccessData>) reply.Success = true;
      WriteFields(to, reply);
    } else {
      const Reply reply = answer();
      WriteFields(to, reply);
    }
  }

  Answer& NewAnswer(std::string_view command, const std::source_location& at);
  bool ClearOnDemand(Transaction& transaction);
  /// Forgets results that the client has received: it has the last reply if it now waits for another one. Commands
  /// without a reply prove nothing, since clients send some of them right after others.
  static void ClearDeliveredResults(Transaction& transaction);
  /// Does the same for results that were sent some seconds ago. Heartbeats call it, which may cross a newer reply.
  void ConfirmOldResults(ConnectedClient& client);
  void LogThrottled(LogLevel level, const std::string& what);

  std::unordered_map<std::string, Command> _commands;
  std::unordered_map<Connection*, ConnectedClient> _clients;
  std::unique_ptr<Bots> _bots;
  std::map<std::array<std::string, 3>, int64_t>
      _scheduledPushes;  // scheduled pushes: player, name and JSON, with their time
  int64_t _lastLogTime = 0;
  size_t _unloggedCount = 0;  // number of messages left out since the last logged one
};

/// Registers the commands of a topic, in a file of the folder `commands`:
#define COMMANDS(name)                                                                                                \
  static void name##Commands(Game& game);                                                                             \
  [[maybe_unused]] static const bool name##IsKnown = (Game::CommandRegistrations().push_back(&name##Commands), true); \
  static void name##Commands([[maybe_unused]] Game& game)

}  // namespace Sandbox
