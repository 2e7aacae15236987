#pragma once
#include "game/foundation/cache/Cache.h"

namespace TobuKit::Cache {

/// Names and their bytes in a database file. Each operation opens it for itself.
class CacheFile {
 public:
  /// Makes the file if it is missing. One that is there stays as it is: what can't be read throws.
  explicit CacheFile(std::string fileName);

  /// The last written one last.
  std::vector<std::string> Keys() const;
  std::optional<std::string> TryGetValue(const std::string& key) const;
  void Set(const std::string& key, const std::string& value);
  void Remove(const std::string& key);
  void Clear();

 private:
  std::string _fileName;
};

/// Holds a cache's values in a file. They save themselves as bytes and load from them.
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
  /// Also replaces one.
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
