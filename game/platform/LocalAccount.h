#pragma once
#include "engine/device/Device.h"
#include "game/core/services/LocalPreferences.h"
#include "game/foundation/serialization/JsonValue.h"

namespace Halvo {

/// Simulates the phone's account service. Stores the device's id and the player's token in a file that only the user
/// can read, and forwards all other calls to the local server. Without the id players lose their garden, so there are
/// two copies of the file.
class LocalAccount final : public PlatformService, public Owner {
 public:
  /// Set when both files were damaged, until the player begins anew or has moved a garden to this phone.
  static constexpr PreferenceKey<bool> IS_LOST{"IsAccountLost"};

  explicit LocalAccount(std::string file);
  ~LocalAccount() override { CancelOwned(); }

  bool Available() const override { return true; }
  AsyncResult<std::string> Call(std::string method, std::string arguments) override;

 private:
  struct Identity {
    std::string DeviceId, UserToken;

    void Describe(auto& field) {
      field("deviceId", DeviceId);
      field("userToken", UserToken);
    }
  };
  Task<> Ask(std::string method, std::string arguments, AsyncResult<std::string> answer);
  /// Returns an empty value if the file doesn't exist. If it is damaged, renames it and returns null.
  static std::optional<Identity> Read(const std::string& file);
  void Save();

  const std::string _file, _copy;
  Identity _identity;
};

/// Simulates signing in with the phone manufacturer's account. The setting "signInAccount" is the account's name; if it
/// is empty, signing in fails.
class LocalSignIn final : public PlatformService, public Owner {
 public:
  ~LocalSignIn() override { CancelOwned(); }
  bool Available() const override;
  AsyncResult<std::string> Call(std::string method, std::string arguments) override;
};

}  // namespace Halvo
