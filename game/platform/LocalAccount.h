#pragma once
#include "engine/device/Device.h"
#include "game/core/services/LocalPreferences.h"
#include "game/foundation/serialization/JsonValue.h"

namespace Halvo {

/// Stands in for the phone's account service: keeps what the device is known by in a file that only the player can
/// read, and asks the local server for all else. Without that nobody comes back into their garden, so there are two.
class LocalAccount final : public PlatformService, public Owner {
 public:
  /// Both were damaged, and the player has not heard of it yet.
  static constexpr PreferenceKey<bool> IS_LOST{"IsAccountLost"};

  explicit LocalAccount(std::string file);
  ~LocalAccount() override { CancelOwned(); }

  bool Available() const override { return true; }
  AsyncResult<std::string> Call(std::string method, std::string arguments) override;

 private:
  struct Known {
    std::string DeviceId, UserToken;

    void Describe(auto& field) {
      field("deviceId", DeviceId);
      field("userToken", UserToken);
    }
  };
  Task<> Ask(std::string method, std::string arguments, AsyncResult<std::string> answer);
  /// Empty if there is none, none if it is damaged. Then it is put aside.
  static std::optional<Known> Read(const std::string& file);
  void Keep();

  const std::string _file, _second;
  Known _known;
};

/// Stands in for signing in with the maker of the phone. The setting "signInAccount" says as whom; without it nobody is
/// signed in.
class LocalSignIn final : public PlatformService, public Owner {
 public:
  ~LocalSignIn() override { CancelOwned(); }
  bool Available() const override;
  AsyncResult<std::string> Call(std::string method, std::string arguments) override;
};

}  // namespace Halvo
