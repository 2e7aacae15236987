// Bartering with people in story places, and making runes of their parts.
#include "game/protocol/commands/Exchange.h"

#include "sandbox/Offers.h"
#include "sandbox/Paginate.h"
#include "sandbox/Rewards.h"
#include "sandbox/Tasks.h"
#include "sandbox/records/Purse.h"

namespace Sandbox {
namespace {

constexpr int32_t RUNE_PARTS = 10;  // make a rune

/// Its lock is that of the exchange, since the thing may be had elsewhere.
struct ExchangeRow : Thing {
  std::string Exchange;
  Amounts Needs;
  int32_t Days = 0, Pause = 0;  // it is there for so long, away for so long, then there anew

  void Describe(auto& field) {
    Thing::Describe(field);
    FIELDS(field, Exchange, Needs, Days, Pause);
  }
};
struct ExchangesRows {
  std::vector<ExchangeRow> Exchanges;

  void Describe(auto& field) { FIELDS(field, Exchanges); }
};

Offer TermsOf(Transaction& deed, const ExchangeRow& row) {
  Offer offer{.Kind = "exchange", .Code = row.Exchange + " " + row.Code, .Price = row.Needs, .Lock = &row};
  if (IsSingle(row.Code)) offer.Limit = Owned(deed, row.Code) > 0 ? 0 : 1;
  if (row.Days > 0) {
    const Season season = SeasonAt(deed.Now, row.Days, row.Pause);
    offer.Start = season.Start;
    offer.End = season.End;
  }
  return offer;
}

void Fill(Transaction& deed, const ExchangeRow& row, ExchangeListItemData& item) {
  const Wishes given(deed, "barter"), taken(deed, "get");
  const Offer offer = TermsOf(deed, row);
  Name(item, row.Code);
  item.Category = CategoryOf(row.Code);
  item.Quantity = Owned(deed, row.Code);
  item.Limit = LeftOf(deed, offer);
  item.QuestTaskCount = taken.For(row.Code);
  for (auto& [code, count] : row.Needs) {
    item.QuestTaskCount = std::max(item.QuestTaskCount, given.For(code));
    item.Materials.push_back(MakeItem<ExchangeListItemMaterialData>(code));
    item.Materials.back()->Value = count;
    item.Materials.back()->Quantity = AtHand(deed, code);
  }
  item.Term = TermOf(offer);
  ShowLock(deed, row, item);
}

}  // namespace

COMMANDS(Exchanges) {
  game.Add([](Transaction& deed, const ExchangeListCommand& asked) {
    DataList<ExchangeListItemData> items;
    for (const ExchangeRow& row : ReadTables<ExchangesRows>().Exchanges) {
      const bool isAway = row.Days > 0 && !SeasonAt(deed.Now, row.Days, row.Pause).IsOn(deed.Now);
      if (row.Exchange != asked.Exchange || isAway) continue;
      Fill(deed, row, *items.emplace_back(std::make_shared<ExchangeListItemData>()));
    }
    if (items.empty()) throw Refused("exchange.noExchange");
    ExchangeListData reply;
    Paginate(reply, std::move(items), asked.Page, asked.Size);
    return reply;
  });

  game.Add([](Transaction& deed, const ExchangeItemCommand& asked) {
    const auto& rows = ReadTables<ExchangesRows>().Exchanges;
    const auto row = std::ranges::find_if(
        rows, [&](const ExchangeRow& row) { return row.Exchange == asked.Exchange && row.Code == asked.Code; });
    if (row == rows.end()) throw Refused("exchange.badInput");
    Buy(deed, TermsOf(deed, *row), asked.Quantity);
    ExchangeItemData reply;
    reply.Drops.push_back(Give(deed, row->Code, asked.Quantity));
    for (auto& [code, count] : row->Needs) AddTaskProgress(deed, "barter", code, asked.Quantity);
    Fill(deed, *row, reply);
    return reply;
  });

  game.Add([](const Purse& purse, const ExchangeLunepartDetailCommand&) {
    ExchangeLunepartDetailData reply;
    reply.LunePart = purse.RuneParts;
    reply.NeedParts = RUNE_PARTS;
    return reply;
  });
  game.Add([](Transaction& deed, const ExchangeLunepartCommand& asked) {
    Pay(deed, {{"lunepart", RUNE_PARTS}}, asked.Num);
    Give(deed, "lune", asked.Num);
    return *deed.Read<Purse>().ShowRunes<GachaListLuneData>(deed.Now);
  });
}

}  // namespace Sandbox
