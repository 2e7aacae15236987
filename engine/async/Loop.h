#pragma once
// The clocks and queues of a frame, and the timers.
#include <cstddef>
#include <cstdint>

#include "engine/base/Ownership.h"

namespace Engine {

enum class Clock { Game, Real };
enum class Phase { Tasks, LateUpdate, EndOfFrame };

/// A place in a ring. Alone it is a ring of its own.
struct Link {
  Link* before = this;
  Link* after = this;
};

/// Something that is woken later. It stands in one place at a time and leaves it when it dies.
/// So it can live where it is needed, even in a coroutine's frame, and waiting allocates nothing.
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
  friend class Alarms;
  friend class Loop;
  static constexpr size_t NOWHERE = -1;

  // When it is due on which clock, or since when it may go on. Timers also have a place among that clock's alarms.
  Clock _clock = Clock::Game;
  double _due = 0;
  uint64_t _age = 0;
  size_t _place = NOWHERE;
};

/// First come, first served.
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

/// What a frame does about time and waiting. World::Step puts it in order.
class Loop {
 public:
  static void BeginFrame(double dt);
  static void RunPosted();
  static void RunTimers();
  static void Run(Phase phase);

  static double Now(Clock clock);
  static double Delta();
  /// The moment from which all counts that is armed now. While something runs that was due between two frames, it is
  /// that time. So chains keep their rhythm.
  static double TimerStart(Clock clock);

  /// While this lives, something runs that was due so many seconds ago.
  class LateCallbackScope {
   public:
    explicit LateCallbackScope(double seconds);
    ~LateCallbackScope();

   private:
    double _before;
  };

  static void Post(Callback<void()> call);  // from any thread

  static void Wait(Waiter& waiter, Phase phase);                  // for that phase of the next frame
  static void Wait(Waiter& waiter, double seconds, Clock clock);  // at least until the next frame
  static void ResumeInTasks(Waiter& waiter);                      // as soon as tasks run

 private:
  static Waiter* MostOverdue();
  static void Wake(Waiter& waiter, double late);
};

Subscription After(Owner& owner, double seconds, Callback<void()> call, Clock clock = Clock::Game);
Subscription Every(Owner& owner, double seconds, Callback<void()> call, Clock clock = Clock::Game);

}  // namespace Engine
