#pragma once
// Commands for the player's clothes, in the wardrobe and in the storage, and for what the avatar wears.
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/StorageData.h"

namespace Halvo {

/// Number of pieces that the player owns, and how many of them are in the storage.
struct UserClothCountData : Record {
  int32_t Available = 0, Storage = 0;

  void Describe(auto& field) {
    field("quantity", _quantity);
    FIELDS(field, Available, Storage);
  }
  int32_t Quantity() const { return _quantity - Storage; }  // pieces outside the storage
  void SetQuantity(int32_t owned) { _quantity = owned; }

 private:
  int32_t _quantity = 0;
};
struct UserClothData : BaseItemData, IStorageData {
  std::string Category;
  std::shared_ptr<UserClothCountData> Count;
  std::vector<std::string> UsedBy;
  bool IsUsed = false;  // worn now; set by the wardrobe

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Category);
    field("favorite", _favoriteTime);
    FIELDS(field, Count, UsedBy);
  }
  bool Favorite() const { return _favoriteTime > 0; }
  void SetFavorite(bool favorite);

 private:
  int64_t _favoriteTime = 0;  // time when the item was marked as a favourite; 0 if it isn't one
};
struct UserClothListData : StorageListData<UserClothData> {};
struct UserClothStorageListData : UserClothListData {};

struct UserClothListCommand : Command<"user.cloth.list", UserClothListData> {
  struct Filter {
    std::vector<std::string> ItemList;
    std::string Search, Category;
    bool IsFavorite = false;

    void Describe(auto& field) {
      field("itemList", ItemList, OmitEmpty);
      field("search", Search, OmitEmpty);
      field("category", Category, OmitEmpty);
      field("isFavorite", IsFavorite, OmitEmpty);
    }
  };
  int32_t Page = 0, Size = 0;
  bool IsCloset = false;
  Filter Narrow;

  void Describe(auto& field) { FIELDS(field, Page, Size, IsCloset, Narrow); }
};

struct UserClothFavoriteData : SuccessData {};
struct UserClothFavoriteCommand : Command<"user.cloth.favorite", UserClothFavoriteData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

// ---- storage

struct UserClothStorageListCommand : Command<"user.cloth.storage.list", UserClothListData> {
  std::string Category;
  int32_t Size = 0, Page = 0;

  void Describe(auto& field) { FIELDS(field, Category, Size, Page); }
};

struct UserClothStoragePickoutData : SuccessData {};
struct UserClothStoragePickoutCommand : Command<"user.cloth.storage.pickout", UserClothStoragePickoutData> {
  std::optional<std::string> Category;
  std::vector<std::string> ItemList;  // if empty, all clothes of the category are moved

  void Describe(auto& field) {
    FIELDS(field, Category);
    field("itemList", ItemList, OmitEmpty);
  }
};
struct UserClothStoragePutinData : SuccessData {};
struct UserClothStoragePutinCommand : Command<"user.cloth.storage.putin", UserClothStoragePutinData> {
  std::optional<std::string> Category;
  std::vector<std::string> ItemList;

  void Describe(auto& field) {
    FIELDS(field, Category);
    field("itemList", ItemList, OmitEmpty);
  }
};

// ---- what the avatar wears

struct UserBodySaveData : SuccessData {
  UserBodySaveData() { Success = true; }  // true unless the server sends false

  std::shared_ptr<PartData> Part;
  std::shared_ptr<ColorData> Color;
  std::shared_ptr<PositionData> Position;
  std::vector<std::string> Item;
  std::shared_ptr<FacepartsData> Faceparts;

  void Describe(auto& field) {
    SuccessData::Describe(field);
    FIELDS(field, Part, Color, Position, Item, Faceparts);
  }
};
struct UserBodySaveCommand : Command<"user.body.save", UserBodySaveData> {
  std::shared_ptr<PartData> Part;
  std::shared_ptr<ColorData> Color;
  std::shared_ptr<PositionData> Position;
  std::vector<std::string> Item;  // item codes
  std::shared_ptr<FacepartsData> Faceparts;

  void Describe(auto& field) { FIELDS(field, Part, Color, Position, Item, Faceparts); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::UserClothListData)
