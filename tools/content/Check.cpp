// Finds errors in drawings, and contradictions between tables and drawings.
#include <fmt/format.h>

#include <regex>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "game/protocol/FilmCalls.h"
#include "game/protocol/commands/CutScenes.h"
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
  if (FORBIDDEN.contains(kind)) say(fmt::format("a drawing may not contain {}", kind));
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

void Collect(const pugi::xml_node& node, std::set<std::string>& ids) {
  ids.insert(node.attribute("id").value());
  for (const auto& child : node.children()) Collect(child, ids);
}

/// Reports all keys in `written` that the record read from it doesn't have.
void FindUnread(const Json& written, const Json& read, const std::string& place, const auto& say) {
  if (read.IsNull()) return;
  std::vector<std::string_view> known;
  for (const auto& member : read.Map()) known.push_back(member.Key);
  for (const auto& [key, value] : written.Map()) {
    say(place, "key", key, known);
    FindUnread(value, read[key], place + (place.empty() ? "" : ".") + std::string(key), say);
  }
  for (size_t i = 0; i < written.List().size(); ++i) {
    FindUnread(written[i], read[i], fmt::format("{}[{}]", place, i), say);
  }
}

/// Returns the codes that films can name: all characters of the town, with each of their skins, and animals.
std::set<std::string> People(const SampleWorld& world) {
  std::set<std::string> codes;
  for (const char* const section : {"people", "animals"}) {
    for (const Any& row : world.Rows("people", section)) {
      const std::string code = TextIn(row, "code");
      codes.insert(code);
      const Any* const skins = row.TryGetValue("skins");
      for (const Any& skin : skins ? std::get<Any::List>(skins->Data) : Any::List()) {
        codes.insert(code + "_" + skin.As<std::string>());
      }
    }
  }
  return codes;
}

}  // namespace

std::vector<std::string> FindFilmErrors(const std::string& text, const std::set<std::string>& people) {
  std::vector<std::string> faults;
  try {
    const auto film = FromJson<Halvo::ScenarioGambitData>(text);
    const auto say = [&](const std::string& place, std::string_view kind, std::string_view word, const auto& known) {
      if (std::ranges::count(known, word) > 0) return;
      faults.push_back(fmt::format("{}: there is no {} \"{}\", but {}", place, kind, word, fmt::join(known, ", ")));
    };
    FindUnread(*Json::Parse(text), *Json::Parse(ToJson(film)), "", say);
    for (size_t i = 0; i < film.Scenes.size(); ++i) {
      for (size_t j = 0; j < film.Scenes[i].size(); ++j) {
        const auto& step = *film.Scenes[i][j];
        const std::string place = fmt::format("scenes[{}][{}]", i, j);
        say(place, "behavior", step.Behavior, Halvo::FILM_BEHAVIORS);
        const std::string person = step.Skin.empty() ? step.Code : step.Code + "_" + step.Skin;
        if (!person.empty()) say(place, "person", person, people);
        if (step.Behavior != "event" || step.ActionCode == Halvo::EMPTY_FILM_CALL) continue;
        say(place, "event", step.ActionCode, Halvo::FILM_CALLS);  // a call of an unknown name would do nothing
      }
    }
  } catch (const JsonError& e) {
    faults.push_back(e.what());
  }
  return faults;
}

std::vector<std::string> FindErrors(const SampleWorld& world) {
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
    faults.push_back(fmt::format("{}: its data-cells differ from the size of {} in furniture.json", *file, code));
  }

  const std::string films = world.Path("sandbox/world/films/");
  const std::set<std::string> people = People(world);
  for (const Any& row : world.Rows("quests", "quests")) {
    const std::string film = TextIn(row, "film");
    if (film.empty() || Files::Exists(films + film + ".json")) continue;
    faults.push_back(fmt::format("quests.json: there is no film {}", film));
  }
  for (const std::string& name : Files::List(films, "*.json")) {
    const std::string file = films + name;
    for (const std::string& fault : FindFilmErrors(Files::Read(file).value(), people))
      faults.push_back(file + ": " + fault);
  }

  for (const auto& [name, folder] : world.Skeletons()) {
    const Any data = Any::Deserialize(Files::Read(folder + "/skeleton.json").value());
    if (TextIn(data, "atlas") != name) faults.push_back(folder + ": the atlas must have the folder's name");
    for (const auto& [skin, slots] : std::get<Any::Map>(data["skins"].Data)) {
      for (const auto& [slot, images] : std::get<Any::Map>(slots.Data)) {
        for (const auto& [image, facts] : std::get<Any::Map>(images.Data)) {
          const std::string sprite = TextIn(facts, "sprite");
          if (Files::Exists(folder + "/" + sprite + ".svg")) continue;
          faults.push_back(fmt::format("{}: there is no drawing {}", folder, sprite));
        }
      }
    }
  }
  return faults;
}

}  // namespace Content
