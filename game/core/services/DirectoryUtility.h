#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Halvo.h"

namespace Halvo {

/// Copies and clears cache folders. Clearing a folder that doesn't exist does nothing. Throws a filesystem_error on
/// failure.
class DirectoryUtility {
 public:
  static void Replace(const std::string& source, const std::string& destination, bool applyDelete);
  static void Delete(const std::string& folder, bool isKeepDirectory);
  /// Deletes all files and subfolders of `folder`.
  static void DeleteContentDirectory(const std::string& folder);
  /// Deletes the files in `folder` and the contents of the subfolders in `emptied`. Leaves other subfolders unchanged.
  static void DeleteContentDirectory(const std::string& folder, const std::vector<std::string>& emptied);
  static void DeleteContentFile(const std::string& folder, const std::vector<std::string>& whiteList);
  static void DeleteContentFileStartsWith(const std::string& folder, std::string_view start);
};

class PersistentDataPathUtility {
 public:
  static std::string GetPersistentDataPath();        // for caches, downloads and the player's own avatar
  static std::string GetSecretPersistentDataPath();  // not readable by other apps
};

}  // namespace Halvo
