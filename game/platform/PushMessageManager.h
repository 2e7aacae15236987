#pragma once
#include "game/foundation/qnkit/ComponentSingleton.h"
#include "game/protocol/ServerRequestCommand.h"

namespace Common {

using namespace Halvo;

/// Tells the game server where messages reach this device, and hears of those that the player has opened.
class PushMessageManager final : public QNKit::ComponentSingleton<PushMessageManager> {
 public:
  using Execute = Callback<void(std::shared_ptr<ServerRequestCommand>)>;

  /// Once; later calls do nothing.
  void Init(Execute execute);
  void OnTokenReceived(const std::string& token);
  /// As JSON: {"title", "from", "data": {"uri"}}.
  void OnMessageReceived(const std::string& message);

 private:
  Execute _execute;
  bool _init = false;
};

}  // namespace Common
