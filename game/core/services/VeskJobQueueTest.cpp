// Tests of job queues, and of waiting for the end of a task.
#include "engine/scene/World.h"
#include "game/core/CoreTest.h"
#include "game/core/services/VeskJobQueue.h"
#include "game/core/services/Watcher.h"

using namespace Halvo;

TEST(VeskJobQueue, RunsBatchesInOrder) {
  std::string done;
  const auto append = [&](std::string what) {
    return std::make_shared<EmptyJob>([&done, what] { done += what; }, true);
  };
  VeskJobQueue queue(90);
  std::vector<EmptyJob*> waiting;
  const auto wait = [&] { return std::make_shared<EmptyJob>([&](EmptyJob& job) { waiting.push_back(&job); }, false); };
  queue.Register({append("a"), wait(), wait()});
  queue.Register(append("b"));
  queue.Execute();
  EXPECT_TRUE(done.empty() && queue.IsRunning());
  for (int i = 0; i < 4; ++i) World::Step(0.03);
  ASSERT_EQ(done, "a");
  queue.Interrupt({append("1"), append("2")});
  waiting[1]->Complete();
  EXPECT_EQ(done, "a");
  waiting[0]->Complete();
  EXPECT_EQ(done, "a12b");
  EXPECT_TRUE(queue.IsComplete() && queue.QueueCount() == 0);
}

TEST(VeskJobQueue, ContinuesAfterFailedJobs) {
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

TEST(VeskJobQueue, ThousandsOfInstantBatchesDoNotOverflowTheStack) {
  VeskJobQueue queue;
  int done = 0;
  for (int i = 0; i < 100'000; ++i) queue.Register(std::make_shared<EmptyJob>([&] { ++done; }, true));
  queue.Execute();
  EXPECT_EQ(done, 100'000);
  EXPECT_TRUE(queue.IsComplete());
}

TEST(VeskJobQueue, CancelledJobsMayStillComplete) {
  std::string done;
  auto queue = std::make_unique<VeskJobQueue>();
  std::vector<std::shared_ptr<EmptyJob>> late;
  const auto open = [&] { return late.emplace_back(std::make_shared<EmptyJob>([&done] { done += "."; }, false)); };
  const auto append = [&](char what) { return std::make_shared<EmptyJob>([&done, what] { done += what; }, true); };
  queue->Register(open());
  queue->Execute();
  queue->CancelAll();
  late[0]->Complete();
  queue->Register(VeskBatch{open(), open()});  // the queue is filled again
  queue->Register(append('a'));
  queue->Execute();
  late[0]->Complete();
  late[1]->Complete();
  EXPECT_EQ(done, "...") << "the cancelled job does not count as completed";

  queue->Pause();
  queue->Resume();  // before the batch that was running has completed
  EXPECT_EQ(done, "...");
  late[2]->Complete();
  EXPECT_EQ(done, "...a");

  queue->Register(open());
  queue->Execute();
  queue = std::make_unique<VeskJobQueue>();
  late[3]->Complete();
  Owner subscriber;
  queue->OnStatusChanged().SubscribeToChanges(subscriber,
                                              [&] { queue.reset(); });  // destroys the queue as soon as it runs
  queue->Register(append('b'));
  queue->Execute();
  EXPECT_EQ(done, "...a.");
}

TEST(VeskJobQueue, CanRunItsBatchesAgain) {
  std::string done;
  VeskJobQueue queue;
  bool valid = true;
  const auto append = [&](std::string what) {
    auto job = std::make_shared<EmptyJob>([&done, what] { done += what; }, true);
    job->SetJobId(what);
    return job;
  };
  queue.Register(append("a"));
  queue.Register(std::make_shared<ValidateJob>([&] { return valid; }));
  queue.Register(append("b"));
  queue.Register(append("c"));
  queue.Execute(false, true);
  EXPECT_EQ(done, "abc");
  EXPECT_EQ(queue.JobIds(), std::vector<std::string>{"c"});
  valid = false;  // the ValidateJob now fails, so the rest of the batch is skipped
  queue.Execute(false, true);
  EXPECT_EQ(done, "abcac");

  queue.Pause();
  queue.Execute(false, true);
  EXPECT_EQ(done, "abcac");
  queue.Resume();
  EXPECT_EQ(done, "abcacac");
}

TEST(Watcher, IsNotifiedOfEveryOutcome) {
  AsyncResult<> loading;
  const auto work = [](AsyncResult<> load) -> Task<> { co_await load; };
  const auto done = std::make_shared<Watcher>(), ended = std::make_shared<Watcher>();
  bool seen = false;
  Start(World::GlobalOwner(), Watch(work(loading), done));
  TaskHandle second = Start(World::GlobalOwner(), Watch(work(loading), ended));
  Start(World::GlobalOwner(), [&]() -> Task<> {
    co_await Watcher::Watch(done);
    seen = true;
  });
  second.Cancel();
  EXPECT_TRUE(ended->IsComplete() && !done->IsComplete());
  loading.TryFail(std::make_exception_ptr(std::runtime_error("thrown by a test")));
  World::Step(0.03);
  World::Step(0.03);
  EXPECT_TRUE(done->IsComplete() && seen);
}
