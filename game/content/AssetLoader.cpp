#include "game/content/AssetLoader.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "game/content/ContentPaths.h"
#include "game/core/services/DirectoryUtility.h"
#include "game/core/services/URLConfiguration.h"

namespace Halvo {

static constexpr uint64_t THREE_DAYS = 259200'000;  // in milliseconds

std::shared_ptr<AssetLoader::Shared> AssetLoader::Shared::Get() {
  static std::weak_ptr<Shared> known;
  auto shared = known.lock();
  if (!shared) known = shared = std::make_shared<Shared>();
  return shared;
}

AssetLoader::AssetLoader() : saveDirPath(PersistentDataPathUtility::GetPersistentDataPath() + "/ab/") {
  _timeRefs->AddFolder(saveDirPath);
  LocalTempTimeDelete();
}

std::string AssetLoader::Url(std::string_view category, std::string_view name) {
  return StringUtility::join(URLConfiguration::ContentABRoot(), category, "/", name, Extension);
}

Task<BundleRef> AssetLoader::CreateLoadTask(std::string url, bool useUpdateAddByte) {
  constexpr auto wait = [](AsyncResult<BundleRef> load) -> Task<BundleRef> { co_return co_await load; };
  return wait(Request(url, useUpdateAddByte));
}

Task<std::vector<BundleRef>> AssetLoader::CreateLoadTasks(const std::vector<std::string>& urls, bool useUpdateAddByte) {
  std::vector<Task<BundleRef>> tasks;
  for (auto& url : urls) tasks.push_back(CreateLoadTask(url, useUpdateAddByte));
  return All(std::move(tasks));
}

bool AssetLoader::StartedDownload(std::string_view url) const {
  return _shared->_refs.ContainsKey(url) || _shared->_loading.ContainsKey(url);
}

AsyncResult<BundleRef> AssetLoader::Request(const std::string& url, bool useUpdateAddByte) {
  if (const auto open = _shared->_refs.Find(url)) {
    const AsyncResult<BundleRef> ready;
    ready.TrySet(*open);
    return ready;
  }
  if (const auto running = _shared->_loading.Find(url)) return *running;
  const AsyncResult<BundleRef> load;
  _shared->_loading.Set(url, load);
  Start(*this, Run(url, useUpdateAddByte, load));
  return load;
}

Task<> AssetLoader::Run(std::string url, bool useUpdateAddByte, AsyncResult<BundleRef> load) {
  struct Guard {  // fails the request if this loader is destroyed, since other loaders may wait for it
    Shared& shared;
    const std::string& url;
    const AsyncResult<BundleRef>& load;
    ~Guard() {
      if (load.Ready()) return;
      shared._loading.Remove(url);
      load.TryFail(std::make_exception_ptr(CancelledError()));
    }
  };
  const auto shared = _shared;
  const Guard guard{*shared, url, load};
  const auto bundle = co_await Try(Fetch(url, useUpdateAddByte));
  if (bundle && *bundle.Value) shared->_refs.Set(url, *bundle.Value);
  shared->_loading.Remove(url);
  if (bundle.Error) ReportFullDisk(bundle.Error);
  if (bundle) load.TrySet(*bundle.Value);
  else load.TryFail(bundle.Error);
}

void AssetLoader::ReportFullDisk(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const FileError& e) {
    if (e.DiskFull) OnDiskFullError(error);
  } catch (...) {}
}

Task<BundleRef> AssetLoader::Fetch(std::string url, bool useUpdateAddByte) {
  const auto name = ContentPaths::FileName(url, URLConfiguration::ContentABRoot());
  if (!name) throw std::runtime_error("no address of a bundle: " + url);
  const std::string path = saveDirPath + *name;
  const bool isNew = !Files::Exists(path);
  if (isNew) co_await AsyncGetWebReq(url, *name, useUpdateAddByte);
  const BundleRef bundle = co_await Bundle::Open(path);
  bool isKept = bundle != nullptr;
  if (isKept && isNew) isKept = co_await IsAsListed(*name);
  if (isKept) {
    Log.Debug("Temp: ", path);
    _timeRefs->Stamp(saveDirPath, *name);
  } else {
    CatchAndLog([&] { Files::Remove(path); });  // otherwise each request would find the damaged file again
  }
  co_return bundle;
}

Task<bool> AssetLoader::IsAsListed(std::string name) {
  const auto listed = _listProvider ? _listProvider->GetResourceHash(name) : std::nullopt;
  if (!listed) co_return true;
  const auto compare = [path = saveDirPath + name, hash = *listed, name] {
    const auto file = Files::Read(path);
    return file && ResourceListProvider::IsCacheable(*file, hash, name);
  };
  co_return co_await Background(compare);
}

Task<> AssetLoader::AsyncGetWebReq(std::string url, std::string name, bool useUpdateAddByte) {
  while (_loadThrottleCount >= LoadThrottleSize) co_await NextFrame(5);
  struct Running {
    int& count;
    explicit Running(int& of) : count(of) { ++count; }
    ~Running() { --count; }
  };
  const Running running(_loadThrottleCount);
  Log.Debug("load: ", url);

  const int64_t listed = _listProvider ? _listProvider->GetResourceSize(name) : 0;
  const uint64_t expected = uint64_t(std::max<int64_t>(listed, 0));
  uint64_t reported = 0;
  const auto report = [&](uint64_t bytes) {
    if (useUpdateAddByte && bytes > reported) UpdateAddByte(bytes - reported);
    reported = std::max(reported, bytes);
  };
  const Callback<void(const WebRequest&)> progress = [&](const WebRequest& request) {
    LoadingState.Set(request.Progress());
    report(uint64_t(double(expected) * request.Progress()));
  };
  const std::string aside = ContentPaths::TemporaryCache() + "/" + name;
  const Callback<void(WebRequest&)> keepsIt = [&](WebRequest& request) { request.ToFile(aside); };
  const auto reply = co_await Try(Download(url, OnFailedConnection, progress, keepsIt));
  report(expected);  // called after a failure, too, so that the progress can reach its end
  if (!reply) std::rethrow_exception(reply.Error);
  Files::Move(aside, saveDirPath + name);
  Log.Debug("Download saved to: ", name);
}

void AssetLoader::_MemPurgeByDirectory(std::string_view text) {
  for (auto& url : _shared->_refs.Keys()) {
    if (url.find(text) != url.npos) _shared->_refs.Remove(url);
  }
}

void AssetLoader::LocalTempTimeDelete() { _timeRefs->TimeDel(saveDirPath, THREE_DAYS); }

}  // namespace Halvo
