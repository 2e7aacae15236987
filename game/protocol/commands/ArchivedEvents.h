#pragma once
// Commands for past events that the player can reopen for some days, for an item or gems.
#include "game/protocol/commands/AreaMap.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct ArchiveConditionSaleListData : Record {
  int32_t Days = 0;
  std::shared_ptr<BaseItemData> Item;
  std::shared_ptr<PriceData> Price;

  void Describe(auto& field) { FIELDS(field, Days, Item, Price); }
};
/// Offers for reopening a past event.
struct ArchiveConditionSaleData : Record {
  std::shared_ptr<TermData> Term;
  DataList<ArchiveConditionSaleListData> List;

  void Describe(auto& field) { FIELDS(field, Term, List); }
  /// Returns whether an offer costs less than its original price.
  bool ExistSale() const;
  bool ExpireSale() const;
};

struct ArchiveListData : ResponseData {
  std::shared_ptr<ArchiveConditionSaleData> Sale;
  DataList<AreaMapInfoData> List;

  void Describe(auto& field) { FIELDS(field, Sale, List); }
};
struct ArchiveListCommand : Command<"archive.list", ArchiveListData> {};

/// Event that the player has reopened now.
struct ArchiveCurrentData : Record {
  std::string Code, Title;
  std::shared_ptr<TermData> Term;

  void Describe(auto& field) { FIELDS(field, Code, Title, Term); }
};
struct ArchiveConditionGetData : ResponseData {
  std::string EventId, Title;
  std::shared_ptr<TermData> OpenTerm, Term;
  std::shared_ptr<ArchiveConditionSaleData> Sale;
  bool IsFirst = false;
  std::shared_ptr<ArchiveCurrentData> Current;

  void Describe(auto& field) { FIELDS(field, EventId, Title, OpenTerm, Term, Sale, IsFirst, Current); }
  /// Returns the title without line breaks, in brackets.
  std::string DisplayTitle() const;
};
struct ArchiveConditionGetCommand : Command<"archive.condition.get", ArchiveConditionGetData> {
  std::optional<std::string> EventId;

  void Describe(auto& field) { FIELDS(field, EventId); }
};

struct ArchiveOpenData : SuccessData {};
struct ArchiveOpenCommand : Command<"archive.open", ArchiveOpenData> {
  static constexpr bool ONCE = true;
  std::optional<std::string> EventId;
  int32_t Days = 0;
  bool IsTesselCoin = false;  // pays with gems instead of the item

  void Describe(auto& field) { FIELDS(field, EventId, Days, IsTesselCoin); }
};

struct ArchiveCloseData : SuccessData {};
struct ArchiveCloseCommand : Command<"archive.close", ArchiveCloseData> {};

}  // namespace Halvo
