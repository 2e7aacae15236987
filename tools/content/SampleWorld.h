#pragma once
// The tables and drawings that the sample world is made from.
#include "game/foundation/serialization/JsonValue.h"
#include "tools/content/Drawing.h"
#include "tools/content/IncrementalBuild.h"

namespace Content {

using Any = TobuKit::Serialization::Json;

class SampleWorld {
 public:
  /// `root` is the project's folder.
  explicit SampleWorld(std::string root);

  /// Returns the entries of a section, such as "plants" in plants.json. Empty if there is none.
  const Any::List& Rows(const std::string& table, std::string_view section) const;

  /// Returns the path of a drawing, or null.
  const std::string* Find(const std::string& name) const;
  /// Returns the path of a drawing. If it is missing, throws an error that names the table.
  const std::string& Drawn(const std::string& table, const std::string& name) const;
  /// Returns the names of all drawings that begin with `begin`.
  std::vector<std::string> Names(std::string_view begin) const;
  /// Returns the folders that contain a skeleton, by name.
  const std::map<std::string, std::string>& Skeletons() const { return _skeletons; }
  /// Returns the content of "tones.json".
  const Any& Tones() const { return _tones; }
  std::string Path(std::string_view file) const { return _root + "/" + std::string(file); }

  /// The drawing that belongs to a row, and the colours that are replaced in it.
  struct Look {
    std::string File, Color;
    Colours Exchange;
    std::vector<std::string> Sources() const { return {File, Color}; }
    Drawing Read() const { return Drawing(File, Exchange); }
  };
  Look LookOf(const std::string& table, const Any& row) const;
  Look LookAt(const std::string& table, const std::string& drawing, const std::string& color = "") const;

  /// Returns all codes that the tables use but don't define, each with its file.
  std::vector<std::string> UnknownCodes() const;
  /// Returns the drawings that no table names and for which `isUsed` returns false.
  std::vector<std::string> Unused(const std::function<bool(const std::string& file)>& isUsed) const;

 private:
  const std::string _root;
  std::map<std::string, Any> _tables;
  std::map<std::string, std::string> _drawings, _skeletons;
  Any _tones;
};

inline std::string TextIn(const Any& row, std::string_view key) {
  const Any* const value = row.TryGetValue(key);
  return value ? value->As<std::string>() : "";
}
inline int NumberIn(const Any& row, std::string_view key, int other = 0) {
  const Any* const value = row.TryGetValue(key);
  return value ? value->As<int>() : other;
}
inline bool IsSet(const Any& row, std::string_view key) {
  const Any* const value = row.TryGetValue(key);
  return value && value->As<bool>();
}
/// Returns "furniture" for "furniture_goods_lamp".
inline std::string CategoryOf(const std::string& code) { return code.substr(0, code.find('_')); }

/// Returns the errors in drawings, tables and films, each with its file.
std::vector<std::string> FindErrors(const SampleWorld& world);
/// Returns the errors in a film, such as unknown words, each with its position.
std::vector<std::string> FindFilmErrors(const std::string& text, const std::set<std::string>& people);

// ---- Files for the content host

/// Makes furniture, and the surroundings of gardens.
void AddFurniture(IncrementalBuild& build, const SampleWorld& world);
void AddPlants(IncrementalBuild& build, const SampleWorld& world);
/// Makes the first two pictures of all plants, which ship with the client.
void AddSprouts(IncrementalBuild& build, const SampleWorld& world);
void AddThumbnails(IncrementalBuild& build, const SampleWorld& world);
/// Makes name plates, films, music and prices, and pictures of people, quests, catches and news.
void AddOthers(IncrementalBuild& build, const SampleWorld& world);
/// Makes composed pictures: animals, skins for the screens, news and quests.
void AddCards(IncrementalBuild& build, const SampleWorld& world);
/// Makes views of gardens and places.
void AddViews(IncrementalBuild& build, const SampleWorld& world);

}  // namespace Content
