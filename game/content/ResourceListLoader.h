#pragma once
#include <limits>
#include <unordered_map>

#include "game/content/Download.h"
#include "game/core/services/ErrorMessages.h"
#include "game/core/services/Logger.h"

namespace Halvo {

struct Fnv1 {
  static constexpr uint32_t FnvOffsetBasis = 2166136261, FnvPrime = 16777619;
  static int32_t Hash32(std::string_view bytes);
};

/// List of all files in a folder of the content host, with their hashes.
class ResourceList {
 public:
  struct HashData {
    std::string Name;
    int32_t Hash = 0;
    int64_t Size = 0;
  };

  /// Throws if the file is incomplete.
  explicit ResourceList(std::string_view file);
  ResourceList(const ResourceList&) = delete;

  const HashData* Find(std::string_view name) const;  // returns null if the list has no such file

  int32_t Hash;  // hash of the list's own file
  std::vector<HashData> Entries;

 private:
  std::unordered_map<std::string_view, size_t> _places;
};

/// Loads the resource list of a folder. When the list changes, cached files that are outdated are deleted, so that the
/// next request downloads them again.
class ResourceListLoader final : public Owner {
 public:
  static constexpr int32_t NO_LIST = std::numeric_limits<int32_t>::min();
  /// Which files are deleted when a list changes: none, those whose hash differs between the two lists, or those whose
  /// content doesn't have the hash of the new list.
  enum class Check { None, ByList, ByContent };

  FailureHandler OnFailedConnection, OnDiskFullError;

  /// `savepath` is the folder on the device, `checkUrlDir` that on the host. Both end with a slash.
  ResourceListLoader(std::string savepath, const std::string& checkUrlDir);
  ~ResourceListLoader() override { CancelOwned(); }

  /// Loads the list from the device, or from the host if the device has none.
  Task<> Init();
  Task<> UpdateResouceList(Check check);
  /// `isHardCheck`: compares the content of all files, which must exist.
  Task<> UpdateResouceList(bool isHardCheck);

  int32_t ResourceListHASH() const { return _list ? _list->Hash : NO_LIST; }
  std::shared_ptr<const ResourceList> HashList() const { return _list; }
  /// Returns whether the file is on the list and on the device.
  bool IsHad(std::string_view name) const;
  int64_t GetResourceSize(const std::vector<std::string>& names) const;

 private:
  using ListRef = std::shared_ptr<const ResourceList>;
  static ListRef Take(Bytes file, ListRef old, Check check, bool all, const std::string& folder,
                      const std::string& path);
  Task<> Update(Check check, bool all);
  void LogErrorInfo() const;

  ILogger& _log = Logger::GetLogger(LoggerType::CoreContentListLoader);
  std::string _listName, _listFolderPath, _saveFullPath, _checkUrl;
  ListRef _list;
};

}  // namespace Halvo
