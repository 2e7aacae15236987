/*
 * Presents a heap, by default a BinaryHeap, as a queue. The methods forward to it, so the order of
 * items and the handling of an empty queue are the heap's own.
 */
#pragma once
#include <span>

#include "game/foundation/collections/BinaryHeap.h"

namespace TobuKit::Collections {

/// Returns the smallest item first.
template <class T, class Heap = BinaryHeap<T>> class PriorityQueue {
 public:
  explicit PriorityQueue(Heap heap = Heap()) : _heap(std::move(heap)) {}

  void Enqueue(T item) { _heap.Push(std::move(item)); }
  T Dequeue() { return _heap.Pop(); }
  const T& Peek() const { return _heap.Top(); }
  size_t Count() const { return _heap.Count(); }
  bool Contains(const T& item) const { return _heap.Contains(item); }
  void Clear() { _heap.Clear(); }
  auto begin() const { return _heap.begin(); }
  auto end() const { return _heap.end(); }

  /// Copies the items in the order of iteration, not sorted.
  void CopyTo(std::span<T> array, size_t index) const {
    // The index is compared first because the unsigned subtraction would wrap for an index beyond
    // the end. With 3 items and an array of 3, index 1 leaves 2 places and throws.
    if (index > array.size() || array.size() - index < Count()) {
      throw std::invalid_argument("array: too small for the items");
    }
    std::copy(begin(), end(), array.begin() + index);
  }

 private:
  Heap _heap;
};

}  // namespace TobuKit::Collections
