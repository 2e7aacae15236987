#pragma once
// Building blocks of data: records, named enums and ordered maps.
#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Engine {

/// Raw bytes of any kind.
using Bytes = std::string;

/// Data object that is passed on by std::shared_ptr.
///
/// Describe() lists its fields once, inherited ones first. JSON, layouts, copies and logs all use that list:
///   void Describe(auto& field) { field("code", Code); field("water", Water); }
struct Record {
  Record() = default;
  Record(const Record&) = default;
  Record& operator=(const Record&) = default;
  virtual ~Record() = default;
  void Describe(auto&) {}
};

/// Any class with a Describe().
template <class T>
concept Described = std::is_class_v<T> && requires(T& value, void (*field)(...)) { value.Describe(field); };

/// Enum whose values count from 0 and have names:
///   constexpr auto EnumNames(Draw) { return std::array{"simple", "sliced"}; }
template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) { EnumNames(value); };

/// Option in Describe(): the field may be missing.
struct OptionalField {};
inline constexpr OptionalField Optional;

/// Option in Describe(): JSON leaves the field out if it is false, 0, null or empty.
struct OmitEmptyField {};
inline constexpr OmitEmptyField OmitEmpty;

/// Hash map that iterates in insertion order.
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
  void clear() { *this = {}; }

  /// Returns null if the key is missing.
  template <class Key> const T* Find(const Key& key) const {
    const size_t index = IndexOf(key);
    return index == NOT_FOUND ? nullptr : &_entries[index].second;
  }
  template <class Key> T* Find(const Key& key) { return const_cast<T*>(std::as_const(*this).Find(key)); }
  template <class Key> bool Has(const Key& key) const { return Find(key) != nullptr; }
  /// Inserts a default value if the key is missing.
  template <class Key> T& operator[](const Key& key) {
    if (T* value = Find(key)) return *value;
    _entries.emplace_back(K(key), T());
    if (_entries.size() > _table.size() / 2) BuildTable();
    else InsertIntoTable(_entries.size() - 1);
    return _entries.back().second;
  }
  template <class Key> bool Remove(const Key& key) {
    const size_t index = IndexOf(key);
    if (index == NOT_FOUND) return false;
    _entries.erase(_entries.begin() + index);
    BuildTable();
    return true;
  }
  bool operator==(const OrderedMap& other) const { return _entries == other._entries; }

 private:
  static constexpr size_t NOT_FOUND = -1, MAX_WITHOUT_TABLE = 16;
  static constexpr bool HASHES = requires(const K& key) { std::hash<K>()(key); };

  template <class Key> static size_t Hash(const Key& key) {
    if constexpr (std::is_convertible_v<const Key&, std::string_view>) return std::hash<std::string_view>()(key);
    else return std::hash<K>()(K(key)) * 0x9E3779B97F4A7C15 >> 20;
  }

  template <class Key> size_t IndexOf(const Key& key) const {
    if constexpr (HASHES) {
      if (!_table.empty()) {
        for (size_t at = Hash(key);; ++at) {
          const uint32_t index = _table[at & (_table.size() - 1)];
          if (index == 0) return NOT_FOUND;
          if (_entries[index - 1].first == key) return index - 1;
        }
      }
    }
    const auto found = std::ranges::find_if(_entries, [&](auto& entry) { return entry.first == key; });
    return found == _entries.end() ? NOT_FOUND : found - _entries.begin();
  }

  /// Small maps are searched without the hash table, which is faster.
  void BuildTable() {
    _table.clear();
    if (!HASHES || _entries.size() <= MAX_WITHOUT_TABLE) return;
    _table.resize(std::bit_ceil(_entries.size()) * 4);
    for (size_t i = 0; i < _entries.size(); ++i) InsertIntoTable(i);
  }

  void InsertIntoTable(size_t index) {
    if constexpr (HASHES) {
      if (_table.empty()) return;
      size_t at = Hash(_entries[index].first);
      while (_table[at & (_table.size() - 1)]) ++at;
      _table[at & (_table.size() - 1)] = uint32_t(index + 1);
    }
  }

  std::vector<value_type> _entries;
  // Hash table with linear probing. Holds indices into _entries plus 1; 0 is free.
  std::vector<uint32_t> _table;
};

}  // namespace Engine
