#pragma once
// Past events that the player can open again for some days, for an item or gems.
#include "game/protocol/commands/AreaMap.h"
#include "game/protocol/records/SuccessData.h"

namespace Halvo {

struct ArchiveConditionSaleListData : Record {
  int32_t Days = 0;
  std::shared_ptr<BaseItemData> Item;
  std::shared_ptr<PriceData> Price;

  void Describe(auto& field) { FIELDS(field, Days, Item, Price); }
};
/// What opening one costs.
struct ArchiveConditionSaleData : Record {
  std::shared_ptr<TermData> Term;
  DataList<ArchiveConditionSaleListData> List;

  void Describe(auto& field) { FIELDS(field, Term, List); }
  /// Something costs less than it does otherwise.
  bool ExistSale() const;
  bool ExpireSale() const;
};

struct ArchiveListData : ResponseData {
  std::shared_ptr<ArchiveConditionSaleData> Sale;
  DataList<AreaMapInfoData> List;

  void Describe(auto& field) { FIELDS(field, Sale, List); }
};
struct ArchiveListCommand : Command<"archive.list", ArchiveListData> {};

/// The one that is open now.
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
  /// On one line, in brackets.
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
  bool IsTesselCoin = false;  // pays with gems, not with the item

  void Describe(auto& field) { FIELDS(field, EventId, Days, IsTesselCoin); }
};

struct ArchiveCloseData : SuccessData {};
struct ArchiveCloseCommand : Command<"archive.close", ArchiveCloseData> {};

}  // namespace Halvo
