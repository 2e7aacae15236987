#pragma once
// Older commands for dressing and saving avatars, which no screen sends any more.
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"

namespace Halvo {

struct DressupItemData : ResponseData {
  double Time = 0;
  std::string Name, Category;
  int32_t Quantity = 0;
  std::string Code;

  void Describe(auto& field) {
    FIELDS(field, Time, Name);
    field("category", Category, MixedTypes);
    FIELDS(field, Quantity, Code);
  }
};
struct DressupBodyData : ResponseData {
  std::shared_ptr<ColorData> Color;
  std::shared_ptr<PartData> Part;
  DataList<DressupItemData> Items;
  std::shared_ptr<PositionData> Position;
  bool U20 = false;

  void Describe(auto& field) { FIELDS(field, Color, Part, Items, Position, U20); }
  /// Returns the codes of the items that the avatar wears.
  std::vector<std::string> Item() const {
    std::vector<std::string> codes;
    for (auto& item : Items) codes.push_back(item->Code);
    return codes;
  }
};
struct DressupBodyCommand : Command<"dressup.body", DressupBodyData> {};

struct DressupDressupData : ResponseData {
  std::string StatStatus, Token;
  std::vector<std::string> List;
  std::string DiaryStatus;

  void Describe(auto& field) { FIELDS(field, StatStatus, Token, List, DiaryStatus); }
};
struct DressupDressupCommand : Command<"dressup.dressup", DressupDressupData> {
  std::optional<std::string> ThumbnailSp;
  std::vector<std::string> Items;
  std::optional<std::string> Thumbnail;

  void Describe(auto& field) { FIELDS(field, ThumbnailSp, Items, Thumbnail); }
};

struct DressupSaveThumbnailCommand : Command<"dressup.saveThumbnail"> {
  std::optional<std::string> ThumbnailSp, Thumbnail;

  void Describe(auto& field) { FIELDS(field, ThumbnailSp, Thumbnail); }
};

struct UserSaveAvatarData : ResponseData {
  std::shared_ptr<BodyData> Body;

  void Describe(auto& field) { FIELDS(field, Body); }
};
struct UserSaveAvatarCommand : Command<"user.saveAvatar", UserSaveAvatarData> {
  struct Avatar {
    std::shared_ptr<ColorData> Color;
    std::shared_ptr<PositionData> Position;
    std::shared_ptr<PartData> Part;

    void Describe(auto& field) { FIELDS(field, Color, Position, Part); }
  };
  Avatar Body;

  void Describe(auto& field) { FIELDS(field, Body); }
};
struct UserUpdateBodyCommand : Command<"user.updateBody"> {};

struct ItemListUserClothData : ResponseData {
  int32_t Total = 0, Page = 0, Size = 0, Maxpage = 0;
  std::string Category;
  DataList<DressupItemData> List;

  void Describe(auto& field) { FIELDS(field, Total, Page, Size, Maxpage, Category, List); }
};
struct ItemListUserClothCommand : Command<"item.listUserCloth", ItemListUserClothData> {
  int32_t Page = 0, Size = 0;
  std::optional<std::string> Category;

  void Describe(auto& field) { FIELDS(field, Page, Size, Category); }
};

}  // namespace Halvo
