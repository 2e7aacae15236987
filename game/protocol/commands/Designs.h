#pragma once
// Commands for garden designs: copies of a whole garden that the player keeps in slots, or official ones.
#include "game/protocol/Base64Image.h"
#include "game/protocol/commands/Area.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct AreaDesignData : BaseItemData {
  std::string Title;
  bool IsLocked = false;    // the slot must be bought first
  bool IsClear = false;     // the slot is empty
  std::string StorageCode;  // code of the slot, for example "design:1" for the first
  int32_t TesselCoin = 0;   // price of the slot in gems
  int32_t Order = 0;
  bool IsNew = false;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Title, IsLocked, IsClear, StorageCode, TesselCoin, Order, IsNew);
  }
};
struct AreaDesignNotificationData : Record {
  bool Official = false;  // whether there is a new official design

  void Describe(auto& field) { FIELDS(field, Official); }
};
struct DesignListData : ResponseData {
  DataList<AreaDesignData> List;
  std::string Type;
  std::shared_ptr<AreaDesignNotificationData> Notification;
  int32_t Total = 0, Maxpage = 0, Page = 0, Size = 0;

  void Describe(auto& field) { FIELDS(field, List, Type, Notification, Total, Maxpage, Page, Size); }
};
struct DesignListCommand : Command<"design.list", DesignListData> {
  std::optional<std::string> Type;  // "user" or "official", as in all commands of this file
  int32_t Page = 0, Size = 0;

  void Describe(auto& field) { FIELDS(field, Type, Page, Size); }
};

// ---- preview: what a design needs and changes

struct DesignPreviewItemData : BaseItemData {
  int32_t Need = 0, Stock = 0;  // pieces that the design needs, and that the player has
  std::string Category;         // name of the category as players read it; set by the functions below

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Need, Stock);
  }
};
struct DesignPreviewItemArrayData : ResponseData {
  DataList<DesignPreviewItemData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct DesignPreviewReplaceItemData : ResponseData {
  std::shared_ptr<DesignPreviewItemArrayData> Landsky, Foreground, Background, Foundation;

  void Describe(auto& field) { FIELDS(field, Landsky, Foreground, Background, Foundation); }
};
struct DesignPreviewPlaceItemData : ResponseData {
  std::shared_ptr<DesignPreviewItemArrayData> Other, Goods, House, Furniture, Portal, Production, Bbs, OtherPortal,
      Tree, Soil;

  void Describe(auto& field) {
    FIELDS(field, Other, Goods, House, Furniture, Portal, Production, Bbs);
    field("otherportal", OtherPortal);
    FIELDS(field, Tree, Soil);
  }
};
struct DesignPreviewItemListData : ResponseData {
  std::shared_ptr<DesignPreviewReplaceItemData> Replace;
  std::shared_ptr<DesignPreviewPlaceItemData> Place;

  void Describe(auto& field) { FIELDS(field, Replace, Place); }
  /// Return the scenery that the design replaces, and the furniture and soil that it places. Both set the category of
  /// each item.
  DataList<DesignPreviewItemData> GetReplaceFurnitureList() const;
  DataList<DesignPreviewItemData> GetPlaceFurnitureList() const;
};
struct DesignNoticeData : ResponseData {
  bool IsMissingFurniture = false, RemoveSoil = false, RemovePlant = false;

  void Describe(auto& field) { FIELDS(field, IsMissingFurniture, RemoveSoil, RemovePlant); }
  bool AnyNotice() const { return IsMissingFurniture || RemoveSoil || RemovePlant; }
};
struct AreaDesignAreaData : ResponseData {
  std::shared_ptr<AreaSizeData> Size;
  std::shared_ptr<SkyData> Sky;
  std::shared_ptr<BackgroundData> Background;
  std::shared_ptr<ForegroundData> Foreground;
  std::shared_ptr<FoundationData> Foundation;

  void Describe(auto& field) {
    FIELDS(field, Size);
    field("landsky", Sky);
    FIELDS(field, Background, Foreground, Foundation);
  }
};
struct DesignPreviewData : ResponseData {
  std::shared_ptr<DesignPreviewItemListData> Items;
  std::shared_ptr<DesignNoticeData> Notice;
  std::shared_ptr<AreaPortalData> Portal;
  std::shared_ptr<AreaDesignAreaData> Area;
  OrderedMap<std::shared_ptr<AreaEnterSoilData>> Soils;
  OrderedMap<std::shared_ptr<FurnitureData>> Furnitures;

  void Describe(auto& field) {
    FIELDS(field, Items, Notice);
    field("position", Portal);
    FIELDS(field, Area, Soils, Furnitures);
  }
  /// Returns the area as it would look with this design.
  std::shared_ptr<AreaUpdateData> ConvertToAreaUpdateData() const;
};
struct DesignPreviewCommand : Command<"design.preview", DesignPreviewData> {
  std::optional<std::string> Type, Code;

  void Describe(auto& field) { FIELDS(field, Type, Code); }
};

// ---- using, saving and removing designs

struct DesignReplaceCommand : Command<"design.replace", AreaUpdateData> {
  static constexpr int TIMEOUT_SECONDS = 40;

  std::optional<std::string> Type, Code;

  void Describe(auto& field) { FIELDS(field, Type, Code); }
};

struct DesignSaveData : SuccessData {};
struct DesignSaveCommand : Command<"design.save", DesignSaveData> {
  static constexpr int TIMEOUT_SECONDS = 40;  // seconds, since a large picture is uploaded

  std::optional<std::string> StorageCode, Title;
  std::optional<Base64Image> Image;

  void Describe(auto& field) { FIELDS(field, StorageCode, Title, Image); }
};

struct DesignRemoveData : SuccessData {};
struct DesignRemoveCommand : Command<"design.remove", DesignRemoveData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> StorageCode;

  void Describe(auto& field) { FIELDS(field, StorageCode); }
};

struct DesignStorageExpandData : SuccessData {};
struct DesignStorageExpandCommand : Command<"design.storage.expand", DesignStorageExpandData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> StorageCode;

  void Describe(auto& field) { FIELDS(field, StorageCode); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::DesignListData)
COMPILED_RECORD(Halvo::DesignPreviewData)
