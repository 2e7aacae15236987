#pragma once
// What data is made of besides numbers and texts.
#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

/// Raw bytes, also those of a text.
using Bytes = std::string;

/// Data that travels: handed on by std::shared_ptr, so that a receiver changes it in place, never copied.
///
/// A record names its fields once, inherited ones first, and everything that needs the names walks that list:
///   void Describe(auto& field) { field("code", Code); field("water", Water); }
struct Record {
  Record() = default;
  Record(const Record&) = default;
  Record& operator=(const Record&) = default;
  virtual ~Record() = default;
  void Describe(auto&) {}
};

/// In a description: the field may be missing.
struct OptionalField {};
inline constexpr OptionalField Optional;

/// Values by key, in the order in which their keys first came.
template <class T, class K = std::string> class OrderedMap {
 public:
  using value_type = std::pair<K, T>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (auto& [key, value] : entries) (*this)[key] = value;
  }

  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }
  auto begin() { return _entries.begin(); }
  auto end() { return _entries.end(); }
  size_t size() const { return _entries.size(); }
  bool empty() const { return _entries.empty(); }
  void clear() { _entries.clear(); }

  /// The value, or null.
  template <class Key> const T* Find(const Key& key) const {
    const auto place = std::ranges::find_if(_entries, [&](auto& entry) { return entry.first == key; });
    return place == _entries.end() ? nullptr : &place->second;
  }
  template <class Key> T* Find(const Key& key) { return const_cast<T*>(std::as_const(*this).Find(key)); }
  template <class Key> bool Has(const Key& key) const { return Find(key) != nullptr; }
  /// The value, made if it is not there yet.
  template <class Key> T& operator[](const Key& key) {
    if (T* value = Find(key)) return *value;
    return _entries.emplace_back(K(key), T()).second;
  }
  template <class Key> bool Remove(const Key& key) {
    return std::erase_if(_entries, [&](auto& entry) { return entry.first == key; }) > 0;
  }
  bool operator==(const OrderedMap&) const = default;

 private:
  std::vector<value_type> _entries;
};

}  // namespace Engine
