#pragma once
#include <deque>
#include <memory>
#include <stdexcept>
#include <unordered_map>
#include <vector>

#include "engine/async/Event.h"

namespace TobuKit {

/// Queue of operations that are identified by a key and have a result. If a key is enqueued again before its operation
/// has finished, both callers get the same result. Derived classes start the work in Process() and call FinishProcess()
/// when it is done.
template <class K, class V> class OperationQueue {
 public:
  using OnDidProcessHandler = Engine::Callback<void(const K&, const V&)>;
  /// Set the handler to null to cancel the notification.
  struct EnqueueOperation {
    OnDidProcessHandler Handler;
  };
  using Handle = std::shared_ptr<EnqueueOperation>;

  Engine::Event<K, V> OnDidProcess;  // raised before the handlers of the key are called
  Engine::Event<> OnDidStop;         // raised when nothing is running and nothing more will start

  explicit OperationQueue(int maxSimultaneous) : _maxSimultaneous(maxSimultaneous) {}
  virtual ~OperationQueue() = default;

  Handle Enqueue(const K& key, OnDidProcessHandler handler = {}) {
    const auto [place, isNew] = _keys.try_emplace(key);
    const Handle handle = handler ? std::make_shared<EnqueueOperation>(std::move(handler)) : nullptr;
    if (handle) place->second.push_back(handle);
    if (isNew) _queue.push_back(key);
    StartNext();
    return handle;
  }
  /// Returns whether the operation is waiting or running.
  bool Contains(const K& key) const { return _keys.contains(key); }
  /// Returns whether no operation is waiting.
  bool IsEmpty() const { return _queue.empty(); }
  bool IsRunning() const { return _simultaneous > 0; }
  bool IsPaused() const { return _isPaused; }
  /// Pauses or resumes the queue. Running operations continue.
  void SetPaused(bool isPaused) {
    _isPaused = isPaused;
    StartNext();
  }

  void FinishProcess(const K& key, const V& result) {
    const auto place = _keys.find(key);
    if (place == _keys.end()) throw std::out_of_range("key: is neither waiting nor running");
    const std::vector<Handle> handles = std::move(place->second);
    _keys.erase(place);
    --_simultaneous;
    ProcessHandlers(handles, key, result);
    if (IsRunning() || (!_isPaused && !IsEmpty())) StartNext();
    else OnDidStop();
  }

 protected:
  /// Starts the operation. May call FinishProcess() at once.
  virtual void Process(const K& key) = 0;
  /// Calls the handlers with the result. Returns how many were called.
  virtual unsigned ProcessHandlers(const std::vector<Handle>& handles, const K& key, const V& result) {
    OnDidProcess(key, result);
    unsigned calls = 0;
    for (const Handle& handle : handles) {
      if (!handle->Handler) continue;
      handle->Handler(key, result);
      ++calls;
    }
    return calls;
  }

 private:
  void StartNext() {
    while (_simultaneous < _maxSimultaneous && !_isPaused && !_queue.empty()) {
      const K key = std::move(_queue.front());
      _queue.pop_front();
      ++_simultaneous;
      Process(key);
    }
  }

  int _maxSimultaneous, _simultaneous = 0;
  bool _isPaused = false;
  std::deque<K> _queue;
  std::unordered_map<K, std::vector<Handle>> _keys;
};

}  // namespace TobuKit
