#pragma once
#include "engine/data/Assets.h"

namespace Engine {

/// Assets that came as one file: a ZIP archive with a manifest.json.
///   {"assets":[{"name":"x","type":"sprite","file":"x.png","border":[4,4,4,4],"parts":["y"]}]}
/// A loader finds what its type needs besides the file, like a border, in RawAsset::Facts. Assets outlive their bundle.
class Bundle : public std::enable_shared_from_this<Bundle> {
 public:
  /// Null, and a line in the log, if it is missing or damaged.
  static Task<std::shared_ptr<Bundle>> Open(std::string file);
  /// The same for one in memory. The name is for the log.
  static Task<std::shared_ptr<Bundle>> From(Bytes archive, std::string name);

  /// Null if there is none of this name and type, or it is damaged.
  template <class T> Task<std::shared_ptr<T>> Get(std::string name) {
    return Get<T>(shared_from_this(), std::move(name));
  }
  /// The asset and then its parts, in order. What is damaged is left out.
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
