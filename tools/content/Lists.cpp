#include "tools/content/Lists.h"

#include <filesystem>

#include "engine/base/Files.h"
#include "tools/content/IncrementalBuild.h"

namespace Content {

namespace fs = std::filesystem;
using namespace Engine;

namespace {

struct Entry {
  int32_t Hash;
  size_t Size;
};

void Add(Bytes& list, uint64_t number, int size) {
  for (int i = 0; i < size; ++i) list += char(number >> 8 * i);
}

/// Returns a list of names, hashes and sizes in the host's binary format.
Bytes ListOf(const std::map<std::string, Entry>& files) {
  Bytes list;
  Add(list, files.size(), 4);
  for (const auto& [name, file] : files) {
    Add(list, name.size(), 2);
    list += name;
    Add(list, uint32_t(file.Hash), 4);
    Add(list, file.Size, 8);
  }
  return list;
}

}  // namespace

void MakeLists(const std::string& host) {
  for (const std::string& root : {host + "/content", host + "/asset/android"}) {
    std::map<fs::path, std::map<std::string, Entry>> folders;
    for (const auto& entry : fs::recursive_directory_iterator(root)) {
      const fs::path& path = entry.path();
      if (!entry.is_regular_file() || path.extension() == ".yr" || path.parent_path() == root) continue;
      const Bytes bytes = Files::Read(path).value();
      folders[path.parent_path()][path.filename()] = {HashForLists(bytes), bytes.size()};
    }
    std::map<std::string, Entry> lists;
    for (const auto& [folder, files] : folders) {
      const fs::path path = folder / (folder.filename().string() + ".yr");
      const Bytes list = ListOf(files);
      Files::Write(path, list);
      lists[fs::relative(path, root)] = {HashForLists(list), list.size()};
    }
    Files::Write(root + "/" + fs::path(root).filename().string() + ".yr", ListOf(lists));
  }
}

}  // namespace Content
