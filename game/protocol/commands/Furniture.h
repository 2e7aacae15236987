#pragma once
// Commands for the player's furniture, in stock and in the storage.
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AreaData.h"
#include "game/protocol/records/StorageData.h"

namespace Halvo {

// ---- lists for editing an area

struct UserFurnitureTargetListData : ResponseData {
  int32_t Maxpage = 0, Size = 0, Total = 0, Page = 0;
  std::string Category;
  DataList<FurnitureData> List;

  void Describe(auto& field) { FIELDS(field, Maxpage, Size, Total, Page, Category, List); }
};
struct UserFurnitureTargetListCommand : Command<"user.furniture.list", UserFurnitureTargetListData> {
  struct Filter {
    std::vector<std::string> CategoryList, ItemCodeList;
    std::string Search;
    bool IsFavorite = false;

    void Describe(auto& field) {
      field("categoryList", CategoryList, OmitEmpty);
      field("itemList", ItemCodeList, OmitEmpty);
      field("search", Search, OmitEmpty);
      field("isFavorite", IsFavorite, OmitEmpty);
    }
  };
  int32_t Size = 0, Page = 0;
  Filter Narrow;

  void Describe(auto& field) { FIELDS(field, Size, Page, Narrow); }
};

// ---- storage

/// Derived from FurnitureData, since the server answers both lists under the same command name.
struct UserFurnitureData : FurnitureData, IStorageData {
  double Time = 0;    // time when the player got the furniture
  int32_t Count = 0;  // number of pieces that the player owns

  void Describe(auto& field) {
    FurnitureData::Describe(field);
    FIELDS(field, Time, Count);
  }
  /// Returns whether a piece is placed somewhere, so that the furniture can't be moved to the storage.
  bool IsInUse() const { return Stock < Count || (Unique && IsUse); }
};
struct UserFurnitureListData : StorageListData<UserFurnitureData> {};
struct UserFurnitureStorageListData : UserFurnitureListData {};

struct UserFurnitureListCommand : Command<"user.furniture.list", UserFurnitureListData> {
  struct Filter {
    std::vector<std::string> ItemList;
    std::string Search;
    std::vector<std::string> CategoryList;
    bool IsFavorite = false;

    void Describe(auto& field) {
      field("itemList", ItemList, OmitEmpty);
      field("search", Search, OmitEmpty);
      field("categoryList", CategoryList, OmitEmpty);
      field("isFavorite", IsFavorite, OmitEmpty);
    }
  };
  int32_t Size = 0, Page = 0;
  Filter Narrow;

  void Describe(auto& field) { FIELDS(field, Size, Page, Narrow); }
};

struct UserFurnitureStorageListCommand : Command<"user.furniture.storage.list", UserFurnitureListData> {
  int32_t Size = 0, Page = 0;
  UserFurnitureListCommand::Filter Narrow;  // filter without item codes

  void Describe(auto& field) { FIELDS(field, Size, Page, Narrow); }
};

// Commands that move furniture out of the storage or into it. Without an item list they move everything that matches
// the other filters.

struct UserFurnitureStoragePickoutData : SuccessData {};
struct UserFurnitureStoragePickoutCommand : Command<"user.furniture.storage.pickout", UserFurnitureStoragePickoutData> {
  std::vector<std::string> CategoryList, ItemList;
  bool IsFavorite = false;
  std::string Search;

  void Describe(auto& field) { DescribeChoice(field, *this); }
  static void DescribeChoice(auto& field, auto& command) {
    field("categoryList", command.CategoryList);
    field("itemList", command.ItemList, OmitEmpty);
    field("isFavorite", command.IsFavorite, OmitEmpty);
    field("search", command.Search, OmitEmpty);
  }
};
struct UserFurnitureStoragePutinData : SuccessData {};
struct UserFurnitureStoragePutinCommand : Command<"user.furniture.storage.putin", UserFurnitureStoragePutinData> {
  std::vector<std::string> CategoryList, ItemList;
  bool IsFavorite = false;
  std::string Search;

  void Describe(auto& field) { UserFurnitureStoragePickoutCommand::DescribeChoice(field, *this); }
};

/// Confirms the change of a favourite mark.
struct UserFurnitureFavoriteData : IResponse {
  void Describe(auto&) {}
};
struct UserFurnitureFavoriteCommand : Command<"user.furniture.favorite", UserFurnitureFavoriteData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

}  // namespace Halvo
