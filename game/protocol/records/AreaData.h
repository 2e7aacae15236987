#pragma once
// Records of an area with everything in it. The keys of its maps are cells: "3_2_0" stands for x, y and z.
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/PcFarmAnimalData.h"
#include "game/protocol/records/PlantData.h"
#include "game/protocol/records/PlayerStatusData.h"

namespace Halvo {

struct FishingSignsGetData;  // defined in commands/Fishing.h

/// Sky, background, foreground or foundation of an area.
struct SceneryData : Record {
  std::string Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct SkyData : SceneryData {};
struct BackgroundData : SceneryData {};
struct ForegroundData : SceneryData {};
struct FoundationData : SceneryData {};

struct AreaSizeData : Record {
  int32_t Width = 0, Depth = 0;  // in cells

  void Describe(auto& field) {
    field("x", Width);
    field("y", Depth);
  }
};

/// Cell where visitors enter, and the direction in which they face.
struct AreaPortalData : Record {
  int32_t X = 0, Y = 0, Z = 0;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;

  void Describe(auto& field) { FIELDS(field, X, Y, Z, Direction); }
};

struct AreaEnterSoilData : Record {
  std::string Code;
  std::shared_ptr<PlantData> Plant;

  void Describe(auto& field) { FIELDS(field, Code, Plant); }
};

/// Piece of furniture, placed in an area or available for placing.
struct FurnitureData : BaseItemData {
  std::string Category;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  int32_t Sequence = 0;  // identifies the piece on the server
  int32_t Stock = 0;
  bool NotRemove = false, Unique = false, IsUse = false;
  std::vector<std::string> Flags, PlaceAreas;
  int32_t Storage = 0;         // number of owned pieces that are in the storage
  int32_t UsableQuantity = 0;  // number of pieces that can still be placed while editing the area

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Category, Direction, Sequence, Stock, NotRemove, Unique, IsUse, Flags, PlaceAreas);
    field("favorite", _favoriteTime);
    FIELDS(field, Storage);
  }

  /// Returns the number of owned pieces outside the storage.
  int32_t Quantity() const { return BaseItemData::Quantity - Storage; }
  void SetQuantity(int32_t owned) { BaseItemData::Quantity = owned; }
  bool Favorite() const { return _favoriteTime > 0; }
  void SetFavorite(bool favorite);

 private:
  int64_t _favoriteTime = 0;  // time when the furniture was marked as a favourite; 0 if it isn't one
};

struct NpcBridgeData : Record {
  std::string Type, Name, Resource, Skin;
  std::vector<std::string> Items;

  void Describe(auto& field) {
    FIELDS(field, Type, Name, Resource, Skin);
    field("item", Items);
  }
  std::string ToString() const;
};

/// Person that appears at a portal or stand, and what a touch opens there.
struct AreaBridgeData : Record {
  std::string NpcCode;
  std::shared_ptr<NpcBridgeData> Npc;
  std::string Type, SellCode, ShopCode, ExchangeCode, GachaCode, Message;

  void Describe(auto& field) {
    FIELDS(field, NpcCode, Npc, Type, SellCode, ShopCode, ExchangeCode, GachaCode, Message);
  }
  std::string ToString() const;
};

/// Animated scenery of a fishing area.
struct AreaFishingSkelData : Record {
  std::string Sign, Background, OverBackground, OverAvatar, Buoy, WaterType, AddFishLayer;

  void Describe(auto& field) {
    FIELDS(field, Sign, Background, OverBackground, OverAvatar, Buoy, WaterType, AddFishLayer);
  }
};

struct AreaFishingFishSizeData : Record {
  double Min = 0, Max = 0;

  void Describe(auto& field) { FIELDS(field, Min, Max); }
};
struct AreaFishingFishData : Record {
  std::shared_ptr<AreaFishingFishSizeData> Size;

  void Describe(auto& field) { FIELDS(field, Size); }
};

struct AreaEnterAreaData : ResponseData {
  std::string AreaId, Name, Description, UserCode;
  std::shared_ptr<AreaSizeData> Size;
  std::shared_ptr<AreaPortalData> Portal, Position;  // two names for the same data
  OrderedMap<std::shared_ptr<AreaEnterSoilData>> Soils;
  OrderedMap<std::shared_ptr<FurnitureData>> Furnitures;
  std::shared_ptr<SkyData> Sky;
  std::shared_ptr<BackgroundData> Background;
  std::shared_ptr<ForegroundData> Foreground;
  std::shared_ptr<FoundationData> Foundation;
  DataList<AvatarData> Users;
  OrderedMap<std::shared_ptr<AreaBridgeData>> Bridge;  // by furniture code
  std::string Type;
  std::shared_ptr<AreaFishingSkelData> FishingSkelData;
  std::shared_ptr<AreaFishingFishData> FishingFishData;

  void Describe(auto& field) {
    field("_id", AreaId);
    FIELDS(field, Name, Description, UserCode, Size);
    field("position", Portal);
    FIELDS(field, Soils, Furnitures);
    field("landsky", Sky);
    FIELDS(field, Background, Foreground, Foundation, Users, Bridge, Type, Position);
    field("skel", FishingSkelData);
    field("fish", FishingFishData);
  }
};

/// Avatar of a player in an area, with position and status.
struct AreaAvatarData : AvatarData {
  std::optional<int32_t> X, Y, Z;
  std::string State;

  void Describe(auto& field) {
    AvatarData::Describe(field);
    FIELDS(field, X, Y, Z, State);
  }
};

/// Number of times that the player can still help in other gardens today.
struct HelpLeftData : ResponseData {
  int32_t Today = 0;
  bool FirstHelp = false;
  int32_t Daykey = 0, Halfkey = 0, Area = 0, Max = 0;

  void Describe(auto& field) { FIELDS(field, Today, FirstHelp, Daykey, Halfkey, Area, Max); }
  bool IsFirstHalf() const { return Halfkey == 0; }
};
struct AreaEnterHelpData : ResponseData {
  std::shared_ptr<HelpLeftData> Left;

  void Describe(auto& field) { FIELDS(field, Left); }
};

struct AreaEnterData : ResponseData {
  double Time = 0;
  std::shared_ptr<AreaEnterAreaData> Area;
  std::shared_ptr<UserStatusData> Point;
  DataList<AreaAvatarData> Users;
  std::string Server;
  std::shared_ptr<AvatarData> Owner;
  std::string Skinset;
  std::shared_ptr<PcFarmAnimalData> PcFarmAnimal;
  std::shared_ptr<AreaEnterHelpData> Help;
  std::shared_ptr<FishingSignsGetData> Fishing;
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) {
    FIELDS(field, Time, Area, Point, Users, Server, Owner, Skinset, PcFarmAnimal, Help, Fishing, Term);
  }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::AreaEnterData)
COMPILED_RECORD(Halvo::AreaEnterAreaData)
COMPILED_RECORD(Halvo::AvatarData)
COMPILED_RECORD(Halvo::UserStatusData)
