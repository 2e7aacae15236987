// What drawings may not do, and what tables and drawings say differently.
#include <fmt/format.h>

#include <regex>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "game/protocol/FilmCalls.h"
#include "tools/content/SampleWorld.h"

namespace Content {

using namespace Engine;

namespace {

void CheckNode(const pugi::xml_node& node, const std::set<std::string>& ids,
               const std::function<void(std::string)>& say) {
  static const std::set<std::string_view> FORBIDDEN{"text", "image", "filter", "mask", "style", "script"};
  static const std::set<std::string_view> FACTS{"data-anchor", "data-back", "data-cells", "data-slice", "data-edges",
                                                "data-flags",  "data-band", "data-skin",  "data-pivot"};
  const std::string_view kind = node.name();
  if (FORBIDDEN.contains(kind)) say(fmt::format("{} can't be in a drawing", kind));
  for (const auto& attribute : node.attributes()) {
    const std::string_view name = attribute.name();
    const std::string value = attribute.value();
    if (name.starts_with("data-") && !FACTS.contains(name)) say(fmt::format("{} is unknown", name));
    std::smatch found;
    static const std::regex LINK(R"(^#([^#]+)$|url\(#([^)]+)\))");
    if ((name == "href" || name == "xlink:href" || value.starts_with("url(")) &&
        std::regex_search(value, found, LINK)) {
      const std::string id = found[1].matched ? found[1] : found[2];
      if (!ids.contains(id)) say(fmt::format("{} is not in the file", id));
    }
  }
  for (const auto& child : node.children()) CheckNode(child, ids, say);
}

/// An "event" is a call by name, which would do nothing if the place didn't have it.
std::vector<std::string> FaultsOfFilm(const std::string& text) {
  std::vector<std::string> faults;
  const JsonRef film = Json::Parse(text, &faults.emplace_back());
  if (!film) return faults;
  faults.clear();
  for (const Json& scene : (*film)["scenes"].List()) {
    for (const Json& step : scene.List()) {
      const std::string_view call = step["actionCode"].Text();
      const bool isKnown = call == Halvo::EMPTY_FILM_CALL || std::ranges::count(Halvo::FILM_CALLS, call);
      if (step["behavior"].Text() != "event" || isKnown) continue;
      faults.push_back(fmt::format("no event is called \"{}\"", call));
    }
  }
  return faults;
}

void Collect(const pugi::xml_node& node, std::set<std::string>& ids) {
  ids.insert(node.attribute("id").value());
  for (const auto& child : node.children()) Collect(child, ids);
}

}  // namespace

std::vector<std::string> FaultsOf(const World& world) {
  std::vector<std::string> faults;
  for (const std::string& name : world.Names("")) {
    const std::string& file = *world.Find(name);
    if (file.find("/assets/world/") == file.npos) continue;
    const auto say = [&](const std::string& fault) { faults.push_back(file + ": " + fault); };
    try {
      const Drawing drawing(file);
      std::set<std::string> ids;
      Collect(drawing.Root(), ids);
      CheckNode(drawing.Root(), ids, say);
    } catch (const std::exception& e) {
      say(e.what());
    }
  }

  for (const Any& row : world.Rows("furniture", "furniture")) {
    const std::string picture = TextIn(row, "picture"), code = TextIn(row, "code");
    const std::string* const file = world.Find(picture.empty() ? code : picture);
    if (!file || IsSet(row, "hidden")) continue;
    const Drawing drawing(*file);
    if (drawing.I == NumberIn(row, "width", 1) && drawing.J == NumberIn(row, "depth", 1)) continue;
    faults.push_back(fmt::format("{}: furniture.json has {} on other cells", *file, code));
  }

  const std::string films = world.Path("sandbox/world/films/");
  for (const Any& row : world.Rows("quests", "quests")) {
    const std::string film = TextIn(row, "film");
    if (film.empty() || Files::Exists(films + film + ".json")) continue;
    faults.push_back(fmt::format("quests.json: nobody has made the film {}", film));
  }
  for (const std::string& name : Files::List(films, "*.json")) {
    const std::string file = films + name;
    for (const std::string& fault : FaultsOfFilm(Files::Read(file).value())) faults.push_back(file + ": " + fault);
  }

  for (const auto& [name, folder] : world.Skeletons()) {
    const Any data = Any::Deserialize(Files::Read(folder + "/skeleton.json").value());
    if (TextIn(data, "atlas") != name) faults.push_back(folder + ": the atlas is not named like the folder");
    for (const auto& [skin, slots] : std::get<Any::Map>(data["skins"].Data)) {
      for (const auto& [slot, images] : std::get<Any::Map>(slots.Data)) {
        for (const auto& [image, facts] : std::get<Any::Map>(images.Data)) {
          const std::string sprite = TextIn(facts, "sprite");
          if (Files::Exists(folder + "/" + sprite + ".svg")) continue;
          faults.push_back(fmt::format("{}: nobody has drawn {}", folder, sprite));
        }
      }
    }
  }
  return faults;
}

}  // namespace Content
