#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Halvo.h"

namespace Halvo {

/// Copies and clears the folders of caches. A folder that is missing is clear. Failures throw.
class DirectoryUtility {
 public:
  static void Replace(const std::string& source, const std::string& destination, bool applyDelete);
  static void Delete(const std::string& folder, bool isKeepDirectory);
  /// Its files, and all folders below it.
  static void DeleteContentDirectory(const std::string& folder);
  /// Its files, and what lies in the named folders, which stay. Others are not touched.
  static void DeleteContentDirectory(const std::string& folder, const std::vector<std::string>& emptied);
  static void DeleteContentFile(const std::string& folder, const std::vector<std::string>& whiteList);
  static void DeleteContentFileStartsWith(const std::string& folder, std::string_view start);
};

class PersistentDataPathUtility {
 public:
  static std::string GetPersistentDataPath();        // caches, downloads, the player's own avatar
  static std::string GetSecretPersistentDataPath();  // only for the game itself
};

}  // namespace Halvo
