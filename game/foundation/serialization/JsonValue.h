#pragma once
#include <variant>

#include "engine/data/JsonSerialization.h"

namespace TobuKit::Serialization {

class Json;
void ReadJson(const Engine::Json& from, Json& to);
void WriteJson(Engine::JsonWriter& to, const Json& value);

/// Whether T is a number, text or enum, or an optional of one.
template <class T> constexpr bool IS_PLAIN =
    std::is_arithmetic_v<T> || std::is_enum_v<T> || std::same_as<T, std::string>;
template <class T> constexpr bool IS_PLAIN<std::optional<T>> = IS_PLAIN<T>;

/// Mutable JSON value of any type. Copies are deep.
///
/// Missing members read as null, and As() converts between numbers and texts. Changing a value of the wrong type throws
/// a JsonError.
class Json {
 public:
  using List = std::vector<Json>;
  using Map = Engine::OrderedMap<Json>;
  using Value = std::variant<std::monostate, bool, int64_t, double, std::string, List, Map>;

  Value Data;

  Json() = default;
  Json(bool value) : Data(value) {}
  Json(std::integral auto value) {
    if (std::in_range<int64_t>(value)) Data = int64_t(value);
    else Data = double(value);
  }
  Json(double value) : Data(value) {}
  Json(float value);  // 0.1f becomes 0.1
  Json(char value) : Data(std::string(1, value)) {}
  Json(const char* value) : Data(std::string(value)) {}
  Json(std::string value) : Data(std::move(value)) {}
  Json(List value) : Data(std::move(value)) {}
  Json(Map value) : Data(std::move(value)) {}
  /// Converts a record to a JSON object.
  template <Engine::Described T> Json(const T& record) : Json(Deserialize(Engine::ToJson(record))) {}

  /// Returns null if the text isn't valid JSON.
  static Json Deserialize(std::string text);
  /// Returns compact JSON that is pure ASCII.
  static std::string Serialize(const Json& value) { return value.ToString(); }
  std::string ToString() const { return Engine::ToJson(*this); }

  bool HasValue() const { return Data.index() != 0; }
  /// number of list elements or object members
  size_t Count() const;
  bool ContainsKey(std::string_view key) const { return TryGetValue(key) != nullptr; }
  /// Returns null if there is no such member.
  const Json* TryGetValue(std::string_view key) const;
  const Json& operator[](std::string_view key) const&;
  const Json& operator[](size_t place) const&;
  Json operator[](std::string_view key) && { return std::as_const(*this)[key]; }
  Json operator[](size_t place) && { return std::as_const(*this)[place]; }

  void Set(std::string_view key, Json value);
  void Set(size_t place, Json value);
  void Add(Json value);
  void Add(std::string_view key, Json value);
  /// Removes the first equal element of a list, or the member with this key from an object.
  void Remove(const Json& value);
  void Clear();
  bool operator==(const Json&) const = default;

  /// Converts to a bool, number, text, enum (from its name or number), vector or record. Null gives T(). Throws a
  /// JsonError if the conversion is impossible.
  template <class T> T As() const {
    T value{};
    if (HasValue()) To(value);
    return value;
  }
  // Injection() overwrites only the fields of a record that are present, and appends to a list. Unlike As() it ignores
  // values of an unsuitable type, and fields of plain types whose value is null.
  template <class T> T Copy() const {
    T value{};
    Injection(value);
    return value;
  }
  template <Engine::Described T> void Injection(T& record) const {
    const auto fill = [this]<class Field>(std::string_view key, Field& field, const auto&...) {
      const Json* value = TryGetValue(key);
      if (value && value->IsPlain()) field = value->As<Field>();
      else if (value && !IS_PLAIN<Field>) field = value->Copy<Field>();
    };
    record.Describe(fill);
  }
  template <class T> void Injection(std::vector<T>& values) const {
    if (!std::holds_alternative<List>(Data)) return;
    for (const Json& element : std::get<List>(Data)) {
      values.push_back(IS_PLAIN<T> ? element.As<T>() : element.Copy<T>());
    }
  }
  template <class T> void Injection(std::optional<T>& value) const {
    if (HasValue()) Injection(value.emplace());
  }
  template <class T> void Injection(T&) const {}

 private:
  bool IsPlain() const {
    return HasValue() && !std::holds_alternative<List>(Data) && !std::holds_alternative<Map>(Data);
  }
  /// Whether this is the given text, ignoring case and surrounding spaces.
  bool EqualsIgnoringCase(std::string_view word) const;
  void To(bool& value) const;
  void To(std::string& value) const;
  void To(double& value) const;
  int64_t ToInteger() const;
  [[noreturn]] void Refuse(std::string_view what) const;

  template <std::integral T> void To(T& value) const {
    const int64_t number = ToInteger();
    if (!std::in_range<T>(number)) Refuse("Number out of range: ");
    value = T(number);
  }
  /// Converts from the name or number.
  template <Engine::NamedEnum T> void To(T& value) const {
    for (int i = 0; const std::string_view name : EnumNames(T())) {
      if (EqualsIgnoringCase(name)) return void(value = T(i));
      ++i;
    }
    value = Engine::EnumFromNumberOrFirst<T>(ToInteger());
  }
  void To(float& value) const { value = float(As<double>()); }
  template <class T> void To(std::optional<T>& value) const { value = As<T>(); }
  template <class T> void To(std::vector<T>& values) const {
    const List* list = std::get_if<List>(&Data);
    if (!list) Refuse("Object isn't IList: ");
    values.clear();
    for (const Json& element : *list) values.push_back(element.As<T>());
  }
  template <Engine::Described T> void To(T& record) const {
    if (!std::holds_alternative<Map>(Data)) Refuse("Object isn't IDictionary: ");
    const auto read = [&](std::string_view key, auto& field, const auto&...) {
      if (const Json* value = TryGetValue(key)) field = value->As<std::remove_reference_t<decltype(field)>>();
    };
    record.Describe(read);
  }
};

}  // namespace TobuKit::Serialization
