#pragma once
// Loading and caching of assets of any type. Most code uses only Resources.h.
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

/// Undecoded asset file.
struct RawAsset {
  std::string Name;  // path of the resource, or name in the bundle
  Bytes Content;
  JsonRef Metadata;  // entry in the bundle's manifest; null for resources
};

/// Asset of any type.
class AssetRef {
 public:
  AssetRef() = default;
  AssetRef(std::shared_ptr<void> asset, std::type_index type) : _asset(std::move(asset)), _type(type) {}
  explicit operator bool() const { return _asset != nullptr; }
  /// Returns null if the asset has another type.
  template <class T> std::shared_ptr<T> As() const {
    return _type == typeid(T) ? std::static_pointer_cast<T>(_asset) : nullptr;
  }

 private:
  std::shared_ptr<void> _asset;
  std::type_index _type = typeid(void);
};

/// Describes how to load assets of one type.
struct AssetKind {
  /// Creates the asset on the main thread.
  using Finish = std::function<std::shared_ptr<void>()>;

  std::string Name;  // type name in bundle manifests
  std::type_index Type;
  std::vector<std::string> Extensions;                                 // file extensions, in order of preference
  std::function<Finish(RawAsset)> Load;                                // decodes a file on any thread
  std::function<std::shared_ptr<void>(const std::string& path)> Find;  // finds assets without files; may return null

  /// See Resources::Register().
  template <class T, class F> static AssetKind Of(std::string name, std::vector<std::string> extensions, F loader);

  /// Registers a type. Load and Find can be added in separate calls.
  static void Add(AssetKind kind);
  static std::shared_ptr<const AssetKind> Get(std::string_view name);  // null if unknown
  static std::shared_ptr<const AssetKind> Get(std::type_index type);   // throws if unknown
};

/// Cache of assets by type and name. Holds no references, so an asset is freed when nobody uses it. Errors are logged
/// once, since damaged assets aren't loaded again.
class AssetCache {
 public:
  using Key = std::pair<std::type_index, std::string>;
  using Asset = std::shared_ptr<void>;

  Asset Find(const Key& key) const;
  /// Returns the asset, or calls `make` at once to create it.
  Asset Get(const Key& key, const AssetKind::Finish& make);
  /// Returns the asset, or runs `prepare` on another thread to load it.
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
  /// Frees cached assets that nobody uses.
  static void Trim();
  /// Raised by Trim(), for other caches to free what isn't in use.
  static const Event<>& Trimmed();
  /// Allows loading to use more threads and more time of each frame. For loading screens.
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
