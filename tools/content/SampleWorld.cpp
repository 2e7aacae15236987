#include "tools/content/SampleWorld.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"

namespace Content {

using namespace Engine;
namespace fs = std::filesystem;

static Any ReadJson(const std::string& file) {
  const auto text = Files::Read(file);
  std::string fault = "it is missing";
  if (!text || !Json::Parse(*text, &fault)) throw std::runtime_error(file + ": " + fault);
  return Any::Deserialize(*text);
}

SampleWorld::SampleWorld(std::string root) : _root(std::move(root)) {
  for (const auto& name : Files::List(Path("sandbox/world"), "*.json")) {
    _tables[name.substr(0, name.size() - 5)] = ReadJson(Path("sandbox/world/" + name));
  }
  _tones = ReadJson(Path("assets/world/tones.json"));
  // Some items use drawings of the client's screens.
  for (const char* folder : {"assets/sprites/ui", "assets/sprites/tips", "assets/sprites/start", "assets/world"}) {
    for (const auto& entry : fs::recursive_directory_iterator(Path(folder))) {
      const fs::path path = entry.path();
      if (path.filename() == "skeleton.json") _skeletons[path.parent_path().filename()] = path.parent_path();
      if (path.extension() != ".svg" || fs::exists(path.parent_path() / "skeleton.json")) continue;
      _drawings[(folder == std::string_view("assets/sprites/ui") ? "ui/" : "") + path.stem().string()] = path;
    }
  }
}

const Any::List& SampleWorld::Rows(const std::string& table, std::string_view section) const {
  static const Any::List NONE;
  const auto found = _tables.find(table);
  const Any* const rows = found == _tables.end() ? nullptr : found->second.TryGetValue(section);
  const auto* const list = rows ? std::get_if<Any::List>(&rows->Data) : nullptr;
  return list ? *list : NONE;
}

const std::string* SampleWorld::Find(const std::string& name) const {
  const auto found = _drawings.find(name);
  return found == _drawings.end() ? nullptr : &found->second;
}

const std::string& SampleWorld::Drawn(const std::string& table, const std::string& name) const {
  const std::string* const file = Find(name);
  if (!file) throw std::runtime_error(table + ".json: there is no drawing " + name);
  return *file;
}

std::vector<std::string> SampleWorld::Names(std::string_view begin) const {
  std::vector<std::string> names;
  for (const auto& [name, file] : _drawings) {
    if (name.starts_with(begin)) names.push_back(name);
  }
  return names;
}

SampleWorld::Look SampleWorld::LookOf(const std::string& table, const Any& row) const {
  const std::string picture = TextIn(row, "picture"), code = TextIn(row, "code");
  return LookAt(table, picture.empty() ? code : picture, TextIn(row, "color"));
}

SampleWorld::Look SampleWorld::LookAt(const std::string& table, const std::string& code,
                                      const std::string& color) const {
  Look look{.File = Drawn(table, code), .Color = color};
  const Any& colors = _tones["colors"];
  if (color.empty() || code.find("_" + color + "_") != code.npos) return look;
  const std::string drawn = TextIn(colors, "pk"), wanted = TextIn(colors, color);
  if (wanted.empty()) throw std::runtime_error(table + ".json: " + code + " has no colour " + color);
  const auto from = Strings::Words(drawn), to = Strings::Words(wanted);
  for (size_t i = 0; i < from.size(); ++i) look.Exchange[std::string(from[i])] = to[i];
  return look;
}

// ---- Codes

static void EachText(const Any& value, const std::string& path,
                     const std::function<void(const std::string&, const std::string&)>& call) {
  // Keys whose values aren't codes of the tables: names of pictures and actions, and words with a fixed meaning.
  static const std::set<std::string_view> OTHER{"picture",    "id",    "motion", "action",
                                                "actionCode", "badge", "type",   "label"};
  if (const auto* const map = std::get_if<Any::Map>(&value.Data)) {
    for (const auto& [key, inner] : *map) {
      if (!OTHER.contains(key)) EachText(inner, path + "/" + key, call);
    }
  } else if (const auto* const list = std::get_if<Any::List>(&value.Data)) {
    for (const Any& inner : *list) {
      const std::string code = TextIn(inner, "code");
      EachText(inner, code.empty() ? path : path + "/" + code, call);
    }
  } else if (const auto* const text = std::get_if<std::string>(&value.Data)) {
    call(path, *text);
  }
}

std::vector<std::string> SampleWorld::UnknownCodes() const {
  static constexpr std::string_view KINDS[]{"furniture_", "cloth_",      "faceparts_", "plant_", "soil_",
                                            "material_",  "instant_",    "cooking_",   "fish_",  "itemset_",
                                            "design_",    "farmanimal_", "topic_",     "chance_"};
  std::set<std::string> known{"farmcloth_ribbon"};
  for (const auto& [table, content] : _tables) {
    const auto* const sections = std::get_if<Any::Map>(&content.Data);
    if (!sections) throw std::runtime_error(table + ".json is no map of lists");
    for (const auto& [section, rows] : *sections) {
      if (section == "offers" || section == "exchanges" || section == "recipes") continue;
      for (const Any& row : Rows(table, section)) {
        if (!std::holds_alternative<Any::Map>(row.Data)) continue;  // a plain text
        known.insert(TextIn(row, "code"));
        for (const char* list : {"colors", "bridge"}) {
          const auto* const inner = std::get_if<Any::List>(&row[list].Data);
          for (const Any& one : inner ? *inner : Any::List()) {
            known.insert(std::holds_alternative<std::string>(one.Data) ? one.As<std::string>()
                                                                       : TextIn(one, "furniture"));
          }
        }
      }
    }
  }
  std::set<std::string> faults;
  for (const auto& [table, content] : _tables) {
    EachText(content, "", [&, &table = table](const std::string& path, const std::string& text) {
      const bool isCode = std::ranges::any_of(KINDS, [&](auto kind) { return text.starts_with(kind); }) &&
                          text.find_first_of(" \n") == text.npos && text.find_first_not_of(text.front()) != text.npos;
      if (!isCode || known.contains(text)) return;
      const bool isPattern = text.ends_with('*') && std::ranges::any_of(known, [&](auto& code) {
                               return code.starts_with(std::string_view(text).substr(0, text.size() - 1));
                             });
      if (!isPattern) faults.insert(fmt::format("{}.json{}: {} isn't defined", table, path, text));
    });
  }
  return {faults.begin(), faults.end()};
}

std::vector<std::string> SampleWorld::Unused(const std::function<bool(const std::string& file)>& isUsed) const {
  std::set<std::string> named;
  for (const auto& [table, content] : _tables) {
    EachText(content, "", [&](const std::string&, const std::string& text) { named.insert(text); });
  }
  std::vector<std::string> unused;
  for (const auto& [name, file] : _drawings) {
    const auto isIn = [&](const char* folder) {
      return file.find(fmt::format("/assets/world/{}", folder)) != file.npos;
    };
    const bool isPartOfPeople = isIn("avatar/") && !name.starts_with("cloth_") && !name.starts_with("faceparts_");
    const bool isSheet = name.ends_with("_body") || name.ends_with("_aspect");
    const bool isNamed = named.contains(isSheet ? name.substr(0, name.rfind('_')) : name);
    if (isIn("") && !isPartOfPeople && !isNamed && !isUsed(file)) unused.push_back(file);
  }
  return unused;
}

}  // namespace Content
