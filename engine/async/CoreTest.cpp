// Tests of owners, tasks, timers, events and async results.
#include <gtest/gtest.h>

#include <string>
#include <thread>

#include "engine/async/Background.h"
#include "engine/scene/World.h"
#include "tools/heap/Heap.h"

using namespace Engine;

static void Frames(int count) {
  for (int i = 0; i < count; ++i) World::Step(1.0 / 30);
}

static std::string trace;
struct ScopeTracer {
  std::string name;
  explicit ScopeTracer(std::string n) : name(std::move(n)) { trace += "+" + name; }
  ~ScopeTracer() { trace += "-" + name; }
};

/// Stands in for a component, whose memory is freed some time after its destruction.
struct TestObject : Owner {
  int number = 7;
  void Destroy() {
    MarkDestroyed();
    CancelOwned();
  }
  Task<int> Number() {
    ScopeTracer guard("number");
    co_await NextFrame();
    co_return number;
  }
  Task<> Wait(double seconds) {
    ScopeTracer guard("wait");
    co_await Seconds(seconds);
  }
  Task<> Run(Event<>& event) {
    ScopeTracer guard("story");
    trace += std::to_string(co_await Number());
    event();
    trace += "rung";
    co_await NextFrame();
    trace += "never";
  }
};

TEST(Core, DestroyingTheOwnerCancelsTasks) {
  trace.clear();
  TestObject listener, object;
  Event<> event;
  const TaskHandle flow = Start(object, object.Run(event));
  object.Destroy();
  EXPECT_TRUE(trace == "+story+number-number-story" && !flow.Active());
  EXPECT_TRUE(!Start(object, object.Wait(1)).Active());

  trace.clear();  // cancelled while it runs, a task continues until its next co_await
  TestObject other;
  event.Subscribe(listener, [&] { other.Destroy(); });
  Start(other, other.Run(event));
  Frames(1);
  EXPECT_TRUE(trace == "+story+number-number7rung-story");

  trace.clear();  // the task is cancelled by the condition that it awaits
  int tests = 0;
  Start(listener, [&]() -> Task<> {
    ScopeTracer guard("until");
    co_await Until([&] {
      if (++tests == 2) listener.Destroy();
      return false;
    });
  });
  Frames(3);
  EXPECT_TRUE(tests == 2 && trace == "+until-until");
}

TEST(Core, DestroyingAnObjectCancelsItsMemberTasks) {
  trace.clear();
  TestObject presenter, element;
  Start(presenter, [&]() -> Task<> {
    const auto number = co_await Try(element.Number());
    trace += number ? "number" : "cancelled";
    co_await NextFrame();
    trace += ", goes on";
  });
  element.Destroy();
  EXPECT_TRUE(trace == "+number-number");
  Frames(2);
  EXPECT_TRUE(trace == "+number-numbercancelled, goes on");

  struct Popup : TestObject {  // an object that destroys itself and then returns a value hasn't cancelled the call
    Task<int> Ask(AsyncResult<int> answer) {
      const int given = co_await answer;
      Destroy();
      co_return given;
    }
  } popup;
  AsyncResult<int> answer;
  int given = 0;
  Start(presenter, [&]() -> Task<> { given = co_await popup.Ask(answer); });
  answer(5);
  Frames(1);
  EXPECT_TRUE(given == 5);
}

TEST(Core, AwaitsSeveralTasksAndTimeouts) {
  trace.clear();
  TestObject object;
  const auto failing = []() -> Task<> {
    co_await NextFrame();
    throw std::runtime_error("bad file");
  };
  std::string log;
  Start(object, [&]() -> Task<> {
    std::vector<AsyncResult<int>> loads(2);
    After(object, 0, [=] { loads[1](8); });
    loads[0](7);
    const auto numbers = co_await All(loads);
    log += std::to_string(numbers[0]) + std::to_string(numbers[1]);
    std::vector<Task<>> both;
    both.push_back(object.Wait(9));
    both.push_back(failing());
    if (!co_await Try(All(std::move(both)))) log += " failed";
    try {
      co_await WithTimeout(0.1, AsyncResult<int>());
    } catch (const TimeoutError&) {
      log += " late";
    }
    co_await WithTimeout(0.1, object.Wait(0));
    log += " in time";
  });
  Frames(9);
  EXPECT_TRUE(log == "78 failed late in time");

  trace.clear();  // one of the awaited tasks destroys the owner of all
  const auto destroys = [&]() -> Task<> {
    co_await NextFrame();
    object.Destroy();
    trace += "!";
    co_await Until([] { return true; });  // never continues after cancellation, even if the condition is true
    trace += "never";
  };
  Start(object, [&]() -> Task<> {
    ScopeTracer guard("all");
    std::vector<Task<>> both;
    both.push_back(object.Wait(9));
    both.push_back(destroys());
    co_await All(std::move(both));
  });
  Frames(2);
  EXPECT_TRUE(trace == "+all+wait!-wait-all");
}

TEST(Core, AResultInTheFrameOfItsTimeoutIsInTime) {
  TestObject object;
  AsyncResult<int> answer;
  int given = 0;
  Start(object, [&]() -> Task<> { given = co_await WithTimeout(1, answer); });
  World::Post([&] { answer(5); });
  World::Step(9);
  EXPECT_EQ(given, 5);
}

TEST(Core, ErrorsReachTheAwaitingTask) {
  TestObject object;
  std::string log;
  const auto record = [&](auto awaited) -> Task<> {
    try {
      co_await awaited;
    } catch (const std::exception& e) {
      log += e.what() + std::string("; ");
    }
  };
  bool broken = false;
  Start(object, record(Until([&] { return broken ? throw std::runtime_error("no answer") : false; })));
  TaskHandle endless = Start(object, object.Wait(99));
  Start(object, record(endless));
  broken = true;
  endless.Cancel();
  Frames(1);
  EXPECT_TRUE(log == "no answer; cancelled; ");
}

TEST(Core, AwaitingFinishedTasksNeedsNoStack) {
  TestObject object;
  int sum = 0;
  const auto one = []() -> Task<int> { co_return 1; };
  Start(object, [&]() -> Task<> {
    for (int i = 0; i < 100'000; ++i) sum += co_await one();
  });
  EXPECT_TRUE(sum == 100'000);
}

TEST(Core, ChainedTimersDoNotDrift) {
  TestObject object;
  int zero = 0, next = 0, chain = 0, waits = 0, restarted = 0, fifth = 0;
  After(object, 0, [&] {
    ++zero;
    AfterFrames(object, 1, [&] { ++next; });  // runs in the next frame at the earliest
  });
  const Callback<void()> tick = [&] {
    ++chain;
    After(object, 1 / 24.0, tick);
  };
  After(object, 1 / 24.0, tick);
  Start(object, [&]() -> Task<> {
    for (;; ++waits) co_await Seconds(1 / 24.0);
  });
  ScopedSubscription slot;  // this timer restarts itself in its own callback
  slot = Every(object, 0.1, [&] { slot = Every(object, 0.1, [&] { ++restarted; }); });
  After(object, 0.2f, [&] { fifth = chain; });  // 0.2f is slightly more than 6 frames
  EXPECT_TRUE(zero == 0);
  Frames(1);
  EXPECT_TRUE(zero == 1 && next == 0);
  Frames(5);
  EXPECT_TRUE(next == 1 && fifth > 0);
  Frames(24);
  EXPECT_TRUE(chain == 24 && waits == 24 && restarted == 9);
  World::Step(5);
  Frames(2);
  EXPECT_TRUE(chain <= 29);  // the game clock doesn't catch up after a stall
}

TEST(Core, CallbacksOfDestroyedOwnersDoNothing) {
  const auto texture = std::make_shared<int>();
  TestObject presenter;
  for (int i = 0; i < 10; ++i) {
    const ObservableValue<int> level(1);  // the value is destroyed before its listener's owner
    level.Subscribe(presenter, [texture] {});
    After(presenter, 0, [texture] {});
  }
  Frames(1);
  EXPECT_TRUE(texture.use_count() == 1);

  std::vector<Callback<void(int)>> commands;  // callbacks that are called after their scene has closed
  int answers = 0;
  {
    const auto items = std::make_unique<std::vector<int>>();
    TestObject shop;
    commands.push_back({shop, [&](int item) { items->push_back(item); }});
    AsyncResult<> shown;
    commands.push_back(shown);
    Start(shop, [&, shown]() -> Task<> {
      co_await shown;
      ++answers;
    });
  }
  for (auto& answer : commands) answer(5);
  Frames(1);
  EXPECT_TRUE(answers == 0);

  struct Jobs {  // an owner that is the last member, so that destructors in its tasks can still use the other members
    std::vector<int> locks;
    Owner life;
    void Run() {
      struct Lock {
        std::vector<int>& locks;
        ~Lock() { locks.pop_back(); }
      };
      locks.push_back(1);
      Start(life, [this]() -> Task<> {
        Lock lock{locks};
        co_await Seconds(9);
      });
    }
  };
  std::make_unique<Jobs>()->Run();
}

TEST(Core, ListenersMayChangeWhileNotified) {
  TestObject object;
  std::string received;
  auto value = std::make_unique<ObservableValue<int>>(1);
  value->Subscribe(object, [&](int now) {
    if (now == 2) value->Set(3);
  });
  value->Subscribe(object, [&](int now) { received += std::to_string(now); });
  value->Set(2);
  value->Set(3);
  EXPECT_TRUE(received == "13");  // the second listener never gets 2
  value->SubscribeToChanges(object, [&] { value.reset(); });
  value->Set(9);
  EXPECT_TRUE(received == "139");

  received.clear();
  AsyncResult<int> load;
  ScopedSubscription second;
  load.Then(object, [&](int now) {
    received += "a" + std::to_string(now);
    second.Cancel();
    load.Then(object, [&] { received += "c"; });  // the result is already set
  });
  second = load.Then(object, [&] { received += "b"; });
  load(1);
  EXPECT_TRUE(!load.TrySet(2) && received == "a1c");
}

TEST(Core, PostedCallsKeepTheirOrder) {
  int last = 0;
  bool ordered = true;
  std::thread([&] {
    for (int i = 1; i <= 1000; ++i) {
      World::Post([&, i] {
        ordered &= i == std::exchange(last, i) + 1;
        if (i == 500) throw std::runtime_error("one of them fails, as this test wants");
      });
    }
  }).join();
  Frames(1);
  EXPECT_TRUE(ordered && last == 1000);
}

TEST(Core, CommonPathsAllocateNoMemory) {
  TestObject object;
  int received = 0;
  Event<int> event;
  for (int i = 0; i < 10; ++i) event.Subscribe(object, [&] { ++received; });
  for (int i = 0; i < 10'000; ++i) After(object, 1000 + i % 100, [] {});
  Every(object, 0, [&] { ++received; });
  Start(object, [&]() -> Task<> {
    for (;; ++received) co_await NextFrame();
  });
  Frames(2);
  received = 0;
  const size_t before = CountHeapAllocations();
  Frames(10);
  event(1);
  EXPECT_TRUE(received == 30 && CountHeapAllocations() == before);
}

TEST(Core, BackgroundResultsArriveInALaterFrame) {
  TestObject object;
  std::string log;
  Start(object, [&]() -> Task<> {
    const auto number = Background([] { return std::this_thread::get_id(); });
    if (co_await number != std::this_thread::get_id()) log += "elsewhere";
    const auto broken = Background([]() -> int { throw std::runtime_error("no file"); });
    if (!co_await Try(broken)) log += ", failed";
  });
  for (int i = 0; i < 2000 && log != "elsewhere, failed"; ++i) {
    Frames(1);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(log, "elsewhere, failed");
}

TEST(Core, BackgroundWorkUsesTwoThreadsUnlessAllAreRequested) {
  for (const bool hurries : {false, true}) {
    UseAllWorkers(hurries);
    const bool more = hurries && std::thread::hardware_concurrency() > 3;
    std::atomic<int> busy = 0, done = 0;
    std::atomic<bool> met = false;  // whether more than two tasks ran at once
    for (int i = 0; i < 12; ++i) {
      RunInBackground([&] {
        ++busy;
        // Waits for other threads to run at the same time, if there are more than two.
        for (int left = more ? 10'000 : 3; left > 0 && !met; --left) {
          if (busy > 2) met = true;
          std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        --busy;
        ++done;
      });
    }
    while (done < 12) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(met, more);
  }
  UseAllWorkers(false);
}
