// Conventions of this project that the compiler can't check.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace {

using Folders = std::map<std::string, std::set<std::string>>;  // each folder, with all folders that it may use

/// Reads a line for each folder: its path, then the folders that it names. Those must have been read before.
Folders ReadFolders(std::istream& lines) {
  Folders folders;
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string folder, other;
    words >> folder;
    auto& uses = folders[folder];
    uses.insert(folder);
    while (words >> other) uses.merge(std::set(folders[other]));
  }
  return folders;
}

std::string FolderOf(const Folders& folders, std::string path) {
  while (!path.empty() && !folders.contains(path)) path.resize(path.rfind('/') == path.npos ? 0 : path.rfind('/'));
  return path;
}

std::vector<std::string> FindWrongIncludes(const Folders& folders, const std::string& file, std::istream& source) {
  constexpr std::string_view INCLUDE = "#include \"";
  std::vector<std::string> wrong;
  const std::string from = FolderOf(folders, file);
  for (std::string line; std::getline(source, line);) {
    if (!line.starts_with(INCLUDE)) continue;
    const std::string included = line.substr(INCLUDE.size(), line.rfind('"') - INCLUDE.size());
    const std::string to = FolderOf(folders, included);
    if (!to.empty() && !folders.at(from).contains(to)) wrong.push_back(file + " includes " + included);
  }
  return wrong;
}

TEST(Conventions, FoldersIncludeOnlyTheirDependencies) {
  std::ifstream list(FOLDER_DEPENDENCIES);
  const Folders folders = ReadFolders(list);
  ASSERT_TRUE(folders.contains("engine/base"));
  const auto isFeature = [](const std::string& folder) { return folder.starts_with("game/features/"); };
  for (auto& [folder, uses] : folders) {
    if (!isFeature(folder)) continue;
    EXPECT_EQ(std::ranges::count_if(uses, isFeature), 1) << folder << " uses another feature";
  }
  for (const char* top : {"engine", "game", "sandbox"}) {
    if (!std::filesystem::exists(top)) continue;
    for (auto& entry : std::filesystem::recursive_directory_iterator(top)) {
      const std::string path = entry.path().string(), end = entry.path().extension().string();
      const bool isExempt = path.ends_with("Test.cpp") || path.ends_with("Bench.cpp");  // tests may include more
      if (isExempt || (end != ".h" && end != ".cpp") || FolderOf(folders, path).empty()) continue;
      std::ifstream source(path);
      for (auto& wrong : FindWrongIncludes(folders, path, source)) ADD_FAILURE() << wrong;
    }
  }
}

/// Names of the standard library, and the headers that define them.
constexpr std::pair<std::string_view, std::string_view> STANDARD[]{{"any", "any"},
                                                                   {"array", "array"},
                                                                   {"atomic", "atomic"},
                                                                   {"chrono", "chrono"},
                                                                   {"deque", "deque"},
                                                                   {"exception_ptr", "exception"},
                                                                   {"filesystem", "filesystem"},
                                                                   {"function", "functional"},
                                                                   {"list", "list"},
                                                                   {"map", "map"},
                                                                   {"mutex", "mutex"},
                                                                   {"optional", "optional"},
                                                                   {"set", "set"},
                                                                   {"shared_ptr", "memory"},
                                                                   {"span", "span"},
                                                                   {"string", "string"},
                                                                   {"string_view", "string_view"},
                                                                   {"thread", "thread"},
                                                                   {"unique_ptr", "memory"},
                                                                   {"unordered_map", "unordered_map"},
                                                                   {"variant", "variant"},
                                                                   {"vector", "vector"}};

/// Finds the standard headers that each header includes, directly or through others.
class Headers {
 public:
  const std::set<std::string>& Reach(const std::string& path) {
    const auto [found, isNew] = _reached.try_emplace(path);
    if (!isNew) return found->second;  // also ends recursion in a cycle
    std::istringstream text(Text(path));
    std::set<std::string> all;
    for (std::string line; std::getline(text, line);) {
      if (!line.starts_with("#include ")) continue;
      const std::string name = line.substr(10, line.find_first_of(">\"", 10) - 10);
      if (line[9] == '<') all.insert(name);
      else all.insert(Reach(name).begin(), Reach(name).end());
    }
    return _reached[path] = std::move(all);
  }
  static std::string Text(const std::string& path) {
    std::stringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
  }

 private:
  std::map<std::string, std::set<std::string>> _reached;
};

TEST(Conventions, HeadersIncludeWhatTheyName) {
  Headers headers;
  for (const char* top : {"engine", "game", "sandbox", "tools"}) {
    for (auto& entry : std::filesystem::recursive_directory_iterator(top)) {
      const std::string path = entry.path().string();
      if (!path.ends_with(".h")) continue;
      const std::string text = Headers::Text(path);
      for (const auto& [name, header] : STANDARD) {
        const std::string used = "std::" + std::string(name);
        size_t at = text.find(used);
        while (at != text.npos && (std::isalnum(text[at + used.size()]) || text[at + used.size()] == '_')) {
          at = text.find(used, at + 1);
        }
        if (at == text.npos) continue;
        EXPECT_TRUE(headers.Reach(path).contains(std::string(header))) << path << " lacks <" << header << ">";
      }
    }
  }
}

TEST(Conventions, LoadingScreensHaveAnOwner) {
  for (auto& entry : std::filesystem::recursive_directory_iterator("game/features")) {
    const std::string path = entry.path().string();
    if (!path.ends_with(".cpp") || path.ends_with("Test.cpp") || path.starts_with("game/features/overlay")) continue;
    std::stringstream text;
    text << std::ifstream(path).rdbuf();
    EXPECT_EQ(text.str().find("\"StandbyLoading\""), std::string::npos)
        << path << " shows the loading screen without an owner. Use OpenBehindLoading or LoadingScreenLock";
  }
}

/// Returns the arguments of Start() in a source whose lambda is destroyed before the coroutine continues.
std::vector<std::string> FindLostLambdas(const std::string& source) {
  constexpr std::string_view START = "Start(";
  std::vector<std::string> lost;
  for (size_t from = source.find(START); from != source.npos; from = source.find(START, from + 1)) {
    size_t end = from + START.size();
    for (int open = 1; end < source.size(); ++end) {
      open += source[end] == '(' ? 1 : source[end] == ')' ? -1 : 0;
      if (open == 0) break;
    }
    const std::string given = source.substr(from, end - from);
    if (!given.ends_with("()")) continue;
    const size_t name = given.rfind(' ') + 1;
    const size_t made = source.find("auto " + given.substr(name, given.size() - name - 2) + " = [");
    const bool isNamedHere = made < from && source.substr(made, source.find('{', made) - made).ends_with("Task<> ");
    if (given.ends_with("}()") || isNamedHere) lost.push_back(given);
  }
  return lost;
}

TEST(Conventions, CoroutinesKeepTheirLambdas) {
  for (const char* top : {"engine", "game", "sandbox"}) {
    if (!std::filesystem::exists(top)) continue;
    for (auto& entry : std::filesystem::recursive_directory_iterator(top)) {
      const std::string path = entry.path().string();
      if (!path.ends_with(".cpp") && !path.ends_with(".h")) continue;
      std::stringstream text;
      text << std::ifstream(path).rdbuf();
      for (auto& lost : FindLostLambdas(text.str()))
        ADD_FAILURE() << path << ": pass the lambda itself to Start: " << lost;
    }
  }
  EXPECT_EQ(
      FindLostLambdas("Start(a, [=]() -> Task<> { Go(f()); }()); const auto run = [&]() -> Task<> {}; Start(a, run());")
          .size(),
      2u);
  EXPECT_TRUE(FindLostLambdas("Start(a, [=]() -> Task<> { Go(); }); Start(a, Run()); Start(a, run);").empty());
}

TEST(Conventions, WrongIncludesAreFound) {
  std::istringstream list("low\nhigh low\nside low\n");
  const Folders folders = ReadFolders(list);
  std::istringstream source("#include <map>\n#include \"low/A.h\"\n#include \"side/B.h\"\n#include \"high/sub/C.h\"\n");
  EXPECT_EQ(FindWrongIncludes(folders, "high/sub/D.cpp", source),
            std::vector<std::string>{"high/sub/D.cpp includes side/B.h"});
}

}  // namespace
