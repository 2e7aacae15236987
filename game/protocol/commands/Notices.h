#pragma once
// Commands for announcements, presents and login bonuses.
#include "game/core/records/SharedData.h"
#include "game/protocol/ServerRequestCommand.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

// ---- announcements

/// Button of an announcement. `Type` tells where it leads: to a web page ("link"), a gacha, a shop in an area or the
/// gem shop ("tesselCoinShop").
struct AnnounceItemButtonsData : ResponseData {
  std::string Type, Url, GachaCode, ShopCode, ShopType, AreaCode, PromId;
  bool Disabled = false;

  void Describe(auto& field) { FIELDS(field, Type, Url, GachaCode, ShopCode, ShopType, AreaCode, PromId, Disabled); }
};
struct AnnounceItemData : ResponseData {
  std::string Code, Title, Type;
  std::shared_ptr<TermData> Term;
  int32_t Order = 0;
  double Date = 0;
  std::string BannerUrl, IconType;
  DataList<AnnounceItemButtonsData> Buttons;
  bool IsNew = false;

  void Describe(auto& field) {
    FIELDS(field, Code, Title, Type, Term, Order, Date, BannerUrl, IconType, Buttons, IsNew);
  }
};
struct AnnounceListData : ResponseData {
  bool IsFirstView = false;
  int32_t Notification = 0;  // number of unread announcements
  DataList<AnnounceItemData> List, Banners;

  void Describe(auto& field) { FIELDS(field, IsFirstView, Notification, List, Banners); }
};
struct AnnounceListCommand : Command<"announce.list", AnnounceListData> {};

struct AnnounceReadData : SuccessData {};
struct AnnounceReadCommand : Command<"announce.read", AnnounceReadData> {
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};

/// Landing page with a large picture.
struct AnnounceLpData : Record {
  std::string Name, Image;
  std::shared_ptr<TermData> Term;
  DataList<AnnounceItemButtonsData> Buttons;

  void Describe(auto& field) { FIELDS(field, Name, Image, Term, Buttons); }
};
struct AnnounceLpListData : ResponseData {
  DataList<AnnounceLpData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct AnnounceLpListCommand : Command<"announcelp.list", AnnounceLpListData> {};

/// Address of the page for inviting other players.
struct PromotionCrossInviteData : ResponseData {
  std::string Url;

  void Describe(auto& field) { FIELDS(field, Url); }
};
struct PromotionCrossInviteCommand : Command<"promotion.cross.invite", PromotionCrossInviteData> {
  std::string PromId;

  void Describe(auto& field) { FIELDS(field, PromId); }
};

// ---- presents

struct GiftItemData : BaseItemData {};
struct GiftRewardData : GiftItemData {
  int32_t Divide = 0, Min = 0, Max = 0;

  void Describe(auto& field) {
    GiftItemData::Describe(field);
    FIELDS(field, Divide, Min, Max);
  }
};
struct GiftData : Record {
  std::string Code, Name, Type;
  DataList<GiftRewardData> Rewards;  // only the first reward is shown
  std::string Description;
  std::shared_ptr<TermData> Term;
  double Time = 0;       // time when the present was given
  bool Expired = false;  // the present can't be received any more

  void Describe(auto& field) { FIELDS(field, Code, Name, Type, Rewards, Description, Term, Time, Expired); }
};
struct GiftListData : ResponseData {
  int32_t Notification = 0;  // number of presents that haven't been received
  DataList<GiftData> List;

  void Describe(auto& field) { FIELDS(field, Notification, List); }
};
struct GiftListCommand : Command<"gift.list", GiftListData> {};

struct GiftHistoryListData : ResponseData {
  DataList<GiftData> List;

  void Describe(auto& field) { FIELDS(field, List); }
};
struct GiftHistoryListCommand : Command<"gift.history.list", GiftHistoryListData> {};

struct GiftReceiveData : ResponseData, WithDrops {
  void Describe(auto& field) { FIELDS(field, Drops); }
};
struct GiftReceiveCommand : Command<"gift.receive", GiftReceiveData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> Code;

  void Describe(auto& field) { FIELDS(field, Code); }
};
struct GiftReceiveAllData : GiftReceiveData {};
struct GiftReceiveAllCommand : Command<"gift.receiveAll", GiftReceiveAllData> {
  static constexpr bool ONCE = true;
};

// ---- login bonuses

struct LoginBonusItemData : BaseItemData {
  std::shared_ptr<TermData> Term;
  std::string Url;
  int32_t Step = 0;  // day on which the bonus is given
  double Rate = 0;
  int32_t Divide = 0;  // number of icons in which the bonus is shown
  std::string Tag;

  void Describe(auto& field) {
    BaseItemData::Describe(field);
    FIELDS(field, Term, Url, Step, Rate, Divide, Tag);
  }
  /// Returns the item as a drop that flies to its counter. The player's totals already include it.
  std::shared_ptr<DropData> ToDrop() const;
};
struct LoginBonusData : ResponseData {
  std::string Code;
  std::shared_ptr<TermData> Term;
  std::string Url;
  int32_t Step = 0;  // day that the player has reached
  DataList<LoginBonusItemData> List;
  std::string Image;

  void Describe(auto& field) { FIELDS(field, Code, Term, Url, Step, List, Image); }
};
struct LoginBonusCumulativeData : ResponseData {
  int32_t Days = 0;
  DataList<LoginBonusItemData> List;

  void Describe(auto& field) { FIELDS(field, Days, List); }
};
struct LoginBonusGetData : ResponseData {
  std::shared_ptr<LoginBonusData> Beginner, Normal, Special, Comeback;
  DataList<LoginBonusCumulativeData> Cumulative;

  void Describe(auto& field) { FIELDS(field, Beginner, Normal, Special, Comeback, Cumulative); }
};
struct LoginBonusGetCommand : Command<"loginbonus.get", LoginBonusGetData> {};

/// Push: replaces all announcements, bonuses and presents.
struct InformationNewsData : ResponseData {
  std::shared_ptr<AnnounceListData> Announce;
  std::shared_ptr<LoginBonusGetData> Loginbonus;
  std::shared_ptr<AnnounceLpListData> Pickup;
  std::shared_ptr<GiftListData> Gift;

  void Describe(auto& field) { FIELDS(field, Announce, Loginbonus, Pickup, Gift); }
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::AnnounceListData)
COMPILED_RECORD(Halvo::GiftListData)
COMPILED_RECORD(Halvo::LoginBonusGetData)
