#pragma once
#include "sandbox/Game.h"

namespace Sandbox {

/// Refusal of the account service: an HTTP status, and an error key that clients know.
struct AccountError : std::runtime_error {
  int Status;
  AccountError(int status, const std::string& key) : runtime_error(key), Status(status) {}
};

/// Account service: knows which device belongs to which player, issues tokens, and moves gardens to other devices.
/// Secrets are stored only as fingerprints.
class Accounts {
 public:
  static constexpr int MAX_TRIES = 5;  // wrong passwords after which an ID is blocked for a while
  static constexpr int64_t BLOCKED = 60 * MINUTE;

  /// `usualStage`: where new players start if their client names no stage. If empty, they create an avatar and play the
  /// tutorial.
  explicit Accounts(Game& game, std::string usualStage = {}) : _game(game), _usualStage(std::move(usualStage)) {}
  /// Calls `method` with a JSON body and returns the result in JSON. Throws an AccountError.
  std::string Answer(const std::string& method, const std::string& body);

 private:
  using Any = TobuKit::Serialization::Json;

  /// Leads to a garden, on whatever device it is now. Stored for an ID or a sign-in account.
  struct GardenLink {
    std::string Account;  // account whose garden is meant, if it had none when this link was created
    std::string Player;   // owner of the garden
  };
  /// Password for moving a garden, stored by the ID that the player types in. Valid until it is used or replaced. Where
  /// the garden is already, it stays valid, since the reply to its first use may have been lost.
  struct Migration : GardenLink {
    static constexpr std::string_view KIND = "migration";
    std::string Salt, Password;
    int64_t Ends = 0;  // 0: used or replaced. Other values don't matter: older servers stored a time here
    int32_t Tries = 0;
    int64_t BlockedUntil = 0;

    void Describe(auto& field) { FIELDS(field, Account, Player, Salt, Password, Ends, Tries, BlockedUntil); }
  };
  /// Sign-in account with the maker of the phone, stored by its name.
  struct SignIn : GardenLink {
    static constexpr std::string_view KIND = "signIn";
    std::string Code;  // fingerprint of a code that is valid for one request

    void Describe(auto& field) { FIELDS(field, Code, Account, Player); }
  };

  Account FindDevice(const std::string& id);
  std::string IssueToken(Account& account);
  /// Creates the player of an account that has none, if its client has named a stage.
  void CreatePlayerIfNeeded(const Account& account);
  /// Returns the player code, or an empty text if there is no garden.
  std::string GardenOf(const GardenLink& link);
  /// Gives the garden to the account `to` and logs its former devices out. `saveLink` changes the records that must be
  /// saved in the same transaction. Returns a new token.
  std::string MoveGarden(Account& to, const std::string& player, const std::function<void()>& saveLink);
  /// Makes links of type T that were created before this account had a garden lead to its garden, wherever that moves.
  template <class T> void CompleteLinks(const std::string& account, const std::string& player);
  std::pair<std::string, SignIn> CheckSignIn(const std::string& code);
  std::string CreateMigration(const Account& account, const std::string& id, const std::string& password);
  std::string ApplyMigration(Account& account, const std::string& typedId, const std::string& password);
  std::string MigrateSigned(const std::string& method, Account& account, const Any& with);

  Game& _game;
  const std::string _usualStage;
  std::string _firstStage;
};

}  // namespace Sandbox
