#include "engine/data/Resources.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace Engine {
namespace {

struct Loader {
  std::vector<std::string> folders{"assets"};
  AssetCache cache;
};

Loader& GetLoader() {
  // Never destroyed, since static objects may hold resources until the program ends.
  static auto* const loader = new Loader;
  return *loader;
}

/// Loads an asset from the first folder that has a file for it. Thread-safe.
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
  if (Files::IsSafePath(path)) return true;
  Log::WriteThrottled(LogLevel::Warning, "invalid resource path: " + path);
  return false;
}

}  // namespace

void Resources::SetRoot(std::string folder) { GetLoader().folders = {std::move(folder)}; }
const std::string& Resources::Root() { return GetLoader().folders.front(); }
void Resources::AddFolder(std::string folder) { GetLoader().folders.push_back(std::move(folder)); }
void Resources::Trim() { GetLoader().cache.Trim(); }

std::optional<Bytes> Resources::Read(const std::string& file) {
  for (auto& folder : GetLoader().folders) {
    if (auto bytes = Files::Read(folder + '/' + file)) return bytes;
  }
  return std::nullopt;
}

std::shared_ptr<void> Resources::GetAny(std::type_index type, const std::string& path) {
  const auto kind = AssetKind::Get(type);
  if (!IsSafe(path)) return nullptr;
  return GetLoader().cache.Get({type, path}, [&] {
    const auto found = kind->Find ? kind->Find(path) : nullptr;
    return found ? found : FromFile(*kind, path, GetLoader().folders)();
  });
}

bool Resources::IsDamaged(std::type_index type, const std::string& path) {
  return GetLoader().cache.Damaged({type, path});
}

AsyncResult<std::shared_ptr<void>> Resources::FetchAny(std::type_index type, const std::string& path) {
  const auto kind = AssetKind::Get(type);
  auto& loader = GetLoader();
  const bool safe = IsSafe(path);
  const auto found = safe && kind->Find ? loader.cache.Get({type, path}, [&] { return kind->Find(path); }) : nullptr;
  if (safe && !found) {
    const auto prepare = [kind, path, folders = loader.folders] { return FromFile(*kind, path, folders); };
    return loader.cache.Fetch({type, path}, prepare);
  }
  AsyncResult<std::shared_ptr<void>> load;
  load(found);
  return load;
}

}  // namespace Engine
