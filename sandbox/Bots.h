#pragma once
#include "sandbox/Game.h"

namespace Sandbox {

class Bot;

/// Simulated players that keep the world alive. Each is a client without a network connection: it sends the same
/// commands as a player's client and receives the same pushes.
class Bots {
 public:
  /// Resets all bots to the records in the tables.
  explicit Bots(Game& game);
  ~Bots();

  /// Advances all bots by this many seconds.
  void Tick(double seconds);
  /// Sends `count` bots to a player's garden.
  void Visit(const std::string& player, size_t count);

 private:
  void AnswerPlayers();
  void TalkInTopics();

  Game& _game;
  std::vector<std::unique_ptr<Bot>> _residents, _visitors;
  double _untilPost = 0, _untilTopics = 0;
};

}  // namespace Sandbox
