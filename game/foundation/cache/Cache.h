#pragma once
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/base/Values.h"
#include "game/foundation/cache/Policies.h"

namespace TobuKit::Cache {

/// Keeps a cache's values in memory.
template <class Key, class Value> class Dictionary {
 public:
  std::vector<Key> Keys() const {
    std::vector<Key> keys;
    for (const auto& [key, value] : _values) keys.push_back(key);
    return keys;
  }
  Value At(const Key& key) const {
    if (const Value* value = _values.Find(key)) return *value;
    throw std::out_of_range("key: is not in the cache");
  }
  void Add(const Key& key, Value value) {
    if (_values.Has(key)) throw std::invalid_argument("key: is in the cache already");
    Set(key, std::move(value));
  }
  void Set(const Key& key, Value value) { _values[key] = std::move(value); }
  void Remove(const Key& key) { _values.Remove(key); }
  void Clear() { _values.clear(); }

 private:
  Engine::OrderedMap<Value, Key> _values;
};

/// Cache with exchangeable storage and eviction policy.
template <class Key, class Value, class Algorithm, class Storage = Dictionary<Key, Value>> class Cache {
 public:
  explicit Cache(Storage storage = Storage()) : _storage(std::move(storage)) {
    for (const Key& key : _storage.Keys()) _algorithm.Add(key);
  }

  size_t Count() const { return _algorithm.Count(); }
  bool IsEmpty() const { return _algorithm.IsEmpty(); }
  bool Contains(const Key& key) const { return _algorithm.Contains(key); }
  /// Returns the value and counts as a use. Writes the value again, so that a file keeps the order of use for the next
  /// start. Throws if the key is missing.
  Value operator[](const Key& key) {
    Value value = _storage.At(key);
    _algorithm.Touch(key);
    _storage.Set(key, value);
    return value;
  }
  /// Returns the value without counting as a use.
  Value Peek(const Key& key) const { return _storage.At(key); }
  void Add(const Key& key, Value value) {
    _storage.Add(key, std::move(value));
    _algorithm.Add(key);
  }
  void Remove(const Key& key) {
    _algorithm.Remove(key);
    _storage.Remove(key);
  }
  void Clear() {
    _algorithm.Clear();
    _storage.Clear();
  }
  void Touch(const Key& key) { (*this)[key]; }
  std::optional<Key> Victim() const { return _algorithm.Victim(); }
  void Evict() {
    if (const auto key = Victim()) Remove(*key);
  }

 private:
  Algorithm _algorithm;
  Storage _storage;
};

/// Cache of named resources with a maximum total size in bytes.
template <class T> class IResourceCache {
 public:
  virtual ~IResourceCache() = default;
  virtual int Count() const = 0;
  virtual int Size() const = 0;
  virtual void Add(const std::string& name, T value) = 0;
  virtual void Clear() = 0;
  virtual bool Contains(const std::string& name) const = 0;
  virtual void Remove(const std::string& name) = 0;
  virtual void Touch(const std::string& name) = 0;
  virtual std::optional<T> TryGetValue(const std::string& name) = 0;
};

template <class T, class Storage> class ResourceCache : public IResourceCache<T> {
 public:
  explicit ResourceCache(int maxSize, Storage storage = Storage()) : _maxSize(maxSize), _cache(storage) {
    for (const std::string& name : storage.Keys()) _size += storage.At(name).Bytes();
  }

  int Count() const override { return int(_cache.Count()); }
  int Size() const override { return _size; }
  /// Evicts other resources to make room. Ignores a resource that is larger than the whole cache.
  void Add(const std::string& name, T value) override {
    const int bytes = value.Bytes();
    if (bytes < 0 || bytes > _maxSize) return;
    Remove(name);
    while (_size > _maxSize - bytes && _cache.Victim()) Remove(*_cache.Victim());
    _cache.Add(name, std::move(value));
    _size += bytes;
  }
  void Clear() override {
    _cache.Clear();
    _size = 0;
  }
  bool Contains(const std::string& name) const override { return _cache.Contains(name); }
  void Remove(const std::string& name) override {
    if (!Contains(name)) return;
    _size -= _cache.Peek(name).Bytes();
    _cache.Remove(name);
  }
  void Touch(const std::string& name) override { _cache.Touch(name); }
  std::optional<T> TryGetValue(const std::string& name) override {
    return Contains(name) ? std::optional(_cache[name]) : std::nullopt;
  }

 private:
  int _maxSize, _size = 0;
  Cache<std::string, T, Arc<std::string>, Storage> _cache;
};

template <class T> using VolatileResourceCache = ResourceCache<T, Dictionary<std::string, T>>;

}  // namespace TobuKit::Cache
