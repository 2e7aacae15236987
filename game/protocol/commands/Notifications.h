#pragma once
// Commands for the badges on menus and icons, which announce something new.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct NotificationBadgeData : Record {
  std::string Type, Code;  // menu or icon that has the badge
  std::string BadgeType;   // for example "new"
  std::string Text;

  void Describe(auto& field) { FIELDS(field, Type, Code, BadgeType, Text); }
};
struct NotificationTesselCoinShopData : Record {
  std::string Type, Code, Text;

  void Describe(auto& field) { FIELDS(field, Type, Code, Text); }
};
struct NotificationMenuData : Record {
  bool Friend = false, Body = false, Skinset = false;
  std::shared_ptr<NotificationBadgeData> Shop, Gacha, Area;
  bool Item = false;

  void Describe(auto& field) { FIELDS(field, Friend, Body, Skinset, Shop, Gacha, Area, Item); }
};
struct NotificationGardenMenuData : Record {
  bool Animal = false, Furniture = false, Gardenbook = false;

  void Describe(auto& field) { FIELDS(field, Animal, Furniture, Gardenbook); }
};
struct NotificationFishingData : NotificationBadgeData {
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) {
    NotificationBadgeData::Describe(field);
    FIELDS(field, Term);
  }
};
struct NotificationFishingDataList : Record {
  DataList<NotificationFishingData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct NotificationInformationUIData : Record {
  std::shared_ptr<NotificationBadgeData> Base, Event, Spot;

  void Describe(auto& field) { FIELDS(field, Base, Event, Spot); }
};

struct NotificationCheckData : ResponseData {
  std::shared_ptr<NotificationTesselCoinShopData> TesselCoinShop;
  std::shared_ptr<NotificationMenuData> Menu;
  std::shared_ptr<NotificationGardenMenuData> GardenMenu;
  std::shared_ptr<NotificationFishingDataList> Fishing;
  std::shared_ptr<NotificationInformationUIData> InformationUI;

  void Describe(auto& field) { FIELDS(field, TesselCoinShop, Menu, GardenMenu, Fishing, InformationUI); }
};
struct NotificationCheckCommand : Command<"notification.check", NotificationCheckData> {};

/// Notifies the server that the player has seen a badge.
struct NotificationUpdateData : SuccessData {};
struct NotificationUpdateCommand : Command<"notification.update", NotificationUpdateData> {
  std::optional<std::string> Type, Code;

  void Describe(auto& field) { FIELDS(field, Type, Code); }
};

struct NotificationMemoryClearCommand : Command<"notification.memoryClear"> {};

}  // namespace Halvo
