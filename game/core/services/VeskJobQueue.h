#pragma once
#include <deque>

#include "engine/async/Event.h"
#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

class VeskJobQueue;

/// Piece of work that notifies its queue when it is complete, immediately or later.
class IVeskJob {
 public:
  virtual ~IVeskJob() = default;
  virtual void SetReceiver(VeskJobQueue& receiver) = 0;
  /// Sets the batch number of the queue for the next execution.
  virtual void SetBatchNumber(uint64_t start) = 0;
  virtual void Execute() = 0;
  virtual void Complete() = 0;
  virtual void Cancel() = 0;
  virtual void IsValid(bool valid) = 0;
  virtual std::optional<std::string> JobId() const = 0;
  virtual void SetJobId(std::string id) = 0;
};

using VeskBatch = std::vector<std::shared_ptr<IVeskJob>>;

/// Base of the values from which scripted jobs are created.
struct IVeskJobParameters {
  virtual ~IVeskJobParameters() = default;
};

/// The queue may destroy a job that is still working. So callbacks name the job as their owner:
///   avatar.Walk(path, {*this, [this] { Complete(); }});
class VeskJob : public IVeskJob, public Owner {
 public:
  ~VeskJob() override { CancelOwned(); }
  void SetReceiver(VeskJobQueue& receiver) final;
  void SetBatchNumber(uint64_t start) final { _start = start; }
  void Execute() override {}
  /// To be called once for each execution. Does nothing if the queue has been destroyed, cancelled or restarted in the
  /// meantime.
  void Complete() override;
  void Cancel() override {}
  void IsValid(bool valid) override;
  std::optional<std::string> JobId() const override { return _jobId; }
  void SetJobId(std::string id) override { _jobId = std::move(id); }

 protected:
  /// Returns null if the queue has been destroyed. Throws if the job was never added to one.
  VeskJobQueue* Receiver() const;

 private:
  WeakRef<VeskJobQueue> _receiver;
  uint64_t _start = 0;
  std::optional<std::string> _jobId;
};

enum class JobQueueStatus { Ready, Complete, Paused, Running };

/// Runs jobs in batches. The jobs of a batch start together; the next batch starts when all of them are complete.
/// Batches can run once, be kept for another run, or repeat endlessly.
class VeskJobQueue final : public Owner {
 public:
  explicit VeskJobQueue(double delayMs = 0);
  ~VeskJobQueue() override { CancelOwned(); }

  void Register(VeskBatch jobs);
  void Register(std::shared_ptr<IVeskJob> job) { Register(VeskBatch{std::move(job)}); }
  void Register(std::vector<VeskBatch> batches);
  /// Inserts batches before those that haven't started. Not available while the queue repeats.
  void Interrupt(VeskBatch jobs);
  void Interrupt(std::shared_ptr<IVeskJob> job) { Interrupt(VeskBatch{std::move(job)}); }
  void Interrupt(std::vector<VeskBatch> batches);

  void Execute(bool isRepeat = false, bool isJobCache = false);
  void Pause() { _status.Set(JobQueueStatus::Paused); }
  void Resume();
  void CancelAll();

  const ObservableValue<JobQueueStatus>& OnStatusChanged() const { return _status; }
  size_t QueueCount() const { return _queue.size(); }
  bool IsReady() const { return _status.Get() == JobQueueStatus::Ready; }
  bool IsRunning() const { return _status.Get() == JobQueueStatus::Running; }
  bool IsPaused() const { return _status.Get() == JobQueueStatus::Paused; }
  bool IsComplete() const { return _status.Get() == JobQueueStatus::Complete; }
  const VeskBatch& Jobs() const { return _batch; }  // the batch that was started last
  const std::vector<std::string>& JobIds() const { return _jobIds; }

  /// A job sets this to false to make the queue skip the next batch.
  bool IsJobValid = true;
  void OnJobComplete();
  /// Changes whenever a batch starts or ends.
  uint64_t BatchNumber() const { return _starts; }

 private:
  void ExecuteJob();
  void StartBatch(const WeakRef<VeskJobQueue>& self);

  ObservableValue<JobQueueStatus> _status{JobQueueStatus::Ready};
  std::deque<VeskBatch> _queue;
  bool _isRepeat = false, _isJobCache = false;
  bool _isStarting = false, _isNextWanted = false;
  size_t _exeCount = 0, _currentJobIndex = 0;
  uint64_t _starts = 0;
  VeskBatch _batch;
  std::vector<std::string> _jobIds;
};

// ---- kinds of jobs

/// Calls a function. Completes immediately or when that function calls Complete().
class EmptyJob final : public VeskJob {
 public:
  EmptyJob(Callback<void(EmptyJob&)> execute, bool immediateComplete)
      : _execute(std::move(execute)), _immediateComplete(immediateComplete) {}
  void Execute() override;

 private:
  Callback<void(EmptyJob&)> _execute;
  bool _immediateComplete;
};

/// Waits for some milliseconds or frames.
class WaitJob : public VeskJob {
 public:
  explicit WaitJob(double milliseconds, bool isFrame = false) : _milliseconds(milliseconds), _isFrame(isFrame) {}
  void Execute() override { Wait(_milliseconds); }
  void Cancel() override { _timer.Cancel(); }

 protected:
  void Wait(double milliseconds);

 private:
  double _milliseconds;
  bool _isFrame;
  ScopedSubscription _timer;
};

/// Waits `gap` milliseconds for a random number of times, at least `min` and less than `max`.
class RandomWaitJob final : public WaitJob {
 public:
  RandomWaitJob(int min, int max, int gap) : WaitJob(max), _min(min), _max(max), _gap(gap) {}
  void Execute() override;

 private:
  int _min, _max, _gap;
};

/// Decides whether the next batch runs.
class ValidateJob final : public VeskJob {
 public:
  explicit ValidateJob(Callback<bool()> validation) : _validation(std::move(validation)) {}
  void Execute() override {
    IsValid(_validation());
    Complete();
  }

 private:
  Callback<bool()> _validation;
};
using ValidateNextJob = ValidateJob;

}  // namespace Halvo
