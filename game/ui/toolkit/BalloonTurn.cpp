#include "game/ui/toolkit/BalloonTurn.h"

#include <utility>
#include <vector>

namespace Halvo {

static std::vector<const BalloonTurn*> Turns;

BalloonTurn::~BalloonTurn() { End(); }

void BalloonTurn::Take(Owner& owner, float delay, Callback<void()> come) {
  End();
  _waiting = Start(owner, Wait(delay, std::move(come)));
}

void BalloonTurn::TakeFirst() {
  End();
  Turns.insert(Turns.begin(), this);
}

bool BalloonTurn::IsAwaited() const { return Turns.size() > 1 && Turns.front() == this; }

void BalloonTurn::End() {
  _waiting.Cancel();
  std::erase(Turns, this);
}

Task<> BalloonTurn::Wait(float delay, Callback<void()> come) {
  co_await Seconds(delay);
  Turns.push_back(this);
  const auto isNext = [this] { return Turns.front() == this; };
  co_await Until(isNext);
  come();
}

}  // namespace Halvo
