#pragma once
// Makes files only if their sources have changed.
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Values.h"

namespace Content {

using Engine::Bytes;

/// Contents of files, by their paths relative to the target folder.
using Products = std::map<std::string, Bytes>;

/// Makes files from others on several threads. Files whose sources are unchanged are kept, and files that nothing makes
/// any more are deleted.
class IncrementalBuild {
 public:
  /// `target`: folder for the files; `name`: name of the list in it that stores which sources each file was made from.
  IncrementalBuild(std::string target, std::string name);

  /// Sets source files that everything added from now on depends on.
  void SetCode(std::vector<std::string> code) { _code = std::move(code); }
  /// `sources` are paths of files, or any other texts on which the result depends.
  void Add(std::string name, std::vector<std::string> sources, std::function<Products()> make);

  /// Makes everything that isn't up to date, and returns the number of such entries. Throws at the end if any failed,
  /// with all errors.
  size_t Run();

  struct File {
    int32_t Hash = 0;
    size_t Size = 0;
  };
  /// Returns whether anything is made from this file.
  bool Uses(const std::string& file) const { return _hashes.contains(file); }
  /// Returns all files that are up to date.
  std::map<std::string, File> Files() const;

 private:
  struct Made {
    std::string Key;
    std::map<std::string, File> Files;
  };
  struct Task {
    std::string Name, Key;
    std::function<Products()> Make;
  };

  void Load();
  void Save() const;
  bool IsUpToDate(const Task& task) const;
  uint64_t HashOf(const std::string& source);
  Made Write(const Task& task) const;

  const std::string _target, _list;
  std::vector<std::string> _code;
  std::map<std::string, uint64_t> _hashes;
  std::vector<Task> _tasks;
  std::map<std::string, Made> _made;
};

/// Used as a source: the running program itself, for results that depend on much of its code.
constexpr const char* THIS_PROGRAM = "/proc/self/exe";

/// Returns a file's hash as the host's lists contain it.
int32_t HashForLists(std::string_view bytes);

}  // namespace Content
