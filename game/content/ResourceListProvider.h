#pragma once
#include <map>

#include "game/content/ResourceListLoader.h"

namespace Halvo {

/// All lists below one root of the host. The master list names the others, so that only changed ones are downloaded.
class ResourceListProvider final : public Owner {
 public:
  FailureHandler OnFailedConnection, OnDiskFullError;

  /// The folder on the device and the root. Both end with a slash.
  ResourceListProvider(std::string savepath, std::string masterListUrl);
  ~ResourceListProvider() override { CancelOwned(); }

  /// With forceCheck all lists are downloaded.
  Task<> UpdateResource(bool forceCheck);

  /// Whether a folder's list names the file and it is on the device.
  bool HadCheck(std::string_view folder, std::string_view file) const;
  /// By path below the root. -1 if the folder has no list, 0 if the list does not name it.
  int64_t GetResourceSize(std::string_view path) const;
  /// None if no list names it.
  std::optional<int32_t> GetResourceHash(std::string_view path) const;
  /// Hosts that are being renewed still hand out old files for a while. One that was kept would stay: once the list is
  /// here, only its next change looks at the file again. Runs on any thread; the log hears of what may not be kept.
  static bool IsCacheable(std::string_view file, int32_t listed, const std::string& name);
  /// None if the folder has no list.
  std::optional<std::vector<std::string>> GetAllAssetName(std::string_view folder) const;

 private:
  using LoaderRef = std::shared_ptr<ResourceListLoader>;
  Task<> UpdateOne(std::string name, int32_t hash, bool forceCheck);
  Task<LoaderRef> CreateLoader(std::string name);
  LoaderRef Make(const std::string& folder);
  const ResourceListLoader* Find(std::string_view list) const;

  ILogger& _log = Logger::GetLogger(LoggerType::CoreContentListLoader);
  const std::string _masterFolderPath, _masterBaseUrl;
  LoaderRef _masterly;
  std::map<std::string, LoaderRef, std::less<>> _resourceListDic;  // by their names in the master list
};

}  // namespace Halvo
