// Tests of job queues, and of waiting for the end of a task.
#include "engine/scene/World.h"
#include "game/core/CoreTest.h"
#include "game/core/services/VeskJobQueue.h"
#include "game/core/services/Watcher.h"

using namespace Halvo;

TEST(VeskJobQueue, RunsBatchesInOrder) {
  std::string done;
  const auto say = [&](std::string what) { return std::make_shared<EmptyJob>([&done, what] { done += what; }, true); };
  VeskJobQueue queue(90);
  std::vector<EmptyJob*> waiting;
  const auto wait = [&] { return std::make_shared<EmptyJob>([&](EmptyJob& job) { waiting.push_back(&job); }, false); };
  queue.Register({say("a"), wait(), wait()});
  queue.Register(say("b"));
  queue.Execute();
  EXPECT_TRUE(done.empty() && queue.IsRunning());
  for (int i = 0; i < 4; ++i) World::Step(0.03);
  ASSERT_EQ(done, "a");
  queue.Interrupt({say("1"), say("2")});
  waiting[1]->Complete();
  EXPECT_EQ(done, "a");
  waiting[0]->Complete();
  EXPECT_EQ(done, "a12b");
  EXPECT_TRUE(queue.IsComplete() && queue.QueueCount() == 0);
}

TEST(VeskJobQueue, GoesOnAfterJobsThatFail) {
  std::string done;
  VeskJobQueue queue;
  const auto fail = [](const char* when) { throw std::runtime_error(when); };
  queue.Register(
      VeskBatch{std::make_shared<EmptyJob>([&] { fail("thrown by a test"); }, true),
                std::make_shared<EmptyJob>([&](EmptyJob& job) { job.Complete(), fail("when done"); }, false)});
  queue.Register(VeskBatch{});
  queue.Register(std::make_shared<EmptyJob>([&] { done += "a"; }, true));
  queue.Register(std::make_shared<EmptyJob>([&] { done += "b"; }, true));
  queue.Execute();
  EXPECT_EQ(done, "ab");
  EXPECT_TRUE(queue.IsComplete());

  auto brief = std::make_unique<VeskJobQueue>();
  brief->Register({std::make_shared<EmptyJob>([&] { brief.reset(); }, true), std::make_shared<WaitJob>(1)});
  brief->Execute();
  EXPECT_FALSE(brief);
}

TEST(VeskJobQueue, ThousandsOfInstantBatchesNeedNoStack) {
  VeskJobQueue queue;
  int done = 0;
  for (int i = 0; i < 100'000; ++i) queue.Register(std::make_shared<EmptyJob>([&] { ++done; }, true));
  queue.Execute();
  EXPECT_EQ(done, 100'000);
  EXPECT_TRUE(queue.IsComplete());
}

TEST(VeskJobQueue, JobsMayEndWhenNobodyWaitsForThemAnyMore) {
  std::string done;
  auto queue = std::make_unique<VeskJobQueue>();
  std::vector<std::shared_ptr<EmptyJob>> late;
  const auto open = [&] { return late.emplace_back(std::make_shared<EmptyJob>([&done] { done += "."; }, false)); };
  const auto say = [&](char what) { return std::make_shared<EmptyJob>([&done, what] { done += what; }, true); };
  queue->Register(open());
  queue->Execute();
  queue->CancelAll();
  late[0]->Complete();
  queue->Register(VeskBatch{open(), open()});  // the queue is filled again
  queue->Register(say('a'));
  queue->Execute();
  late[0]->Complete();
  late[1]->Complete();
  EXPECT_EQ(done, "...") << "the cancelled one counts for nobody";

  queue->Pause();
  queue->Resume();  // before the batch that was running has completed
  EXPECT_EQ(done, "...");
  late[2]->Complete();
  EXPECT_EQ(done, "...a");

  queue->Register(open());
  queue->Execute();
  queue = std::make_unique<VeskJobQueue>();
  late[3]->Complete();
  Owner ears;
  queue->OnStatusChanged().SubscribeToChanges(ears, [&] { queue.reset(); });  // destroys the queue as soon as it runs
  queue->Register(say('b'));
  queue->Execute();
  EXPECT_EQ(done, "...a.");
}

TEST(VeskJobQueue, KeepsBatchesForAnotherPass) {
  std::string done;
  VeskJobQueue queue;
  bool valid = true;
  const auto say = [&](std::string what) {
    auto job = std::make_shared<EmptyJob>([&done, what] { done += what; }, true);
    job->SetJobId(what);
    return job;
  };
  queue.Register(say("a"));
  queue.Register(std::make_shared<ValidateJob>([&] { return valid; }));
  queue.Register(say("b"));
  queue.Register(say("c"));
  queue.Execute(false, true);
  EXPECT_EQ(done, "abc");
  EXPECT_EQ(queue.JobIds(), std::vector<std::string>{"c"});
  valid = false;  // the batch after the ValidateJob is skipped
  queue.Execute(false, true);
  EXPECT_EQ(done, "abcac");

  queue.Pause();
  queue.Execute(false, true);
  EXPECT_EQ(done, "abcac");
  queue.Resume();
  EXPECT_EQ(done, "abcacac");
}

TEST(Watcher, HearsOfEveryEnd) {
  AsyncResult<> asked;
  const auto work = [](AsyncResult<> load) -> Task<> { co_await load; };
  const auto done = std::make_shared<Watcher>(), ended = std::make_shared<Watcher>();
  bool seen = false;
  Start(World::GlobalOwner(), Watch(work(asked), done));
  TaskHandle second = Start(World::GlobalOwner(), Watch(work(asked), ended));
  Start(World::GlobalOwner(), [&]() -> Task<> {
    co_await Watcher::Watch(done);
    seen = true;
  });
  second.Cancel();
  EXPECT_TRUE(ended->IsComplete() && !done->IsComplete());
  asked.TryFail(std::make_exception_ptr(std::runtime_error("thrown by a test")));
  World::Step(0.03);
  World::Step(0.03);
  EXPECT_TRUE(done->IsComplete() && seen);
}
