// Exchanges with the characters of the story, and exchanging rune parts for runes.
#include "game/protocol/commands/Exchange.h"

#include "sandbox/Offers.h"
#include "sandbox/Paginate.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

constexpr int32_t RUNE_PARTS = 10;  // parts for one rune

/// Item that can be exchanged. Its lock applies only here, because other places may offer the item without one.
struct ExchangeRow : ThingRow {
  std::string Exchange;
  Amounts Needs;
  int32_t Days = 0, Pause = 0;  // length of the period in which the item is available, and days between two periods

  void Describe(auto& field) {
    ThingRow::Describe(field);
    FIELDS(field, Exchange, Needs, Days, Pause);
  }
};
struct ExchangesRows {
  std::vector<ExchangeRow> Exchanges;

  void Describe(auto& field) { FIELDS(field, Exchanges); }
};

Offer TermsOf(Transaction& transaction, const ExchangeRow& row) {
  Offer offer{.Kind = "exchange", .Code = row.Exchange + " " + row.Code, .Price = row.Needs, .Lock = &row};
  if (IsUnique(row.Code)) offer.Limit = Owned(transaction, row.Code) > 0 ? 0 : 1;
  if (row.Days > 0) {
    const Season season = SeasonAt(transaction.Now, row.Days, row.Pause);
    offer.Start = season.Start;
    offer.End = season.End;
  }
  return offer;
}

void Fill(Transaction& transaction, const ExchangeRow& row, ExchangeListItemData& item) {
  const QuestDemand given(transaction, "barter"), taken(transaction, "get");
  const Offer offer = TermsOf(transaction, row);
  Name(item, row.Code);
  item.Category = CategoryOf(row.Code);
  item.Quantity = Owned(transaction, row.Code);
  item.Limit = RemainingOf(transaction, offer);
  item.QuestTaskCount = taken.For(row.Code);
  for (auto& [code, count] : row.Needs) {
    item.QuestTaskCount = std::max(item.QuestTaskCount, given.For(code));
    item.Materials.push_back(MakeItem<ExchangeListItemMaterialData>(code));
    item.Materials.back()->Value = count;
    item.Materials.back()->Quantity = AtHand(transaction, code);
  }
  item.Term = TermOf(offer);
  ShowLock(transaction, row, item);
}

}  // namespace

COMMANDS(Exchanges) {
  game.Add([](Transaction& transaction, const ExchangeListCommand& command) {
    DataList<ExchangeListItemData> items;
    for (const ExchangeRow& row : ReadTables<ExchangesRows>().Exchanges) {
      const bool isAway = row.Days > 0 && !SeasonAt(transaction.Now, row.Days, row.Pause).IsOn(transaction.Now);
      if (row.Exchange != command.Exchange || isAway) continue;
      Fill(transaction, row, *items.emplace_back(std::make_shared<ExchangeListItemData>()));
    }
    if (items.empty()) throw Refused("exchange.noExchange");
    ExchangeListData reply;
    Paginate(reply, std::move(items), command.Page, command.Size);
    return reply;
  });

  game.Add([](Transaction& transaction, const ExchangeItemCommand& command) {
    const auto& rows = ReadTables<ExchangesRows>().Exchanges;
    const auto row = std::ranges::find_if(
        rows, [&](const ExchangeRow& row) { return row.Exchange == command.Exchange && row.Code == command.Code; });
    if (row == rows.end()) throw Refused("exchange.badInput");
    Buy(transaction, TermsOf(transaction, *row), command.Quantity);
    ExchangeItemData reply;
    reply.Drops.push_back(Give(transaction, row->Code, command.Quantity));
    for (auto& [code, count] : row->Needs) AddTaskProgress(transaction, "barter", code, command.Quantity);
    Fill(transaction, *row, reply);
    return reply;
  });

  game.Add([](const Purse& purse, const ExchangeLunepartDetailCommand&) {
    ExchangeLunepartDetailData reply;
    reply.LunePart = purse.RuneParts;
    reply.NeedParts = RUNE_PARTS;
    return reply;
  });
  game.Add([](Transaction& transaction, const ExchangeLunepartCommand& command) {
    Pay(transaction, {{"lunepart", RUNE_PARTS}}, command.Num);
    Give(transaction, "lune", command.Num);
    return *transaction.Read<Purse>().ShowRunes<GachaListLuneData>(transaction.Now);
  });
}

}  // namespace Sandbox
