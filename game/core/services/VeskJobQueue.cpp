#include "game/core/services/VeskJobQueue.h"

#include "engine/base/Random.h"
#include "game/core/services/Logger.h"

namespace Halvo {

// ---- jobs

void VeskJob::SetReceiver(VeskJobQueue& receiver) { _receiver = receiver; }

VeskJobQueue* VeskJob::Receiver() const {
  if (_receiver == WeakRef<VeskJobQueue>()) throw std::logic_error("the job is not in a queue");
  return _receiver.Get();
}

void VeskJob::Complete() {
  auto* const queue = Receiver();
  if (queue && queue->BatchNumber() == _start) queue->OnJobComplete();
}

void VeskJob::IsValid(bool valid) {
  if (auto* queue = Receiver()) queue->IsJobValid = valid;
}

void EmptyJob::Execute() {
  _execute(*this);
  if (_immediateComplete) Complete();
}

void WaitJob::Wait(double milliseconds) {
  const auto complete = [this] { Complete(); };
  if (!Receiver()) return;
  _timer = _isFrame ? AfterFrames(*this, int(milliseconds), complete) : After(*this, milliseconds / 1000, complete);
}

void RandomWaitJob::Execute() { Wait(double(Random::Between(_min, std::max(_min, _max - 1))) * _gap); }

// ---- the queue

VeskJobQueue::VeskJobQueue(double delayMs) {
  if (delayMs > 0) Register(std::make_shared<WaitJob>(delayMs));
}

void VeskJobQueue::Register(VeskBatch jobs) {
  if (jobs.empty()) return;  // an empty batch would never complete
  for (auto& job : jobs) job->SetReceiver(*this);
  _queue.push_back(std::move(jobs));
}

void VeskJobQueue::Register(std::vector<VeskBatch> batches) {
  for (auto& batch : batches) Register(std::move(batch));
}

void VeskJobQueue::Interrupt(VeskBatch jobs) {
  if (_isRepeat) return Engine::Log::Warning("繰り返しキューで割り込み処理は使えません");
  if (jobs.empty()) return;
  for (auto& job : jobs) job->SetReceiver(*this);
  // The new batch follows the running one, which is still at the current index if the queue keeps its batches.
  const size_t place = _isJobCache ? std::min(_currentJobIndex + (_exeCount > 0), _queue.size()) : 0;
  _queue.insert(_queue.begin() + ptrdiff_t(place), std::move(jobs));
}

void VeskJobQueue::Interrupt(std::vector<VeskBatch> batches) {
  for (auto batch = batches.rbegin(); batch != batches.rend(); ++batch) Interrupt(std::move(*batch));
}

void VeskJobQueue::Execute(bool isRepeat, bool isJobCache) {
  _isRepeat = isRepeat;
  _isJobCache = isRepeat || isJobCache;
  ExecuteJob();
}

/// A batch that completes while it is being started calls this function again. The loop then starts the next batch, so
/// that thousands of instant jobs don't recurse.
void VeskJobQueue::ExecuteJob() {
  _isNextWanted = true;
  if (_isStarting) return;
  const WeakRef<VeskJobQueue> self = *this;
  _isStarting = true;
  while (self && _isNextWanted && !IsPaused()) {
    _isNextWanted = false;
    StartBatch(self);
  }
  if (self) _isStarting = _isNextWanted = false;
}

void VeskJobQueue::StartBatch(const WeakRef<VeskJobQueue>& self) {
  _status.Set(JobQueueStatus::Running);
  if (!self) return;  // a status listener has destroyed the queue
  if (!std::exchange(IsJobValid, true)) {
    _exeCount = 1;
    return OnJobComplete();
  }
  if (_queue.empty()) return _status.Set(JobQueueStatus::Complete);
  if (_isJobCache) {
    _currentJobIndex = std::min(_currentJobIndex, _queue.size() - 1);
    _batch = _queue[_currentJobIndex];
  } else {
    _batch = std::move(_queue.front());
    _queue.pop_front();
  }
  _exeCount = _batch.size();
  _jobIds.clear();
  const uint64_t start = ++_starts;
  // The jobs are copied, since a job may complete the batch or destroy the queue.
  const VeskBatch batch = _batch;
  for (auto& job : batch) {
    if (!self || start != _starts) return;
    if (auto id = job->JobId()) _jobIds.push_back(std::move(*id));
    const size_t awaited = _exeCount;
    job->SetBatchNumber(start);
    try {
      job->Execute();
    } catch (...) {
      LogError(std::current_exception());
      // A job that throws without having completed counts as complete, so that the batch can end.
      if (self && start == _starts && _exeCount == awaited) OnJobComplete();
    }
  }
}

void VeskJobQueue::OnJobComplete() {
  if (_exeCount > 1) {
    --_exeCount;
    return;
  }
  _exeCount = 0;
  ++_starts;  // later calls from jobs of this batch are ignored
  if (_isJobCache) ++_currentJobIndex;
  if (_queue.empty()) return _status.Set(JobQueueStatus::Complete);
  if (_isJobCache && _currentJobIndex >= _queue.size()) {
    _currentJobIndex = 0;
    if (!_isRepeat) return _status.Set(JobQueueStatus::Complete);
  }
  ExecuteJob();
}

void VeskJobQueue::Resume() {
  if (IsPaused()) {
    const WeakRef<VeskJobQueue> self = *this;
    _status.Set(JobQueueStatus::Running);
    if (self && _exeCount == 0) ExecuteJob();  // otherwise the running batch starts the next one when it ends
  } else {
    Engine::Log::Warning(IsReady() ? "実行が一度もされていません" : "一時停止していません");
  }
}

void VeskJobQueue::CancelAll() {
  std::deque<VeskBatch> cancelled = std::exchange(_queue, {});
  cancelled.push_front(_batch);
  ++_starts;
  _isNextWanted = false;
  _exeCount = _currentJobIndex = 0;
  for (auto& batch : cancelled) {
    for (auto& job : batch) job->Cancel();  // may destroy the queue
  }
}

}  // namespace Halvo
