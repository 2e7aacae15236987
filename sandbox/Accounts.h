#pragma once
#include "sandbox/Game.h"

namespace Sandbox {

/// The service refuses: a status for the web, and a key that clients know.
struct AccountError : std::runtime_error {
  int Status;
  AccountError(int status, const std::string& key) : runtime_error(key), Status(status) {}
};

/// The account service: knows which device plays as whom, gives out tokens, and carries gardens to other devices. Of
/// all secrets it keeps only fingerprints.
class Accounts {
 public:
  static constexpr int64_t MIGRATION_LIFETIME = 7 * 24 * 60 * MINUTE;
  static constexpr int MAX_TRIES = 5;  // with a wrong password

  /// New players whose client names no stage begin at this one. Empty: they make an avatar, and learn the first steps.
  explicit Accounts(Game& game, std::string usualStage = {}) : _game(game), _usualStage(std::move(usualStage)) {}
  /// The answer in JSON. Throws an AccountError.
  std::string Answer(const std::string& method, const std::string& body);

 private:
  using Any = TobuKit::Serialization::Json;

  /// Where a garden can be fetched from. It leads to the garden, on whatever device that is by then.
  struct Way {
    std::string Account;  // that had no garden yet
    std::string Player;   // whose garden it is
  };
  /// By the garden's id: a password that counts once and for a while.
  struct Migration : Way {
    static constexpr std::string_view KIND = "migration";
    std::string Salt, Password;
    int64_t Ends = 0;
    int32_t Tries = 0;

    void Describe(auto& field) { FIELDS(field, Account, Player, Salt, Password, Ends, Tries); }
  };
  /// Somebody's account with the maker of the phone.
  struct SignIn : Way {
    static constexpr std::string_view KIND = "signIn";
    std::string Code;  // good for one question

    void Describe(auto& field) { FIELDS(field, Code, Account, Player); }
  };

  Account Device(const std::string& id);
  std::string GiveToken(Account& account);
  /// Who has no avatar yet begins at the stage that their client names, also if they have seen the title before.
  void SettleNewcomer(const Account& account);
  /// Empty if there is none.
  std::string GardenOf(const Way& way);
  /// The device plays on with that garden. Who has had it lets go.
  std::string Take(Account& to, const std::string& player);
  std::pair<std::string, SignIn> Signed(const std::string& code);
  std::string Migrate(const std::string& method, Account& account, const Any& with);
  std::string MigrateSigned(const std::string& method, Account& account, const Any& with);

  Game& _game;
  const std::string _usualStage;
  std::string _firstStage;
};

}  // namespace Sandbox
