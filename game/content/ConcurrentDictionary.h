#pragma once
#include <map>
#include <mutex>
#include <optional>
#include <shared_mutex>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Halvo.h"

namespace Halvo {

/// Thread-safe map with strings as keys.
template <class T> class ConcurrentDictionary {
 public:
  /// Throws std::out_of_range if there is no such key.
  T operator[](std::string_view key) const {
    if (auto value = Find(key)) return *value;
    throw std::out_of_range("there is no " + std::string(key));
  }
  std::optional<T> Find(std::string_view key) const {
    const std::shared_lock lock(_rwl);
    const auto found = _dic.find(key);
    return found == _dic.end() ? std::nullopt : std::optional<T>(found->second);
  }
  void Set(const std::string& key, T value) {
    const std::unique_lock lock(_rwl);
    std::swap(_dic[key], value);  // the old value is destroyed after the lock has been released
  }
  std::vector<std::string> Keys() const {
    const std::shared_lock lock(_rwl);
    std::vector<std::string> keys;
    for (auto& [key, value] : _dic) keys.push_back(key);
    return keys;
  }
  bool ContainsKey(std::string_view key) const {
    const std::shared_lock lock(_rwl);
    return _dic.contains(key);
  }
  bool Remove(std::string_view key) {
    typename Map::node_type old;  // removed entry, which is destroyed after the lock has been released
    const std::unique_lock lock(_rwl);
    const auto found = _dic.find(key);
    if (found == _dic.end()) return false;
    old = _dic.extract(found);
    return true;
  }
  size_t Count() const {
    const std::shared_lock lock(_rwl);
    return _dic.size();
  }

 private:
  using Map = std::map<std::string, T, std::less<>>;
  mutable std::shared_mutex _rwl;
  Map _dic;
};

}  // namespace Halvo
