#include "engine/async/Loop.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <vector>

#include "engine/async/Lifecycle.h"

namespace Engine {

/// The timers of one clock, in a binary heap by due time. Each timer knows its index, so that it can be removed
/// quickly.
class TimerHeap {
 public:
  double now = 0;

  Waiter* First() const { return _heap.empty() ? nullptr : _heap.front(); }
  double Late(const Waiter& waiter) const { return now - waiter._due; }

  void Add(Waiter& waiter) {
    _heap.push_back(&waiter);
    Rise(waiter, _heap.size() - 1);
  }

  void Remove(Waiter& waiter) {
    const size_t gap = std::exchange(waiter._heapIndex, Waiter::NOT_IN_HEAP);
    Waiter& last = *_heap.back();
    _heap.pop_back();
    if (&last == &waiter) return;
    Sink(last, gap);
    Rise(last, last._heapIndex);
  }

 private:
  static bool Before(const Waiter& a, const Waiter& b) {
    return a._due != b._due ? a._due < b._due : a._sequence < b._sequence;
  }

  void Put(Waiter& waiter, size_t index) {
    _heap[index] = &waiter;
    waiter._heapIndex = index;
  }

  void Rise(Waiter& waiter, size_t index) {
    while (index > 0) {
      const size_t parent = (index - 1) / 2;
      if (!Before(waiter, *_heap[parent])) break;
      Put(*_heap[parent], index);
      index = parent;
    }
    Put(waiter, index);
  }

  void Sink(Waiter& waiter, size_t index) {
    for (size_t child; (child = 2 * index + 1) < _heap.size(); index = child) {
      if (child + 1 < _heap.size() && Before(*_heap[child + 1], *_heap[child])) ++child;
      if (!Before(*_heap[child], waiter)) break;
      Put(*_heap[child], index);
    }
    Put(waiter, index);
  }

  std::vector<Waiter*> _heap;
};

namespace {

constexpr double MAX_FRAME_LENGTH = 0.1;  // a longer frame advances the game clock by only this much
constexpr double TOLERANCE = 1e-4;        // tolerance for rounding: 0.2f is slightly more than 6 frames
constexpr int MAX_WAKEUPS = 100'000;      // stops tasks that keep waking each other from blocking the frame

double delta = 0;
double lateness = 0;  // how many seconds ago the running callback was due
uint64_t timerCount = 0;
TimerHeap timers[2];
// Whatever starts waiting during a frame is woken in the next one at the earliest.
Queue newTimers, added[3];  // added since this frame began
Queue waiting[3];           // added in earlier frames
Queue ready;

std::mutex postLock;
std::vector<Callback<void()>> posted;
std::atomic<bool> hasPosted = false;  // avoids locking when there is nothing to run

}  // namespace

// ---- Queues

void Waiter::StopWaiting() {
  before->after = after;
  after->before = before;
  before = after = this;
  if (_heapIndex != NOT_IN_HEAP) timers[int(_clock)].Remove(*this);
}

Queue::~Queue() {
  while (Pop()) {}
}

void Queue::Add(Waiter& waiter) {
  waiter.StopWaiting();
  waiter.before = _ends.before;
  waiter.after = &_ends;
  _ends.before->after = &waiter;
  _ends.before = &waiter;
}

Waiter* Queue::Pop() {
  if (Empty()) return nullptr;
  auto* first = static_cast<Waiter*>(_ends.after);
  first->StopWaiting();
  return first;
}

// ---- The frame

void Loop::BeginFrame(double dt) {
  delta = AppHidden::Any() && PauseWhileHidden::Any() ? 0 : std::min(dt, MAX_FRAME_LENGTH);
  timers[int(Clock::Game)].now += delta;
  timers[int(Clock::Real)].now += dt;
  while (Waiter* timer = newTimers.Pop()) timers[int(timer->_clock)].Add(*timer);
  for (auto phase : {Phase::Tasks, Phase::LateUpdate, Phase::EndOfFrame}) {
    while (Waiter* waiter = added[int(phase)].Pop()) waiting[int(phase)].Add(*waiter);
  }
}

void Loop::RunPosted() {
  if (!hasPosted) return;
  std::vector<Callback<void()>> calls;
  {
    std::lock_guard guard(postLock);
    hasPosted = false;
    calls.swap(posted);
  }
  for (auto& call : calls) CatchAndLog(call);
}

void Loop::RunTimers() {
  while (Waiter* timer = MostOverdue()) {
    const double since = timers[int(timer->_clock)].Late(*timer);
    timer->StopWaiting();
    Wake(*timer, since);
  }
}

void Loop::Run(Phase phase) {
  while (Waiter* waiter = waiting[int(phase)].Pop()) Wake(*waiter, 0);
  if (phase != Phase::Tasks) return;

  int wakeups = 0;  // tasks that become ready meanwhile still run in this frame
  while (!ready.Empty() && ++wakeups < MAX_WAKEUPS) {
    Waiter* waiter = ready.Pop();
    Wake(*waiter, Now(Clock::Game) - waiter->_due);
  }
  if (wakeups == MAX_WAKEUPS) LogError(std::make_exception_ptr(std::runtime_error("tasks keep waking each other")));
}

double Loop::Now(Clock clock) { return timers[int(clock)].now; }
double Loop::Delta() { return delta; }
double Loop::TimerStart(Clock clock) { return Now(clock) - lateness; }

Loop::LateCallbackScope::LateCallbackScope(double seconds)
    : _before(std::exchange(lateness, std::min(seconds, MAX_FRAME_LENGTH))) {}
Loop::LateCallbackScope::~LateCallbackScope() { lateness = _before; }

void Loop::Post(Callback<void()> call) {
  std::lock_guard guard(postLock);
  posted.push_back(std::move(call));
  hasPosted = true;
}

void Loop::Wait(Waiter& waiter, Phase phase) { added[int(phase)].Add(waiter); }

void Loop::Wait(Waiter& waiter, double seconds, Clock clock) {
  newTimers.Add(waiter);
  waiter._clock = clock;
  waiter._due = TimerStart(clock) + std::max(0.0, seconds);  // NaN counts as 0, too
  waiter._sequence = ++timerCount;
}

void Loop::ResumeInTasks(Waiter& waiter) {
  ready.Add(waiter);
  waiter._due = TimerStart(Clock::Game);
}

Waiter* Loop::MostOverdue() {
  Waiter* first = nullptr;
  double maxLateness = -TOLERANCE;
  for (auto& clock : timers) {
    Waiter* next = clock.First();
    if (!next || clock.Late(*next) < maxLateness) continue;
    first = next;
    maxLateness = clock.Late(*next);
  }
  return first;
}

void Loop::Wake(Waiter& waiter, double since) {
  const LateCallbackScope overdue(since);
  CatchAndLog([&] { waiter.Wake(); });
}

// ---- Timers

namespace {

class Timer final : public Cancellable, public Waiter {
 public:
  Timer(Callback<void()> call, double seconds, Clock clock, bool repeats)
      : _call(std::move(call)), _seconds(seconds), _clock(clock), _repeats(repeats) {
    Loop::Wait(*this, _seconds, _clock);
  }

  void Wake() override {
    const auto self = shared_from_this();  // the callback may cancel this timer
    const auto call = _call;
    const WeakRef<const Owner> owner = GetOwner();
    if (_repeats) Loop::Wait(*this, _seconds, _clock);
    else End();
    try {
      call();
    } catch (...) {
      LogError(std::current_exception(), owner.Get());
    }
  }

 private:
  void OnEnd() override {
    StopWaiting();
    _call = nullptr;
  }

  Callback<void()> _call;
  double _seconds;
  Clock _clock;
  bool _repeats;
};

}  // namespace

Subscription After(Owner& owner, double seconds, Callback<void()> call, Clock clock) {
  return owner.Own(std::make_shared<Timer>(std::move(call), seconds, clock, false));
}

Subscription Every(Owner& owner, double seconds, Callback<void()> call, Clock clock) {
  return owner.Own(std::make_shared<Timer>(std::move(call), seconds, clock, true));
}

}  // namespace Engine
