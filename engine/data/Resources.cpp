#include "engine/data/Resources.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Engine {
namespace {

struct State {
  std::vector<std::string> folders{"assets"};
  AssetCache cache;
};

State& Now() {
  static auto* const state = new State;  // never destroyed: others may hold resources until the very end
  return *state;
}

/// On any thread.
AssetKind::Finish FromFile(const AssetKind& kind, const std::string& path, const std::vector<std::string>& folders) {
  for (auto& folder : folders) {
    for (auto& extension : kind.Extensions) {
      auto bytes = Files::Read(folder + '/' + path + '.' + extension);
      if (bytes) return kind.Load({path, std::move(*bytes), nullptr});
    }
  }
  return [] { return nullptr; };
}

bool IsSafe(const std::string& path) {
  if (Files::SafeName(path)) return true;
  Log::Repeated(LogLevel::Warning, "no path of a resource: " + path);
  return false;
}

}  // namespace

void Resources::SetRoot(std::string folder) { Now().folders = {std::move(folder)}; }
const std::string& Resources::Root() { return Now().folders.front(); }
void Resources::AddFolder(std::string folder) { Now().folders.push_back(std::move(folder)); }
void Resources::Trim() { Now().cache.Trim(); }

std::optional<Bytes> Resources::Read(const std::string& file) {
  for (auto& folder : Now().folders) {
    if (auto bytes = Files::Read(folder + '/' + file)) return bytes;
  }
  return std::nullopt;
}

std::shared_ptr<void> Resources::GetAny(std::type_index type, const std::string& path) {
  const auto kind = AssetKind::Get(type);
  if (!IsSafe(path)) return nullptr;
  return Now().cache.Get({type, path}, [&] {
    const auto found = kind->Find ? kind->Find(path) : nullptr;
    return found ? found : FromFile(*kind, path, Now().folders)();
  });
}

bool Resources::IsDamaged(std::type_index type, const std::string& path) { return Now().cache.Damaged({type, path}); }

Load<std::shared_ptr<void>> Resources::FetchAny(std::type_index type, const std::string& path) {
  const auto kind = AssetKind::Get(type);
  auto& state = Now();
  const bool safe = IsSafe(path);
  const auto found = safe && kind->Find ? state.cache.Get({type, path}, [&] { return kind->Find(path); }) : nullptr;
  if (safe && !found) {
    const auto prepare = [kind, path, folders = state.folders] { return FromFile(*kind, path, folders); };
    return state.cache.Fetch({type, path}, prepare);
  }
  Load<std::shared_ptr<void>> load;
  load(found);
  return load;
}

}  // namespace Engine
