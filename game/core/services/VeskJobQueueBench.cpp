#include "game/core/services/VeskJobQueue.h"
#include "tools/bench/Bench.h"

using namespace Halvo;

namespace {

/// Measures films with thousands of frames that complete in the frame in which they start.
const Bench::Row JOBS("film-jobs", 3, [] {
  constexpr int FRAMES = 5000;
  int done = 0;
  const auto make = [&done] { return std::make_shared<EmptyJob>([&done] { ++done; }, true); };
  return Bench::Compare(
      [&] {
        VeskJobQueue queue;
        for (int i = 0; i < FRAMES; ++i) queue.Register(make());
        queue.Execute();
      },
      [&] {
        VeskJobQueue queue;
        std::vector<std::shared_ptr<EmptyJob>> jobs;
        for (int i = 0; i < FRAMES; ++i) jobs.push_back(make());
        for (auto& job : jobs) {
          job->SetReceiver(queue);
          job->SetBatchNumber(1);  // the job doesn't run in a queue, so any number will do
          job->Execute();
        }
      });
});

}  // namespace
