#include "engine/async/Background.h"

#ifdef __linux__
#include <sys/resource.h>
#endif

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/Memory.h"

namespace Engine {
namespace {

/// Lowers the thread's priority below the main thread's. Only Linux can do so for a single thread. Not in tests: on a
/// busy machine they could wait for minutes.
void BeHumble() {
#ifdef __linux__
  constexpr int NICE = 10;
  if (!Memory::IS_WATCHED) setpriority(PRIO_PROCESS, 0, NICE);
#endif
}

/// Thread pool with a first-in, first-out queue. Work that hasn't started when the program ends is dropped.
class Workers {
 public:
  Workers() {
    const unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 5u) - 1;
    for (unsigned i = 0; i < count; ++i) _threads.emplace_back([this] { Work(); });
  }

  ~Workers() {
    {
      std::lock_guard hold(_lock);
      _closing = true;
    }
    _news.notify_all();
    for (auto& thread : _threads) thread.join();
  }

  void Add(std::function<void()> work) {
    bool isNeeded;  // notifying is slow, and a busy worker looks for more work by itself
    {
      std::lock_guard hold(_lock);
      _waiting.push_back(std::move(work));
      isNeeded = _busy + _waiting.size() <= _atOnce;
    }
    if (isNeeded) _news.notify_one();
  }

  void Hurry(bool on) {
    {
      std::lock_guard hold(_lock);
      _atOnce = on ? _threads.size() : CALM;
    }
    _news.notify_all();
  }

 private:
  static constexpr size_t CALM = 2;
  void Work() {
    BeHumble();
    for (;;) {
      std::function<void()> work;
      {
        std::unique_lock hold(_lock);
        _news.wait(hold, [&] { return _closing || (!_waiting.empty() && _busy < _atOnce); });
        if (_closing) return;
        work = std::move(_waiting.front());
        _waiting.pop_front();
        ++_busy;
      }
      CatchAndLog(work);
      std::lock_guard hold(_lock);
      --_busy;
    }
  }

  std::mutex _lock;
  std::condition_variable _news;
  std::deque<std::function<void()>> _waiting;
  size_t _busy = 0, _atOnce = CALM;
  bool _closing = false;
  std::vector<std::thread> _threads;
};

}  // namespace

static Workers& All() {
  static Workers workers;
  return workers;
}

void RunInBackground(std::function<void()> work) { All().Add(std::move(work)); }

void UseAllWorkers(bool on) { All().Hurry(on); }

}  // namespace Engine
