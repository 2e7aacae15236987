#pragma once
#include "engine/data/Bundle.h"
#include "game/content/ConcurrentDictionary.h"
#include "game/content/Download.h"
#include "game/content/ResourceListProvider.h"
#include "game/content/TimeRefs.h"
#include "game/core/services/Logger.h"

namespace Halvo {

using BundleRef = std::shared_ptr<Bundle>;

/// Downloads bundles into the device's storage and opens them there. All AssetLoaders share the open bundles and the
/// running downloads, but each one runs at most five downloads at a time.
class AssetLoader : public Owner {
 public:
  static constexpr std::string_view Extension = ".ab";
  static constexpr int LoadThrottleSize = 5;

  ObservableValue<float> LoadingState;  // progress of the latest download, from 0 to 1
  Callback<void(uint64_t added)> UpdateAddByte;
  FailureHandler OnFailedConnection, OnDiskFullError;
  WeakRef<ResourceListProvider> _listProvider;  // knows the sizes and hashes of the bundles; may be null

  AssetLoader();
  ~AssetLoader() override { CancelOwned(); }

  /// Returns the address of a bundle by its category, which is its folder, and its name without extension.
  static std::string Url(std::string_view category, std::string_view name);

  /// Starts loading at once. Returns null if the file is no valid bundle; it is deleted then, and the next call
  /// downloads it again. With `useUpdateAddByte` the download counts for the progress that players see.
  Task<BundleRef> CreateLoadTask(std::string url, bool useUpdateAddByte);
  Task<std::vector<BundleRef>> CreateLoadTasks(const std::vector<std::string>& urls, bool useUpdateAddByte);
  bool StartedDownload(std::string_view url) const;

  /// Closes all bundles. Assets that were loaded from them stay valid.
  void MemPurge() { _MemPurgeByDirectory(""); }
  void _MemPurgeByDirectory(std::string_view text);
  void _ClearCacheList() { _timeRefs->ClearCacheList(saveDirPath); }
  void LocalTempTimeDelete();
  const std::string& SaveDirPath() const { return saveDirPath; }

 protected:
  /// Returns null if the bundle has no such asset, or it has another type.
  template <class T> Task<std::shared_ptr<T>> LoadAsset(std::string url, std::string asset, bool useUpdateAddByte) {
    const BundleRef bundle = co_await CreateLoadTask(url, useUpdateAddByte);
    if (!bundle) co_return nullptr;
    co_return co_await bundle->Get<T>(asset);
  }
  /// Returns the first T among the asset and its parts, or null.
  template <class T> Task<std::shared_ptr<T>> LoadFirst(std::string url, std::string asset, bool useUpdateAddByte) {
    const BundleRef bundle = co_await CreateLoadTask(url, useUpdateAddByte);
    if (!bundle) co_return nullptr;
    const std::vector<AssetRef> all = co_await bundle->All(asset);
    for (auto& one : all) {
      if (auto found = one.As<T>()) co_return found;
    }
    co_return nullptr;
  }

  ILogger& Log = Logger::GetLogger(LoggerType::CoreContentAssetLoader);

 private:
  struct Shared {
    ConcurrentDictionary<BundleRef> _refs;
    ConcurrentDictionary<AsyncResult<BundleRef>> _loading;
    static std::shared_ptr<Shared> Get();
  };

  AsyncResult<BundleRef> Request(const std::string& url, bool useUpdateAddByte);
  Task<> Run(std::string url, bool useUpdateAddByte, AsyncResult<BundleRef> load);
  Task<BundleRef> Fetch(std::string url, bool useUpdateAddByte);
  void ReportFullDisk(const std::exception_ptr& error);
  Task<bool> IsAsListed(std::string name);
  Task<> AsyncGetWebReq(std::string url, std::string name, bool useUpdateAddByte);

  const std::string saveDirPath;
  int _loadThrottleCount = 0;
  std::shared_ptr<Shared> _shared = Shared::Get();
  std::shared_ptr<TimeRefs> _timeRefs = TimeRefs::OfBundles();
};

}  // namespace Halvo
