#pragma once
// The sample world as its sources have it: tables and drawings.
#include "game/foundation/serialization/JsonValue.h"
#include "tools/content/Drawing.h"
#include "tools/content/IncrementalBuild.h"

namespace Content {

using Any = TobuKit::Serialization::Json;

class SampleWorld {
 public:
  /// The folder of the project.
  explicit SampleWorld(std::string root);

  /// The entries of "plants" in plants.json. Empty if it has none of that name.
  const Any::List& Rows(const std::string& table, std::string_view section) const;

  /// A drawing by its name, or null.
  const std::string* Find(const std::string& name) const;
  /// Throws, and says which table wants it.
  const std::string& Drawn(const std::string& table, const std::string& name) const;
  /// All whose names begin like this.
  std::vector<std::string> Names(std::string_view begin) const;
  /// Folders with a skeleton, by name.
  const std::map<std::string, std::string>& Skeletons() const { return _skeletons; }
  /// Colours by their names.
  const Any& Tones() const { return _tones; }
  std::string Path(std::string_view file) const { return _root + "/" + std::string(file); }

  /// What a row shows: its drawing, and the colours that are exchanged in it.
  struct Look {
    std::string File, Color;
    Colours Exchange;
    std::vector<std::string> Sources() const { return {File, Color}; }
    Drawing Read() const { return Drawing(File, Exchange); }
  };
  Look LookOf(const std::string& table, const Any& row) const;
  Look LookAt(const std::string& table, const std::string& drawing, const std::string& color = "") const;

  /// Codes that nobody defines, with their files.
  std::vector<std::string> UnknownCodes() const;
  /// Drawings that no table names and nothing uses.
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
/// "furniture" of "furniture_goods_lamp".
inline std::string CategoryOf(const std::string& code) { return code.substr(0, code.find('_')); }

/// What is wrong with drawings, each with its file.
std::vector<std::string> FaultsOf(const SampleWorld& world);
/// Words of a film that the game doesn't know, each with its place.
std::vector<std::string> FaultsOfFilm(const std::string& text, const std::set<std::string>& people);

// ---- what is made of it, each in a file of its own

/// Furniture and the surroundings of gardens.
void AddFurniture(IncrementalBuild& works, const SampleWorld& world);
void AddPlants(IncrementalBuild& works, const SampleWorld& world);
/// The first two pictures of all plants, which ship with the client.
void AddSprouts(IncrementalBuild& works, const SampleWorld& world);
void AddThumbnails(IncrementalBuild& works, const SampleWorld& world);
/// Pictures of people, quests, catches and news, names above heads, films, music and prices.
void AddOthers(IncrementalBuild& works, const SampleWorld& world);
/// Pictures that are put together: animals, frames for the screens, news and quests.
void AddCards(IncrementalBuild& works, const SampleWorld& world);
/// Gardens and places as one sees them.
void AddViews(IncrementalBuild& works, const SampleWorld& world);

}  // namespace Content
