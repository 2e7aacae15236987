#pragma once
#include <map>

#include "engine/async/AsyncResult.h"
#include "engine/render/Texture.h"
#include "game/content/ConcurrentDictionary.h"
#include "game/content/TimeRefs.h"
#include "game/core/services/Logger.h"

namespace Halvo {

/// Content by address: from memory, from a load that is already running, from the cache folder or from the host.
///
/// T is TextureRef or std::string. What this device cannot keep is handed on all the same; what it kept and cannot read
/// again is deleted, so that the next request downloads it.
template <class T> class LoaderBase : public Owner {
 public:
  struct Options {
    LoggerType Logger = LoggerType::CoreContentTextLoader;
    std::string SaveDirName = {};     // below the cache that the system may clear; empty: nothing is kept
    uint64_t DeleteAfterSeconds = 0;  // without any use; 0: never
    bool IsUILoader = false;          // it belongs to a view and forgets what it has when memory is low
  };
  struct Fetched {
    T Item;
    Bytes File;  // as it came, which is what the cache folder keeps, unless it is empty
  };

  explicit LoaderBase(Options options);
  ~LoaderBase() override { CancelOwned(); }

  /// Begins inside the call, and counts as one reference.
  Task<T> CreateLoadTask(std::string url);
  /// In the order of the addresses. The first failure fails all.
  Task<std::vector<T>> CreateLoadTasks(const std::vector<std::string>& urls);
  /// Releases one reference. True while there are others.
  bool ClearCacheFile(std::string_view url);

  /// Forgets what is in memory, by force also for those who still show it.
  void MemPurge(bool force);
  void OnLowMemory() {
    if (_isUILoader) MemPurge(false);
  }
  void DeleteLowMemoryAction();
  void LocalTempTimeDelete();  // files that nobody has used for long
  void LocalTempPurge();       // all files

  bool IsLocalSave(std::string_view url) const;
  const std::string& SaveDirPath() const { return saveDirPath; }

 protected:
  virtual Task<Fetched> MainLoadTask(std::string url) = 0;
  virtual Task<T> LocalLoad(std::string path) = 0;
  virtual void Destract(const T&) {}
  std::optional<std::string> TempFileName(std::string_view url) const;
  bool IsLocalLoad(std::string_view url) const;

  ILogger& Log;

 private:
  AsyncResult<T> Request(const std::string& url);
  Task<> Run(std::string url, AsyncResult<T> load);
  Task<T> Fetch(std::string url);

  const std::string saveDirPath;
  const uint64_t _deleteUnixTime;  // milliseconds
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
