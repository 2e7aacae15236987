#include "game/core/services/JsonUtility.h"

#include <cmath>

#include "engine/base/Strings.h"
#include "game/core/services/Logger.h"

namespace Halvo {
namespace {

std::string TextOf(const Json& value) {
  switch (value.GetKind()) {
    case Json::Kind::None: return {};
    case Json::Kind::Bool: return value.Bool() ? "True" : "False";
    case Json::Kind::Integer: return std::to_string(value.Integer());
    case Json::Kind::Real: return Format::Shortest(value.Number());
    case Json::Kind::Text: return std::string(value.Text());
    case Json::Kind::List: return "a list";
    case Json::Kind::Map: return "an object";
  }
  return {};
}

/// Calls `take` with the value if it has this kind, otherwise logs the mismatch.
template <class Take> void Store(const JsonField& field, const Json& from, Json::Kind kind, Take take) {
  const Json* const value = field.Unwrap(from);
  if (!value) take(Json());
  else if (value->GetKind() == kind) take(*value);
  else if (!value->IsNull()) field.LogMismatch(*value);
}

template <class T> void StoreInteger(const JsonField& field, const Json& from, T& to) {
  const Json* const value = field.Unwrap(from);
  if (!value) to = 0;
  else if (const auto number = field.ToInteger(*value)) to = T(*number);
}

template <class T, class Take> void StoreList(const JsonField& field, const Json& from, std::vector<T>& to, Take take) {
  std::vector<T> values;
  const auto list = field.Wrap(from);
  values.reserve(list.size());
  for (const Json& element : list) {
    if (!element.IsNull()) values.push_back(take(element));
  }
  to = std::move(values);
}

}  // namespace

const Json* JsonField::Unwrap(const Json& value) const {
  if (value.GetKind() != Json::Kind::List) return &value;
  if (value.List().empty()) return nullptr;
  LogConversion(value);
  return &value[0];
}

std::span<const Json> JsonField::Wrap(const Json& value) const {
  if (value.GetKind() == Json::Kind::List) return value.List();
  LogConversion(value);
  return {&value, 1};
}

std::optional<int64_t> JsonField::ToInteger(const Json& value) const {
  if (value.GetKind() == Json::Kind::Integer) return value.Integer();
  LogConversion(value);
  std::optional<int64_t> number;
  if (value.GetKind() == Json::Kind::Bool) number = value.Bool();
  if (value.GetKind() == Json::Kind::Text) number = ParseNumber<int64_t>(Strings::Trim(value.Text()));
  if (value.GetKind() == Json::Kind::Real) {
    const double rounded = std::nearbyint(value.Number());  // rounds halves to even
    if (std::abs(rounded) < 0x1p63) number = int64_t(rounded);
  }
  if (!number) LogMismatch(value);
  return number;
}

void JsonField::LogConversion(const Json& value) const {
  if (_quiet) return;
  // The message asks developers to mark the field with `MixedTypes`.
  Log::Error("強制castしました ConfusionTypeAttributeを設定してください (", TypeName(_target), " : ", _key, " : ",
             TextOf(value), ")");
}

void JsonField::LogMismatch(const Json& value) const {
  Log::Error("InvalidCastException (", TypeName(_target), " : ", _key, " : ", TextOf(value), ")");
}

void ThrowMappingError(const Json& value) {
  throw JsonMappingError("\"" + TextOf(value) + "\" is not a value of its list");
}

void ReadData(const JsonField& field, const Json& from, std::string& to) {
  const Json* const value = field.Unwrap(from);
  if (!value || value->IsNull()) return;
  if (value->GetKind() == Json::Kind::Integer) field.LogConversion(*value);
  else if (value->GetKind() != Json::Kind::Text) return field.LogMismatch(*value);
  to = TextOf(*value);
}

void ReadData(const JsonField& field, const Json& from, bool& to) {
  Store(field, from, Json::Kind::Bool, [&](const Json& value) { to = value.Bool(); });
}

void ReadData(const JsonField& field, const Json& from, double& to) {
  const Json* const value = field.Unwrap(from);
  const auto kind = value ? value->GetKind() : Json::Kind::Integer;
  if (kind == Json::Kind::Integer || kind == Json::Kind::Real) to = value ? value->Number() : 0;
  else if (kind != Json::Kind::None) field.LogMismatch(*value);
}

void ReadData(const JsonField& field, const Json& from, int64_t& to) {
  Store(field, from, Json::Kind::Integer, [&](const Json& value) { to = value.Integer(); });
}

void ReadData(const JsonField& field, const Json& from, int32_t& to) { StoreInteger(field, from, to); }
void ReadData(const JsonField& field, const Json& from, uint32_t& to) { StoreInteger(field, from, to); }

void ReadData(const JsonField& field, const Json& from, std::vector<std::string>& to) {
  StoreList(field, from, to, [](const Json& value) {
    if (value.GetKind() != Json::Kind::Text) ThrowMappingError(value);
    return std::string(value.Text());
  });
}

void ReadData(const JsonField& field, const Json& from, std::vector<bool>& to) {
  StoreList(field, from, to, [](const Json& value) {
    if (value.GetKind() != Json::Kind::Bool) ThrowMappingError(value);
    return value.Bool();
  });
}

void ReadData(const JsonField& field, const Json& from, std::vector<double>& to) {
  StoreList(field, from, to, [](const Json& value) {
    if (value.GetKind() != Json::Kind::Integer && value.GetKind() != Json::Kind::Real) ThrowMappingError(value);
    return value.Number();
  });
}

void ReadData(const JsonField& field, const Json& from, std::vector<int32_t>& to) {
  StoreList(field, from, to, [&](const Json& value) {
    const auto number = field.ToInteger(value);
    if (!number) ThrowMappingError(value);
    return int32_t(*number);
  });
}

void ReadData(const JsonField& field, const Json& from, std::vector<TobuKit::Serialization::Json>& to) {
  const auto list = field.Wrap(from);
  to.resize(list.size());
  for (size_t i = 0; i < to.size(); ++i) ReadJson(list[i], to[i]);  // null is a valid element here
}

}  // namespace Halvo
