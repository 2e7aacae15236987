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

/// What the host has in one folder.
class ResourceList {
 public:
  struct HashData {
    std::string Name;
    int32_t Hash = 0;
    int64_t Size = 0;
  };

  /// Throws if the file does not read whole.
  explicit ResourceList(std::string_view file);
  ResourceList(const ResourceList&) = delete;

  const HashData* Find(std::string_view name) const;  // the first of this name, or null

  int32_t Hash;  // of the file itself
  std::vector<HashData> Entries;

 private:
  std::unordered_map<std::string_view, size_t> _places;
};

/// One list and the files that it names. When the host has changed some of them, the old ones are deleted here, so that
/// they are downloaded again when somebody asks for them.
class ResourceListLoader final : public Owner {
 public:
  static constexpr int32_t NO_LIST = std::numeric_limits<int32_t>::min();
  /// Which files go when a list changes: none, those with another hash than in the old list, or those whose content is
  /// not what the new list says.
  enum class Check { None, ByList, ByContent };

  FailureHandler OnFailedConnection, OnDiskFullError;

  /// The folder on the device, and that of the host. Both end with a slash.
  ResourceListLoader(std::string savepath, const std::string& checkUrlDir);
  ~ResourceListLoader() override { CancelOwned(); }

  /// Takes the list that is on the device, else the host's.
  Task<> Init();
  Task<> UpdateResouceList(Check check);
  /// The hard check compares the content of files, which must all be there.
  Task<> UpdateResouceList(bool isHardCheck);

  int32_t ResourceListHASH() const { return _list ? _list->Hash : NO_LIST; }
  std::shared_ptr<const ResourceList> HashList() const { return _list; }
  /// The list names it and it is on the device.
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
