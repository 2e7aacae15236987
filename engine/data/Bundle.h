#pragma once
#include "engine/data/Assets.h"

namespace Engine {

/// Several assets in one file: a ZIP archive with a manifest.json:
///   {"assets":[{"name":"x","type":"sprite","file":"x.png","border":[4,4,4,4],"parts":["y"]}]}
/// Loaders find further fields of an entry, such as "border", in RawAsset::Metadata. Assets can be used after their
/// bundle is destroyed.
class Bundle : public std::enable_shared_from_this<Bundle> {
 public:
  /// Returns null and logs an error if the file is missing or damaged.
  static Task<std::shared_ptr<Bundle>> Open(std::string file);
  /// Opens a bundle in memory. `name` is for log entries.
  static Task<std::shared_ptr<Bundle>> From(Bytes archive, std::string name);

  /// Returns null if the asset is missing, damaged or of another type.
  template <class T> Task<std::shared_ptr<T>> Get(std::string name) {
    return Get<T>(shared_from_this(), std::move(name));
  }
  /// Returns the asset and those in its "parts", in this order. Leaves out damaged ones.
  Task<std::vector<AssetRef>> All(std::string name) { return All(shared_from_this(), std::move(name)); }

 private:
  struct Entry {
    std::string Name, Type, File;
    std::vector<std::string> Parts;
    JsonRef Facts;
    void Describe(auto& field) {
      field("name", Name);
      field("type", Type);
      field("file", File);
      field("parts", Parts);
    }
  };

  static std::shared_ptr<Bundle> Read(Bytes archive);
  static Task<std::shared_ptr<Bundle>> Wait(AsyncResult<std::shared_ptr<Bundle>> load, std::string name);
  static Task<AssetRef> Fetch(std::shared_ptr<Bundle> self, std::string name);
  static Task<std::vector<AssetRef>> All(std::shared_ptr<Bundle> self, std::string name);
  template <class T> static Task<std::shared_ptr<T>> Get(std::shared_ptr<Bundle> self, std::string name) {
    const AssetRef asset = co_await Fetch(self, name);
    co_return asset.As<T>();
  }

  OrderedMap<Entry> _entries;
  OrderedMap<Bytes> _files;
  AssetCache _cache;
};

}  // namespace Engine
