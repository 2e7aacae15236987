#pragma once
#include "engine/device/Device.h"
#include "game/core/Halvo.h"
#include "game/foundation/serialization/JsonValue.h"

namespace Halvo {

/// Stands in for the phone's account service: keeps what the device is known by in a file that only the player can
/// read, and asks the local server for all else.
class LocalAccount final : public OutsideService, public Owner {
 public:
  explicit LocalAccount(std::string file);
  ~LocalAccount() override { EndAll(); }

  bool Available() const override { return true; }
  Load<std::string> Call(std::string method, std::string arguments) override;

 private:
  struct Known {
    std::string DeviceId, UserToken;

    void Describe(auto& field) {
      field("deviceId", DeviceId);
      field("userToken", UserToken);
    }
  };
  Task<> Ask(std::string method, std::string arguments, Load<std::string> answer);
  void Keep();

  const std::string _file;
  Known _known;
};

/// Stands in for signing in with the maker of the phone. The setting "signInAccount" says as whom; without it nobody is
/// signed in.
class LocalSignIn final : public OutsideService, public Owner {
 public:
  ~LocalSignIn() override { EndAll(); }
  bool Available() const override;
  Load<std::string> Call(std::string method, std::string arguments) override;
};

}  // namespace Halvo
