#include "engine/data/Store.h"

#include <chrono>
#include <variant>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"

namespace Engine {
namespace {

using Kept = std::variant<int32_t, float, std::string>;

struct State {
  std::string file;
  OrderedMap<Kept> values;
  bool changed = false;
  std::chrono::steady_clock::time_point retry;  // not before, once writing has failed
};

State& Now() {
  static State state;
  return state;
}

bool Add(OrderedMap<Kept>& values, std::string_view key, const Json& json) {
  const double number = json.Number();
  switch (json.GetKind()) {
    case Json::Kind::Text: values[key] = std::string(json.Text()); return true;
    case Json::Kind::Integer:
      if (std::in_range<int32_t>(json.Integer())) return values[key] = int32_t(json.Integer()), true;
      [[fallthrough]];
    case Json::Kind::Real: values[key] = float(number); return true;
    default: return false;
  }
}

/// None if it is damaged.
std::optional<OrderedMap<Kept>> Read(const std::string& file) {
  const auto text = Files::Read(file);
  const JsonRef json = text ? Json::Parse(*text) : nullptr;
  if (!json || json->GetKind() != Json::Kind::Map) return {};
  OrderedMap<Kept> values;
  for (auto& [key, value] : json->Map()) {
    if (!Add(values, key, value)) Log::Warning("preference " + std::string(key) + " is damaged and forgotten");
  }
  return values;
}

template <class T> void Set(std::string_view key, T value) {
  auto& state = Now();
  Kept* const before = state.values.Find(key);
  if (before && *before == Kept(value)) return;
  state.values[key] = std::move(value);
  state.changed = true;
}

}  // namespace

void Store::Open(std::string file) {
  Save();
  auto& state = Now() = {std::move(file), {}, false, {}};
  if (!Files::Exists(state.file)) return;
  if (auto values = Read(state.file)) {
    state.values = std::move(*values);
    return;
  }
  const std::string aside = state.file + ".damaged";
  Log::Error("the preferences are damaged: " + aside + " keeps them, defaults apply");
  try {
    Files::Move(state.file, aside);
  } catch (const FileError& e) {
    Log::Error(e.what());
  }
}

int32_t Store::Int(std::string_view key, int32_t other) {
  const Kept* const value = Now().values.Find(key);
  if (!value) return other;
  if (auto* whole = std::get_if<int32_t>(value)) return *whole;
  const auto* real = std::get_if<float>(value);
  const bool fits = real && *real >= -0x1p31f && *real < 0x1p31f && float(int32_t(*real)) == *real;
  return fits ? int32_t(*real) : other;
}

float Store::Float(std::string_view key, float other) {
  const Kept* const value = Now().values.Find(key);
  if (!value) return other;
  if (auto* real = std::get_if<float>(value)) return *real;
  const auto* whole = std::get_if<int32_t>(value);
  return whole ? float(*whole) : other;
}

std::string Store::Text(std::string_view key, std::string_view other) {
  const Kept* const value = Now().values.Find(key);
  const auto* text = value ? std::get_if<std::string>(value) : nullptr;
  return text ? *text : std::string(other);
}

void Store::SetInt(std::string_view key, int32_t value) { Set(key, value); }
void Store::SetFloat(std::string_view key, float value) { Set(key, value); }
void Store::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool Store::Has(std::string_view key) { return Now().values.Has(key); }

void Store::Remove(std::string_view key) {
  if (Now().values.Remove(key)) Now().changed = true;
}

void Store::Save() {
  constexpr auto PAUSE = std::chrono::seconds(1);
  auto& state = Now();
  if (!state.changed || state.file.empty()) return;
  const auto now = std::chrono::steady_clock::now();
  if (now < state.retry) return;
  JsonWriter writer;
  writer.BeginMap();
  for (auto& [key, value] : state.values) {
    writer.Key(key);
    if (auto* whole = std::get_if<int32_t>(&value)) writer.Integer(int64_t(*whole));
    else if (auto* real = std::get_if<float>(&value)) writer.Number(*real);
    else writer.Text(std::get<std::string>(value));
  }
  writer.EndMap();
  try {
    Files::Write(state.file, writer.Written(), true);
    state.changed = false;
  } catch (const FileError& e) {
    Log::Repeated(LogLevel::Error, e.what());
    state.retry = now + PAUSE;
  }
}

}  // namespace Engine
