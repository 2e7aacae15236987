#include "game/content/ResourceListLoader.h"

#include "engine/async/Background.h"
#include "engine/base/Files.h"
#include "game/core/services/AppLogger.h"
#include "game/core/services/LocalPreferences.h"
#include "game/platform/NativePlatformManager.h"

namespace Halvo {
namespace {

class Reader {
 public:
  explicit Reader(std::string_view bytes) : _left(bytes) {}

  std::string_view Take(size_t size) {
    if (_left.size() < size) throw std::runtime_error("the list ends too early");
    const auto taken = _left.substr(0, size);
    _left.remove_prefix(size);
    return taken;
  }
  template <class T> T Number() {
    uint64_t number = 0;
    int shift = 0;
    for (const char byte : Take(sizeof(T))) number |= uint64_t(uint8_t(byte)) << std::exchange(shift, shift + 8);
    return T(number);
  }

 private:
  std::string_view _left;
};

/// Returns "furniture.yr" for ".../furniture/".
std::string ListName(std::string_view folderUrl) {
  folderUrl.remove_suffix(folderUrl.ends_with('/'));
  return std::string(folderUrl.substr(folderUrl.rfind('/') + 1)) + ".yr";
}

}  // namespace

int32_t Fnv1::Hash32(std::string_view bytes) {
  uint32_t hash = FnvOffsetBasis;
  for (const char byte : bytes) hash = hash * FnvPrime ^ uint8_t(byte);
  return int32_t(hash);
}

ResourceList::ResourceList(std::string_view file) : Hash(Fnv1::Hash32(file)) {
  Reader reader(file);
  for (auto count = reader.Number<uint32_t>(); count > 0; --count) {
    HashData& entry = Entries.emplace_back();
    entry.Name = reader.Take(reader.Number<uint16_t>());
    entry.Hash = reader.Number<int32_t>();
    entry.Size = reader.Number<int64_t>();
  }
  for (size_t i = 0; i < Entries.size(); ++i) _places.emplace(Entries[i].Name, i);
}

const ResourceList::HashData* ResourceList::Find(std::string_view name) const {
  const auto found = _places.find(name);
  return found == _places.end() ? nullptr : &Entries[found->second];
}

ResourceListLoader::ResourceListLoader(std::string savepath, const std::string& checkUrlDir)
    : _listName(ListName(checkUrlDir)),
      _listFolderPath(std::move(savepath)),
      _saveFullPath(_listFolderPath + _listName),
      _checkUrl(checkUrlDir + _listName) {}

Task<> ResourceListLoader::Init() {
  const auto read = [path = _saveFullPath]() -> ListRef {
    const auto file = Files::Read(path);
    if (!file) return nullptr;
    try {
      return std::make_shared<const ResourceList>(*file);
    } catch (const std::exception& e) {
      Engine::Log::Error("Failed LoadResouceList : " + std::string(e.what()) + " filepath is " + path);
      Files::Remove(path);
      return nullptr;
    }
  };
  _list = co_await Background(read);
  // Without the old list, changed files can only be found by their content.
  if (!_list) co_await Update(Check::ByContent, false);
}

Task<> ResourceListLoader::UpdateResouceList(Check check) { return Update(check, false); }
Task<> ResourceListLoader::UpdateResouceList(bool isHardCheck) {
  return Update(isHardCheck ? Check::ByContent : Check::ByList, isHardCheck && _list);
}

/// Deletes changed files and then saves the list, so that an interrupted update is repeated. Thread-safe.
ResourceListLoader::ListRef ResourceListLoader::Take(Bytes file, ListRef old, Check check, bool all,
                                                     const std::string& folder, const std::string& path) {
  auto list = std::make_shared<const ResourceList>(file);
  if (old && old->Hash == list->Hash) return old;
  const auto isChanged = [&](const ResourceList::HashData& entry, const std::string& name) {
    if (check == Check::None || !Files::IsSafePath(entry.Name)) return false;
    if (check == Check::ByList) {
      const auto* const before = old ? old->Find(entry.Name) : nullptr;
      return before && before->Hash != entry.Hash;
    }
    const bool known = !old || old->Find(entry.Name);
    if (!known || (!all && !Files::Exists(name))) return false;
    const auto content = Files::Read(name);
    if (!content) throw std::runtime_error("there is no " + name);
    return Fnv1::Hash32(*content) != entry.Hash;
  };
  for (auto& entry : list->Entries) {
    const std::string name = folder + entry.Name;
    if (!isChanged(entry, name)) continue;
    Log::Debug("HashDel:", entry.Name);
    Files::Remove(name);
  }
  Files::Write(path, file);
  return list;
}

Task<> ResourceListLoader::Update(Check check, bool all) {
  const auto reply = co_await Try(Download(_checkUrl, OnFailedConnection));
  if (!reply) {
    try {
      std::rethrow_exception(reply.Error);
    } catch (const std::exception& e) {
      Log::Error("Failed UpdateResouceList (NetworkError): ", e.what());
      throw ResourceUpdateException(e, true);
    }
  }
  const auto take = [file = reply.Value->Body, old = _list, check, all, folder = _listFolderPath,
                     path = _saveFullPath] { return Take(file, old, check, all, folder, path); };
  const auto list = co_await Try(Background(take));
  if (list) {
    if (*list.Value != _list) _log.Debug("HashChangeUpdate ResouceList : ", _checkUrl);
    _list = *list.Value;
    co_return;
  }
  try {
    std::rethrow_exception(list.Error);
  } catch (const FileError& e) {
    if (e.DiskFull) {
      OnDiskFullError(list.Error);
      throw ResourceUpdateException(e, true);
    }
    AppLogger::Instance().Error("UpdateResouceList IOException: ", e.what());
    LogErrorInfo();
    throw;
  } catch (const std::exception& e) {
    AppLogger::Instance().Error("UpdateResouceList Exception: ", e.what());
    LogErrorInfo();
    throw;
  }
}

bool ResourceListLoader::IsHad(std::string_view name) const {
  return _list && _list->Find(name) && Files::IsSafePath(name) && Files::Exists(_listFolderPath + std::string(name));
}

int64_t ResourceListLoader::GetResourceSize(const std::vector<std::string>& names) const {
  int64_t size = 0;
  for (auto& name : names) {
    const auto* const entry = _list ? _list->Find(name) : nullptr;
    if (entry) size += entry->Size;
  }
  return size;
}

void ResourceListLoader::LogErrorInfo() const {
  using P = LocalPreferences;
  auto& log = AppLogger::Instance();
  const auto word = [](bool on) { return on ? "True" : "False"; };
  log.Debug("_checkUrl is ", _checkUrl);
  log.Debug("_saveFullPath is ", _saveFullPath);
  log.Debug("_listFolderPath is ", _listFolderPath);
  log.Debug("_listFolderPath exists ", word(Files::Exists(_listFolderPath)));
  log.Debug("Disc FreeSpace is ", NativePlatformManager::Instance().GetDiscFreeSpaceMB().value_or(-1), "MB");
  log.Debug("ConfortSetting is ", P::ConfortSetting.Get());
  const auto tell = [&](std::string_view label, const auto& value, const auto& custom) {
    log.Debug(label, word(value.Get()), " (custom:", word(custom.Get()), ")");
  };
  tell("LowImageQuality is ", P::LowImageQuality, P::CustomLowImageQuality);
  tell("LowMemoryMode is ", P::LowMemoryMode, P::CustomLowMemoryMode);
  tell("LowAvatarQuality is ", P::LowAvatarQuality, P::CustomLowAvatarQuality);
  tell("StopEffect is ", P::StopEffect, P::CustomStopEffect);
  tell("HideOtherUser is ", P::HideOtherUser, P::CustomHideOtherUser);
  tell("HideOtherAnimal is ", P::HideOtherAnimal, P::CustomHideOtherAnimal);
}

}  // namespace Halvo
