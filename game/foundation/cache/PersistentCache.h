#pragma once
#include "game/foundation/cache/Cache.h"

namespace TobuKit::Cache {

/// SQLite file that stores binary values by key. Each operation opens and closes it.
class CacheFile {
 public:
  /// Creates the file if it doesn't exist. Throws if it exists and isn't a database.
  explicit CacheFile(std::string fileName);

  /// Returns the keys in the order in which they were last written.
  std::vector<std::string> Keys() const;
  std::optional<std::string> TryGetValue(const std::string& key) const;
  void Set(const std::string& key, const std::string& value);
  void Remove(const std::string& key);
  void Clear();

 private:
  std::string _fileName;
};

/// Keeps a cache's values in a file. T needs Save() and Load().
template <class T> class PersistentCacheStorage {
 public:
  explicit PersistentCacheStorage(std::string fileName) : _file(std::move(fileName)) {}

  std::vector<std::string> Keys() const { return _file.Keys(); }
  size_t Count() const { return Keys().size(); }
  bool ContainsKey(const std::string& key) const { return _file.TryGetValue(key).has_value(); }
  std::optional<T> TryGetValue(const std::string& key) const {
    const auto saved = _file.TryGetValue(key);
    return saved ? std::optional(T::Load(*saved)) : std::nullopt;
  }
  T At(const std::string& key) const {
    if (auto value = TryGetValue(key)) return std::move(*value);
    throw std::out_of_range("key: is not in the cache");
  }
  /// Replaces an existing value.
  void Add(const std::string& key, const T& value) { _file.Set(key, value.Save()); }
  void Set(const std::string& key, const T& value) { Add(key, value); }
  void Remove(const std::string& key) { _file.Remove(key); }
  void Clear() { _file.Clear(); }

 private:
  CacheFile _file;
};

template <class T> class PersistentResourceCache : public ResourceCache<T, PersistentCacheStorage<T>> {
 public:
  PersistentResourceCache(const std::string& fileName, int maxSize)
      : ResourceCache<T, PersistentCacheStorage<T>>(maxSize, PersistentCacheStorage<T>(fileName)) {}
};

}  // namespace TobuKit::Cache
