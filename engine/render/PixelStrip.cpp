#include "engine/render/PixelStrip.h"

#include <deque>
#include <mutex>

#include "engine/async/Background.h"
#include "engine/data/Assets.h"

namespace Engine {
namespace {

struct WaitingStrips {
  std::mutex mutex;
  std::deque<std::weak_ptr<PixelStrip>> strips;
  int threads = 0;  // how many unpack them
};

WaitingStrips& Waiting() {
  static auto& waiting = *new WaitingStrips;  // never destroyed, since worker threads may end later
  return waiting;
}

void UnpackWaiting() {
  auto& waiting = Waiting();
  for (;;) {
    PixelStripRef next;
    {
      const std::lock_guard lock(waiting.mutex);
      if (waiting.strips.empty()) return void(--waiting.threads);
      next = waiting.strips.front().lock();
      waiting.strips.pop_front();
    }
    if (next) next->Unpack();
  }
}

}  // namespace

void PixelStrip::UnpackInBackground(const PixelStripRef& strip) {
  // There are two decoders. While a loading screen is shown, both may be busy; otherwise the main thread needs one.
  const int maxThreads = Assets::HasHighPriority() ? 2 : 1;
  auto& waiting = Waiting();
  {
    const std::lock_guard lock(waiting.mutex);
    waiting.strips.push_back(strip);
    if (waiting.threads >= maxThreads) return;
    ++waiting.threads;
  }
  RunInBackground(UnpackWaiting);
}

void PixelStrip::Unpack() {
  if (_isTaken.exchange(true)) return;
  CatchAndLog([this] {
    std::vector<Colour32> pixels(size_t(To - From) * RowSize());
    _picture->Unpack(_picture->MipLevels()[Copy], From, To, pixels.data());
    _pixels = std::move(pixels);
  });
  _isReady = true;
  _isReady.notify_all();
}

const Colour32* PixelStrip::Pixels(int row) {
  Unpack();
  _isReady.wait(false);
  return _pixels.empty() ? nullptr : _pixels.data() + size_t(row - From) * RowSize();
}

}  // namespace Engine
