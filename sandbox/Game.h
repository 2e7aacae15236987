#pragma once
#include <map>
#include <source_location>
#include <unordered_map>

#include "game/protocol/records/SuccessData.h"
#include "sandbox/Transaction.h"

namespace Sandbox {

/// What applies to all players, and how far the clock was put forward.
struct WorldState {
  static constexpr std::string_view KIND = "world", BY_CALENDAR = "calendar";
  int64_t Skipped = 0;                                               // milliseconds
  int64_t BoostEventEnd = 0;                                         // an event: longer harvest boosts
  int64_t DoubleStart = 0, DoubleEnd = 0;                            // another one: twice the harvest
  int64_t BumperStart = 0, BumperEnd = 0;                            // a time when all fish bite
  int64_t BoardEnd = 0;                                              // until then nobody can read or write on boards
  int64_t OfferEnd = 0;                                              // of a gacha for beginners
  int64_t SaleStart = 0, SaleEnd = 0, WagonStart = 0, WagonEnd = 0;  // in the shop, and of the one on wheels
  int32_t Sales = 0, Visits = 0;                                     // that there were so far, with these
  std::string Fair = "start";        // "notice", "start" or "join"; empty: there is none
  std::string Ranking{BY_CALENDAR};  // its state; empty: there is none
  std::string LastPlayer;            // who logged in last
  // Not kept:
  std::string QuestToClear;      // the quest whose end that player hears of next
  int64_t MaintenanceStart = 0;  // 0 if there is none to come

  void Describe(auto& field) {
    FIELDS(field, Skipped, BoostEventEnd, DoubleStart, DoubleEnd, BumperStart, BumperEnd, BoardEnd, OfferEnd, SaleStart,
           SaleEnd, WagonStart, WagonEnd, Sales, Visits, Fair, Ranking, LastPlayer);
  }
};

class Bots;

/// The game server: answers commands, tells players of each other, and remembers all of them.
class Game {
 public:
  static constexpr size_t ID_SIZE = 16;    // an account's id is the start of its token
  static constexpr size_t MAX_GUESTS = 5;  // in one place

  /// Hurry: so many times faster grows what takes its time.
  explicit Game(const std::string& dataFolder, double hurry = 1);
  ~Game();

  /// What adds commands to each game: the files of the folder `commands`, see COMMANDS.
  static std::vector<void (*)(Game&)>& CommandRegistrations() {
    static std::vector<void (*)(Game&)> families;
    return families;
  }

  /// Adds a command: a function that takes it, and the deed that it is for the player who sent it.
  ///
  ///   game.Add([](Deed& deed, const UserTutorialEndCommand&) { deed.Change<Player>().IsTutorial = false; });
  ///
  /// It returns the reply, or nothing if that only says "success", and refuses by throwing Refused. Then nothing has
  /// changed. What needs only one record of the player's own may take that in place of the deed, const if it stays as
  /// it is. With a Guest it also answers clients that have not started yet.
  template <class F> void Add(F answer, std::source_location at = std::source_location::current()) {
    Register(std::move(answer), &F::operator(), at);
  }
  /// One that is a function with a name.
  template <class R, class Who, class Asked>
  void Add(R (*answer)(Who&, const Asked&), std::source_location at = std::source_location::current()) {
    Add([answer](Who& who, const Asked& asked) { return answer(who, asked); }, at);
  }

  ConnectedClient& OnConnect(Connection& connection);
  void OnFrame(Connection& connection, const std::string& frame);
  void OnDisconnect(Connection& connection);

  /// What players are told of something that went wrong here.
  static std::string ErrorKeyOf(const std::exception& fault);
  static void Refuse(Connection& connection, const std::string& frame, const std::string& key);
  /// To one player, or to all who are there if no code is given.
  void Push(const std::string& name, const std::string& json, std::string_view player = {});

  /// The same, once that time has come. What a player is to hear already is only put off.
  void PushAt(int64_t time, const std::string& name, const std::string& json, std::string_view player);

  /// By the token that the account service gave the device. None if it is not good, or no longer.
  std::optional<Account> FindAccount(const std::string& token);
  /// The same by what the client got for its token.
  std::optional<Account> FindSession(const std::string& session);
  /// Makes a player of an account that has none, who has come as far as this: "garden" or "all", see --help.
  void CreatePlayer(const Account& account, std::string_view stage);
  /// Lets a client in. One that plays with the same account already is sent away.
  void LogIn(ConnectedClient& client, const Account& account);
  /// Whoever plays with this account hears that it is over. One guest may stay.
  void DisconnectAccount(const std::string& account, const ConnectedClient* but = nullptr);

  /// Takes a guest out of the place where it is, and tells the others.
  void TakeOut(ConnectedClient& client);
  std::vector<ConnectedClient*> ClientsIn(std::string_view area);
  /// Null if the player is not there.
  ConnectedClient* FindClient(std::string_view player);
  /// All who have started, without neighbours.
  std::vector<ConnectedClient*> Players();

  /// So many seconds have passed: neighbours go on.
  void Tick(double seconds);

  /// The time in this world, in milliseconds since 1970.
  int64_t Now() const;
  /// How long something takes here.
  int64_t ScaledDuration(int64_t milliseconds) const {
    return std::max<int64_t>(1, int64_t(double(milliseconds) / SpeedFactor));
  }
  int32_t StaminaInterval() const { return int32_t(ScaledDuration(3 * MINUTE)); }

  /// Changes the world on demand, see --help. Throws a JsonError if it is asked for something else. Clients must read
  /// everything anew if this says so.
  bool ChangeWorld(const Json& asked);
  /// To all, or to one who comes later. Nothing if there is none to come.
  void PushMaintenance(std::string_view player = {});
  void SaveWorld() { Saved.Put("", State); }

  RecordStore Saved;
  const std::string DataFolder;
  const double SpeedFactor;
  std::string Address;  // of the web pages around the game
  WorldState State;

 private:
  /// Reads the arguments and writes the fields of the reply.
  using Answer = std::function<void(ConnectedClient&, const Json& args, JsonWriter& reply)>;
  struct Command {
    Answer Give;
    std::string Place;  // in the sources
  };

  template <class F, class R, class Who, class Asked>
  void Register(F answer, R (F::*)(Who&, const Asked&) const, const std::source_location& at) {
    NewAnswer(Asked::CommandName, at) = [this, answer](ConnectedClient& client, const Json& args, JsonWriter& reply) {
      Asked asked;
      ReadJson(args, asked);
      if constexpr (std::same_as<Who, ConnectedClient>) {
        WriteReply<Asked>(reply, [&] { return answer(client, asked); });
      } else {
        if (client.Player.empty()) throw Refused("area.lostUser");
        Transaction transaction(*this, client);
        ClearDeliveredResults(transaction);
        const bool isCleared =
            !State.QuestToClear.empty() && ClearOnDemand(transaction);  // sums in the answer hold what that gives
        WriteReply<Asked>(reply, [&] {
          if constexpr (std::same_as<Who, Transaction>) return answer(transaction, asked);
          else if constexpr (std::is_const_v<Who>) return answer(transaction.Read<std::remove_const_t<Who>>(), asked);
          else return answer(transaction.Change<Who>(), asked);
        });
        if (isCleared) State.QuestToClear.clear();
        WriteFields(reply, transaction.Lists);
        transaction.Commit();
        client.LastResults = client.ExpectsReply ? std::move(transaction.Lists) : ReplyLists();
      }
    };
  }

  template <class Asked, class F> static void WriteReply(JsonWriter& to, F answer) {
    using Reply = typename Asked::ReplyData;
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
  /// Whoever asks for more has the answer before.
  static void ClearDeliveredResults(Transaction& transaction);
  void LogThrottled(LogLevel level, const std::string& what);

  std::unordered_map<std::string, Command> _commands;
  std::unordered_map<Connection*, ConnectedClient> _clients;
  std::unique_ptr<Bots> _bots;
  std::map<std::array<std::string, 3>, int64_t> _later;  // pushes: to whom, name, text; and when
  int64_t _lastComplaint = 0;
  size_t _swallowed = 0;  // complaints since then
};

/// In a file of the folder `commands`: what belongs together.
///   COMMANDS(Fishing) { game.Add(...); }
#define COMMANDS(name)                                                                                                \
  static void name##Commands(Game& game);                                                                             \
  [[maybe_unused]] static const bool name##IsKnown = (Game::CommandRegistrations().push_back(&name##Commands), true); \
  static void name##Commands([[maybe_unused]] Game& game)

}  // namespace Sandbox
