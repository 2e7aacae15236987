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
  static constexpr int64_t KEY_LASTS = 7 * 24 * 60 * MINUTE;
  static constexpr int MOST_TRIES = 5;  // with a wrong password

  explicit Accounts(Game& game) : _game(game) {}
  /// The answer in JSON. Throws an AccountError.
  std::string Answer(const std::string& method, const std::string& body);

 private:
  using Any = TobuKit::Serialization::Json;

  /// A garden that waits to be fetched, by its id: a password that counts once and for a while.
  struct Migration {
    static constexpr std::string_view KIND = "migration";
    std::string Account, Salt, Password;
    int64_t Ends = 0;
    int32_t Tries = 0;

    void Describe(auto& field) { FIELDS(field, Account, Salt, Password, Ends, Tries); }
  };
  /// Somebody's account with the maker of the phone.
  struct SignIn {
    static constexpr std::string_view KIND = "signIn";
    std::string Code;     // good for one question
    std::string Account;  // whose garden it leads to

    void Describe(auto& field) { FIELDS(field, Code, Account); }
  };

  Account Device(const std::string& id);
  std::string GiveToken(Account& account);
  /// Who has no avatar yet begins at the stage that their client names, also if they have seen the title before.
  void SettleNewcomer(const Account& account);
  /// The device plays on with what the other account had, which lets go of it.
  std::string Take(Account& to, const std::string& from);
  std::pair<std::string, SignIn> Signed(const std::string& code);
  std::string Migrate(const std::string& method, Account& account, const Any& with);
  std::string MigrateSigned(const std::string& method, Account& account, const Any& with);

  Game& _game;
  std::string _firstStage;  // empty: they make an avatar, and learn the first steps
};

}  // namespace Sandbox
