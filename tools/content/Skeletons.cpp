#include "tools/content/Skeletons.h"

#include <fmt/format.h>
#include <unistd.h>

#include <regex>

#include "engine/base/Files.h"
#include "engine/data/Archive.h"
#include "tools/atlas/Atlas.h"
#include "tools/content/Works.h"

namespace Content {

using namespace Engine;

/// The manifest has the atlas's list, at two pixels a unit.
static Bytes Bundle(const std::string& folder, const std::string& name) {
  const std::string target =
      fmt::format("{}/tobuvesk-{}-{}", std::filesystem::temp_directory_path().string(), getpid(), name);
  Atlas::Order order{{}, target};
  for (const std::string& file : Files::List(folder, "*.svg")) order.Files.push_back(folder + "/" + file);
  Atlas::Build(order);
  std::string list = Files::Read(target + ".json").value();
  list = std::regex_replace(list, std::regex(R"re("1x":\[[^\]]*\],"2x":)re"), R"("1x":)");
  list = list.substr(list.find('{') + 1);
  const std::string manifest = fmt::format(
      R"({{"assets":[{{"name":"{0}_SkeletonData","type":"skeleton","file":"skeleton.json"}},{{"name":"{0}","type":"atlas","file":"atlas.png",{1}]}})",
      name, list);
  const Bytes bundle = Archive::Pack({{"manifest.json", manifest},
                                      {"skeleton.json", Files::Read(folder + "/skeleton.json").value()},
                                      {"atlas.png", Files::Read(target + "@2x.png").value()}});
  for (const char* const end : {".json", "@1x.png", "@2x.png"}) Files::Remove(target + end);
  return bundle;
}

/// Which kind of bundles it is looked for among.
static std::string CategoryOf(const std::string& folder, const std::string& name) {
  if (folder == "people") return "npc";
  if (name.starts_with("fishing_")) return "fishing";
  return folder == "avatar" ? "avatar" : name.starts_with("skinset_") ? "skinui" : "gacha";
}

void MakeSkeletons(const std::string& assets, const std::string& host) {
  std::vector<std::pair<std::string, std::filesystem::path>> found;
  for (const std::string folder : {"people", "avatar", "play"}) {
    for (const auto& entry : std::filesystem::directory_iterator(assets + "/world/" + folder)) {
      if (std::filesystem::exists(entry.path() / "skeleton.json")) found.emplace_back(folder, entry.path());
    }
  }
  Works works(host, "skeletons");
  works.MadeBy({PROGRAM});
  for (const auto& [folder, path] : found) {
    const std::string name = path.filename().string();
    std::vector<std::string> sources;
    for (const std::string& file : Files::List(path.string())) sources.push_back((path / file).string());
    works.Add(name, sources, [name, path, target = "asset/android/" + CategoryOf(folder, name) + "/" + name + ".ab"] {
      return Products{{target, Bundle(path.string(), name)}};
    });
  }
  works.Run();
}

}  // namespace Content
