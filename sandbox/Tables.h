#pragma once
// Tables of the sample world: what there is, what it costs and what it gives. They are read from the files in `world/`,
// whose README explains the columns.
#include <fmt/format.h>

#include "game/core/records/Coordinate.h"
#include "game/protocol/records/AreaData.h"
#include "sandbox/Columns.h"

namespace Sandbox {

using namespace Halvo;

/// Amounts by code. "coin", "tesselCoin", "lune", "lunepart" and "garden" (experience) are codes like all others.
using Amounts = OrderedMap<int32_t>;

/// A code begins with the thing's type, followed by its category.
std::string_view TypeOf(std::string_view code);
std::string_view CategoryOf(std::string_view code);
/// Returns the type under which clients expect this thing as a reward, see MakeReward().
std::string_view RewardType(std::string_view code);
/// Returns whether a thing belongs to this category of a list. "body" also holds shirts, trousers and skirts, whose
/// codes begin with "cloth_other".
bool IsInCategory(std::string_view code, std::string_view category);

/// A column that only `tools/content` reads, to draw pictures.
struct DrawingColumn {};
inline void ReadJson(const Json&, DrawingColumn&) {}

struct ThingRow {
  std::string Code, Name, Description;
  int32_t Zoru = 0, SellZoru = 0;  // prices; 0: the thing can't be bought or sold
  int32_t LockLevel = 0;
  std::string LockQuest, LockText;

  void Describe(auto& field) { FIELDS(field, Code, Name, Description, Zoru, SellZoru, LockLevel, LockQuest, LockText); }
};

/// A thing with a picture of its own, or with the picture of another one in other colours.
struct DrawnThingRow : ThingRow {
  DrawingColumn Picture, Color;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Picture, Color);
  }
};

struct PlantRow : ThingRow {
  int32_t Minutes = 0, Exp = 0, Precious = 0;
  Amounts Gives;
  std::string Rare;
  bool RareAlways = false, Luck = false;
  bool Recommended = false,
       Fair = false;  // recommended to beginners; or to all while the fair buys what the plant gives

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Minutes, Exp, Precious, Gives, Rare, RareAlways, Luck, Recommended, Fair);
  }
};

struct ItemRow : DrawnThingRow {
  int32_t Power = 0, Days = 0;
  std::string Motion;

  void Describe(auto& field) {
    DrawnThingRow::Describe(field);
    FIELDS(field, Power, Days, Motion);
  }
};

/// Several things that are bought or won together.
struct SetRow : DrawnThingRow {
  Amounts Gives;

  void Describe(auto& field) {
    DrawnThingRow::Describe(field);
    FIELDS(field, Gives);
  }
};

struct FurnitureRow : DrawnThingRow {
  int32_t Width = 1, Depth = 1, Height = 0;
  std::string Walls;
  bool Walk = false, Sit = false, NotRemove = false, Unique = false, Hidden = false;
  std::vector<std::string> PlaceAreas, WalkCells;
  std::string Production;  // type of the recipes that are made at this piece
  bool Animated = false;
  DrawingColumn Directions, Put, NoBundle;

  void Describe(auto& field) {
    DrawnThingRow::Describe(field);
    FIELDS(field, Width, Depth, Height, Walls, Walk, Sit, NotRemove, Unique, Hidden, PlaceAreas, WalkCells, Directions,
           Put, Production, Animated, NoBundle);
  }

  struct Cell : Coordinate {
    bool Walk;  // whether avatars can stand on the cell
  };
  /// Returns the cells that the piece covers at this place, facing this direction.
  std::vector<Cell> Cells(Coordinate at, Direction direction) const;
};

// ---- places

struct StandRow {
  std::string Code, Plant;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  int32_t Grown = 0;
  bool Thirsty = false;
  std::vector<std::string> Cells;

  void Describe(auto& field) { FIELDS(field, Code, Plant, Direction, Grown, Thirsty, Cells); }
};
struct BridgeRow {
  std::string Furniture, Person, Type, Opens, Skin, Message;

  void Describe(auto& field) { FIELDS(field, Furniture, Person, Type, Opens, Skin, Message); }
};
struct PlaceRow : ThingRow {
  std::string Map;  // map that shows the place: "main", "story", "event" or "past"; empty for gardens
  bool IsNew = false;
  int32_t Days = 0, Width = 0, Depth = 0;
  AreaPortalData Entry;
  std::string Landsky, Background, Foreground, Foundation;
  std::vector<BridgeRow> Bridge;
  std::vector<StandRow> Soils, Pieces;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Map, IsNew, Days, Width, Depth, Entry, Landsky, Background, Foreground, Foundation, Bridge, Soils,
           Pieces);
  }
};

// ---- people

struct PersonRow : ThingRow {
  std::string Type;
  std::string Profile, LandName, LandDescription;  // profile code and garden of people who have them, as players do
  DrawingColumn Skins;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Type, Profile, LandName, LandDescription, Skins);
  }
};
struct NewPlayerRow {
  int32_t Zoru = 0, Gems = 0, Runes = 0, RuneParts = 0, Stamina = 0;
  std::string Garden, Animal, Title, Description;
  Amounts Gives;

  void Describe(auto& field) {
    FIELDS(field, Zoru, Gems, Runes, RuneParts, Stamina, Garden, Animal, Title, Description, Gives);
  }
};

// ---- news

struct NewsRow {
  std::string Code, Icon, Title, Button, Shop, Place, Gacha, Promotion, Body;
  int32_t Days = 0, Pause = 0;  // days that the news is shown, and days before it is shown again
  DrawingColumn Text, Picture;

  void Describe(auto& field) {
    FIELDS(field, Code, Icon, Title, Button, Shop, Place, Gacha, Promotion, Body, Days, Pause, Text, Picture);
  }
};
struct SlideRow {
  std::string Text, Question, Picture;

  void Describe(auto& field) { FIELDS(field, Text, Question, Picture); }
};
struct HelpRow {
  std::string Code, Type, Name;
  std::vector<SlideRow> Slides;

  void Describe(auto& field) { FIELDS(field, Code, Type, Name, Slides); }
};

// ---- quests and recipes

struct TaskRow {
  std::string Type, Code, Title, Info;
  int32_t Count = 0;

  void Describe(auto& field) { FIELDS(field, Type, Code, Title, Info, Count); }
};
struct QuestRow : ThingRow {
  std::string Label, Type, Place, Film;
  bool FilmFirst = false;  // whether the film plays before the celebration
  int32_t Limit = 0;       // how often the quest can be repeated; 0: without limit
  int32_t Days = 0;        // length in days, after which the quest starts again; 0: no end
  std::vector<std::string> Flags;
  Amounts Gives;
  std::vector<TaskRow> Tasks;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Label, Type, Place, Film, FilmFirst, Limit, Days, Flags, Gives, Tasks);
  }
};
struct RecipeRow : ThingRow {
  std::string Type, Motion;
  Amounts Needs;
  std::string Crystal, Rarity;  // crystal that cooking may bring besides the dish
  int32_t Points = 0;           // points for the fair's ranking
  bool Recommended = false;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Type, Motion, Needs, Crystal, Rarity, Points, Recommended);
  }
};
struct EventRow {
  std::string Code, Place, Title;
  bool Past = false, Cleared = false;  // Past: a past event; Cleared: all players count as having cleared it
  DrawingColumn Text;

  void Describe(auto& field) { FIELDS(field, Code, Place, Title, Past, Cleared, Text); }
};
/// Cover of a chapter in the story's book.
struct StoryRow {
  std::string Code;
  DrawingColumn Title, Text, Picture;

  void Describe(auto& field) { FIELDS(field, Code, Title, Text, Picture); }
};

// ---- players

/// Look that the start screen offers.
struct SampleLookRow {
  std::string Code;
  std::shared_ptr<BodyData> Body;

  void Describe(auto& field) { FIELDS(field, Code, Body); }
};

struct LookRow {
  std::string Preset;
  int32_t Hair = 0, Skin = 0;
  std::vector<std::string> Items;

  void Describe(auto& field) { FIELDS(field, Preset, Hair, Skin, Items); }
};
struct BotRow {
  std::string Code, Name, Garden, Skinset, Title, Description, Land;
  int32_t Level = 1;
  LookRow Look;
  std::vector<std::string> Badges;
  bool Full = false, BlocksYou = false, AsksYou = false, HidesOnline = false, NoChat = false, NoRequests = false;

  void Describe(auto& field) {
    FIELDS(field, Code, Name, Garden, Skinset, Title, Description, Land, Level, Look, Badges, Full, BlocksYou, AsksYou,
           HidesOnline, NoChat, NoRequests);
  }
};

/// Calls `read` with each file of `world/`.
void ReadTables(const std::function<void(std::string_view name, const Json& file)>& read);

/// Returns the tables that T describes, from all files. Tables for a single topic are declared beside its commands:
///
///   struct RecipeRows {
///     std::vector<RecipeRow> Recipes;
///     void Describe(auto& field) { FIELDS(field, Recipes); }
///   };
///   for (const RecipeRow& row : ReadTables<RecipeRows>().Recipes)
template <class T> const T& ReadTables() {
  (void)&COLUMNS_ARE_KNOWN<T>;
  static const T tables = [] {
    T all;
    ReadTables([&](std::string_view, const Json& file) { ReadJson(file, all); });
    return all;
  }();
  return tables;
}

/// Tables that several topics use.
struct Tables {
  std::vector<PlantRow> Plants;
  std::vector<ThingRow> Soils, Money, Frames;
  std::vector<DrawnThingRow> Clothes;
  std::vector<ItemRow> Items;
  std::vector<SetRow> Sets;
  std::vector<FurnitureRow> Furniture, Scenery;
  std::vector<PlaceRow> Gardens, Places;
  std::vector<PersonRow> People;
  NewPlayerRow NewPlayer;
  std::vector<NewsRow> News, Banners, Pickups;
  std::vector<HelpRow> Help;
  Amounts Moved;
  std::vector<QuestRow> Quests;
  std::vector<EventRow> Events;
  std::vector<StoryRow> Stories;
  std::vector<BotRow> Players;
  std::vector<SampleLookRow> Looks;
  std::vector<RecipeRow> Recipes;

  void Describe(auto& field) {
    FIELDS(field, Plants, Soils, Clothes, Money, Frames, Items, Sets, Furniture, Scenery, Gardens, Places, People,
           NewPlayer, News, Banners, Pickups, Help, Moved, Quests, Events, Stories, Players, Looks, Recipes);
  }

  static const Tables& Get();

  /// Returns the row with this code, or null.
  template <class Row> static const Row* Find(const std::vector<Row>& rows, std::string_view code) {
    const auto found = std::ranges::find(rows, code, &Row::Code);
    return found == rows.end() ? nullptr : &*found;
  }
  /// Returns the first row whose field has this value. Throws if there is none.
  template <class Row, class Value>
  static const Row& First(const std::vector<Row>& rows, const Value& like, auto field) {
    const auto found = std::ranges::find(rows, like, field);
    if (found == rows.end()) throw std::runtime_error(fmt::format("the world's tables have no row with {}", like));
    return *found;
  }
  /// Returns the row of anything that can be owned, paid or listed, or null.
  const ThingRow* Find(std::string_view code) const;
  /// Returns a piece of furniture or a scenery, or null.
  const FurnitureRow* FindFurniture(std::string_view code) const;
};

/// Fills in type, code, name and description, and the contents of a set.
void Name(BaseItemData& item, std::string_view code);
template <class T = BaseItemData> std::shared_ptr<T> MakeItem(std::string_view code) {
  auto item = std::make_shared<T>();
  Name(*item, code);
  return item;
}

/// Makes the record of things that a player receives: won, bought, found or promised. Clients show how these fly to
/// their counters, and tell fewer types apart there: everything that goes into the bag is an "item", and soils are
/// "furniture". For things that are only listed, not received, use MakeItem().
///
///   reply.Item = MakeReward<ShopItemDetailData>(row->Code, row->Count * command.Quantity);
///   gift->Rewards = MakeReward<GiftRewardData>(row.Gives);
template <class T = BaseItemData> std::shared_ptr<T> MakeReward(std::string_view code, int32_t count) {
  auto item = MakeItem<T>(code);
  item->Type = RewardType(code);
  item->Quantity = item->Value = item->BaseItemData::Value = count;  // drops also have a `Value` of their own
  return item;
}
template <class T = BaseItemData> DataList<T> MakeReward(const Amounts& things) {
  DataList<T> items;
  for (auto& [code, count] : things) items.push_back(MakeReward<T>(code, count));
  return items;
}

}  // namespace Sandbox
