#include "engine/data/KeyValueStore.h"

#include <chrono>
#include <mutex>
#include <variant>

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"

namespace Engine {
namespace {

using StoredValue = std::variant<int32_t, float, std::string>;
using Values = OrderedMap<StoredValue>;

/// Writes the values to the file in the background. If several versions are waiting, only the newest is written.
class Writer : public std::enable_shared_from_this<Writer> {
 public:
  explicit Writer(std::string file) : _file(std::move(file)) {}

  void Put(std::string text) {
    const std::lock_guard guard(_mutex);
    _newest = std::move(text);
  }

  void StartWriting() {
    const std::lock_guard guard(_mutex);
    if (!_newest || _busy || std::chrono::steady_clock::now() < _retry) return;
    _busy = true;
    RunInBackground([self = shared_from_this()] { self->Write(); });
  }

  /// Thread-safe.
  void Write() {
    const std::lock_guard turn(_writeMutex);
    while (const auto text = TakeNewest()) {
      try {
        Files::Write(_file, *text, true);
      } catch (const FileError& e) {
        Log::WriteThrottled(LogLevel::Error, e.what());
        return PutBack(*text);
      }
    }
  }

 private:
  std::optional<std::string> TakeNewest() {
    const std::lock_guard guard(_mutex);
    _busy = _newest.has_value();
    return std::exchange(_newest, {});
  }
  void PutBack(const std::string& text) {
    constexpr auto PAUSE = std::chrono::seconds(1);
    const std::lock_guard guard(_mutex);
    if (!_newest) _newest = text;
    _busy = false;
    _retry = std::chrono::steady_clock::now() + PAUSE;
  }

  const std::string _file;
  std::mutex _writeMutex;  // held while writing the file
  std::mutex _mutex;       // protects the members below
  std::optional<std::string> _newest;
  bool _busy = false;
  std::chrono::steady_clock::time_point _retry;  // earliest time for the next attempt after an error
};

std::string ToText(const Values& values) {
  JsonWriter writer;
  writer.BeginMap();
  for (auto& [key, value] : values) {
    writer.Key(key);
    if (auto* whole = std::get_if<int32_t>(&value)) writer.Integer(int64_t(*whole));
    else if (auto* real = std::get_if<float>(&value)) writer.Number(*real);
    else writer.Text(std::get<std::string>(value));
  }
  writer.EndMap();
  return writer.Written();
}

struct State {
  std::shared_ptr<Writer> file;  // null if values are kept only in memory
  Values values;
  bool changed = false;

  ~State() { Finish(); }  // saves even if the program exits without World::Close()
  void Save() {
    if (!file) return;
    if (std::exchange(changed, false)) file->Put(ToText(values));
    file->StartWriting();
  }
  void Finish() {
    if (!file) return;
    if (std::exchange(changed, false)) file->Put(ToText(values));
    file->Write();
  }
};

State& GetState() {
  static State state;
  return state;
}

bool Add(Values& values, std::string_view key, const Json& json) {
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

/// Returns null if the text is damaged.
std::optional<Values> Read(const std::string& text) {
  const JsonRef json = Json::Parse(text);
  if (!json || json->GetKind() != Json::Kind::Map) return {};
  Values values;
  for (auto& [key, value] : json->Map()) {
    if (!Add(values, key, value)) Log::Warning("preference " + std::string(key) + " is damaged and will be ignored");
  }
  return values;
}

template <class T> void Set(std::string_view key, T value) {
  auto& state = GetState();
  StoredValue* const before = state.values.Find(key);
  if (before && *before == StoredValue(value)) return;
  state.values[key] = std::move(value);
  state.changed = true;
}

}  // namespace

void KeyValueStore::Open(std::string file) {
  auto& state = GetState();
  state.Finish();
  const auto text = file.empty() ? std::nullopt : Files::ReadOrThrow(file);
  state.file = file.empty() ? nullptr : std::make_shared<Writer>(file);
  state.values = {};
  state.changed = false;
  if (!text) return;
  if (auto values = Read(*text)) {
    state.values = std::move(*values);
    return;
  }
  const std::string damaged = file + ".damaged";
  Log::Error("the preferences are damaged and will be renamed to " + damaged);
  try {
    Files::Move(file, damaged);
  } catch (const FileError& e) {
    Log::Error(e.what());
  }
}

int32_t KeyValueStore::Int(std::string_view key, int32_t other) {
  const StoredValue* const value = GetState().values.Find(key);
  if (!value) return other;
  if (auto* whole = std::get_if<int32_t>(value)) return *whole;
  const auto* real = std::get_if<float>(value);
  const bool fits = real && *real >= -0x1p31f && *real < 0x1p31f && float(int32_t(*real)) == *real;
  return fits ? int32_t(*real) : other;
}

float KeyValueStore::Float(std::string_view key, float other) {
  const StoredValue* const value = GetState().values.Find(key);
  if (!value) return other;
  if (auto* real = std::get_if<float>(value)) return *real;
  const auto* whole = std::get_if<int32_t>(value);
  return whole ? float(*whole) : other;
}

std::string KeyValueStore::Text(std::string_view key, std::string_view other) {
  const StoredValue* const value = GetState().values.Find(key);
  const auto* text = value ? std::get_if<std::string>(value) : nullptr;
  return text ? *text : std::string(other);
}

void KeyValueStore::SetInt(std::string_view key, int32_t value) { Set(key, value); }
void KeyValueStore::SetFloat(std::string_view key, float value) { Set(key, value); }
void KeyValueStore::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool KeyValueStore::Has(std::string_view key) { return GetState().values.Has(key); }

void KeyValueStore::Remove(std::string_view key) {
  if (GetState().values.Remove(key)) GetState().changed = true;
}

void KeyValueStore::Save() { GetState().Save(); }
void KeyValueStore::Flush() { GetState().Finish(); }

}  // namespace Engine
