#pragma once
// Commands for the style book: complete outfits that the player keeps in slots.
#include "game/protocol/Base64Image.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/AvatarData.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct CoordinateFacepartsData : Record {
  std::shared_ptr<BaseItemData> Eye, Mouth;

  void Describe(auto& field) { FIELDS(field, Eye, Mouth); }
};
struct CoordinateBodyData : Record {
  std::shared_ptr<PartData> Part;
  std::shared_ptr<ColorData> Color;
  std::shared_ptr<PositionData> Position;
  DataList<BaseItemData> Item;  // items that the avatar wears
  std::shared_ptr<CoordinateFacepartsData> Faceparts;

  void Describe(auto& field) { FIELDS(field, Part, Color, Position, Item, Faceparts); }
};

/// Slot of the style book.
struct CoordinateItemData : Record {
  std::string Code;
  int32_t Order = 0;
  std::string Title;
  bool IsLocked = false;   // the slot must be bought first
  bool IsClear = false;    // the slot is empty
  int32_t TesselCoin = 0;  // price of the slot in gems
  std::shared_ptr<CoordinateBodyData> Body;
  bool IsSelected = false;  // the avatar wears this outfit now

  void Describe(auto& field) { FIELDS(field, Code, Order, Title, IsLocked, IsClear, TesselCoin, Body, IsSelected); }
};
struct CoordinateListData : ResponseData {
  DataList<CoordinateItemData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct CoordinateListCommand : Command<"coordinate.list", CoordinateListData> {};

struct CoordinateSaveData : ResponseData {
  std::string Code;
  std::shared_ptr<CoordinateBodyData> Body;

  void Describe(auto& field) { FIELDS(field, Code, Body); }
};
struct CoordinateSaveCommand : Command<"coordinate.save", CoordinateSaveData> {
  std::optional<std::string> Code, Title;
  std::optional<Base64Image> Image;

  void Describe(auto& field) { FIELDS(field, Code, Title, Image); }
};

/// Look of the avatar after the change.
struct CoordinateApplyData : ResponseData {
  std::shared_ptr<PartData> Part;
  std::shared_ptr<ColorData> Color;
  std::shared_ptr<PositionData> Position;
  std::vector<std::string> Item;
  std::shared_ptr<FacepartsData> Faceparts;

  void Describe(auto& field) { FIELDS(field, Part, Color, Position, Item, Faceparts); }
};
struct CoordinateApplyCommand : Command<"coordinate.apply", CoordinateApplyData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

/// `Success` is true unless the server sends false, also in the answers below.
struct CoordinateTitleUpdateData : SuccessData {
  CoordinateTitleUpdateData() { Success = true; }
};
struct CoordinateTitleUpdateCommand : Command<"coordinate.title.update", CoordinateTitleUpdateData> {
  static constexpr bool MUST_ARRIVE = true;

  std::optional<std::string> Code, Title;

  std::string Target() const { return "look title " + Code.value_or(""); }
  void Describe(auto& field) { FIELDS(field, Code, Title); }
};

struct CoordinateRemoveData : SuccessData {
  CoordinateRemoveData() { Success = true; }
};
struct CoordinateRemoveCommand : Command<"coordinate.remove", CoordinateRemoveData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

struct CoordinateExpandData : SuccessData {
  CoordinateExpandData() { Success = true; }
};
struct CoordinateExpandCommand : Command<"coordinate.expand", CoordinateExpandData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::CoordinateBodyData)
