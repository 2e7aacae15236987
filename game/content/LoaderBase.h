#pragma once
#include <map>

#include "engine/async/AsyncResult.h"
#include "engine/render/Texture.h"
#include "game/content/ConcurrentDictionary.h"
#include "game/content/TimeRefs.h"
#include "game/core/services/Logger.h"

namespace Halvo {

/// Loads content by its address: from memory, from the cache folder or from the host. Simultaneous requests for one
/// address share a download.
///
/// T is TextureRef or std::string. If a file can't be written to the cache, it is returned all the same. A cached file
/// that can't be read is deleted, so that the next request downloads it again.
template <class T> class LoaderBase : public Owner {
 public:
  struct Options {
    LoggerType Logger = LoggerType::CoreContentTextLoader;
    std::string SaveDirName = {};     // folder below the system's cache folder; empty: nothing is cached on the device
    uint64_t DeleteAfterSeconds = 0;  // age since the last use after which a cached file is deleted; 0: never
    bool IsUILoader = false;  // whether the loader belongs to a view, and releases its content when memory is low
  };
  struct Fetched {
    T Item;
    Bytes File;  // file for the cache folder; empty: nothing is cached
  };

  explicit LoaderBase(Options options);
  ~LoaderBase() override { CancelOwned(); }

  /// Starts loading at once, and adds a reference to the content. ClearCacheFile() releases it.
  Task<T> CreateLoadTask(std::string url);
  /// Returns the contents in the order of `urls`. Throws if one of them fails.
  Task<std::vector<T>> CreateLoadTasks(const std::vector<std::string>& urls);
  /// Releases one reference. Returns whether there are others.
  bool ClearCacheFile(std::string_view url);

  /// Releases all content in memory. With `force`, content in use is destroyed, too.
  void MemPurge(bool force);
  void OnLowMemory() {
    if (_isUILoader) MemPurge(false);
  }
  void DeleteLowMemoryAction();
  void LocalTempTimeDelete();  // deletes cached files that have not been used for long
  void LocalTempPurge();       // deletes all cached files

  bool IsLocalSave(std::string_view url) const;
  const std::string& SaveDirPath() const { return saveDirPath; }
  /// Returns the path of the file in which the content of this address is cached. None if it is never cached.
  std::optional<std::string> CachePath(std::string_view url) const;

 protected:
  virtual Task<Fetched> MainLoadTask(std::string url) = 0;
  virtual Task<T> LocalLoad(std::string path) = 0;
  virtual void Destract(const T&) {}
  /// Returns the name of the cached file, relative to the cache folder.
  virtual std::optional<std::string> TempFileName(std::string_view url) const;
  bool IsLocalLoad(std::string_view url) const;

  ILogger& Log;

 private:
  AsyncResult<T> Request(const std::string& url);
  Task<> Run(std::string url, AsyncResult<T> load);
  Task<T> Fetch(std::string url);

  const std::string saveDirPath;
  const uint64_t _deleteUnixTime;  // maximum age of cached files in milliseconds
  const bool _isUILoader;
  ConcurrentDictionary<T> _refs;
  ConcurrentDictionary<AsyncResult<T>> _loading;
  std::map<std::string, int32_t, std::less<>> _referencesCountDic;
  std::shared_ptr<TimeRefs> _timeRefs;
  ScopedSubscription _lowMemory;
};

extern template class LoaderBase<TextureRef>;
extern template class LoaderBase<std::string>;

}  // namespace Halvo
