#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/async/Task.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Remembers when each file of a cache was last used, so that old ones can go.
class TimeRefs {
 public:
  struct Rules {
    std::string File;                                       // where it is kept
    std::string Kept;                                       // folders that begin otherwise are forgotten
    std::function<bool(std::string_view name)> Stays = {};  // whatever its age
  };
  using Folder = std::map<std::string, uint64_t, std::less<>>;  // name -> milliseconds since 1970

  explicit TimeRefs(Rules rules);
  ~TimeRefs();

  /// The one of the pictures and other files, and the one of the bundles. They live as long as somebody uses them.
  static std::shared_ptr<TimeRefs> OfFiles();
  static std::shared_ptr<TimeRefs> OfBundles();

  void AddFolder(const std::string& folder) { _folders.try_emplace(folder); }
  /// It was used just now. The file of this index follows at the end of the frame.
  void Stamp(const std::string& folder, const std::string& name);
  const Folder& Names(const std::string& folder) { return _folders[folder]; }

  void LocalTimeDicSave();
  /// Deletes what was not used for longer, in milliseconds.
  void TimeDel(const std::string& folder, uint64_t maxAge);
  /// Forgets files that are gone.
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
