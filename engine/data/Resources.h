#pragma once
#include <optional>

#include "engine/data/Assets.h"

namespace Engine {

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
  /// For what may have no file of its own, like a sprite in an atlas: the finder gets the path and may give null.
  template <class T, class F> static void Register(std::string type, F finder) {
    const auto find = [finder = std::move(finder)](const std::string& path) {
      return std::shared_ptr<T>(finder(path));
    };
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

  /// Whether it is there but could not be loaded. The log has told why.
  template <class T> static bool Damaged(std::string_view path) { return IsDamaged(typeid(T), std::string(path)); }

  /// See Assets::Trim.
  static void Trim();

 private:
  static std::shared_ptr<void> GetAny(std::type_index type, const std::string& path);
  static bool IsDamaged(std::type_index type, const std::string& path);
  static AsyncResult<std::shared_ptr<void>> FetchAny(std::type_index type, const std::string& path);
};

}  // namespace Engine
