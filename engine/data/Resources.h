#pragma once
// What ships with the program, by path and type.
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/async/Load.h"
#include "engine/base/Values.h"
#include "engine/data/Json.h"

namespace Engine {

/// The bytes of an asset, before they are what they stand for.
struct RawAsset {
  std::string Name;  // a resource's path, or the name in a bundle
  Bytes Content;
  JsonRef Facts;  // its entry in the bundle's manifest, else null
  const Json& Fact(std::string_view name) const;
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
  std::vector<std::string> Extensions;         // of its files; the first one found counts
  std::function<Finish(RawAsset)> Load;        // runs on any thread
  std::function<std::shared_ptr<void>(const std::string& path)> Find;  // in place of the two above

  /// See Resources::Register.
  template <class T, class F> static AssetKind Of(std::string name, std::vector<std::string> extensions, F loader);

  static void Add(AssetKind kind);
  static std::shared_ptr<const AssetKind> Get(std::string_view name);    // null if nobody has registered it
  static std::shared_ptr<const AssetKind> Get(std::type_index type);     // throws then
  /// Null, and a line in the log, if making it fails.
  static std::shared_ptr<void> Make(const std::string& name, const Finish& make);
};

/// Assets below the packaged folders, by path without extension. What somebody still holds is not loaded twice.
/// A missing or damaged one is null. Main thread only.
class Resources {
 public:
  /// The folder where they lie, "assets" at first. Forgets the folders that were added.
  static void SetRoot(std::string folder);
  static const std::string& Root();
  /// What is not below the root is looked for here, for example what the build has made.
  static void AddFolder(std::string folder);

  /// A file as it is, by path with extension. From any thread.
  static std::optional<Bytes> Read(const std::string& file);

  /// The loader gets a RawAsset and may run on any thread. It returns the asset as std::shared_ptr<T>, or a function
  /// that the main thread calls to make it. Both may give null or throw.
  template <class T, class F> static void Register(std::string type, std::vector<std::string> extensions, F loader) {
    AssetKind::Add(AssetKind::Of<T>(std::move(type), std::move(extensions), std::move(loader)));
  }
  /// For what has no file of its own, like a sprite in an atlas: the finder gets the path.
  template <class T, class F> static void Register(std::string type, F finder) {
    const auto find = [finder = std::move(finder)](const std::string& path) { return std::shared_ptr<T>(finder(path)); };
    AssetKind::Add({std::move(type), typeid(T), {}, nullptr, find});
  }

  template <class T> static std::shared_ptr<T> Get(std::string_view path) {
    return std::static_pointer_cast<T>(GetAny(typeid(T), std::string(path)));
  }
  /// The same without holding up the frame.
  template <class T> static Task<std::shared_ptr<T>> Fetch(std::string path) {
    const auto load = FetchAny(typeid(T), std::move(path));
    const std::shared_ptr<void> asset = co_await load;
    co_return std::static_pointer_cast<T>(asset);
  }

 private:
  static std::shared_ptr<void> GetAny(std::type_index type, const std::string& path);
  static Load<std::shared_ptr<void>> FetchAny(std::type_index type, const std::string& path);
};

class Assets {
 public:
  /// Forgets cached things that nobody holds.
  static void Trim();
  /// While it is set, loading may take more time of each frame.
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
