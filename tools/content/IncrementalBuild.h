#pragma once
// What is to be made, and what of that stands already.
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Values.h"

namespace Content {

using Engine::Bytes;

/// Files by their paths below the target.
using Products = std::map<std::string, Bytes>;

/// Makes files out of others, on all cores. What was made from the same sources is left alone, and what nobody makes
/// any more is removed.
class IncrementalBuild {
 public:
  /// The folder, and a name for the list that remembers in it what each file was made from.
  IncrementalBuild(std::string target, std::string name);

  /// For all that is added from now on: the code that makes it counts as a source.
  void MadeBy(std::vector<std::string> code) { _code = std::move(code); }
  /// The sources are files, or any other texts that tell one product from another.
  void Add(std::string name, std::vector<std::string> sources, std::function<Products()> make);

  /// Throws at the end, and then says all that went wrong. The number of things that had to be made.
  size_t Run();

  struct File {
    int32_t Hash = 0;
    size_t Size = 0;
  };
  /// Whether something is made of that file.
  bool Uses(const std::string& file) const { return _hashes.contains(file); }
  /// All files that stand now.
  std::map<std::string, File> Files() const;

 private:
  struct Made {
    std::string Key;
    std::map<std::string, File> Files;
  };
  struct Work {
    std::string Name, Key;
    std::function<Products()> Make;
  };

  void Load();
  void Save() const;
  bool Stands(const Work& work) const;
  uint64_t HashOf(const std::string& source);
  Made Write(const Work& work) const;

  const std::string _target, _list;
  std::vector<std::string> _code;
  std::map<std::string, uint64_t> _hashes;
  std::vector<Work> _works;
  std::map<std::string, Made> _made;
};

/// As a source: for what depends on more of the code than a few files.
constexpr const char* PROGRAM = "/proc/self/exe";

/// What the host's lists say of a file's content.
int32_t HashForLists(std::string_view bytes);

}  // namespace Content
