#include "engine/data/JsonSerialization.h"

#include <cmath>

#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace Engine {
namespace {

template <size_t N> void ReadFloats(const Json& from, float* const (&to)[N]) {
  const auto list = from.List();
  float values[N];
  if (list.size() != N) ThrowJsonError(from, std::to_string(N) + " numbers");
  for (size_t i = 0; i < N; ++i) ReadJson(list[i], values[i]);
  for (size_t i = 0; i < N; ++i) *to[i] = values[i];
}

void WriteFloats(JsonWriter& to, std::initializer_list<float> values) {
  to.BeginList();
  for (const float value : values) to.Number(value);
  to.EndList();
}

}  // namespace

JsonError::JsonError(std::string what, std::string place)
    : runtime_error(place.empty() ? what : place + ": " + what), _what(std::move(what)), _path(std::move(place)) {}

JsonError JsonError::WithParent(std::string_view key) const {
  const bool more = !_path.empty() && _path[0] != '[';
  return JsonError(_what, std::string(key) + (more ? "." : "") + _path);
}
JsonError JsonError::WithParent(size_t place) const { return WithParent('[' + std::to_string(place) + ']'); }

void ThrowJsonError(const Json& value, std::string_view expected) {
  constexpr const char* KINDS[] = {"nothing", "a bool", "an integer", "a real number", "a text", "a list", "a map"};
  throw JsonError("expected " + std::string(expected) + ", got " + KINDS[int(value.GetKind())]);
}

int64_t ReadInteger(const Json& from) {
  if (from.GetKind() == Json::Kind::Integer) return from.Integer();
  const double real = from.Number(0.5);
  if (real != std::floor(real) || std::abs(real) > 1e15) ThrowJsonError(from, "an integer");
  return int64_t(real);
}

void LogUnknownValue(int64_t number, std::string_view used) {
  Log::WriteThrottled(LogLevel::Error,
                      std::to_string(number) + " is no valid value; using \"" + std::string(used) + "\"");
}

void ReadJson(const Json& from, bool& to) {
  if (from.GetKind() != Json::Kind::Bool) ThrowJsonError(from, "a bool");
  to = from.Bool();
}
void ReadJson(const Json& from, std::string& to) {
  if (from.GetKind() != Json::Kind::Text) ThrowJsonError(from, "a text");
  to = from.Text();
}
void ReadJson(const Json& from, Vec2& to) { ReadFloats(from, {&to.x, &to.y}); }
void ReadJson(const Json& from, Vec3& to) { ReadFloats(from, {&to.x, &to.y, &to.z}); }
void ReadJson(const Json& from, Box& to) { ReadFloats(from, {&to.x, &to.y, &to.w, &to.h}); }
void ReadJson(const Json& from, Margins& to) { ReadFloats(from, {&to.Top, &to.Right, &to.Bottom, &to.Left}); }

void ReadJson(const Json& from, Colour& to) {
  const auto colour = ParseColour(from.Text());
  if (!colour) ThrowJsonError(from, "a colour like #RRGGBB or #RRGGBBAA");
  to = *colour;
}

void WriteJson(JsonWriter& to, const Vec2& v) { WriteFloats(to, {v.x, v.y}); }
void WriteJson(JsonWriter& to, const Vec3& v) { WriteFloats(to, {v.x, v.y, v.z}); }
void WriteJson(JsonWriter& to, const Box& v) { WriteFloats(to, {v.x, v.y, v.w, v.h}); }
void WriteJson(JsonWriter& to, const Margins& v) { WriteFloats(to, {v.Top, v.Right, v.Bottom, v.Left}); }
void WriteJson(JsonWriter& to, const Colour& value) { to.Text(Format::Text(value)); }

}  // namespace Engine
