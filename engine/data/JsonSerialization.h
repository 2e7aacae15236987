#pragma once
// Converts C++ values to JSON and back: all types with a Describe(), and lists, maps and optionals of them. To support
// another type, overload ReadJson() and WriteJson() for it.
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Values.h"
#include "engine/data/Json.h"

namespace Engine {

/// Thrown when a value doesn't fit its C++ type. The text begins with the path to the value.
class JsonError : public std::runtime_error {
 public:
  explicit JsonError(std::string what, std::string place = {});
  /// Returns the same error with another step at the start of the path.
  JsonError WithParent(std::string_view key) const;
  JsonError WithParent(size_t place) const;

 private:
  std::string _what, _path;
};

[[noreturn]] void ThrowJsonError(const Json& value, std::string_view wanted);

// ---- Reading. Null counts as missing: fields keep their value, and lists and maps leave the element out.

void ReadJson(const Json& from, bool& to);
void ReadJson(const Json& from, std::string& to);
void ReadJson(const Json& from, Vec2& to);     // [x,y]
void ReadJson(const Json& from, Vec3& to);     // [x,y,z]
void ReadJson(const Json& from, Box& to);      // [x,y,w,h]
void ReadJson(const Json& from, Margins& to);  // [top,right,bottom,left]
void ReadJson(const Json& from, Colour& to);   // "#RRGGBB" or "#RRGGBBAA"
int64_t ReadInteger(const Json& from);         // also accepts real numbers without a fraction

/// Returns the enum value with this number, or null if there is none. Use it instead of a cast for numbers from files
/// or the network.
template <NamedEnum T> constexpr std::optional<T> EnumFromNumber(int64_t number) {
  if (number < 0 || number >= int64_t(EnumNames(T()).size())) return std::nullopt;
  return T(number);
}
void LogUnknownValue(int64_t number, std::string_view used);
/// Like EnumFromNumber(), but logs an error and returns the first value if there is none.
template <NamedEnum T> T EnumFromNumberOrFirst(int64_t number) {
  const auto value = EnumFromNumber<T>(number);
  if (!value) LogUnknownValue(number, EnumNames(T())[0]);
  return value.value_or(T());
}

template <std::integral T> void ReadJson(const Json& from, T& to) {
  const int64_t value = ReadInteger(from);
  if (!std::in_range<T>(value)) ThrowJsonError(from, "a number in range");
  to = T(value);
}
template <NamedEnum T> void ReadJson(const Json& from, T& to) { to = EnumFromNumberOrFirst<T>(ReadInteger(from)); }
template <std::floating_point T> void ReadJson(const Json& from, T& to) {
  if (from.GetKind() != Json::Kind::Integer && from.GetKind() != Json::Kind::Real) ThrowJsonError(from, "a number");
  to = T(from.Number());
}

template <Described T> void ReadJson(const Json& from, T& to);
template <class T> void ReadJson(const Json& from, std::optional<T>& to);
template <class T> void ReadJson(const Json& from, std::shared_ptr<T>& to);
template <class T> void ReadJson(const Json& from, OrderedMap<T>& to);

template <class T> void ReadJson(const Json& from, std::vector<T>& to) {
  if (from.GetKind() != Json::Kind::List) ThrowJsonError(from, "a list");
  std::vector<T> values;
  values.reserve(from.List().size());
  for (size_t i = 0; i < from.List().size(); ++i) {
    if (from[i].IsNull()) continue;
    T value{};
    try {
      ReadJson(from[i], value);
    } catch (const JsonError& e) {
      throw e.WithParent(i);
    }
    values.push_back(std::move(value));
  }
  to = std::move(values);
}

template <class T> void ReadJson(const Json& from, OrderedMap<T>& to) {
  if (from.GetKind() != Json::Kind::Map) ThrowJsonError(from, "a map");
  OrderedMap<T> values;
  for (auto& [key, member] : from.Map()) {
    if (member.IsNull()) continue;
    try {
      ReadJson(member, values[key]);
    } catch (const JsonError& e) {
      throw e.WithParent(key);
    }
  }
  to = std::move(values);
}

template <class T> void ReadJson(const Json& from, std::optional<T>& to) {
  T value{};
  ReadJson(from, value);
  to = std::move(value);
}

template <class T> void ReadJson(const Json& from, std::shared_ptr<T>& to) {
  auto value = std::make_shared<T>();
  ReadJson(from, *value);
  to = std::move(value);
}

template <Described T> void ReadJson(const Json& from, T& to) {
  if (from.GetKind() != Json::Kind::Map) ThrowJsonError(from, "a map");
  JsonFields fields(from);
  const auto read = [&](std::string_view key, auto& field, const auto&...) {
    const Json* const value = fields.Find(key);
    if (!value || value->IsNull()) return;
    try {
      ReadJson(*value, field);
    } catch (const JsonError& e) {
      throw e.WithParent(key);
    }
  };
  to.Describe(read);
}

// ---- Writing

inline void WriteJson(JsonWriter& to, bool value) { to.Bool(value); }
inline void WriteJson(JsonWriter& to, const std::string& value) { to.Text(value); }
void WriteJson(JsonWriter& to, const Vec2& value);
void WriteJson(JsonWriter& to, const Vec3& value);
void WriteJson(JsonWriter& to, const Box& value);
void WriteJson(JsonWriter& to, const Margins& value);
void WriteJson(JsonWriter& to, const Colour& value);

template <std::integral T> void WriteJson(JsonWriter& to, const T& value) {
  to.Integer(std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>(value));
}
template <class T>
requires std::is_enum_v<T>
void WriteJson(JsonWriter& to, const T& value) {
  WriteJson(to, std::underlying_type_t<T>(value));
}
template <std::floating_point T> void WriteJson(JsonWriter& to, const T& value) { to.Number(value); }

template <Described T> void WriteJson(JsonWriter& to, const T& value);
template <class T> void WriteJson(JsonWriter& to, const std::vector<T>& values);
template <class T> void WriteJson(JsonWriter& to, const OrderedMap<T>& values);

template <class T> void WriteJson(JsonWriter& to, const std::optional<T>& value) {
  value ? WriteJson(to, *value) : to.Null();
}
template <class T> void WriteJson(JsonWriter& to, const std::shared_ptr<T>& value) {
  value ? WriteJson(to, *value) : to.Null();
}
template <class T> void WriteJson(JsonWriter& to, const std::vector<T>& values) {
  to.BeginList();
  for (const T& value : values) WriteJson(to, value);
  to.EndList();
}
template <class T> void WriteJson(JsonWriter& to, const OrderedMap<T>& values) {
  to.BeginMap();
  for (auto& [key, value] : values) {
    to.Key(key);
    WriteJson(to, value);
  }
  to.EndMap();
}
/// Writes only the members, into an object that the caller has begun.
template <Described T> void WriteFields(JsonWriter& to, const T& value) {
  const auto write = [&]<class F>(std::string_view key, const F& field, const auto&... options) {
    if constexpr ((std::same_as<decltype(options), const OmitEmptyField&> || ...)) {
      if constexpr (requires { field.empty(); }) {
        if (field.empty()) return;
      } else if (field == F()) {
        return;
      }
    }
    to.Key(key);
    WriteJson(to, field);
  };
  const_cast<T&>(value).Describe(write);  // Describe() isn't const, since it serves reading, too
}
template <Described T> void WriteJson(JsonWriter& to, const T& value) {
  to.BeginMap();
  WriteFields(to, value);
  to.EndMap();
}

// ---- Whole texts

template <class T> std::string ToJson(const T& value) {
  JsonWriter writer;
  WriteJson(writer, value);
  return writer.Take();
}

/// Parses a text. Throws a JsonError if it is invalid or doesn't fit T. Missing and null fields keep their default
/// values.
template <class T> T FromJson(std::string text) {
  std::string fault;
  const JsonRef json = Json::Parse(std::move(text), &fault);
  if (!json) throw JsonError(fault);
  T value{};
  if (!json->IsNull()) ReadJson(*json, value);
  return value;
}

}  // namespace Engine

/// Speeds up the build: after a large record in a header, declares that its JSON functions are compiled elsewhere. Its
/// .cpp file must contain COMPILE_JSON.
#define COMPILED_JSON(type)                                          \
  extern template void Engine::ReadJson(const Engine::Json&, type&); \
  extern template void Engine::WriteFields(Engine::JsonWriter&, const type&);
#define COMPILE_JSON(type)                                    \
  template void Engine::ReadJson(const Engine::Json&, type&); \
  template void Engine::WriteFields(Engine::JsonWriter&, const type&);
