#pragma once
// The clocks, timers and wait queues that each frame advances.
#include <cstddef>
#include <cstdint>

#include "engine/base/Ownership.h"

namespace Engine {

enum class Clock { Game, Real };
enum class Phase { Tasks, LateUpdate, EndOfFrame };

/// Node of a circular linked list. A new node is a list of its own.
struct Link {
  Link* before = this;
  Link* after = this;
};

/// Base of everything that is woken later. It is in at most one queue, which its destructor leaves. The links are part
/// of the object, so waiting allocates no memory.
class Waiter : private Link {
 public:
  Waiter() = default;
  Waiter(const Waiter&) = delete;
  Waiter& operator=(const Waiter&) = delete;
  virtual ~Waiter() { StopWaiting(); }
  virtual void Wake() = 0;
  void StopWaiting();

 private:
  friend class Queue;
  friend class TimerHeap;
  friend class Loop;
  static constexpr size_t NOT_IN_HEAP = -1;

  // Clock and time at which a timer is due. `_heapIndex` is its index in the heap of its clock.
  Clock _clock = Clock::Game;
  double _due = 0;
  uint64_t _sequence = 0;
  size_t _heapIndex = NOT_IN_HEAP;
};

/// First-in, first-out list of waiters.
class Queue {
 public:
  Queue() = default;
  Queue(const Queue&) = delete;
  Queue& operator=(const Queue&) = delete;
  ~Queue();
  bool Empty() const { return _ends.after == &_ends; }
  void Add(Waiter& waiter);
  Waiter* Pop();

 private:
  Link _ends;
};

/// The parts of a frame that deal with time and waiting. World::Step calls them in order.
class Loop {
 public:
  static void BeginFrame(double dt);
  static void RunPosted();
  static void RunTimers();
  static void Run(Phase phase);

  static double Now(Clock clock);
  static double Delta();
  /// Returns the time from which new timers count: in a late callback the time when it was due, otherwise Now(). So
  /// chained timers don't drift.
  static double TimerStart(Clock clock);

  /// While one exists, the running callback counts as late by `seconds`.
  class LateCallbackScope {
   public:
    explicit LateCallbackScope(double seconds);
    ~LateCallbackScope();

   private:
    double _before;
  };

  static void Post(Callback<void()> call);  // Calls `call` in the next frame. Thread-safe.

  static void Wait(Waiter& waiter, Phase phase);                  // until that phase of the next frame
  static void Wait(Waiter& waiter, double seconds, Clock clock);  // at least until the next frame
  static void ResumeInTasks(Waiter& waiter);                      // until tasks next run, perhaps in this frame

 private:
  static Waiter* MostOverdue();
  static void Wake(Waiter& waiter, double late);
};

Subscription After(Owner& owner, double seconds, Callback<void()> call, Clock clock = Clock::Game);
Subscription Every(Owner& owner, double seconds, Callback<void()> call, Clock clock = Clock::Game);

}  // namespace Engine
