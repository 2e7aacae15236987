#pragma once
#include "sandbox/Game.h"

namespace Sandbox {

class Bot;

/// The world's own people. Each is a client without a line: what it does goes through the same answers as what players
/// do, and it hears what they hear.
class Bots {
 public:
  /// Brings all of them into the store, as the tables have them.
  explicit Bots(Game& game);
  ~Bots();

  /// So many seconds have passed.
  void Tick(double seconds);
  /// So many of them come to that player at once.
  void Visit(const std::string& player, size_t count);

 private:
  void AnswerPlayers();
  void TalkInTopics();

  Game& _game;
  std::vector<std::unique_ptr<Bot>> _residents, _visitors;
  double _untilPost = 0, _untilTopics = 0;
};

}  // namespace Sandbox
