#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Remembers when each file of a cache folder was last used, so that old files can be deleted.
class TimeRefs {
 public:
  struct Rules {
    std::string File;  // file in which the times are saved
    std::string Kept;  // prefix of valid folders; entries of other folders are dropped on loading
    std::function<bool(std::string_view name)> Stays = {};  // returns true for files that are never deleted
  };
  using Folder = std::map<std::string, uint64_t, std::less<>>;  // times in milliseconds since 1970 by file name

  explicit TimeRefs(Rules rules);
  ~TimeRefs();

  /// Return the shared instances for pictures and other files, and for bundles. They are destroyed with their last
  /// user.
  static std::shared_ptr<TimeRefs> OfFiles();
  static std::shared_ptr<TimeRefs> OfBundles();

  void AddFolder(const std::string& folder) { _folders.try_emplace(folder); }
  /// Sets the time of the file's last use to now. The times are saved at the end of the frame.
  void Stamp(const std::string& folder, const std::string& name);
  const Folder& Names(const std::string& folder) { return _folders[folder]; }

  void LocalTimeDicSave();
  /// Deletes files whose last use was more than `maxAge` milliseconds ago.
  void TimeDel(const std::string& folder, uint64_t maxAge);
  /// Drops the entries of files that no longer exist.
  void ClearCacheList(const std::string& folder);

 private:
  void LocalTimeDicLoad();
  void Read(std::string_view bytes, bool& dropped);
  void SaveSoon();

  const Rules _rules;
  std::map<std::string, Folder, std::less<>> _folders;
  bool _changed = false;
  Owner _owner;
};

}  // namespace Halvo
