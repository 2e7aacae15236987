#include "game/content/LoaderBase.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "engine/scene/World.h"
#include "game/content/ContentPaths.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {

template <class T> LoaderBase<T>::LoaderBase(Options options)
    : Log(Logger::GetLogger(options.Logger)),
      saveDirPath(options.SaveDirName.empty() ? "" : ContentPaths::TemporaryCache() + "/" + options.SaveDirName),
      _deleteUnixTime(options.DeleteAfterSeconds * 1000),
      _isUILoader(options.IsUILoader) {
  if (!saveDirPath.empty()) {
    _timeRefs = TimeRefs::OfFiles();
    _timeRefs->AddFolder(saveDirPath);
  }
  _lowMemory = World::LowMemory().Subscribe(*this, [this] { OnLowMemory(); });
}

template <class T> Task<T> LoaderBase<T>::CreateLoadTask(std::string url) {
  ++_referencesCountDic[url];
  constexpr auto wait = [](AsyncResult<T> load) -> Task<T> { co_return co_await load; };
  return wait(Request(url));
}

template <class T> Task<std::vector<T>> LoaderBase<T>::CreateLoadTasks(const std::vector<std::string>& urls) {
  std::vector<Task<T>> tasks;
  for (auto& url : urls) tasks.push_back(CreateLoadTask(url));
  return All(std::move(tasks));
}

template <class T> AsyncResult<T> LoaderBase<T>::Request(const std::string& url) {
  if (const auto cached = _refs.Find(url)) {
    const AsyncResult<T> ready;
    ready.TrySet(*cached);
    return ready;
  }
  if (const auto running = _loading.Find(url)) return *running;
  const AsyncResult<T> load;
  _loading.Set(url, load);
  Start(*this, Run(url, load));
  return load;
}

template <class T> Task<> LoaderBase<T>::Run(std::string url, AsyncResult<T> load) {
  struct Guard {
    const AsyncResult<T>& load;
    ~Guard() { load.TryFail(std::make_exception_ptr(CancelledError())); }  // fails the load if the loader is destroyed
  };
  const Guard guard{load};
  const auto item = co_await Try(Fetch(url));
  const bool isWanted = _referencesCountDic.contains(url);  // false if the content was released while it loaded
  if (item && isWanted) _refs.Set(url, *item.Value);
  _loading.Remove(url);  // before the result is set, since a listener may request the same address again
  if (item) load.TrySet(*item.Value);
  else load.TryFail(item.Error);
}

template <class T> Task<T> LoaderBase<T>::Fetch(std::string url) {
  const auto name = IsLocalSave(url) ? TempFileName(url) : std::nullopt;
  const std::string path = name ? saveDirPath + *name : "";
  if (name && Files::Exists(path)) {
    const auto local = co_await Try(LocalLoad(path));
    if (!local) {
      Engine::Log::Error("deletes what it cannot read: " + path);
      CatchAndLog([&] { Files::Remove(path); });
      std::rethrow_exception(local.Error);
    }
    Log.Debug("Temp: ", path);
    _timeRefs->Stamp(saveDirPath, *name);
    co_return *local.Value;
  }
  Fetched fetched = co_await MainLoadTask(url);
  if (name && !fetched.File.empty()) {
    // Stamped before writing: if the view closes meanwhile, the file must have an entry, or it would never be deleted.
    _timeRefs->Stamp(saveDirPath, *name);
    const auto write = [path, file = std::move(fetched.File)] { Files::Write(path, file); };
    const auto written = co_await Try(Background(write));
    if (!written) LogError(written.Error);
  }
  co_return fetched.Item;
}

template <class T> bool LoaderBase<T>::ClearCacheFile(std::string_view url) {
  const auto count = _referencesCountDic.find(url);
  if (count != _referencesCountDic.end() && --count->second > 0) return true;
  if (count != _referencesCountDic.end()) _referencesCountDic.erase(count);
  _refs.Remove(url);
  return false;
}

template <class T> void LoaderBase<T>::MemPurge(bool force) {
  for (auto& url : _refs.Keys()) {
    if (const auto item = _refs.Find(url); item && force) Destract(*item);
    _refs.Remove(url);
  }
}

template <class T> void LoaderBase<T>::DeleteLowMemoryAction() {
  OnLowMemory();
  _lowMemory.Cancel();
}

template <class T> void LoaderBase<T>::LocalTempTimeDelete() {
  if (_deleteUnixTime) _timeRefs->TimeDel(saveDirPath, _deleteUnixTime);
}

template <class T> void LoaderBase<T>::LocalTempPurge() {
  if (!_deleteUnixTime) return;
  Log.Debug(saveDirPath, " : 強制全ファイル削除");
  _timeRefs->TimeDel(saveDirPath, 0);
}

template <class T> std::optional<std::string> LoaderBase<T>::TempFileName(std::string_view url) const {
  return ContentPaths::FileName(url, URLConfiguration::ContentRoot());
}

template <class T> std::optional<std::string> LoaderBase<T>::CachePath(std::string_view url) const {
  if (!IsLocalSave(url)) return {};
  return saveDirPath + *TempFileName(url);
}

/// Players' uploads aren't cached, since they change under the same name.
template <class T> bool LoaderBase<T>::IsLocalLoad(std::string_view url) const {
  return !saveDirPath.empty() && url.find("upcontent") == url.npos;
}

template <class T> bool LoaderBase<T>::IsLocalSave(std::string_view url) const {
  return IsLocalLoad(url) && ContentPaths::EnableCacheLoad(url) && TempFileName(url);
}

template class LoaderBase<TextureRef>;
template class LoaderBase<std::string>;

}  // namespace Halvo
