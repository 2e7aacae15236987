#include "game/ui/toolkit/BalloonTurn.h"

#include <utility>
#include <vector>

namespace Halvo {

static std::vector<BalloonTurn*> Queue;

BalloonTurn::~BalloonTurn() { End(); }

void BalloonTurn::Take(Owner& owner, float delay, Callback<void()> show) {
  End();
  _waiting = Start(owner, Wait(delay, std::move(show)));
}

void BalloonTurn::TakeFirst() {
  End();
  Queue.insert(Queue.begin(), this);
  _isShown = true;
}

void BalloonTurn::Answer() {
  TakeFirst();
  const auto others = Queue;  // a copy, since the balloons that give way leave the queue
  for (BalloonTurn* const other : others) {
    const bool isThere = std::ranges::count(Queue, other) > 0;
    if (isThere && other != this && other->_isShown) other->OnGiveWay();
  }
}

bool BalloonTurn::IsAwaited() const { return Queue.size() > 1 && Queue.front() == this; }

void BalloonTurn::End() {
  _waiting.Cancel();
  _isShown = false;
  std::erase(Queue, this);
}

Task<> BalloonTurn::Wait(float delay, Callback<void()> show) {
  co_await Seconds(delay);
  Queue.push_back(this);
  const auto isNext = [this] { return Queue.front() == this; };
  co_await Until(isNext);
  _isShown = true;
  show();
}

}  // namespace Halvo
