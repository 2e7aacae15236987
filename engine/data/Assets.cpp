#include "engine/data/Assets.h"

#include "engine/async/Background.h"
#include "engine/base/Log.h"
#include "engine/base/Memory.h"
#include "engine/data/CompressedPicture.h"
#include "engine/data/Resources.h"

namespace Engine {
namespace {

using Kinds = std::vector<std::shared_ptr<const AssetKind>>;

/// Returns all registered types of assets, beginning with those that need no other engine folder.
Kinds& AllKinds() {
  const auto text = [](RawAsset raw) { return std::make_shared<std::string>(std::move(raw.Content)); };
  const auto picture = [](RawAsset raw) {
    auto picture = Picture::FromPng(raw.Content);
    if (!picture) throw std::runtime_error("not a PNG picture, or too large");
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

bool highPriority = false, hasFreeMemory = false;

/// Frees unused memory, but only behind a loading screen: malloc_trim() blocks other threads that allocate memory, and
/// creating the encoder's tables anew delays a frame.
void ReleaseMemory() {
  if (!highPriority || !std::exchange(hasFreeMemory, false)) return;
  CompressedPicture::Trim();
  RunInBackground(Memory::ReleaseFreeMemory);
}

}  // namespace

void AssetKind::Add(AssetKind kind) {
  if (const auto before = FindKind([&](auto& other) { return other.Type == kind.Type; })) {
    if (!kind.Load) kind.Load = before->Load, kind.Extensions = before->Extensions;
    if (!kind.Find) kind.Find = before->Find;
    std::erase(AllKinds(), before);
  }
  AllKinds().push_back(std::make_shared<AssetKind>(std::move(kind)));
}

std::shared_ptr<const AssetKind> AssetKind::Get(std::string_view name) {
  return FindKind([&](auto& kind) { return kind.Name == name; });
}

std::shared_ptr<const AssetKind> AssetKind::Get(std::type_index type) {
  if (auto kind = FindKind([&](auto& one) { return one.Type == type; })) return kind;
  throw std::logic_error(std::string("no loader for assets of the type ") + type.name());
}

AssetCache::Asset AssetCache::Find(const Key& key) const {
  const auto found = _made.find(key);
  return found == _made.end() ? nullptr : found->second.lock();
}

AssetCache::Asset AssetCache::Get(const Key& key, const AssetKind::Finish& make) {
  Asset asset = Find(key);
  if (asset || Damaged(key)) return asset;
  try {
    asset = make();
  } catch (const std::exception& e) {
    _damaged.insert(key);
    Log::Error("cannot load " + key.second + ": " + e.what());
  }
  if (asset) _made[key] = asset;
  return asset;
}

AsyncResult<AssetCache::Asset> AssetCache::Fetch(const Key& key, std::function<AssetKind::Finish()> prepare) {
  if (const auto running = _loading.find(key); running != _loading.end()) return running->second;
  AsyncResult<Asset> load;
  if (Asset asset = Find(key); asset || Damaged(key)) {
    load(asset);
    return load;
  }
  _loading.emplace(key, load);
  const auto finish = [this, key, load](const AssetKind::Finish& make) {
    _loading.erase(key);
    load(Get(key, make));  // the asset may have been loaded synchronously meanwhile
  };
  const auto fail = [finish](std::exception_ptr error) {
    finish([error]() -> Asset { std::rethrow_exception(error); });
  };
  Background(std::move(prepare)).Then(_owner, finish, fail);
  return load;
}

void AssetCache::Trim() {
  std::erase_if(_made, [](auto& entry) { return entry.second.expired(); });
  _damaged.clear();
}

void Assets::Trim() {
  Trimmed()();
  Resources::Trim();
  hasFreeMemory = true;
  ReleaseMemory();
}

const Event<>& Assets::Trimmed() {
  static const Event<> trimmed;
  return trimmed;
}

void Assets::HighPriority(bool on) {
  highPriority = on;
  UseAllWorkers(on);
  ReleaseMemory();
}
bool Assets::HasHighPriority() { return highPriority; }

}  // namespace Engine
