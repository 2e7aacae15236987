#pragma once
// Client of the account service, which identifies the device, issues the player's token, and moves a garden to another
// phone.
#include "engine/async/Task.h"
#include "game/core/records/FieldNames.h"
#include "game/foundation/serialization/JsonValue.h"

namespace QNB {

using namespace Engine;

namespace DTO {

struct Error {
  std::string domain = "localhost";
  int32_t code = 0;
  std::string message;  // often a key such as "user.notFound"

  void Describe(auto& field) { FIELDS(field, domain, code, message); }
};

/// Log entry for a call to the service. Never contains a token.
struct Log {
  std::string step;
  OrderedMap<std::string> extra;  // written in this order

  static Log Step(std::string step, const Error* error);
  static Log Migration(std::string step, std::string type, const Error* error);
  static Log UserToken(std::string step, const Error* error);
  /// Returns "time=2021-05-06T07:08:09+09:00, step=init_start, ...".
  std::string ToString() const;
};

}  // namespace DTO

/// Thrown when the service returns an error or can't be reached.
struct BridgeException : std::runtime_error {
  DTO::Error Error;
  explicit BridgeException(DTO::Error error) : runtime_error(error.message), Error(std::move(error)) {}
};

/// Calls to the account service. On failure they throw a BridgeException.
class QNBase {
 public:
  using Json = TobuKit::Serialization::Json;

  // Return the stored value, or an empty text if there is none.
  static std::string DeviceId() { return CallAtOnce("getDeviceId"); }
  static std::string UserToken() { return CallAtOnce("getUserToken"); }

  static Task<> Init();
  static Task<> RegisterDevice();

  // ---- The player's token
  static Task<std::string> CreateUserToken(std::string frmId = {});
  static Task<> CheckUserToken();
  static Task<std::string> ResetUserToken();
  static void PurgeUserToken();

  // ---- Moving a garden with an id and a password
  static Task<std::string> GetUserIdHash();
  static Task<> CreateAccountMigration(std::string id, std::string password);
  static Task<std::string> ApplyAccountMigration(std::string id, std::string password);
  static Task<std::string> CreateUserMigration();
  static Task<std::string> ApplyUserMigration(std::string migrationToken);

  /// Moves a garden with the player's account at the phone's manufacturer. Each `authCode` can be used once.
  struct GooglePlay {
    static Task<> CreateMigration(std::string authCode, bool overwrite);
    static Task<std::string> ApplyMigration(std::string authCode);
    static Task<> CheckMigration(std::string authCode);
    static Task<> RemoveMigration(std::string authCode, bool force);
  };

  /// Several devices that share one garden.
  struct DeviceLink {
    static std::string MigrationKey() { return CallAtOnce("getDeviceConnectKey"); }
    static Task<std::string> SwitchToActive();
  };

 private:
  using LogBuilder = std::function<DTO::Log(const DTO::Error*)>;
  static void UpdateDevice();
  /// Calls a method that answers without the network. Returns an empty text if it fails.
  static std::string CallAtOnce(std::string method);
  static Task<Json> Request(std::string method, Json::List arguments, LogBuilder makeLog);
  static Task<std::string> RequestToken(std::string method, Json::List arguments, LogBuilder makeLog);
};

struct Utility {
  struct Token {
    bool IsNew;
    std::string UserToken;
  };
  /// Returns a valid token: the present one, a new one if that has expired, or the first one of a new player.
  static Task<Token> InitUserToken(std::string frmId = {});
  static Task<Token> CheckAndResetUserToken();
  static Task<Token> RecreateUserToken(std::string frmId = {});
};

}  // namespace QNB
