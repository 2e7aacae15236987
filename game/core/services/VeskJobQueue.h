#pragma once
#include <deque>

#include "engine/async/Event.h"
#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

class VeskJobQueue;

/// A small piece of work that tells its queue when it is done, at once or later.
class IVeskJob {
 public:
  virtual ~IVeskJob() = default;
  virtual void SetReceiver(VeskJobQueue& receiver) = 0;
  /// Which start of its queue the next execution belongs to.
  virtual void SetBatchNumber(uint64_t start) = 0;
  virtual void Execute() = 0;
  virtual void Complete() = 0;
  virtual void Cancel() = 0;
  virtual void IsValid(bool valid) = 0;
  virtual std::optional<std::string> JobId() const = 0;
  virtual void SetJobId(std::string id) = 0;
};

using VeskBatch = std::vector<std::shared_ptr<IVeskJob>>;

/// The values that scripted jobs are made from.
struct IVeskJobParameters {
  virtual ~IVeskJobParameters() = default;
};

/// Its queue may let go of it while it works, so whatever it waits for names it as the owner:
///   avatar.Walk(path, {*this, [this] { Complete(); }});
class VeskJob : public IVeskJob, public Owner {
 public:
  ~VeskJob() override { CancelOwned(); }
  void SetReceiver(VeskJobQueue& receiver) final;
  void SetBatchNumber(uint64_t start) final { _start = start; }
  void Execute() override {}
  /// Once for each execution. Nothing happens if the queue is gone, or has been emptied or started anew meanwhile.
  void Complete() override;
  void Cancel() override {}
  void IsValid(bool valid) override;
  std::optional<std::string> JobId() const override { return _jobId; }
  void SetJobId(std::string id) override { _jobId = std::move(id); }

 protected:
  /// Null if it is gone. Throws if no queue has ever taken the job.
  VeskJobQueue* Receiver() const;

 private:
  WeakRef<VeskJobQueue> _receiver;
  uint64_t _start = 0;
  std::optional<std::string> _jobId;
};

enum class JobQueueStatus { Ready, Complete, Paused, Running };

/// Runs jobs in batches: those of one start together, and the next starts when all have reported. It runs them once,
/// keeps them for another pass, or goes round and round.
class VeskJobQueue final : public Owner {
 public:
  explicit VeskJobQueue(double delayMs = 0);
  ~VeskJobQueue() override { CancelOwned(); }

  void Register(VeskBatch jobs);
  void Register(std::shared_ptr<IVeskJob> job) { Register(VeskBatch{std::move(job)}); }
  void Register(std::vector<VeskBatch> batches);
  /// Puts batches in front of what has not started. Not for queues that repeat.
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
  const VeskBatch& Jobs() const { return _batch; }  // started last
  const std::vector<std::string>& JobIds() const { return _jobIds; }

  /// A job that clears it makes the next batch be passed over.
  bool IsJobValid = true;
  void OnJobComplete();
  /// Counts the beginnings and ends of batches.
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

/// Calls a handler, and is done with it or when somebody says so.
class EmptyJob final : public VeskJob {
 public:
  EmptyJob(Callback<void(EmptyJob&)> execute, bool immediateComplete)
      : _execute(std::move(execute)), _immediateComplete(immediateComplete) {}
  void Execute() override;

 private:
  Callback<void(EmptyJob&)> _execute;
  bool _immediateComplete;
};

/// Does nothing for so many milliseconds, or frames.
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

/// Waits `gap` milliseconds at least `min` and less than `max` times.
class RandomWaitJob final : public WaitJob {
 public:
  RandomWaitJob(int min, int max, int gap) : WaitJob(max), _min(min), _max(max), _gap(gap) {}
  void Execute() override;

 private:
  int _min, _max, _gap;
};

/// Asks whether the next batch shall run.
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
