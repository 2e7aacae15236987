#pragma once
// Assets of all types: how they are made and kept.
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/async/AsyncResult.h"
#include "engine/base/Values.h"
#include "engine/data/Json.h"

namespace Engine {

/// The bytes of an asset, before they are what they stand for.
struct RawAsset {
  std::string Name;  // a resource's path, or the name in a bundle
  Bytes Content;
  JsonRef Metadata;  // its entry in the bundle's manifest, else null
};

/// An asset of any type.
class AssetRef {
 public:
  AssetRef() = default;
  AssetRef(std::shared_ptr<void> asset, std::type_index type) : _asset(std::move(asset)), _type(type) {}
  explicit operator bool() const { return _asset != nullptr; }
  /// Null if it is of another type.
  template <class T> std::shared_ptr<T> As() const {
    return _type == typeid(T) ? std::static_pointer_cast<T>(_asset) : nullptr;
  }

 private:
  std::shared_ptr<void> _asset;
  std::type_index _type = typeid(void);
};

/// How assets of one type are made.
struct AssetKind {
  /// Makes the asset; runs on the main thread.
  using Finish = std::function<std::shared_ptr<void>()>;

  std::string Name;  // in manifests
  std::type_index Type;
  std::vector<std::string> Extensions;                                 // of its files; the first one found counts
  std::function<Finish(RawAsset)> Load;                                // runs on any thread
  std::function<std::shared_ptr<void>(const std::string& path)> Find;  // asked before files are

  /// See Resources::Register.
  template <class T, class F> static AssetKind Of(std::string name, std::vector<std::string> extensions, F loader);

  /// A loader and a finder can be added one after the other.
  static void Add(AssetKind kind);
  static std::shared_ptr<const AssetKind> Get(std::string_view name);  // null if nobody has registered it
  static std::shared_ptr<const AssetKind> Get(std::type_index type);   // throws then
};

/// Assets by type and name, as long as somebody holds them. One that is being made is not begun again, and a damaged
/// one is told once.
class AssetCache {
 public:
  using Key = std::pair<std::type_index, std::string>;
  using Asset = std::shared_ptr<void>;

  Asset Find(const Key& key) const;
  /// Made inside the call if it is not there.
  Asset Get(const Key& key, const AssetKind::Finish& make);
  /// Prepared in the background if it is not there.
  AsyncResult<Asset> Fetch(const Key& key, std::function<AssetKind::Finish()> prepare);
  bool Damaged(const Key& key) const { return _damaged.contains(key); }
  void Trim();

 private:
  std::map<Key, std::weak_ptr<void>> _made;
  std::set<Key> _damaged;
  std::map<Key, AsyncResult<Asset>> _loading;
  Owner _owner;
};

class Assets {
 public:
  /// Forgets cached things that nobody holds, and gives their memory back.
  static void Trim();
  /// For those who keep some for later: now they let go of them.
  static const Event<>& Trimmed();
  /// While it is set, loading may take more time of each frame, and more threads.
  static void HighPriority(bool on);
  static bool HasHighPriority();
};

template <class T, class F> AssetKind AssetKind::Of(std::string name, std::vector<std::string> extensions, F loader) {
  const auto load = [loader = std::move(loader)](RawAsset raw) -> Finish {
    auto made = loader(std::move(raw));
    if constexpr (std::is_invocable_v<decltype(made)&>) {
      return [made = std::move(made)]() mutable { return std::shared_ptr<T>(made()); };
    } else {
      return [asset = std::shared_ptr<T>(std::move(made))] { return asset; };
    }
  };
  return {std::move(name), typeid(T), std::move(extensions), load, nullptr};
}

}  // namespace Engine
