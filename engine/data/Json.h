#pragma once
// Parsing and writing JSON.
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace Engine {

struct JsonMember;

/// Immutable JSON value. Valid as long as any JsonRef to its document exists.
///
/// Reading never fails: a value of another type gives `other`, an empty list or a null value. So untrusted data needs
/// no checks on the way: reply["host"].Text().
class Json {
 public:
  enum class Kind : uint8_t { None, Bool, Integer, Real, Text, List, Map };
  static constexpr int MAX_DEPTH = 64;

  Json() = default;
  /// Returns null if the text is invalid, and describes the error in `fault`.
  ///
  /// Numbers without decimal point and exponent become 64-bit integers if they fit, others real numbers. If a key is
  /// repeated, its last value counts. Trailing commas are allowed.
  static std::shared_ptr<const Json> Parse(std::string text, std::string* fault = nullptr);

  Kind GetKind() const { return _kind; }
  bool IsNull() const { return _kind == Kind::None; }
  bool Bool(bool other = false) const { return _kind == Kind::Bool ? _bool : other; }
  int64_t Integer(int64_t other = 0) const { return _kind == Kind::Integer ? _integer : other; }
  double Number(double other = 0) const {
    return _kind == Kind::Real ? _real : _kind == Kind::Integer ? double(_integer) : other;
  }
  std::string_view Text(std::string_view other = {}) const {
    return _kind == Kind::Text ? std::string_view(_text, _size) : other;
  }

  std::span<const Json> List() const;
  std::span<const JsonMember> Map() const;
  const Json& operator[](size_t place) const;
  /// Returns the member with this key, or a null value. Takes linear time.
  const Json& operator[](std::string_view key) const;

 private:
  friend class JsonBuilder;
  Kind _kind = Kind::None;
  uint32_t _size = 0;
  union {
    bool _bool;
    int64_t _integer = 0;
    double _real;
    const char* _text;
    const Json* _list;
    const JsonMember* _map;
  };
};

using JsonRef = std::shared_ptr<const Json>;

struct JsonMember {
  std::string_view Key;
  Json Value;
};

inline std::span<const Json> Json::List() const {
  if (_kind != Kind::List) return {};
  return {_list, _size};
}
inline std::span<const JsonMember> Json::Map() const {
  if (_kind != Kind::Map) return {};
  return {_map, _size};
}

/// Looks up members of a JSON object. Fastest if they are asked for in the order in which they appear.
class JsonFields {
 public:
  explicit JsonFields(const Json& map) : _members(map.Map()) {}
  /// Returns null if the member is missing.
  const Json* Find(std::string_view key) {
    for (size_t left = _members.size(); left > 0; --left) {
      if (_next == _members.size()) _next = 0;
      const JsonMember& member = _members[_next++];
      if (member.Key == key) return &member.Value;
    }
    return nullptr;
  }

 private:
  std::span<const JsonMember> _members;
  size_t _next = 0;
};

/// Writes compact JSON that is pure ASCII. Adds the commas itself.
class JsonWriter {
 public:
  void Null() { Value("null"); }
  void Bool(bool value) { Value(value ? "true" : "false"); }
  void Integer(int64_t value);
  void Integer(uint64_t value);
  void Number(double value);  // writes 15 digits, or 17 if needed to read back exactly; NaN and infinity become null
  void Number(float value);   // writes 7 digits, or 9 if needed to read back exactly
  void Text(std::string_view value);

  void BeginList() { Open('['); }
  void EndList() { _text += ']'; }
  void BeginMap() { Open('{'); }
  void Key(std::string_view key);
  void EndMap() { _text += '}'; }

  const std::string& Written() const { return _text; }
  std::string Take() { return std::move(_text); }

 private:
  void Separate();
  void Open(char bracket);
  void Value(std::string_view text);
  void Quote(std::string_view text);
  std::string _text;
};

}  // namespace Engine
