#pragma once
#include <deque>
#include <memory>
#include <stdexcept>
#include <unordered_map>
#include <vector>

#include "engine/async/Event.h"

namespace TobuKit {

/// Operations that are known by a key and give a result. Who asks for a key that waits or runs already shares its
/// result. A subclass does the work in Process and then calls FinishProcess.
template <class K, class V> class OperationQueue {
 public:
  using OnDidProcessHandler = Engine::Callback<void(const K&, const V&)>;
  /// Who clears his handler hears nothing.
  struct EnqueueOperation {
    OnDidProcessHandler Handler;
  };
  using Handle = std::shared_ptr<EnqueueOperation>;

  Engine::Event<K, V> OnDidProcess;  // before the handlers of the key
  Engine::Event<> OnDidStop;         // nothing runs, and nothing waits or the queue is paused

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
  /// It waits or runs.
  bool Contains(const K& key) const { return _keys.contains(key); }
  /// Nothing waits.
  bool IsEmpty() const { return _queue.empty(); }
  bool IsRunning() const { return _simultaneous > 0; }
  bool IsPaused() const { return _isPaused; }
  /// What runs runs on.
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
  /// Starts the operation. It may finish at once.
  virtual void Process(const K& key) = 0;
  /// Tells the result, and how many heard it.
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
