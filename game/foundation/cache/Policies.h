#pragma once
// Cache eviction policies. All have the same functions; Add() requires a key that isn't stored yet. Searches are
// linear, so the policies suit hundreds of keys, not thousands.
#include <algorithm>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

namespace TobuKit::Cache {

/// Evicts the least recently used key.
template <class Key> class Lru {
 public:
  size_t Count() const { return _list.size(); }
  bool IsEmpty() const { return _list.empty(); }
  bool Contains(const Key& key) const { return std::ranges::count(_list, key) > 0; }
  void Add(const Key& key) { _list.push_back(key); }
  void Remove(const Key& key) { std::erase(_list, key); }
  void Clear() { _list.clear(); }
  void Touch(const Key& key) {
    Remove(key);
    Add(key);
  }
  std::optional<Key> Victim() const { return IsEmpty() ? std::nullopt : std::optional(_list.front()); }

 private:
  std::vector<Key> _list;  // least recently used first
};

/// Evicts the least frequently used key.
template <class Key> class Lfu {
 public:
  size_t Count() const { return _list.size(); }
  bool IsEmpty() const { return _list.empty(); }
  bool Contains(const Key& key) const { return std::ranges::count(_list, key, &Use::first) > 0; }
  void Add(const Key& key) { _list.emplace_back(key, 1); }
  void Remove(const Key& key) {
    std::erase_if(_list, [&](const Use& use) { return use.first == key; });
  }
  void Clear() { _list.clear(); }
  void Touch(const Key& key) {
    const auto use = std::ranges::find(_list, key, &Use::first);
    if (use != _list.end()) ++use->second;
  }
  std::optional<Key> Victim() const {
    if (IsEmpty()) return std::nullopt;
    return std::ranges::min_element(_list, {}, &Use::second)->first;
  }

 private:
  using Use = std::pair<Key, int>;
  std::vector<Use> _list;
};

/// Adaptive replacement: keeps keys that were used once apart from those used again, and evicts from the larger group.
/// A key that returns soon after it was removed joins its former group.
template <class Key, size_t MAX_GHOST_ENTRIES = 256> class Arc {
 public:
  size_t Count() const { return _recent.Count() + _frequent.Count(); }
  bool IsEmpty() const { return Count() == 0; }
  bool Contains(const Key& key) const { return _recent.Contains(key) || _frequent.Contains(key); }
  void Add(const Key& key) {
    if (_recentGhosts.Contains(key)) {
      _recentGhosts.Remove(key);
      _recent.Add(key);
    } else if (_frequentGhosts.Contains(key)) {
      _frequentGhosts.Remove(key);
      _frequent.Add(key);
    } else {
      _recent.Add(key);
    }
  }
  void Remove(const Key& key) {
    if (_recent.Contains(key)) MoveToGhosts(key, _recent, _recentGhosts);
    else if (_frequent.Contains(key)) MoveToGhosts(key, _frequent, _frequentGhosts);
  }
  void Clear() { *this = {}; }
  void Touch(const Key& key) {
    if (!_recent.Contains(key)) return _frequent.Touch(key);
    _recent.Remove(key);
    _frequent.Add(key);
  }
  std::optional<Key> Victim() const {
    return _frequent.Count() < _recent.Count() ? _recent.Victim() : _frequent.Victim();
  }

 private:
  static void MoveToGhosts(const Key& key, auto& from, auto& ghosts) {
    from.Remove(key);
    ghosts.Add(key);
    if (ghosts.Count() >= MAX_GHOST_ENTRIES) ghosts.Remove(*ghosts.Victim());
  }

  Lru<Key> _recent, _recentGhosts;
  Lfu<Key> _frequent, _frequentGhosts;
};

}  // namespace TobuKit::Cache
