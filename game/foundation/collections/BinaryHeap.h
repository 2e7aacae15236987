#pragma once
#include <algorithm>
#include <functional>
#include <stdexcept>
#include <utility>
#include <vector>

namespace TobuKit::Collections {

template <class T> using DefaultKeyComparer = std::less<T>;

/// Binary heap with its smallest item on top. The order of equal items is deterministic: a rising item stops below an
/// equal one, and a sinking item prefers the left child.
///
/// Update() and Remove() search for the item, unless the comparer has a function PlaceOf(item) that returns a reference
/// to an index stored with the item.
template <class T, class Comparer = DefaultKeyComparer<T>> class BinaryHeap {
 public:
  explicit BinaryHeap(Comparer comparer = Comparer()) : _comparer(std::move(comparer)) {}

  size_t Count() const { return _items.size(); }
  const T& Top() const {
    if (_items.empty()) throw std::out_of_range("The heap is empty");
    return _items.front();
  }
  bool Contains(const T& item) const { return std::ranges::find(_items, item) != _items.end(); }
  void Clear() { _items.clear(); }
  /// Iterate in the order of the heap, not sorted.
  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }

  void Push(T item) {
    _items.push_back(item);
    Rise(_items.size() - 1, std::move(item));
  }
  T Pop() {
    T top = Top();
    T last = TakeLast();
    if (!_items.empty()) Sink(0, std::move(last));
    return top;
  }
  /// Call it after the item has become smaller.
  void Update(const T& item) {
    const size_t index = Find(item);
    Rise(index, T(_items[index]));
  }
  void Remove(const T& item) {
    const size_t index = Find(item);
    T last = TakeLast();
    if (index == _items.size()) return;
    if (_comparer(last, _items[index])) Rise(index, std::move(last));
    else Sink(index, std::move(last));
  }

 private:
  static constexpr bool STORES_INDICES = requires(Comparer& comparer, const T& item) { comparer.PlaceOf(item) = 0; };

  size_t Find(const T& item) const {
    if constexpr (STORES_INDICES) return _comparer.PlaceOf(item);
    const auto found = std::ranges::find(_items, item);
    if (found == _items.end()) throw std::invalid_argument("item: is not in the heap");
    return found - _items.begin();
  }
  T TakeLast() {
    T last = std::move(_items.back());
    _items.pop_back();
    return last;
  }
  void Put(size_t index, T item) {
    if constexpr (STORES_INDICES) _comparer.PlaceOf(item) = int(index);
    _items[index] = std::move(item);
  }

  void Rise(size_t index, T item) {
    while (index > 0) {
      const size_t parent = (index - 1) / 2;
      if (!_comparer(item, _items[parent])) break;
      Put(index, std::move(_items[parent]));
      index = parent;
    }
    Put(index, std::move(item));
  }
  void Sink(size_t index, T item) {
    for (size_t child; (child = 2 * index + 1) < _items.size(); index = child) {
      if (child + 1 < _items.size() && _comparer(_items[child + 1], _items[child])) ++child;
      if (!_comparer(_items[child], item)) break;
      Put(index, std::move(_items[child]));
    }
    Put(index, std::move(item));
  }

  std::vector<T> _items;
  Comparer _comparer;
};

}  // namespace TobuKit::Collections
