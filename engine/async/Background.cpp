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

/// Lowers the thread's priority below the main thread's. Only Linux can do so for a single thread. Does nothing in
/// tests, which could wait for minutes on a busy machine.
void LowerPriority() {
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
      std::lock_guard guard(_lock);
      _closing = true;
    }
    _changed.notify_all();
    for (auto& thread : _threads) thread.join();
  }

  void Add(std::function<void()> work) {
    bool shouldWake;  // whether to notify a worker, which is slow; busy workers look for more work by themselves
    {
      std::lock_guard guard(_lock);
      _waiting.push_back(std::move(work));
      shouldWake = _busy + _waiting.size() <= _maxBusy;
    }
    if (shouldWake) _changed.notify_one();
  }

  void UseAllThreads(bool on) {
    {
      std::lock_guard guard(_lock);
      _maxBusy = on ? _threads.size() : DEFAULT_BUSY;
    }
    _changed.notify_all();
  }

 private:
  static constexpr size_t DEFAULT_BUSY = 2;
  void Work() {
    LowerPriority();
    for (;;) {
      std::function<void()> work;
      {
        std::unique_lock guard(_lock);
        _changed.wait(guard, [&] { return _closing || (!_waiting.empty() && _busy < _maxBusy); });
        if (_closing) return;
        work = std::move(_waiting.front());
        _waiting.pop_front();
        ++_busy;
      }
      CatchAndLog(work);
      std::lock_guard guard(_lock);
      --_busy;
    }
  }

  std::mutex _lock;
  std::condition_variable _changed;
  std::deque<std::function<void()>> _waiting;
  size_t _busy = 0, _maxBusy = DEFAULT_BUSY;
  bool _closing = false;
  std::vector<std::thread> _threads;
};

}  // namespace

static Workers& GetWorkers() {
  static Workers workers;
  return workers;
}

void RunInBackground(std::function<void()> work) { GetWorkers().Add(std::move(work)); }

void UseAllWorkers(bool on) { GetWorkers().UseAllThreads(on); }

}  // namespace Engine
