#include "game/core/services/Settings.h"

#include <map>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"

namespace Halvo {
namespace {

using Values = std::map<std::string, std::string, std::less<>>;

/// Adds the settings in `text` to `values`. Returns an error message, or an empty string on success.
std::string AddSettings(Values& values, const std::optional<Bytes>& text, std::string_view name) {
  std::string error = "is missing";
  const JsonRef json = text ? Json::Parse(*text, &error) : nullptr;
  if (json && json->GetKind() != Json::Kind::Map) error = "is not an object";
  if (!json || json->GetKind() != Json::Kind::Map) return std::string(name) + ": " + error;
  for (auto& [key, value] : json->Map()) values.insert_or_assign(std::string(key), std::string(value.Text()));
  return {};
}

Values Read(const std::string& file) {
  Values values;
  const std::string missing = AddSettings(values, Resources::Read("settings.json"), "settings.json");
  if (!missing.empty()) Engine::Log::Error(missing);
  if (file.empty()) return values;
  const std::string error = AddSettings(values, Files::Read(file), file);
  if (!error.empty()) throw std::runtime_error(error);  // falling back to the default server would be wrong
  return values;
}

std::optional<Values> read;
Values& All() {
  if (!read) read = Read({});
  return *read;
}

}  // namespace

std::string Settings::Text(std::string_view key) {
  const auto found = All().find(key);
  if (found != All().end()) return found->second;
  Engine::Log::WriteThrottled(LogLevel::Error, "unknown setting " + std::string(key));
  return {};
}

void Settings::Load(const std::string& file) { read = Read(file); }

void Settings::Set(std::string_view key, std::string value) {
  All().insert_or_assign(std::string(key), std::move(value));
}

}  // namespace Halvo
