#pragma once
// An area with all that stands and grows in it. Cells are the keys of its maps: "3_2_0" is x, y and z.
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/PcFarmAnimalData.h"
#include "game/protocol/records/PlantData.h"
#include "game/protocol/records/PlayerStatusData.h"

namespace Halvo {

struct FishingSignsGetData;  // commands/Fishing.h

/// Of a sky, a background, a foreground or a foundation.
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

/// Where one comes in, and which way one looks then.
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

/// One piece of furniture, placed or in the player's hands.
struct FurnitureData : BaseItemData {
  std::string Category;
  Halvo::Direction Direction = Halvo::Direction::FrontLeft;
  int32_t Sequence = 0;  // by which the server knows this piece
  int32_t Stock = 0;
  bool NotRemove = false, Unique = false, IsUse = false;
  std::vector<std::string> Flags, PlaceAreas;
  int32_t Storage = 0;         // how many of those owned lie in the storage
  int32_t UsableQuantity = 0;  // what is left while the player furnishes

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Category, Direction, Sequence, Stock, NotRemove, Unique, IsUse, Flags, PlaceAreas);
    field("favorite", _favoriteTime);
    FIELDS(field, Storage);
  }

  /// What is owned and not in the storage.
  int32_t Quantity() const { return BaseItemData::Quantity - Storage; }
  void SetQuantity(int32_t owned) { BaseItemData::Quantity = owned; }
  bool Favorite() const { return _favoriteTime > 0; }
  void SetFavorite(bool favorite);

 private:
  int64_t _favoriteTime = 0;  // since when it is one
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

/// Whom a portal or a stand brings, and what opens at a touch.
struct AreaBridgeData : Record {
  std::string NpcCode;
  std::shared_ptr<NpcBridgeData> Npc;
  std::string Type, SellCode, ShopCode, ExchangeCode, GachaCode, Message;

  void Describe(auto& field) {
    FIELDS(field, NpcCode, Npc, Type, SellCode, ShopCode, ExchangeCode, GachaCode, Message);
  }
  std::string ToString() const;
};

/// The moving scenery of a place to fish.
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
  std::shared_ptr<AreaPortalData> Portal, Position;  // the same twice
  OrderedMap<std::shared_ptr<AreaEnterSoilData>> Soils;
  OrderedMap<std::shared_ptr<FurnitureData>> Furnitures;
  std::shared_ptr<SkyData> Sky;
  std::shared_ptr<BackgroundData> Background;
  std::shared_ptr<ForegroundData> Foreground;
  std::shared_ptr<FoundationData> Foundation;
  DataList<AvatarData> Users;
  OrderedMap<std::shared_ptr<AreaBridgeData>> Bridge;  // by the code of the furniture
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

/// Somebody who is there.
struct AreaAvatarData : AvatarData {
  std::optional<int32_t> X, Y, Z;
  std::string State;

  void Describe(auto& field) {
    AvatarData::Describe(field);
    FIELDS(field, X, Y, Z, State);
  }
};

/// How often the player may still help today.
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
