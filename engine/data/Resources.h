#pragma once
#include <optional>

#include "engine/data/Assets.h"

namespace Engine {

/// Loads assets from the packaged folders, by path without extension. Assets that are still in use aren't loaded again.
/// Missing and damaged ones are null. Main thread only.
class Resources {
 public:
  /// Sets the folder of the assets, by default "assets". Removes folders added by AddFolder().
  static void SetRoot(std::string folder);
  static const std::string& Root();
  /// Adds a folder to search when a file isn't below the root, for example for files that the build generates.
  static void AddFolder(std::string folder);

  /// Returns the contents of a file, by path with extension. Thread-safe.
  static std::optional<Bytes> Read(const std::string& file);

  /// Registers how to load assets of type T. `loader` is called with a RawAsset on any thread. It returns a
  /// std::shared_ptr<T>, or a function that creates it on the main thread. Both may return null or throw.
  template <class T, class F> static void Register(std::string type, std::vector<std::string> extensions, F loader) {
    AssetKind::Add(AssetKind::Of<T>(std::move(type), std::move(extensions), std::move(loader)));
  }
  /// Registers assets without a file of their own, such as sprites in an atlas. `finder` is called with the path and
  /// may return null.
  template <class T, class F> static void Register(std::string type, F finder) {
    const auto find = [finder = std::move(finder)](const std::string& path) {
      return std::shared_ptr<T>(finder(path));
    };
    AssetKind::Add({std::move(type), typeid(T), {}, nullptr, find});
  }

  template <class T> static std::shared_ptr<T> Get(std::string_view path) {
    return std::static_pointer_cast<T>(GetAny(typeid(T), std::string(path)));
  }
  /// Loads an asset on another thread.
  template <class T> static Task<std::shared_ptr<T>> Fetch(std::string path) {
    const auto load = FetchAny(typeid(T), std::move(path));
    const std::shared_ptr<void> asset = co_await load;
    co_return std::static_pointer_cast<T>(asset);
  }

  /// Returns whether the asset's file exists but couldn't be loaded. The reason is in the log.
  template <class T> static bool Damaged(std::string_view path) { return IsDamaged(typeid(T), std::string(path)); }

  /// See Assets::Trim().
  static void Trim();

 private:
  static std::shared_ptr<void> GetAny(std::type_index type, const std::string& path);
  static bool IsDamaged(std::type_index type, const std::string& path);
  static AsyncResult<std::shared_ptr<void>> FetchAny(std::type_index type, const std::string& path);
};

}  // namespace Engine
