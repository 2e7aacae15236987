#pragma once
// The sample world: what there is, what it costs and what it gives. The files in `world/` are its source, for the
// content as well; the README there tells what the columns mean.
#include <fmt/format.h>

#include "game/core/records/Coordinate.h"
#include "game/protocol/records/AreaData.h"
#include "sandbox/Columns.h"

namespace Sandbox {

using namespace Halvo;

/// How many of each, by code. "coin", "tesselCoin", "lune", "lunepart" and "garden" (experience) are things like
/// others.
using Amounts = OrderedMap<int32_t>;

/// The first word of a thing's code is its type, the second its category.
std::string_view TypeOf(std::string_view code);
std::string_view CategoryOf(std::string_view code);
/// What flies to the player when he gets it, see `MakeReward`.
std::string_view RewardType(std::string_view code);
/// Whether a thing is found there. Shirts, trousers and skirts are, among "other" clothes as among those for the body.
bool IsInCategory(std::string_view code, std::string_view category);

/// A column that only the drawings need: `tools/content` reads it.
struct DrawingColumn {};
inline void ReadJson(const Json&, DrawingColumn&) {}

struct ThingRow {
  std::string Code, Name, Description;
  int32_t Zoru = 0, SellZoru = 0;  // 0: not for sale
  int32_t LockLevel = 0;
  std::string LockQuest, LockText;

  void Describe(auto& field) { FIELDS(field, Code, Name, Description, Zoru, SellZoru, LockLevel, LockQuest, LockText); }
};

/// It may look like another, or have other colours.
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
  bool Recommended = false, Fair = false;  // to beginners; to all, while a fair takes what it gives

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

/// Things that are had together.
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
  std::string Production;  // what is made there
  bool Animated = false;
  DrawingColumn Directions, Put, NoBundle;

  void Describe(auto& field) {
    DrawnThingRow::Describe(field);
    FIELDS(field, Width, Depth, Height, Walls, Walk, Sit, NotRemove, Unique, Hidden, PlaceAreas, WalkCells, Directions,
           Put, Production, Animated, NoBundle);
  }

  struct Cell : Coordinate {
    bool Walk;  // one can be there
  };
  /// What it covers when it stands there.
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
  std::string Map;  // "main", "story", "event" or "past"; gardens are on none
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
  std::string Profile, LandName, LandDescription;  // of those who have one as players do: its code, and their garden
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
  int32_t Days = 0, Pause = 0;  // it comes anew whenever they are over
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
  bool FilmFirst = false;  // before the others see the clear
  int32_t Limit = 0;       // so often it can be repeated, 0: always
  int32_t Days = 0;        // it comes anew whenever they are over
  std::vector<std::string> Flags;
  Amounts Gives;
  std::vector<TaskRow> Tasks;

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Label, Type, Place, Film, FilmFirst, Limit, Days, Flags, Gives, Tasks);
  }
};
struct EventRow {
  std::string Code, Place, Title;
  bool Past = false, Cleared = false;  // cleared by everybody while it ran
  DrawingColumn Text;

  void Describe(auto& field) { FIELDS(field, Code, Place, Title, Past, Cleared, Text); }
};
/// The cover of a chapter.
struct StoryRow {
  std::string Code;
  DrawingColumn Title, Text, Picture;

  void Describe(auto& field) { FIELDS(field, Code, Title, Text, Picture); }
};

// ---- neighbours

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

/// Hands over each file of `world/`.
void ReadTables(const std::function<void(std::string_view name, const Json& file)>& read);

/// The lists that the record names, from whichever file has them. What only one topic needs stands beside its commands:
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

/// What several topics need.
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

  void Describe(auto& field) {
    FIELDS(field, Plants, Soils, Clothes, Money, Frames, Items, Sets, Furniture, Scenery, Gardens, Places, People,
           NewPlayer, News, Banners, Pickups, Help, Moved, Quests, Events, Stories, Players);
  }

  static const Tables& Get();

  /// Null if there is none.
  template <class Row> static const Row* Find(const std::vector<Row>& rows, std::string_view code) {
    const auto found = std::ranges::find(rows, code, &Row::Code);
    return found == rows.end() ? nullptr : &*found;
  }
  /// The first one like this, which the game can't do without.
  template <class Row, class Value>
  static const Row& First(const std::vector<Row>& rows, const Value& like, auto field) {
    const auto found = std::ranges::find(rows, like, field);
    if (found == rows.end()) throw std::runtime_error(fmt::format("the world has no row with {}", like));
    return *found;
  }
  /// Whatever can be owned, paid or shown in a list.
  const ThingRow* Find(std::string_view code) const;
  /// Also sceneries.
  const FurnitureRow* FindFurniture(std::string_view code) const;
};

/// Writes the words of the world into a record: type, code, name and description, and what a set consists of.
void Name(BaseItemData& item, std::string_view code);
template <class T = BaseItemData> std::shared_ptr<T> MakeItem(std::string_view code) {
  auto item = std::make_shared<T>();
  Name(*item, code);
  return item;
}

/// So many of a thing as a player gets it: won, bought, found, or promised for something. Whoever gives makes the
/// record with this, because clients let it fly to its counter, and know fewer types there than codes have first words:
/// all that goes into the bag is an "item", and soils are "furniture". `MakeItem` is for lists of what there is.
///
///   reply.Item = Gained<ShopItemDetailData>(row->Code, row->Count * asked.Quantity);
///   gift->Rewards = Gained<GiftRewardData>(row.Gives);
template <class T = BaseItemData> std::shared_ptr<T> MakeReward(std::string_view code, int32_t count) {
  auto item = MakeItem<T>(code);
  item->Type = RewardType(code);
  item->Quantity = item->Value = item->BaseItemData::Value = count;  // drops have a value of their own
  return item;
}
template <class T = BaseItemData> DataList<T> Gained(const Amounts& things) {
  DataList<T> items;
  for (auto& [code, count] : things) items.push_back(MakeReward<T>(code, count));
  return items;
}

}  // namespace Sandbox
