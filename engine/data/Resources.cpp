#include "engine/data/Resources.h"

#include <map>

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/data/Picture.h"

namespace Engine {
namespace {

using Asset = std::shared_ptr<void>;
using Key = std::pair<std::type_index, std::string>;

struct State {
  std::vector<std::string> folders{"assets"};
  std::map<Key, std::weak_ptr<void>> cached;
  std::map<Key, Load<Asset>> loading;
  bool highPriority = false;
  Owner loader;
};

State& Now() {
  static auto* const state = new State;  // never destroyed: loads may end after everything else
  return *state;
}

using Kinds = std::vector<std::shared_ptr<const AssetKind>>;

/// What needs no folder above this one is there from the beginning.
Kinds& AllKinds() {
  const auto text = [](RawAsset raw) { return std::make_shared<std::string>(std::move(raw.Content)); };
  const auto picture = [](RawAsset raw) {
    auto picture = Picture::FromPng(raw.Content);
    if (!picture) throw std::runtime_error("no PNG picture, or too large");
    return std::make_shared<Picture>(std::move(*picture));
  };
  static Kinds kinds{
      std::make_shared<AssetKind>(AssetKind::Of<std::string>("text", {"txt", "json"}, text)),
      std::make_shared<AssetKind>(AssetKind::Of<Picture>("picture", {"png"}, picture)),
  };
  return kinds;
}

template <class Fits> std::shared_ptr<const AssetKind> FindKind(Fits fits) {
  const auto found = std::ranges::find_if(AllKinds(), [&](auto& kind) { return fits(*kind); });
  return found == AllKinds().end() ? nullptr : *found;
}

/// On any thread.
AssetKind::Finish Prepare(const AssetKind& kind, const std::string& path, const std::vector<std::string>& folders) {
  for (auto& folder : folders) {
    for (auto& extension : kind.Extensions) {
      auto bytes = Files::Read(folder + '/' + path + '.' + extension);
      if (bytes) return kind.Load({path, std::move(*bytes), nullptr});
    }
  }
  return [] { return nullptr; };
}

Asset Cached(const Key& key) {
  const auto found = Now().cached.find(key);
  return found == Now().cached.end() ? nullptr : found->second.lock();
}

Asset Keep(const Key& key, Asset asset) {
  if (asset) Now().cached[key] = asset;
  return asset;
}

bool IsSafe(const std::string& path) {
  if (Files::SafeName(path)) return true;
  Log::Repeated(LogLevel::Warning, "no path of a resource: " + path);
  return false;
}

}  // namespace

const Json& RawAsset::Fact(std::string_view name) const {
  static const Json NONE;
  return Facts ? (*Facts)[name] : NONE;
}

void AssetKind::Add(AssetKind kind) {
  std::erase_if(AllKinds(), [&](auto& other) { return other->Type == kind.Type; });
  AllKinds().push_back(std::make_shared<AssetKind>(std::move(kind)));
}

std::shared_ptr<const AssetKind> AssetKind::Get(std::string_view name) {
  return FindKind([&](auto& kind) { return kind.Name == name; });
}

std::shared_ptr<const AssetKind> AssetKind::Get(std::type_index type) {
  if (auto kind = FindKind([&](auto& one) { return one.Type == type; })) return kind;
  throw std::logic_error(std::string("no loader for assets of the type ") + type.name());
}

Asset AssetKind::Make(const std::string& name, const Finish& make) {
  try {
    return make();
  } catch (const std::exception& e) {
    Log::Error("cannot load " + name + ": " + e.what());
    return nullptr;
  }
}

void Resources::SetRoot(std::string folder) { Now().folders = {std::move(folder)}; }
const std::string& Resources::Root() { return Now().folders.front(); }
void Resources::AddFolder(std::string folder) { Now().folders.push_back(std::move(folder)); }

std::optional<Bytes> Resources::Read(const std::string& file) {
  for (auto& folder : Now().folders) {
    if (auto bytes = Files::Read(folder + '/' + file)) return bytes;
  }
  return std::nullopt;
}

Asset Resources::GetAny(std::type_index type, const std::string& path) {
  const auto kind = AssetKind::Get(type);
  const Key key(type, path);
  if (Asset asset = Cached(key)) return asset;
  if (!IsSafe(path)) return nullptr;
  return Keep(key, AssetKind::Make(path, [&] {
    return kind->Find ? kind->Find(path) : Prepare(*kind, path, Now().folders)();
  }));
}

Load<Asset> Resources::FetchAny(std::type_index type, const std::string& path) {
  const auto kind = AssetKind::Get(type);
  const Key key(type, path);
  auto& state = Now();
  if (const auto running = state.loading.find(key); running != state.loading.end()) return running->second;
  Load<Asset> load;
  if (kind->Find || Cached(key) || !IsSafe(path)) {
    load(GetAny(type, path));
    return load;
  }
  state.loading.emplace(key, load);
  const auto finish = [key, load](const AssetKind::Finish& make) {
    Now().loading.erase(key);
    Asset asset = Cached(key);  // somebody may have got it at once meanwhile
    load(asset ? asset : Keep(key, AssetKind::Make(key.second, make)));
  };
  const auto fail = [finish](std::exception_ptr error) {
    finish([error]() -> Asset { std::rethrow_exception(error); });
  };
  const auto prepare = [kind, path, folders = state.folders] { return Prepare(*kind, path, folders); };
  Background(prepare).Then(state.loader, finish, fail);
  return load;
}

void Assets::Trim() {
  std::erase_if(Now().cached, [](auto& entry) { return entry.second.expired(); });
}

void Assets::HighPriority(bool on) { Now().highPriority = on; }
bool Assets::HasHighPriority() { return Now().highPriority; }

}  // namespace Engine
