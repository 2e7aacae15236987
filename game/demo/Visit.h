#pragma once
#include "game/protocol/VeskClient.h"

namespace Demo {

using namespace Halvo;

/// Comes to the server that the settings name, as a new player the first time, and stays. When the connection breaks
/// it comes again, unless the same player has come with another device.
class Visit final : public Component {
 public:
  struct Player {
    std::string Name;
    int64_t Coins = 0;
  };
  Event<Player> Arrived;
  Event<std::string> Lost;  // says to players what becomes of it

  void OnStart() override;

 private:
  Task<> KeepComing();
  Task<Player> Come();
  /// The answer, or a runtime_error with the message for players.
  template <class T> Task<std::shared_ptr<typename T::ReplyData>> Ask(T command);

  Ref<VeskClient> _client;
  bool _sentAway = false;
};

}  // namespace Demo
