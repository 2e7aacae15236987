#pragma once
#include <map>

#include "game/content/ResourceListLoader.h"

namespace Halvo {

/// All resource lists below one root of the content host. A master list has their hashes, so that only changed lists
/// are downloaded.
class ResourceListProvider final : public Owner {
 public:
  FailureHandler OnFailedConnection, OnDiskFullError;

  /// `savepath` is the folder on the device, `masterListUrl` the root on the host. Both end with a slash.
  ResourceListProvider(std::string savepath, std::string masterListUrl);
  ~ResourceListProvider() override { CancelOwned(); }

  /// Downloads the changed lists. `forceCheck`: downloads all lists.
  Task<> UpdateResource(bool forceCheck);

  /// Returns whether the file is on the folder's list and on the device.
  bool HadCheck(std::string_view folder, std::string_view file) const;
  /// `path`: below the root. Returns -1 if the folder has no list, and 0 if the file isn't on it.
  int64_t GetResourceSize(std::string_view path) const;
  /// Returns none if the file is on no list.
  std::optional<int32_t> GetResourceHash(std::string_view path) const;
  /// Returns whether a downloaded file has the hash of its list, and logs an error if not. During an update the host
  /// may still send an old file. That must not be cached, since it would stay until the list changes again.
  /// Thread-safe.
  static bool IsCacheable(std::string_view file, int32_t listed, const std::string& name);
  /// Returns none if the folder has no list.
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
  std::map<std::string, LoaderRef, std::less<>> _resourceListDic;  // resource lists by their paths in the master list
};

}  // namespace Halvo
