#pragma once
#include <optional>
#include <typeinfo>

#include "engine/base/Values.h"
#include "engine/data/JsonSerialization.h"
#include "game/core/Halvo.h"
#include "game/foundation/serialization/JsonValue.h"

namespace Halvo {

/// Marks a field in a record's description that the server sends in several JSON types, so that converting it logs no
/// error.
struct MixedTypesOption {};
inline constexpr MixedTypesOption MixedTypes;

/// Fills the described fields of a record from JSON that the server has sent. Missing and null fields keep their
/// values. Values of another type are converted if possible, otherwise skipped and logged. Null elements of lists and
/// maps are skipped. An unknown number becomes the first value of an enum.
class JsonUtility {
 public:
  template <class T> static T& Parse(const Json& json, T& target);
};

// ---- conversion of single values

/// Identifies the field that is being filled, for log messages.
class JsonField {
 public:
  JsonField(const std::type_info& target, std::string_view key, bool quiet)
      : _target(target), _key(key), _quiet(quiet) {}

  /// Returns the first element if `value` is a list, null if that list is empty, and otherwise `value` itself.
  const Json* Unwrap(const Json& value) const;
  /// Returns the elements if `value` is a list, otherwise `value` as the only element.
  std::span<const Json> Wrap(const Json& value) const;
  /// Returns the value as an integer, or none if it can't be converted.
  std::optional<int64_t> ToInteger(const Json& value) const;

  void LogConversion(const Json& value) const;
  void LogMismatch(const Json& value) const;

 private:
  const std::type_info& _target;
  std::string_view _key;
  bool _quiet;
};

/// Thrown if an element of a list or map can't be converted. This ends the whole parse.
struct JsonMappingError : std::runtime_error {
  using runtime_error::runtime_error;
};
[[noreturn]] void ThrowMappingError(const Json& value);

void ReadData(const JsonField& field, const Json& from, std::string& to);
void ReadData(const JsonField& field, const Json& from, bool& to);
void ReadData(const JsonField& field, const Json& from, double& to);
void ReadData(const JsonField& field, const Json& from, int64_t& to);
void ReadData(const JsonField& field, const Json& from, int32_t& to);   // keeps the low 32 bits
void ReadData(const JsonField& field, const Json& from, uint32_t& to);  // keeps the low 32 bits
void ReadData(const JsonField& field, const Json& from, std::vector<std::string>& to);
void ReadData(const JsonField& field, const Json& from, std::vector<bool>& to);
void ReadData(const JsonField& field, const Json& from, std::vector<double>& to);
void ReadData(const JsonField& field, const Json& from, std::vector<int32_t>& to);

template <Engine::NamedEnum T> void ReadData(const JsonField& field, const Json& from, T& to) {
  int32_t number = 0;
  ReadData(field, from, number);
  const auto known = Engine::EnumFromNumber<T>(number);
  if (!known) field.LogMismatch(from);
  to = known.value_or(T());
}

/// Fills the described fields of a record, but not ResponseData::Lists.
template <class T> void FillRecord(const Json& json, T& target);

/// An empty list, or one that begins with null, clears the value.
template <class T> void ReadData(const JsonField& field, const Json& from, std::optional<T>& to) {
  const Json* const value = field.Unwrap(from);
  if (!value || value->IsNull()) return to.reset();
  if constexpr (Engine::NamedEnum<T>) {
    ReadData(field, *value, to.emplace());
  } else if constexpr (std::same_as<T, int32_t>) {
    if (const auto number = field.ToInteger(*value)) to = T(*number);
  } else if constexpr (std::same_as<T, std::string>) {
    const auto kind = value->GetKind();
    if (kind != Json::Kind::Text && kind != Json::Kind::Integer) return field.LogMismatch(*value);
    ReadData(field, *value, to.emplace());
  } else {
    const auto kind = value->GetKind();
    const bool number = kind == Json::Kind::Integer || (std::same_as<T, double> && kind == Json::Kind::Real);
    if (std::same_as<T, bool> ? kind != Json::Kind::Bool : !number) return field.LogMismatch(*value);
    ReadData(field, *value, to.emplace());
  }
}

template <class T> void ReadData(const JsonField&, const Json& from, std::shared_ptr<T>& to) {
  to = std::make_shared<T>();
  FillRecord(from, *to);
}

template <class T> void ReadData(const JsonField& field, const Json& from, std::vector<std::shared_ptr<T>>& to) {
  const auto list = field.Wrap(from);
  to.clear();
  to.reserve(list.size());
  for (const Json& element : list) {
    if (!element.IsNull()) ReadData(field, element, to.emplace_back());
  }
}

/// Reads a list of lists.
template <class T> void ReadData(const JsonField& field, const Json& from, std::vector<std::vector<T>>& to) {
  const auto list = field.Wrap(from);
  to.clear();
  for (const Json& element : list) {
    if (!element.IsNull()) ReadData(field, element, to.emplace_back());
  }
}

/// Reads a list whose elements can have any JSON type.
void ReadData(const JsonField& field, const Json& from, std::vector<TobuKit::Serialization::Json>& to);

/// Reads a list of records that are stored by value.
template <Described T> void ReadData(const JsonField& field, const Json& from, std::vector<T>& to) {
  const auto list = field.Wrap(from);
  to.clear();
  to.reserve(list.size());
  for (const Json& element : list) {
    if (!element.IsNull()) FillRecord(element, to.emplace_back());
  }
}

template <class T> void ReadData(const JsonField& field, const Json& from, OrderedMap<T>& to) {
  if (from.GetKind() != Json::Kind::Map) field.LogConversion(from);
  OrderedMap<T> map;
  for (auto& [key, value] : from.Map()) {
    if (value.IsNull()) continue;
    T& entry = map[key];
    if constexpr (std::same_as<T, std::string>) {
      if (value.GetKind() != Json::Kind::Text) ThrowMappingError(value);
      entry = value.Text();
    } else if constexpr (std::integral<T>) {
      const auto number = field.ToInteger(value);
      if (!number) ThrowMappingError(value);
      entry = T(*number);
    } else {
      ReadData(field, value, entry);
    }
  }
  to = std::move(map);
}

template <class T> void FillRecord(const Json& json, T& target) {
  JsonFields members(json);
  const auto read = [&](std::string_view key, auto& field, auto... options) {
    const Json* const value = members.Find(key);
    if (!value || value->IsNull()) return;
    constexpr bool QUIET = (std::same_as<decltype(options), MixedTypesOption> || ...);
    ReadData(JsonField(typeid(T), key, QUIET), *value, field);
  };
  target.Describe(read);
}

template <class T> T& JsonUtility::Parse(const Json& json, T& target) {
  FillRecord(json, target);
  if constexpr (requires { target.ReadLists(json); }) target.ReadLists(json);
  return target;
}

}  // namespace Halvo
