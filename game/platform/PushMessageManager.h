#pragma once
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Common {

using namespace Halvo;

/// Sends the device's push token to the game server, and handles push messages that the player has opened.
class PushMessageManager final : public QNKit::ComponentSingleton<PushMessageManager> {
 public:
  using Execute = Callback<void(std::shared_ptr<ServerRequestCommand>)>;

  /// Starts receiving tokens and messages from the device. Further calls do nothing.
  void Init(Execute execute);
  void OnTokenReceived(const std::string& token);
  /// `message`: JSON {"title", "from", "data": {"uri"}}.
  void OnMessageReceived(const std::string& message);

 private:
  Execute _execute;
  bool _init = false;
};

}  // namespace Common
