#pragma once
// The account service that a device belongs to: it gives the player's token, and carries a garden to a new phone.
#include "engine/async/Task.h"
#include "game/core/records/FieldNames.h"
#include "game/foundation/serialization/JsonValue.h"

namespace QNB {

using namespace Engine;

namespace DTO {

struct Error {
  std::string domain = "localhost";
  int32_t code = 0;
  std::string message;  // often a key, for example "user.notFound"

  void Describe(auto& field) { FIELDS(field, domain, code, message); }
};

/// A step of the library, as its log tells it. A token is never part of it.
struct Log {
  std::string step;
  OrderedMap<std::string> extra;  // in the form in which they are written

  static Log Step(std::string step, const Error* error);
  static Log Migration(std::string step, std::string type, const Error* error);
  static Log UserToken(std::string step, const Error* error);
  /// time=2021-05-06T07:08:09+09:00, step=init_start, ...
  std::string ToString() const;
};

}  // namespace DTO

/// The service refuses, or can't be reached.
struct BridgeException : std::runtime_error {
  DTO::Error Error;
  explicit BridgeException(DTO::Error error) : runtime_error(error.message), Error(std::move(error)) {}
};

/// Asks the service. What fails throws a BridgeException.
class QNBase {
 public:
  using Json = TobuKit::Serialization::Json;

  // As the service has them now; empty if there is none.
  static std::string DeviceId() { return Now("getDeviceId"); }
  static std::string UserToken() { return Now("getUserToken"); }

  static Task<> Init();
  static Task<> RegisterDevice();

  // ---- the player's token
  static Task<std::string> CreateUserToken(std::string frmId = {});
  static Task<> CheckUserToken();
  static Task<std::string> ResetUserToken();
  static void PurgeUserToken();

  // ---- by an id and a password that the player writes down
  static Task<std::string> GetUserIdHash();
  static Task<> CreateAccountMigration(std::string id, std::string password);
  static Task<std::string> ApplyAccountMigration(std::string id, std::string password);
  static Task<std::string> CreateUserMigration();
  static Task<std::string> ApplyUserMigration(std::string migrationToken);

  /// By the player's account with the maker of the phone. Each code is good for one question.
  struct GooglePlay {
    static Task<> CreateMigration(std::string authCode, bool overwrite);
    static Task<std::string> ApplyMigration(std::string authCode);
    static Task<> CheckMigration(std::string authCode);
    static Task<> RemoveMigration(std::string authCode, bool force);
  };

  /// Several devices that belong together.
  struct DeviceLink {
    static std::string MigrationKey() { return Now("getDeviceConnectKey"); }
    static Task<std::string> SwitchToActive();
  };

 private:
  using Recorder = std::function<DTO::Log(const DTO::Error*)>;
  static void UpdateDevice();
  /// What the service knows without asking anybody.
  static std::string Now(std::string method);
  static Task<Json> Ask(std::string method, Json::List arguments, Recorder record);
  static Task<std::string> AskToken(std::string method, Json::List arguments, Recorder record);
};

struct Utility {
  struct Token {
    bool IsNew;
    std::string UserToken;
  };
  /// A token that counts: the present one, renewed if it has expired, or the first one.
  static Task<Token> InitUserToken(std::string frmId = {});
  static Task<Token> CheckAndResetUserToken();
  static Task<Token> RecreateUserToken(std::string frmId = {});
};

}  // namespace QNB
